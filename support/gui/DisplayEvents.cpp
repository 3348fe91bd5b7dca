#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/DisplayEvents.h"

#include <utility>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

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
        const int result = frameworksNextEvent (display, event);
        for (auto& tell : watchers)
            tell (*event);
        return result;
    });
}

}
