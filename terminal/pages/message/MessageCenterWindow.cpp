/*
 * Places the window at the bottom right of its owner's display and lets the user enlarge it by
 * dragging the upper left corner. A press in that corner records the starting state, and each drag
 * computes the bounds anew from it.
 */
#include "pages/message/MessageCenterWindow.h"

#include "sys/gui/Display.h"
#include "sys/gui/WindowOrder.h"

MessageCenterWindow::MessageCenterWindow (const juce::String& title, juce::Component* content)
    : CQNCommonDialog (title, content, closeButton, true, true)
{
    setTitleBarHeight (0);
    setResizeLimits (smallestWidth, smallestHeight, 10000, 10000);
    setAlwaysOnTop (true);                                      // before it shows: later its window would be made anew
    positionAtBottomRight();
}

void MessageCenterWindow::positionAtBottomRight()
{
    const auto area = sys::gui::displayArea (sys::gui::ownerOf (*this));
    // On an area of 1920 by 1040 from the origin this gives the position 1140, 750.
    setBounds (area.getRight() - smallestWidth, area.getBottom() - smallestHeight - 20, smallestWidth, smallestHeight);
}

void MessageCenterWindow::mouseDown (const juce::MouseEvent& event)
{
    stopTimer();                                                // somebody reads
    if (! event.mods.isLeftButtonDown() || ! isInCorner (event.getEventRelativeTo (this).getPosition()))
        return;
    resizing = true;
    // In screen coordinates, because the window's own origin moves during the drag.
    pressPosition = event.getScreenPosition();
    pressBounds = getBounds();
}

// The lower right corner stays where it is.
void MessageCenterWindow::mouseDrag (const juce::MouseEvent& event)
{
    if (! resizing)
        return;
    const auto moved = event.getScreenPosition() - pressPosition;
    const auto area = sys::gui::displayArea (this);
    // From 1140 with the right edge at 1920, 50 pixels to the left give 1090, while 30 to the
    // right stay at 1140, the smallest width. The display's edge is applied last and so wins.
    const int left = juce::jmax (area.getX(), juce::jmin (pressBounds.getX() + moved.x, pressBounds.getRight() - smallestWidth));
    const int top = juce::jmax (area.getY(), juce::jmin (pressBounds.getY() + moved.y, pressBounds.getBottom() - smallestHeight));
    setBounds (pressBounds.withLeft (left).withTop (top));
}

void MessageCenterWindow::closeButtonPressed()
{
    // First, as nothing of this object may be touched after the call below.
    stopTimer();
    CQNCommonDialog::closeButtonPressed();                      // may delete the window
}
