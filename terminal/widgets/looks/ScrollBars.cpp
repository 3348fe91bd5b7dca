/*
 * Leaves a viewport its vertical bar alone and colours that bar directly, which takes precedence
 * over the look's colours.
 */
#include "widgets/looks/ScrollBars.h"

void setUpDarkScrollBar (juce::Viewport& view, int thickness)
{
    view.setScrollBarsShown (true, false);
    view.setScrollBarThickness (thickness);
    view.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff27292f));
    view.getVerticalScrollBar().setColour (juce::ScrollBar::trackColourId, juce::Colour (0xff3d404a));
}
