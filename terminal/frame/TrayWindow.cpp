#include "frame/TrayWindow.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>

bool isInTray (unsigned long window)
{
    auto* display = XOpenDisplay (nullptr);             // a connection of its own: the framework's is not ours to use

    if (display == nullptr)
        return false;

    Window root = 0, parent = 0, *children = nullptr;
    unsigned count = 0;
    const bool known = XQueryTree (display, window, &root, &parent, &children, &count) != 0;

    if (children != nullptr)
        XFree (children);

    XCloseDisplay (display);
    return known && parent != root;
}

void askForTraySize (unsigned long window, int size)
{
    auto* display = XOpenDisplay (nullptr);

    if (display == nullptr)
        return;

    if (auto* hints = XAllocSizeHints())
    {
        hints->flags = PMinSize | PBaseSize;
        hints->min_width = hints->min_height = hints->base_width = hints->base_height = size;
        XSetWMNormalHints (display, window, hints);
        XFree (hints);
    }

    XCloseDisplay (display);
}
