#include "frame/Undisturbed.h"

#include "frame/bars/search/MyEditor.h"
#include "sys/gui/HeldKeys.h"

// Whoever stands in a field may be looking for its next digit. In an empty search the keys only rest.
static bool isFieldInUse()
{
    const auto* field = dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent());
    return field != nullptr && ! (field->isEmpty() && dynamic_cast<const MyEditor*> (field) != nullptr);
}

void whenUndisturbed (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds withoutKeys)
{
    juce::Timer::callAfterDelay (200, [owner, show, withoutKeys]
    {
        if (owner.expired())
            return;

        const auto pause = isFieldInUse() ? std::chrono::milliseconds (0) : sys::gui::timeWithoutKeys();
        if (juce::Component::getNumCurrentlyModalComponents() > 0 || pause < withoutKeys)
            whenUndisturbed (owner, show, withoutKeys);
        else
            show();
    });
}
