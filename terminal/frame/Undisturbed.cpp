#include "frame/Undisturbed.h"

#include <juce_gui_extra/juce_gui_extra.h>

#include "frame/TypedForm.h"
#include "frame/bars/search/MyEditor.h"
#include "sys/Clock.h"
#include "sys/gui/HeldKeys.h"
#include "sys/gui/Presses.h"

// Whoever stands in a field, a form or a web page may be looking for what comes next. In the status bar's empty search the keys only rest.
static bool isFieldInUse()
{
    const auto* owner = juce::Component::getCurrentlyFocusedComponent();
    if (owner == nullptr)
        return false;
    if (owner == sharedSearchBox)
        return ! sharedSearchBox->isEmpty();
    return dynamic_cast<const juce::TextEditor*> (owner) != nullptr || dynamic_cast<const juce::XEmbedComponent*> (owner) != nullptr
           || owner->findParentComponentOfClass<TypedForm>() != nullptr;
}

static void wait (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds pause, bool isNews)
{
    juce::Timer::callAfterDelay (200, [owner, show, pause, isNews]
    {
        if (owner.expired())
            return;

        // What the framework has heard may be old. The display is asked last: it may be far away.
        if (juce::Component::getNumCurrentlyModalComponents() > 0 || sys::gui::timeUntouched() < pause || (isNews && isFieldInUse())
            || ! juce::Process::isForegroundProcess() || ! sys::gui::hasProgramKeys() || sys::timeWithoutInput().value_or (pause) < pause)
            wait (owner, show, pause, isNews);
        else
            show();
    });
}

void whenUserPauses (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds pause)     { wait (owner, show, pause, false); }
void whenUndisturbed (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds pause)    { wait (owner, show, pause, true); }
