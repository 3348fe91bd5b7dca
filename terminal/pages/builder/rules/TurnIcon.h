#pragma once

// A switch that shows its state as a picture. Message thread.

#include <functional>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class TurnIcon final : public juce::Component
{
public:
    TurnIcon();

    std::function<void (bool isOn)> onToggled;                  // by a click

    void setOn (bool);                                          // tells nobody

    void resized() override;

private:
    juce::Image onImage, offImage;
    juce::ImageButton button;
    bool on = false;
};
