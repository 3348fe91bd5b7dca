#pragma once

#include <vector>

namespace sys::gui {

// The numbers that a window carries under that name; window 0 is the desktop's own. Type 0: any. Message thread.
std::vector<long> readProperty (unsigned long window, const char* name, unsigned long type = 0);

// Both need a display. Message thread.
void writeProperty (unsigned long window, const char* name, unsigned long type, const std::vector<long>& values);
long nameOf (const char*);                              // the display's number for it

}
