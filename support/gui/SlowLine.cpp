#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/SlowLine.h"

#include <chrono>
#include <iterator>
#include <map>
#include <utility>

#include <juce_gui_basics/juce_gui_basics.h>

#include "sys/gui/DisplayEvents.h"
#include "sys/gui/Presses.h"

namespace sys::gui {

// The library keeps the numbers of names, but only of those that exist: two of them are long forgotten, and asked for with each window.
static void learnNames (::Display* display)
{
    static const char* names[] = {
        "KWM_WIN_DECORATION", "MANAGER", "_GTK_WORKAREAS_D0", "_KDE_NET_WM_SYSTEM_TRAY_WINDOW_FOR", "_KDE_NET_WM_WINDOW_TYPE_OVERRIDE",
        "_MOTIF_WM_HINTS", "_NET_FRAME_EXTENTS", "_NET_SUPPORTED", "_NET_SUPPORTING_WM_CHECK", "_NET_WM_STATE_ABOVE",
        "_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT", "_NET_WM_STATE_SKIP_TASKBAR", "_NET_WM_WINDOW_TYPE_COMBO",
        "_NET_WM_WINDOW_TYPE_NORMAL", "_NET_WORKAREA", "_WIN_HINTS" };
    Atom numbers[std::size (names)];
    XInternAtoms (display, const_cast<char**> (names), int (std::size (names)), False, numbers);
}

// Where the mouse is. An answer holds for as long as it took to come: nearby no time at all.
struct MouseAnswer
{
    using Clock = std::chrono::steady_clock;
    ::Window asked = None, root = None, child = None;
    int rootX = 0, rootY = 0, x = 0, y = 0;
    unsigned buttons = 0;
    Bool result = False;
    Clock::time_point until;
};

static MouseAnswer last;
static juce::X11Symbols::XQueryPointer frameworksPointer = nullptr;

static Bool findMouse (::Display* display, ::Window window, ::Window* root, ::Window* child, int* rootX, int* rootY, int* x, int* y, unsigned* buttons)
{
    if (const auto now = MouseAnswer::Clock::now(); last.asked != window || now >= last.until)
    {
        last.result = frameworksPointer (display, window, &last.root, &last.child, &last.rootX, &last.rootY, &last.x, &last.y, &last.buttons);
        last.asked = window;
        const auto answered = MouseAnswer::Clock::now();
        last.until = answered + (answered - now);
    }
    *root = last.root;
    *child = last.child;
    *rootX = last.rootX;
    *rootY = last.rootY;
    *x = last.x;
    *y = last.y;
    *buttons = isPressPassedOver() ? 0 : last.buttons;
    return last.result;
}

// The framework asks for a new one with every window, menu and tip, and gives none back.
static juce::X11Symbols::XCreateColormap frameworksColormap = nullptr;

static Colormap shareColormap (::Display* display, ::Window root, Visual* visual, int entries)
{
    static std::map<Visual*, Colormap> made;
    auto& colormap = made[visual];
    if (colormap == None)
        colormap = frameworksColormap (display, root, visual, entries);
    return colormap;
}

void askLess()
{
    if (auto* display = juce::XWindowSystem::getInstance()->getDisplay(); display != nullptr && frameworksPointer == nullptr)
    {
        learnNames (display);
        auto& x = *juce::X11Symbols::getInstance();
        frameworksPointer = std::exchange (x.xQueryPointer, &findMouse);
        frameworksColormap = std::exchange (x.xCreateColormap, &shareColormap);
        watchEvents ([] (const XEvent& event)
        {
            if (event.type == ButtonPress || event.type == ButtonRelease)
                last.until = {};
        });
    }
}

}
