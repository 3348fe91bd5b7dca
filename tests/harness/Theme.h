#pragma once

// The program's own look for as long as the test runs: 0 dark, 1 light. Made before the first component.

#include "sys/Files.h"
#include "sys/Writer.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace test {

struct Theme
{
    explicit Theme (int index)
    {
        sys::userFolder ({});
        sys::finishWriting();
        sys::replaceFile (sys::programFile ("UserCustom/systemStyle.json"), "{\"systemStyle\":" + std::to_string (index) + "}");
        CLookAndFeelMgr::getInstance();
    }

    ~Theme()
    {
        QNBubble::deleteInstance();                             // it may still be there, and has no colours without a look
        CLookAndFeelMgr::deleteInstance();
        CImageMgr::deleteInstance();
    }
};

}
