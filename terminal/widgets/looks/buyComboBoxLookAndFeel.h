/*
 * Only fonts and painting of combo boxes and their menus are overridden; the rest of the dark look
 * applies unchanged.
 */
#pragma once

// Boxes with a list on the strategy builder's black pages.

#include "widgets/looks/LookAndFeel_S1.h"

class buyComboBoxLookAndFeel : public LookAndFeel_S1
{
public:
    juce::Font getComboBoxFont (juce::ComboBox&) override;
    juce::Font getPopupMenuFont() override;
    // Colours come from the box, so set them there and not in this look.
    void drawComboBox (juce::Graphics&, int width, int height, bool down, int buttonX, int buttonY, int buttonW, int buttonH, juce::ComboBox&) override;
    void drawComboBoxTextWhenNothingSelected (juce::Graphics&, juce::ComboBox&, juce::Label&) override;
    void drawPopupMenuBackground (juce::Graphics&, int width, int height) override;
    // Of the flags, only active and highlighted change how an item looks.
    void drawPopupMenuItem (juce::Graphics&, const juce::Rectangle<int>& area, bool separator, bool active, bool highlighted, bool ticked,
                            bool hasSubMenu, const juce::String& text, const juce::String& shortcut, const juce::Drawable* icon,
                            const juce::Colour*) override;
};
