#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/Tray.h"

#include <juce_gui_basics/juce_gui_basics.h>

#include "sys/gui/DisplayEvents.h"
#include "sys/gui/WindowManager.h"
#include "sys/gui/WindowProperty.h"

namespace sys::gui {

void watchTray (unsigned long icon, std::function<void (TrayNews)> tell)
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    if (display == nullptr)
        return;

    leavePlaceToOthers (icon);
    const auto root = DefaultRootWindow (display);
    const long tray = nameOf (("_NET_SYSTEM_TRAY_S" + std::to_string (DefaultScreen (display))).c_str());
    const auto starts = Atom (nameOf ("MANAGER"));
    XWindowAttributes watched;
    XGetWindowAttributes (display, root, &watched);
    XSelectInput (display, root, watched.your_event_mask | StructureNotifyMask);
    watchEvents ([=] (const XEvent& event)
    {
        if (event.type == ClientMessage && event.xclient.message_type == starts && event.xclient.data.l[1] == tray)
            juce::MessageManager::callAsync ([tell] { tell (TrayNews::started); });
        else if (event.type == ReparentNotify && event.xreparent.window == icon)
            juce::MessageManager::callAsync ([tell, isTaken = event.xreparent.parent != root] { tell (isTaken ? TrayNews::hasIcon : TrayNews::lostIcon); });
    });
}

}
