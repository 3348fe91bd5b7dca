#include "frame/Undisturbed.h"

#include <juce_gui_basics/juce_gui_basics.h>

#include "sys/gui/HeldKeys.h"

void whenUndisturbed (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds withoutKeys)
{
    juce::Timer::callAfterDelay (200, [owner, show, withoutKeys]
    {
        if (owner.expired())
            return;

        if (juce::Component::getNumCurrentlyModalComponents() > 0 || sys::gui::timeWithoutKeys() < withoutKeys)
            whenUndisturbed (owner, show, withoutKeys);
        else
            show();
    });
}
