#include "sys/DisplayLoss.h"

#include <X11/Xlib.h>

#include <cstdlib>
#include <utility>

#include "sys/Writer.h"

namespace sys {

static void (*saveAll)() = nullptr;

void onDisplayLost (void (*save)())
{
    saveAll = save;
    XSetIOErrorHandler ([] (Display*)
    {
        if (auto* once = std::exchange (saveAll, nullptr))
            once();
        finishWriting();
        std::_Exit (1);                     // the library would end the program too, and take it apart under its threads
        return 0;
    });
}

}
