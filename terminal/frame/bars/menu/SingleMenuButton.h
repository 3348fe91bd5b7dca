#pragma once

// A picture above a caption. Owned by the second menu; message thread.

#include "pictures/Pictures.h"
#include "widgets/buttons/CHvButton.h"

class SingleMenuButton final : public CHvButton
{
public:
    SingleMenuButton (const juce::String& text, int textMode);

    void setIcon (const juce::String& text, pictures::Id) override;      // three pictures: normal, under the mouse, chosen
    void paintButton (juce::Graphics&, bool over, bool down) override;
    void resized() override;

private:
    juce::ImageComponent icon;
    juce::Image normalImage, overImage, downImage;
};
