#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/Clipboard.h"

#include <utility>

#include <X11/Xatom.h>

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

void pasteOnlyWhatWasCopied()
{
    static juce::X11Symbols::XGetSelectionOwner frameworksOwner = nullptr;
    juce::XWindowSystem::getInstance();                         // it fills in what is replaced here
    if (frameworksOwner == nullptr)
        frameworksOwner = std::exchange (juce::X11Symbols::getInstance()->xGetSelectionOwner, [] (::Display* display, Atom selection) -> ::Window
        {
            return selection == XA_PRIMARY ? None : frameworksOwner (display, selection);
        });
}

}
