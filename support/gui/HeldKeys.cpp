#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/HeldKeys.h"

#include <X11/keysym.h>

#include "sys/gui/DisplayEvents.h"

namespace sys::gui {

static std::chrono::steady_clock::time_point lastKey;

void watchKeys()
{
    constexpr int pressEvent = 2;                               // its name is a macro that the framework takes away
    watchEvents ([] (const XEvent& event)
    {
        if (event.type == pressEvent)
            lastKey = std::chrono::steady_clock::now();
    });
}

std::chrono::milliseconds timeWithoutKeys()
{
    return std::chrono::duration_cast<std::chrono::milliseconds> (std::chrono::steady_clock::now() - lastKey);
}

//==============================================================================
static juce::Component::SafePointer<juce::Component> due;

juce::Component* ownerOfKeys()
{
    auto* waiting = due.getComponent();
    due = nullptr;
    return waiting != nullptr ? waiting : juce::Component::getCurrentlyFocusedComponent();
}

static bool hasOtherWindowKeys (const juce::ComponentPeer& than)
{
    for (int i = juce::ComponentPeer::getNumPeers(); --i >= 0;)
        if (auto* peer = juce::ComponentPeer::getPeer (i); peer != &than && peer->isFocused())
            return true;
    return false;
}

// Some managers give them to another dialog that waits on the same window. It did not ask for what is typed next.
// The framework gives the keys to somebody in the window when it hears that the window has them: only then is it the owner's turn.
static void tryToReturn (int attempts, int unheard)
{
    juce::Timer::callAfterDelay (20, [attempts, unheard, owner = due]
    {
        if (owner == nullptr || owner != due)
            return;
        auto* peer = owner->getPeer();
        const bool isReady = peer != nullptr && owner->isShowing() && ! owner->isCurrentlyBlockedByAnotherModalComponent();
        const bool isHeard = isReady && peer->getComponent().hasKeyboardFocus (true), isFocused = isReady && (isHeard || peer->isFocused());
        if (isReady && ! isFocused && hasOtherWindowKeys (*peer))
            peer->toFront (true);
        if (! isHeard && ! (isFocused && unheard == 0) && attempts > 0)
            return tryToReturn (attempts - 1, isFocused ? unheard - 1 : unheard);
        due = nullptr;
        if (isFocused)
            owner->grabKeyboardFocus();
    });
}

void returnKeys (juce::Component* owner)
{
    due = owner;
    tryToReturn (100, 5);
}

bool isReturnHeld()
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    if (display == nullptr)
        return false;
    const juce::XWindowSystemUtilities::ScopedXLock lock;
    char keys[32] {};
    XQueryKeymap (display, keys);
    for (const auto symbol : { XK_Return, XK_KP_Enter })
        if (const int key = XKeysymToKeycode (display, symbol); (keys[key / 8] >> key % 8 & 1) != 0)
            return true;
    return false;
}

}
