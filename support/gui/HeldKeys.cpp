#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/HeldKeys.h"

#include "sys/gui/DisplayEvents.h"
#include "sys/gui/WindowManager.h"
#include "sys/gui/WindowProperty.h"

namespace sys::gui {

using Owner = juce::Component::SafePointer<juce::Component>;
static std::vector<Owner> owners;                               // the last one of each window, the latest at the end
static Owner due;

static bool isDue()
{
    return due != nullptr && due->isShowing();                  // a window may have closed meanwhile
}

static void noteOwner (juce::Component* now)
{
    if (now == nullptr || (isDue() && due != now))               // whoever the desktop gives them to on their way back did not ask
        return;
    std::erase_if (owners, [now] (auto& one) { return one == nullptr || one->getTopLevelComponent() == now->getTopLevelComponent(); });
    owners.push_back (now);
}

static bool hasWindowOfOursKeys (::Display* display)
{
    ::Window owner = None;
    int revertTo = 0;
    XGetInputFocus (display, &owner, &revertTo);
    const auto* window = componentOf (owner);
    return window != nullptr && window->isVisible();
}

void watchOwners()
{
    static struct : juce::FocusChangeListener
    {
        void globalFocusChanged (juce::Component* now) override { noteOwner (now); }
    } watcher;
    juce::Desktop::getInstance().addFocusChangeListener (&watcher);

    // When the framework hears late that a window has the keys, it asks for them once more: by then a dialog may have them.
    static juce::X11Symbols::XSetInputFocus frameworksFocus = nullptr;
    static ::Window lastHeard = None;
    frameworksFocus = std::exchange (juce::X11Symbols::getInstance()->xSetInputFocus, [] (::Display* d, ::Window w, int revertTo, ::Time time)
    {
        if (time != CurrentTime || w != lastHeard || ! hasWindowOfOursKeys (d))     // the manager's own word has a time
            frameworksFocus (d, w, revertTo, time);
    });
    watchEvents ([] (const XEvent& event)
    {
        if (event.type == FocusIn)
            lastHeard = event.xfocus.window;
    });
}

juce::Component* lendKeys()
{
    auto* owner = isDue() ? due.getComponent() : juce::Component::getCurrentlyFocusedComponent();
    due = nullptr;
    noteOwner (owner);
    return owner;
}

bool hasProgramKeys()
{
    for (int i = juce::ComponentPeer::getNumPeers(); --i >= 0;)
        if (juce::ComponentPeer::getPeer (i)->isFocused())
            return true;
    return false;
}

static bool hasNobodyKeys()
{
    const auto active = readProperty (0, "_NET_ACTIVE_WINDOW");
    return ! active.empty() && active[0] == 0;
}

// Some managers give them to another dialog that waits on the same window, which did not ask for what is typed next; or to nobody, when
// a window has gone that is not theirs, such as the keypad.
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
        if (isReady && ! isFocused && (hasProgramKeys() || hasNobodyKeys()))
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

void moveKeysTo (juce::Component& field)
{
    field.grabKeyboardFocus();
    returnKeys (&field);
}

juce::Component* lastOwner (const juce::Component& window)
{
    const auto last = std::find_if (owners.begin(), owners.end(), [&] (auto& one) { return one != nullptr && window.isParentOf (one) && one->isShowing(); });
    return last != owners.end() ? last->getComponent() : nullptr;
}

// The framework would give them to whoever it noted there last: it notes nobody when a window of ours takes them by itself.
void giveKeysTo (juce::Component& window)
{
    if (auto* peer = window.getPeer())
        peer->toFront (true);
    auto* last = lastOwner (window);
    returnKeys (last != nullptr ? last : &window);
}

void raiseWithDialogs (juce::Component& window)
{
    auto* last = owners.empty() || owners.back() == nullptr ? &window : owners.back()->getTopLevelComponent();
    if (last != &window && window.getPeer() != nullptr)
        window.getPeer()->toFront (false);
    giveKeysTo (last->isVisible() ? *last : window);
}

}
