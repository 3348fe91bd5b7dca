#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/HeldKeys.h"

#include <juce_gui_basics/juce_gui_basics.h>

#include <X11/keysym.h>

namespace sys::gui {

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
