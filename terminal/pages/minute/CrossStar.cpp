/*
 * Draws a horizontal and a vertical line, each one pixel thick, through a stored point, and lets
 * mouse clicks pass to what lies beneath.
 */
#include "pages/minute/CrossStar.h"

#include "widgets/looks/Colours.h"

CrossStar::CrossStar()
{
    setWantsKeyboardFocus (false);
    setInterceptsMouseClicks (false, false);
}

void CrossStar::setPosition (juce::Point<int> p)
{
    if (p == position)
        return;
    // The old lines must be marked before the position changes, or they would stay on the screen.
    repaintLines();
    position = p;
    repaintLines();
}

void CrossStar::repaintLines()
{
    repaint (0, position.y, getWidth(), 1);
    repaint (position.x, 0, 1, getHeight());
}

void CrossStar::paint (juce::Graphics& g)
{
    g.setColour (findColour (colours::minuteCross));
    g.fillRect (0, position.y, getWidth(), 1);
    g.fillRect (position.x, 0, 1, getHeight());
}
