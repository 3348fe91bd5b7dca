/*
 * Draws a header toggle as a small box, ticked when on, with its label beside it; the sizes of box
 * and label follow the button's height.
 */
#include "widgets/table/TableHeaderLookAndFeel.h"

#include "widgets/looks/Fonts.h"

void TableHeaderLookAndFeel::drawToggleButton (juce::Graphics& g, juce::ToggleButton& button, bool, bool)
{
    const auto enabled = button.isEnabled();
    // A button 20 high gets a box of 14, from 2 to 16.
    const auto side = (float) (button.getHeight() - 6);
    const juce::Rectangle<float> box (2.0f, 2.0f, side, side);
    if (button.getToggleState())
    {
        g.setColour (juce::Colour (0xff3b7fff));
        g.fillRoundedRectangle (box, 1.0f);
        juce::Path tick;
        tick.startNewSubPath (3.5f, 8.0f);
        tick.lineTo (6.5f, 12.0f);
        tick.lineTo (13.0f, 4.0f);
        g.setColour (juce::Colour (enabled ? 0xffffffff : 0xff555555));
        g.strokePath (tick, juce::PathStrokeType (1.5f));
    }
    else
    {
        g.setColour (juce::Colour (enabled ? 0xffabaeb0 : 0x19d3d3d3));
        g.drawRect (box, 1.0f);
    }

    // Height 20 puts the label at 16 + 5 = 21; from height 24 on it stays at 25.
    const auto left = juce::jmin (20, button.getHeight() - 4) + 5;
    const auto width = button.getWidth() - left - 2;
    if (width < 1)
        return;
    // The header under the label follows the theme; this look does not.
    const auto* header = button.getParentComponent();
    g.setColour (header != nullptr ? header->findColour (colours::quoteName) : juce::Colours::white);
    g.setFont (makeYaHeiFont (juce::jmin (17.0f, 0.6f * (float) button.getHeight())));
    // Has to follow setColour(), which brings its own opacity.
    g.setOpacity (enabled ? 1.0f : 0.5f);
    g.drawFittedText (button.getButtonText(), left, 0, width, button.getHeight(), juce::Justification::centredLeft, 10);
}
