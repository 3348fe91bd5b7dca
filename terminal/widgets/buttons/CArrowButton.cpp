/*
 * Builds the triangle around the centre when the size changes, and only fills it when painting.
 */
#include "widgets/buttons/CArrowButton.h"

#include "widgets/looks/Colours.h"

CArrowButton::CArrowButton (const juce::String& name, float d) : Button (name), direction (d) {}

void CArrowButton::resized()
{
    constexpr float half = 4.0f;
    const float x = float (getWidth()) / 2.0f, y = float (getHeight()) / 2.0f;
    triangle.clear();
    // Exact comparison works, as 0.25 and 0.75 have exact float values. Another direction leaves
    // the path empty. In 20 x 20, the first case gives (6, 6), (14, 6) and (10, 14).
    if (direction == 0.25f)
        triangle.addTriangle (x - half, y - half, x + half, y - half, x, y + half);
    else if (direction == 0.75f)
        triangle.addTriangle (x, y - half, x - half, y + half, x + half, y + half);
}

void CArrowButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    // True only for a colour set on this button itself.
    const bool own = isColourSpecified (colours::menuTabArrowOwn);
    g.setColour (findColour (over || down ? colours::arrowOver : own ? colours::menuTabArrowOwn : colours::arrow));
    g.fillPath (triangle);
}
