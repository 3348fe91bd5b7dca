#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/Presses.h"

#include <X11/keysym.h>

#include "sys/gui/DisplayEvents.h"
#include "sys/gui/HeldKeys.h"
#include "sys/gui/WindowManager.h"

namespace sys::gui {

using Pointer = juce::Component::SafePointer<juce::Component>;

struct Press
{
    unsigned key = 0;                                           // or mouse button
    juce::uint32 time = 0;                                      // an input method may send a key again with none
    juce::Point<int> place;                                     // of a click
    Pointer met;                                                // a key meets a whole window
};

static Press lastClick, lastKey;
static juce::uint32 released = 0;                               // when that key was let go
static bool isPassedOver = false;                               // the mouse button that is down
static Pointer opened;                                          // the youngest window that got the keys since the last click

using Clock = std::chrono::steady_clock;
static Clock::time_point keyed, clicked, moved;

static std::chrono::milliseconds since (Clock::time_point then)
{
    return std::chrono::duration_cast<std::chrono::milliseconds> (Clock::now() - then);
}

std::chrono::milliseconds timeWithoutKeys()                     { return since (keyed); }
std::chrono::milliseconds timeWithoutClicks()                   { return since (clicked); }
std::chrono::milliseconds timeUntouched()                       { return since (std::max ({ keyed, clicked, moved })); }

void endPress()                                                 { lastClick.met = lastKey.met = nullptr; }
bool isPressPassedOver()                                        { return isPassedOver; }

static bool isSamePlace (juce::Point<int> one, juce::Point<int> other)      { return one.getDistanceFrom (other) < 8; }

bool mayClickBeSecond()
{
    constexpr int slowest = 1000;                               // the page takes the keys only when the second of two long presses ends
    return timeWithoutClicks().count() < slowest && (lastClick.met == nullptr || ! lastClick.met->isShowing())
           && isSamePlace (lastClick.place, juce::XWindowSystem::getInstance()->getCurrentMousePosition().roundToInt());
}

static bool counts (const Press& press, const Press& last, int together)
{
    const bool isAgain = press.key == last.key && press.time != 0 && press.time - last.time < juce::uint32 (together)
                         && isSamePlace (press.place, last.place);
    return ! isAgain || (press.met != nullptr && press.met == last.met);
}

static juce::uint32 numberOf (const juce::Component* window)      // the younger, the higher
{
    auto* peer = window != nullptr ? window->getPeer() : nullptr;
    return peer != nullptr ? peer->getUniqueID() : 0;
}

static bool counts (const XButtonEvent& click)
{
    auto* window = componentOf (click.window);
    if (window == nullptr)
        return true;
    const auto scale = float (window->getPeer()->getPlatformScaleFactor()) * window->getDesktopScaleFactor();
    auto* met = window->getComponentAt (juce::Point (click.x, click.y).toFloat() / scale);
    if (met != nullptr && met->isCurrentlyBlockedByAnotherModalComponent())
        endPress();                                             // it would close the list that the first one has opened
    const Press press { click.button, juce::uint32 (click.time), { click.x_root, click.y_root }, met };
    const bool isMeant = counts (press, lastClick, juce::MouseEvent::getDoubleClickTimeout());
    if (isMeant)
        lastClick = press;
    else
        lastClick.met = nullptr;                                // the time stays: whoever clicks on and on means the next one
    if (! isMeant && opened != nullptr && opened->isShowing())
        giveKeysTo (*opened);                                   // the window manager gives them to what was clicked, before or after this
    opened = nullptr;
    return isMeant;
}

static bool counts (XKeyEvent& key)
{
    constexpr int together = 200;                               // practised people press two in 250 ms
    const auto symbol = XLookupKeysym (&key, 0);
    if (IsModifierKey (symbol))
        return true;
    if (symbol != XK_Return && symbol != XK_KP_Enter && symbol != XK_space && symbol != XK_Delete && symbol != XK_KP_Delete)
    {
        lastKey = {};
        return true;
    }
    auto* modal = juce::Component::getCurrentlyModalComponent();        // gets the keys of all windows
    const Press press { key.keycode, juce::uint32 (key.time), {}, modal != nullptr ? modal : componentOf (key.window) };
    if (press.key == lastKey.key && press.time - released < 20)
        lastKey.time = press.time;                              // it is held: let go and pressed at once, again and again
    const bool isMeant = counts (press, lastKey, together);
    lastKey = press;
    if (! isMeant)
        lastKey.met = nullptr;
    return isMeant;
}

// The framework goes by presses and releases alone, and a window manager keeps the release of a key that was for it: after Alt+Tab,
// Alt would be held until the mouse moves. Each event tells what is held.
static void noteModifiers (unsigned held)
{
    using Keys = juce::ModifierKeys;
    const int flags = ((held & ShiftMask) != 0 ? Keys::shiftModifier : 0) | ((held & ControlMask) != 0 ? Keys::ctrlModifier : 0)
                    | ((held & Mod1Mask) != 0 ? Keys::altModifier : 0);
    Keys::currentModifiers = Keys::currentModifiers.withOnlyMouseButtons().withFlags (flags);
}

void watchPresses()
{
    constexpr int pressEvent = 2, releaseEvent = 3;             // their names are macros that the framework takes away
    watchEvents ([] (XEvent& event)
    {
        const bool isWheel = event.type == ButtonPress && event.xbutton.button > Button3;
        if (event.type == pressEvent)
            keyed = Clock::now();
        else if (event.type == MotionNotify || isWheel)
            moved = Clock::now();
        else if (event.type == ButtonPress)
            clicked = Clock::now();
        if (event.type == pressEvent || event.type == releaseEvent)
            noteModifiers (event.xkey.state);
        if (event.type == releaseEvent && event.xkey.keycode == lastKey.key)
            released = juce::uint32 (event.xkey.time);
        if (auto* window = event.type == FocusIn ? componentOf (event.xfocus.window) : nullptr; numberOf (window) > numberOf (opened))
            opened = window;
        if (isWheel)
            lastClick = {};                                     // the wheel has brought something else there
        else if (event.type == ButtonPress)
            isPassedOver = ! counts (event.xbutton);
        else if (event.type == ButtonRelease)
            isPassedOver = false;
        if ((event.type == ButtonPress && isPassedOver) || (event.type == pressEvent && ! counts (event.xkey)))
            event.xany.window = None;
    });
}

}
