#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/WindowManager.h"

#include <map>
#include <set>

#include <X11/Xatom.h>

#include "sys/gui/ClientMessage.h"
#include "sys/gui/Display.h"
#include "sys/gui/DisplayEvents.h"
#include "sys/gui/HeldKeys.h"
#include "sys/gui/WindowProperty.h"

namespace sys::gui {

static constexpr const char *stateProperty = "_NET_WM_STATE", *wide = "_NET_WM_STATE_MAXIMIZED_HORZ", *high = "_NET_WM_STATE_MAXIMIZED_VERT";

juce::Component* componentOf (::Window handle)
{
    for (int i = juce::ComponentPeer::getNumPeers(); --i >= 0;)
        if (auto* peer = juce::ComponentPeer::getPeer (i); (::Window) peer->getNativeHandle() == handle)
            return &peer->getComponent();
    return nullptr;
}

static juce::ResizableWindow* windowOf (::Window handle)        { return dynamic_cast<juce::ResizableWindow*> (componentOf (handle)); }

static bool contains (const std::vector<long>& names, const char* name)
{
    return std::find (names.begin(), names.end(), nameOf (name)) != names.end();
}

// Some show all windows side by side and maximise none. One that has gone leaves its name behind.
static bool canManagerMaximise()
{
    static constexpr auto check = "_NET_SUPPORTING_WM_CHECK";
    const auto manager = readProperty (0, check);
    return ! manager.empty() && readProperty ((::Window) manager[0], check) == manager && contains (readProperty (0, "_NET_SUPPORTED"), high);
}

// The place of a maximised window is the manager's: some take a request to cover the screen, which the framework repeats when it
// paints for the first time, for a film that plays on all of it.
static std::set<::Window> placedByOthers;

void leavePlaceToOthers (unsigned long window)              { placedByOthers.insert (window); }

//==============================================================================
// The framework gives a name in the wrong encoding.
static void nameProgram (XClassHint& hint)
{
    static const auto program = juce::File::getSpecialLocation (juce::File::currentExecutableFile).getFileName();
    hint.res_name = hint.res_class = const_cast<char*> (program.toRawUTF8());
}

static juce::Rectangle<int> scaled (juce::Rectangle<int> area)
{
    return (area.toDouble() * juce::Desktop::getInstance().getGlobalScaleFactor()).toNearestInt();
}

static void nameRestoredPlace (const juce::ResizableWindow& window, XSizeHints& hints)
{
    const auto place = juce::Desktop::getInstance().getDisplays().logicalToPhysical (scaled (window.getPeer()->getNonFullScreenBounds()));
    hints.x = place.getX();
    hints.y = place.getY();
    hints.width = place.getWidth();
    hints.height = place.getHeight();
}

// What does not fit on the screen, or just fills it, some managers refuse to maximise.
static void limitSize (const juce::ResizableWindow& window, XSizeHints& hints)
{
    const auto* buttons = dynamic_cast<const juce::DocumentWindow*> (&window);
    const bool hasFixedSize = ! window.isResizable() && (buttons == nullptr || buttons->getMaximiseButton() == nullptr);
    hints.flags &= ~(PMinSize | PMaxSize);
    if (hasFixedSize && (hints.flags & USSize) != 0)
    {
        hints.flags |= PMinSize | PMaxSize;
        hints.min_width = hints.max_width = hints.width;
        hints.min_height = hints.max_height = hints.height;
    }
    else if (const auto* limits = const_cast<juce::ResizableWindow&> (window).getConstrainer(); limits != nullptr && window.isResizable())
    {
        const auto scale = window.getPeer()->getPlatformScaleFactor() * juce::Desktop::getInstance().getGlobalScaleFactor();
        hints.flags |= PMinSize;
        hints.min_width = int (scale * limits->getMinimumWidth());
        hints.min_height = int (scale * limits->getMinimumHeight());
        for (const auto& screen : juce::Desktop::getInstance().getDisplays().displays)      // the manager may take it to any
        {
            hints.min_width = juce::jmin (hints.min_width, int (scale * (screen.userArea.getWidth() - 1)));
            hints.min_height = juce::jmin (hints.min_height, int (scale * (screen.userArea.getHeight() - 1)));
        }
    }
}

static void nameSizes (const juce::ResizableWindow& window)
{
    XSizeHints hints {};
    hints.flags = USSize | USPosition;
    nameRestoredPlace (window, hints);
    juce::X11Symbols::getInstance()->xSetWMNormalHints (juce::XWindowSystem::getInstance()->getDisplay(), (::Window) window.getWindowHandle(), &hints);
}

//==============================================================================
static bool isMaximisedNow (::Window handle)
{
    const auto states = readProperty (handle, stateProperty, XA_ATOM);
    return contains (states, wide) && contains (states, high);
}

static bool isInSight (juce::Rectangle<int> window, bool whole)
{
    constexpr int titleHeight = 28, enoughToDrag = 100;
    const auto& displays = juce::Desktop::getInstance().getDisplays();
    if (whole)
        return displays.getRectangleList (true).containsRectangle (window);
    int width = 0;
    for (const auto& screen : displays.displays)
        if (const auto part = window.withHeight (titleHeight).getIntersection (screen.userArea); part.getHeight() >= titleHeight / 2)
            width += part.getWidth();
    return width >= juce::jmin (enoughToDrag, window.getWidth());
}

// Where a screen was, some managers leave no more than a corner of it, or put it back there later. Whoever moves it himself knows
// where it is.
static void bringIntoSight (juce::ResizableWindow& window, bool whole)
{
    const auto place = window.getScreenBounds();
    if (! isInSight (place, whole) && ! window.isFullScreen() && ! isMaximisedNow ((::Window) window.getWindowHandle())
        && ! juce::ModifierKeys::getCurrentModifiersRealtime().isAnyMouseButtonDown())
    {
        const auto fitting = place.constrainedWithin (displayArea (&window));
        window.setBounds (window.isResizable() ? fitting : place.withPosition (fitting.getPosition()));     // a question is to be read whole
    }
}

// Until the manager has told where the restored window stands, the framework would ask for the large size again when it paints. A
// manager that found the window maximised, when it started or when the window came, may know no other size of it. Full width or
// height alone is the user's wish.
static void leaveLargeSize (juce::ResizableWindow& window, juce::Rectangle<int> restored)
{
    constexpr int enoughForTheManager = 300;
    juce::Timer::callAfterDelay (enoughForTheManager, [restored, width = window.getWidth(), window = juce::Component::SafePointer (&window)]
    {
        if (window == nullptr || window->isFullScreen())
            return;
        const auto handle = (::Window) window->getWindowHandle();
        placedByOthers.erase (handle);
        nameSizes (*window);
        const auto states = readProperty (handle, stateProperty, XA_ATOM);
        if (window->getWidth() == width && width > restored.getWidth() && ! contains (states, wide) && ! contains (states, high))
            window->setBounds (restored);
        bringIntoSight (*window, true);
    });
}

// The framework takes only a window that it has made large itself for maximised.
static void noteMaximised (juce::ResizableWindow& window, bool isMaximised)
{
    auto* peer = window.getPeer();
    if (peer == nullptr || ! (isMaximised || peer->isFullScreen()))
        return;
    const auto handle = (::Window) peer->getNativeHandle();
    leavePlaceToOthers (handle);
    if (peer->isFullScreen() == isMaximised)
        return;
    const auto restored = peer->getNonFullScreenBounds();
    peer->setBounds (peer->getBounds(), isMaximised);
    if (! isMaximised)
        leaveLargeSize (window, restored);
    static_cast<juce::Component&> (window).resized();
}

static void followState (::Window handle, bool isMaximisable)
{
    auto* window = windowOf (handle);
    if (window == nullptr)
        return;
    if (isMaximisable && canManagerMaximise())
        noteMaximised (*window, isMaximisedNow (handle));
    window->minimisationStateChanged (window->isMinimised());   // the framework's own way would end a question as unanswered
}

// The framework asks with every change of a component whether its window is minimised, and waits for the answer: over a slow line
// nothing else would be done. The manager tells when that changes.
static std::map<::Window, long> minimisedStates;
static juce::X11Symbols::XGetWindowProperty frameworksProperty = nullptr;

static int readForFramework (::Display* d, ::Window w, Atom name, long offset, long length, Bool isDeleted, Atom wanted, Atom* type, int* format,
                             unsigned long* count, unsigned long* rest, unsigned char** data)
{
    const auto* window = name == juce::XWindowSystem::getInstance()->getAtoms().state ? windowOf (w) : nullptr;
    if (window == nullptr)
        return frameworksProperty (d, w, name, offset, length, isDeleted, wanted, type, format, count, rest, data);

    auto known = minimisedStates.find (w);
    if (known == minimisedStates.end())
    {
        const int result = frameworksProperty (d, w, name, offset, length, isDeleted, wanted, type, format, count, rest, data);
        const bool isThere = result == Success && *format == 32 && *count > 0;
        known = minimisedStates.emplace (w, isThere ? *reinterpret_cast<long*> (*data) : long (WithdrawnState)).first;
        if (*data != nullptr)
            XFree (*data);
    }
    // A question that goes down with its window would pass for answered.
    const long state = window->isCurrentlyModal (false) ? long (NormalState) : known->second;
    *type = name;
    *format = 32;
    *count = 1;
    *rest = 0;
    *data = static_cast<unsigned char*> (std::malloc (sizeof (state)));
    std::memcpy (*data, &state, sizeof (state));
    return Success;
}

// It closes when the frame around its window moves: only then the framework need ask, with every window that moves, whose frame it is.
static bool isMenuOpen()
{
    const auto* open = juce::Component::getCurrentlyModalComponent();
    const auto* peer = open != nullptr ? open->getPeer() : nullptr;
    return peer != nullptr && (peer->getStyleFlags() & juce::ComponentPeer::windowIsTemporary) != 0;
}

// A busy manager gets round to a new size late. Meanwhile the framework would read the one before it, and ask for that again when it
// paints: a window that nobody sees yet is placed without him.
static void setManaged (::Display* display, ::Window window, bool isManaged)
{
    XSetWindowAttributes attributes {};
    attributes.override_redirect = ! isManaged;
    XChangeWindowAttributes (display, window, CWOverrideRedirect, &attributes);
}

void followWindowManager()
{
    static juce::X11Symbols::XSetClassHint frameworksClass = nullptr;
    static juce::X11Symbols::XSetWMNormalHints frameworksHints = nullptr;
    static juce::X11Symbols::XMoveResizeWindow frameworksMove = nullptr;
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    if (display == nullptr || frameworksClass != nullptr)
        return;

    auto& x = *juce::X11Symbols::getInstance();
    frameworksClass = std::exchange (x.xSetClassHint, [] (::Display* d, ::Window w, XClassHint* hint)
    {
        nameProgram (*hint);
        frameworksClass (d, w, hint);
    });
    frameworksHints = std::exchange (x.xSetWMNormalHints, [] (::Display* d, ::Window w, XSizeHints* hints)
    {
        const bool isPlaced = placedByOthers.count (w) != 0;
        if (const auto* window = windowOf (w))
        {
            if (isPlaced)
                nameRestoredPlace (*window, *hints);
            limitSize (*window, *hints);
            if (isPlaced)
                hints->min_height = 0;                          // the next screen may be a low one, with a bar of the desktop's on it
        }
        else if (isPlaced && hints->flags != PMinSize)          // a tray goes by the smallest size alone
            return;
        frameworksHints (d, w, hints);
    });
    frameworksMove = std::exchange (x.xMoveResizeWindow, [] (::Display* d, ::Window w, int left, int top, unsigned width, unsigned height)
    {
        if (placedByOthers.count (w) != 0)
            return;
        const auto* window = dynamic_cast<juce::TopLevelWindow*> (componentOf (w));     // menus and tips have no manager at all
        const bool isHidden = window != nullptr && ! window->isVisible();
        if (isHidden)
            setManaged (d, w, false);
        frameworksMove (d, w, left, top, width, height);
        if (isHidden)
            setManaged (d, w, true);
    });

    frameworksProperty = std::exchange (x.xGetWindowProperty, &readForFramework);
    watchOwners();

    const auto states = Atom (nameOf (stateProperty)), icon = Atom (nameOf ("WM_STATE"));
    watchEvents ([=, root = DefaultRootWindow (display)] (XEvent& event)
    {
        if (event.type == ConfigureNotify && event.xconfigure.event == root && ! isMenuOpen())
            event.xany.window = None;
        if (event.type == PropertyNotify && event.xproperty.atom == icon)
            minimisedStates.erase (event.xproperty.window);
        if (event.type == DestroyNotify)
        {
            minimisedStates.erase (event.xdestroywindow.window);
            placedByOthers.erase (event.xdestroywindow.window);
        }
        if (event.type == ConfigureNotify && event.xconfigure.event == event.xconfigure.window)
            juce::MessageManager::callAsync ([handle = event.xconfigure.window]
            {
                if (auto* window = windowOf (handle))
                    bringIntoSight (*window, false);
            });
        if (event.type == PropertyNotify && (event.xproperty.atom == states || event.xproperty.atom == icon))
            juce::MessageManager::callAsync ([window = event.xproperty.window, isMaximisable = event.xproperty.atom == states]
            {
                followState (window, isMaximisable);
            });
    });
}

void fitScreens (bool areNew)
{
    for (int i = juce::ComponentPeer::getNumPeers(); --i >= 0;)
    {
        auto* peer = juce::ComponentPeer::getPeer (i);
        auto* window = dynamic_cast<juce::ResizableWindow*> (&peer->getComponent());
        if (window == nullptr)
            continue;
        if (window->isResizable())
            nameSizes (*window);
        if (peer->isFullScreen() && ! canManagerMaximise())
        {
            placedByOthers.erase ((::Window) peer->getNativeHandle());
            peer->setBounds (scaled (displayArea (window)), true);
        }
        bringIntoSight (*window, areNew);
    }
}

void setMaximised (juce::ResizableWindow& window, bool wanted)
{
    constexpr long fromProgram = 1;                             // not from a pager
    const auto handle = (unsigned long) window.getWindowHandle();
    if (! canManagerMaximise())
    {
        placedByOthers.erase (handle);                          // the manager has gone
        const auto restored = window.getPeer()->getNonFullScreenBounds();
        window.setFullScreen (wanted);
        if (! wanted)
            window.setBounds (restored);
        return;
    }
    if (window.isVisible())
        return sendClientMessage (Receiver::windowManager, handle, stateProperty, { long (wanted), wide, high, fromProgram });

    auto states = readProperty (handle, stateProperty, XA_ATOM);            // it will read them when the window is shown
    for (const auto state : { nameOf (wide), nameOf (high) })
        if (const auto found = std::find (states.begin(), states.end(), state); wanted && found == states.end())
            states.push_back (state);
        else if (! wanted && found != states.end())
            states.erase (found);
    writeProperty (handle, stateProperty, XA_ATOM, states);
    noteMaximised (window, wanted);
}

}
