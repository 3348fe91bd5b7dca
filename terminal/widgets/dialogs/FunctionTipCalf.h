#pragma once

// Guides drawn over a chart window: which control does what. A click or the end of the owner's timer hides them.
// Message thread.

#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class BaseTipComponent : public juce::Component,
                         public juce::Timer
{
public:
    BaseTipComponent();
    ~BaseTipComponent() override;

    void mouseDown (const juce::MouseEvent&) override;
    void timerCallback() override;

    juce::Image image;
};

class FunctionTipCalf : public BaseTipComponent
{
public:
    struct Item
    {
        juce::String text;
        juce::Rectangle<int> control;           // on the screen
    };

    FunctionTipCalf();
    void paint (juce::Graphics&) override;

    juce::String title;
    std::vector<Item> items;

private:
    void drawLabel (juce::Graphics&, const Item&, juce::Rectangle<int> panel);
};
