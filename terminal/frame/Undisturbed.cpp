#include "frame/Undisturbed.h"

#include "frame/bars/search/MyEditor.h"
#include "sys/gui/Presses.h"

// Whoever stands in a field may be looking for its next digit. In the status bar's empty search the keys only rest.
static bool isFieldInUse()
{
    const auto* field = dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent());
    return field != nullptr && ! (field->isEmpty() && field == sharedSearchBox);
}

void whenUserPauses (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds pause)
{
    juce::Timer::callAfterDelay (200, [owner, show, pause]
    {
        if (owner.expired())
            return;

        if (juce::Component::getNumCurrentlyModalComponents() > 0 || sys::gui::timeUntouched() < pause)
            whenUserPauses (owner, show, pause);
        else
            show();
    });
}

void whenUndisturbed (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds pause)
{
    whenUserPauses (owner, [owner, show, pause]
    {
        if (isFieldInUse())
            whenUndisturbed (owner, show, pause);
        else
            show();
    }, pause);
}
