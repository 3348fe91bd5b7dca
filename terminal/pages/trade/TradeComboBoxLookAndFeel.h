#pragma once

// The dark list boxes of the trading pages.

#include "widgets/looks/LookAndFeel_S2.h"

class TradeComboBoxLookAndFeel : public LookAndFeel_S2
{
public:
    juce::Font getComboBoxFont (juce::ComboBox&) override;
    juce::Font getPopupMenuFont() override;
    void drawComboBox (juce::Graphics&, int width, int height, bool down, int x, int y, int w, int h, juce::ComboBox&) override;
    void drawPopupMenuBackground (juce::Graphics&, int width, int height) override;
    void drawPopupMenuItem (juce::Graphics&, const juce::Rectangle<int>& area, bool separator, bool active, bool highlighted, bool ticked,
                            bool hasSubMenu, const juce::String& text, const juce::String& shortcut, const juce::Drawable* icon,
                            const juce::Colour* textColour) override;
};

void setUpComboBox (juce::ComboBox&, juce::LookAndFeel&);           // colours and look; its owner takes the look off again
