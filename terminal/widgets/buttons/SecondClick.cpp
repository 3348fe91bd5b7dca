#include "widgets/buttons/SecondClick.h"

#include "sys/gui/HeldKeys.h"

bool isSecondClickDue()
{
    const auto sinceClick = juce::Time::getCurrentTime() - juce::Desktop::getInstance().getMainMouseSource().getLastMouseDownTime();
    const auto limit = juce::jmin<juce::int64> (juce::MouseEvent::getDoubleClickTimeout(), sys::gui::timeWithoutKeys().count());
    return juce::isPositiveAndBelow (sinceClick.inMilliseconds(), limit);       // below: the computer's clock was set back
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
    juce::Timer::callAfterDelay (juce::MouseEvent::getDoubleClickTimeout(), [shield] {});
}
