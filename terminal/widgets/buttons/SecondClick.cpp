/*
 * Puts an unpainted square under the last mouse press for one double-click time, so that a second
 * press lands on it.
 */
#include "widgets/buttons/SecondClick.h"

#include "sys/gui/HeldKeys.h"

bool isSecondClickDue()
{
    const auto sinceClick = sys::gui::timeWithoutClicks();
    // With the press 50 ago and the last key 2000 ago this holds; with a key 20 ago it doesn't, as
    // the key came after the press.
    return sinceClick < sys::gui::timeWithoutKeys() && sinceClick.count() < juce::MouseEvent::getDoubleClickTimeout();
}

void catchSecondClick (juce::Component& inWindow)
{
    auto* window = inWindow.getTopLevelComponent();
    if (auto* framed = dynamic_cast<juce::ResizableWindow*> (window)) window = framed->getContentComponent();
    if (window == nullptr || ! isSecondClickDue()) return;
    const auto shield = std::make_shared<juce::Component>();
    const auto clicked = juce::Desktop::getInstance().getMainMouseSource().getLastMouseDownPosition();
    shield->setMouseClickGrabsKeyboardFocus (false);
    shield->setAlwaysOnTop (true);
    shield->setBounds (juce::Rectangle<int> (20, 20).withCentre (window->getLocalPoint (nullptr, clicked).roundToInt()));
    window->addAndMakeVisible (*shield);
    // The callback does nothing, but its copy of the pointer is the last owner: when it goes, the
    // component is deleted and leaves its parent.
    juce::Timer::callAfterDelay (juce::MouseEvent::getDoubleClickTimeout(), [shield] {});
}
