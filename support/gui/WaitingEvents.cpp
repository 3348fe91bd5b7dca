#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/WaitingEvents.h"

#include <juce_gui_basics/juce_gui_basics.h>
#include <juce_events/native/juce_linux_EventLoopInternal.h>

namespace sys::gui {
namespace {

struct WaitingEvents : juce::Timer, juce::DeletedAtShutdown
{
    WaitingEvents()  { startTimer (10); }

    void timerCallback() override
    {
        auto* display = juce::XWindowSystem::getInstance()->getDisplay();
        if (display != nullptr && XEventsQueued (display, QueuedAlready) > 0)     // asks nobody: it only looks at what was read
            juce::LinuxEventLoopInternal::invokeEventLoopCallbackForFd (XConnectionNumber (display));
    }
};

}

void takeWaitingEvents()
{
    new WaitingEvents;
}

}
