/*
 * Picks the scroll-bar variant that belongs to the current style, and paints a bar as a rounded
 * thumb alone.
 */
#include "pages/formula/ScrollBarLooks.h"

#include "widgets/looks/CLookAndFeelMgr.h"

void drawPillScrollbar (juce::Graphics& g, juce::Rectangle<int> bar, bool vertical, int thumbStart, int thumbSize, bool lit)
{
    if (thumbSize <= 0)
        return;
    // A quarter of the bar's thickness comes off each side of the thumb: a bar 12 wide gives a
    // thumb 6 wide with a corner of 3, so its ends are half circles.
    const float margin = 0.25f * float (vertical ? bar.getWidth() : bar.getHeight());
    const auto thumb = (vertical ? bar.withY (thumbStart).withHeight (thumbSize) : bar.withX (thumbStart).withWidth (thumbSize))
                           .toFloat().reduced (margin);
    const float corner = 0.5f * (vertical ? thumb.getWidth() : thumb.getHeight());
    g.setColour (lit ? juce::Colour (156, 159, 169) : juce::Colour (202, 202, 202));
    g.fillRoundedRectangle (thumb, corner);
    g.drawRoundedRectangle (thumb, corner, 1.0f);
}

std::unique_ptr<juce::LookAndFeel> makeScrollBarLook()
{
    if (CLookAndFeelMgr::getInstance()->getStyleIndex() == 0)
        return std::make_unique<ScrollBarSetLookAndFeel_S1>();
    return std::make_unique<ScrollBarSetLookAndFeel_S2>();
}
