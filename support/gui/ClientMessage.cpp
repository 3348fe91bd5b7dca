#include "sys/gui/ClientMessage.h"

#include <X11/Xlib.h>

#include <algorithm>
#include <iterator>

namespace sys::gui {

void sendClientMessage (Receiver receiver, unsigned long window, const char* type, const std::vector<std::variant<long, const char*>>& words)
{
    auto* display = XOpenDisplay (nullptr);
    if (display == nullptr)
        return;

    XEvent event {};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = XInternAtom (display, type, False);
    event.xclient.format = 32;
    for (std::size_t i = 0; i < std::min (words.size(), std::size (event.xclient.data.l)); ++i)
    {
        const auto* name = std::get_if<const char*> (&words[i]);
        event.xclient.data.l[i] = name != nullptr ? long (XInternAtom (display, *name, False)) : std::get<long> (words[i]);
    }

    const bool toManager = receiver == Receiver::windowManager;
    XSendEvent (display, toManager ? DefaultRootWindow (display) : window, False,
                toManager ? SubstructureRedirectMask | SubstructureNotifyMask : NoEventMask, &event);
    XCloseDisplay (display);
}

}
