#include "frame/window/WindowManager.h"

#include <X11/Xatom.h>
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
    auto* display = XOpenDisplay (nullptr);

    if (display == nullptr)
        return;

    XEvent event {};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = XInternAtom (display, "_NET_WM_STATE", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = isMaximised ? 1 : 0;
    event.xclient.data.l[1] = long (XInternAtom (display, "_NET_WM_STATE_MAXIMIZED_HORZ", False));
    event.xclient.data.l[2] = long (XInternAtom (display, "_NET_WM_STATE_MAXIMIZED_VERT", False));
    event.xclient.data.l[3] = 1;                        // from the program, not from a pager
    XSendEvent (display, DefaultRootWindow (display), False, SubstructureRedirectMask | SubstructureNotifyMask, &event);
    XCloseDisplay (display);                            // waits until the server has it
}
