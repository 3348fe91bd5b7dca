#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/DisplayEvents.h"

#include <utility>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

namespace juce { ComponentPeer* getPeerFor (::Window); }

namespace sys::gui {

static std::vector<std::function<void (XEvent&)>> watchers;
static juce::X11Symbols::XNextEvent frameworksNextEvent = nullptr;

void watchEvents (std::function<void (XEvent&)> watcher)
{
    watchers.push_back (std::move (watcher));
    if (frameworksNextEvent != nullptr)
        return;

    juce::XWindowSystem::getInstance();                         // it fills in what is replaced here
    frameworksNextEvent = std::exchange (juce::X11Symbols::getInstance()->xNextEvent, [] (::Display* display, XEvent* event)
    {
        constexpr int pressEvent = 2, releaseEvent = 3;         // their names are macros that the framework takes away
        const int result = frameworksNextEvent (display, event);
        const bool isKey = event->type == pressEvent || event->type == releaseEvent;

        // Beside a web page the framework lets a window's keys come to a helper window, which nobody but it knows.
        if (auto* peer = isKey ? juce::getPeerFor (event->xkey.window) : nullptr)
            event->xkey.window = (::Window) peer->getNativeHandle();
        for (auto& tell : watchers)
            tell (*event);
        return result;
    });
}

}
