/*
 * Draws the toggle of a cell over its whole area: a disc filled in either state, or a box that is
 * an outline until it is on, with a tick over both when on.
 */
#include "widgets/table/TableLookAndFeel.h"

void TableLookAndFeel::drawToggleButton (juce::Graphics& g, juce::ToggleButton& button, bool, bool)
{
    const auto on = button.getToggleState();
    const auto area = button.getLocalBounds().toFloat();
    g.setColour (juce::Colour (on ? 0xff3b7fff : button.isEnabled() ? 0xffabaeb0 : 0xff808080));
    if (style == 0)
        g.fillEllipse (area);
    else if (style == 1 && on)
        g.fillRoundedRectangle (area, 2.0f);
    else if (style == 1)
        g.drawRect (area, 1.0f);

    if (! on)
        return;
    // Fixed points that fit the 13 by 13 toggle of CToggleCell; they don't scale.
    juce::Path tick;
    tick.startNewSubPath (2.0f, 6.0f);
    tick.lineTo (5.0f, 10.0f);
    tick.lineTo (11.0f, 3.0f);
    g.setColour (juce::Colour (button.isEnabled() ? 0xffffffff : 0xff555555));
    g.strokePath (tick, juce::PathStrokeType (1.5f));
}
