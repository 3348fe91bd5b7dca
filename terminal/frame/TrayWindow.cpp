#include "frame/TrayWindow.h"

#include <X11/Xlib.h>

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
