#include "pages/message/MessageCenterWindow.h"

#include "sys/gui/Display.h"
#include "sys/gui/WindowOrder.h"

MessageCenterWindow::MessageCenterWindow (const juce::String& title, juce::Component* content)
    : QuietWindow (title, juce::Colour (0xffedf2f7), closeButton, true)
{
    setTitleBarHeight (0);
    setUsingNativeTitleBar (false);
    setDropShadowEnabled (false);
    setResizeLimits (smallestWidth, smallestHeight, 10000, 10000);
    setAlwaysOnTop (true);                                      // before it shows: later its window would be made anew
    setContentNonOwned (content, false);
    addMouseListener (this, true);
    positionAtBottomRight();
    sys::gui::keepPlaceWhileOpening (*this);
}

void MessageCenterWindow::positionAtBottomRight()
{
    const auto area = sys::gui::displayArea (sys::gui::ownerOf (*this));
    setBounds (area.getRight() - smallestWidth, area.getBottom() - smallestHeight - 20, smallestWidth, smallestHeight);
}

void MessageCenterWindow::mouseDown (const juce::MouseEvent& event)
{
    stopTimer();                                                // somebody reads
    if (! event.mods.isLeftButtonDown() || ! isInCorner (event.getEventRelativeTo (this).getPosition()))
        return;
    resizing = true;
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
    const int left = juce::jmax (area.getX(), juce::jmin (pressBounds.getX() + moved.x, pressBounds.getRight() - smallestWidth));
    const int top = juce::jmax (area.getY(), juce::jmin (pressBounds.getY() + moved.y, pressBounds.getBottom() - smallestHeight));
    setBounds (pressBounds.withLeft (left).withTop (top));
}

void MessageCenterWindow::resized()
{
    DocumentWindow::resized();
    const juce::KeyPress escape (juce::KeyPress::escapeKey);
    if (auto* button = getCloseButton(); button != nullptr && ! button->isRegisteredForShortcut (escape))
        button->addShortcut (escape);
}

void MessageCenterWindow::closeButtonPressed()
{
    stopTimer();
    setVisible (false);
    if (const auto tell = onHide)                               // it may delete the window
        tell();
}
