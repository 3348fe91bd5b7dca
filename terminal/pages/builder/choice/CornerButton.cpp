/*
 * Acts when the mouse goes down, not when it is released. A press on the visible corner goes to
 * pressCorner(); if that declines, or the press is elsewhere, onClick runs. Subclasses draw the
 * mark by calling drawCorner() while they paint.
 */
#include "pages/builder/choice/CornerButton.h"

#include "widgets/looks/CImageMgr.h"

CornerButton::CornerButton (pictures::Id picture)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (picture, images);
    if (! images.empty())
        mark = images.front();
    setClickingTogglesState (false);
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
}

void CornerButton::mouseDown (const juce::MouseEvent& event)
{
    if (isCornerShown() && getCorner().contains (event.getPosition()) && pressCorner())
        return;
    if (const auto pressed = onClick)                           // a copy: the button may go with it
        pressed();
}

bool CornerButton::keyPressed (const juce::KeyPress& key)
{
    // Delete goes on to the base class when no corner is shown or the press is declined.
    return (key == juce::KeyPress::deleteKey && isCornerShown() && pressCorner()) || ToggleButton::keyPressed (key);
}

void CornerButton::drawCorner (juce::Graphics& g)
{
    if (isCornerShown() && mark.isValid())
    {
        g.setOpacity (1.0f);
        g.drawImage (mark, getCorner().toFloat());
    }
}
