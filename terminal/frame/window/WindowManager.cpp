#include "frame/window/WindowManager.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>

#include "sys/gui/ClientMessage.h"

bool isInTray (unsigned long window)
{
    auto* display = XOpenDisplay (nullptr);             // a connection of its own: the framework's is not ours to use

    if (display == nullptr)
        return false;

    Window root = 0, parent = 0, *children = nullptr;
    unsigned count = 0;
    XWindowAttributes shown {};
    const bool known = XQueryTree (display, window, &root, &parent, &children, &count) != 0
                    && XGetWindowAttributes (display, window, &shown) != 0;

    if (children != nullptr)
        XFree (children);

    XCloseDisplay (display);
    return known && parent != root && shown.width > 1;
}

void startMaximised (unsigned long window)
{
    auto* display = XOpenDisplay (nullptr);

    if (display == nullptr)
        return;

    const Atom states[] { XInternAtom (display, "_NET_WM_STATE_MAXIMIZED_HORZ", False),
                          XInternAtom (display, "_NET_WM_STATE_MAXIMIZED_VERT", False) };
    XChangeProperty (display, window, XInternAtom (display, "_NET_WM_STATE", False), XA_ATOM, 32, PropModeAppend,
                     reinterpret_cast<const unsigned char*> (states), 2);
    XCloseDisplay (display);                            // waits until the server has it
}

void tellMaximised (unsigned long window, bool isMaximised)
{
    constexpr long fromProgram = 1;                     // not from a pager
    sys::gui::sendClientMessage (sys::gui::Receiver::windowManager, window, "_NET_WM_STATE",
                                 { long (isMaximised), "_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT", fromProgram });
}
