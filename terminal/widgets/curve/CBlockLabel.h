#pragma once

// A legend item: a square in the series' colour, or a button that switches the series, and its name.

#include <functional>
#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

// Two pictures, "off" and "on"; starts on.
class CBlockImgBtn : public juce::ImageButton
{
public:
    explicit CBlockImgBtn (std::vector<juce::Image>);

    bool getState() const                                           { return state; }
    std::function<void (bool)> onToggle;

private:
    void showState();

    std::vector<juce::Image> images;
    bool state = true;
};

class CBlockLabel : public juce::Component
{
public:
    CBlockLabel (const juce::String& name, juce::Colour, bool withButton);

    bool isOn() const                                               { return button == nullptr || button->getState(); }
    int getTextWidth() const;
    juce::Button* getButton() const                                 { return button.get(); }

    std::function<void (bool)> onToggle;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::String name;
    juce::Colour colour;
    std::shared_ptr<CBlockImgBtn> button;
};
