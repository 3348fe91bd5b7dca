/*
 * Draws texts one after another, each starting where the measured width of the last one ends. A
 * text wider than the room left gets an ellipsis, and those after it are dropped.
 */
#include "pages/minute/LegendItem.h"

#include "widgets/looks/Fonts.h"

void drawColouredTexts (juce::Graphics& g, const std::vector<ColouredText>& texts, const juce::Font& font, juce::Rectangle<int> area)
{
    g.setFont (font);
    for (const auto& [text, colour] : texts)
    {
        if (area.isEmpty())
            return;
        const int width = textWidth (font, text);
        g.setColour (colour);
        g.drawText (text, area.withWidth (juce::jmin (width + 2, area.getWidth())), juce::Justification::centredLeft, width > area.getWidth());
        area.removeFromLeft (width);
    }
}
