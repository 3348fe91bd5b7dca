#pragma once

// What stands in place of a page whose browser program has ended: says so, and loads the page again.

#include <juce_gui_basics/juce_gui_basics.h>

class LostPage final : public juce::Component
{
public:
    LostPage();

    std::function<void()> onReload;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::TextButton reload { juce::String (L"重新加载") };
};
