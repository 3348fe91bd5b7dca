#pragma once

// A notice in one line, the risk disclaimer unless told otherwise, with a link behind it. Owned by the panel or list that shows it;
// message thread.

#include "frame/PageServices.h"
#include "frame/bars/CLinkButton.h"

class CWarmPrompt final : public PromptStrip
{
public:
    CWarmPrompt();

    void setText (const juce::String&) override;
    void setLink (std::function<void()> onClick, const juce::String& linkText);      // empty text: the link's own
    int getPromptHeight() const                     { return height; }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    static constexpr int height = 46;

    juce::String text;
    CLinkButton link;
};
