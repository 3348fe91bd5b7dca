#pragma once

// What the program has saved: it writes a little later.

#include "sys/Files.h"
#include "sys/Writer.h"

namespace test {

inline void forgetSaved()
{
    sys::finishWriting();
    sys::fs::remove_all ("UserCustom");
}

}
