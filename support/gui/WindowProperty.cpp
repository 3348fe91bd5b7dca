// Reads and writes lists of numbers that X11 windows carry as properties, over the display
// connection that JUCE keeps. Names are turned into atoms first; reading and writing hold JUCE's X
// lock while they talk to the display. The define has to stand before the JUCE header, which
// brings in the X11 declarations only when it is set.
#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/WindowProperty.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

std::vector<long> readProperty (unsigned long window, const char* name, unsigned long type)
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    if (display == nullptr)
        return {};
    const juce::XWindowSystemUtilities::ScopedXLock lock;
    // Takes at most 1024 values from the start and leaves the property on the window.
    const juce::XWindowSystemUtilities::GetXProperty found (display, window != 0 ? window : DefaultRootWindow (display),
                                                            XInternAtom (display, name, False), 0, 1024, false, type);
    const auto* values = reinterpret_cast<const long*> (found.data);                // Xlib widens them
    // Xlib hands 32-bit items over as longs, so the item count is also the count of longs; another
    // format gives an empty list.
    return found.success && found.actualFormat == 32 ? std::vector<long> (values, values + found.numItems) : std::vector<long>();
}

void writeProperty (unsigned long window, const char* name, unsigned long type, const std::vector<long>& values)
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    const juce::XWindowSystemUtilities::ScopedXLock lock;
    // The length counts values, not bytes, and what stood under the name is replaced.
    XChangeProperty (display, window, XInternAtom (display, name, False), type, 32, PropModeReplace,
                     reinterpret_cast<const unsigned char*> (values.data()), int (values.size()));
}

long nameOf (const char* text)
{
    return long (XInternAtom (juce::XWindowSystem::getInstance()->getDisplay(), text, False));
}

}
