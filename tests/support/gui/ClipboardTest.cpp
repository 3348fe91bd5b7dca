#include <gtest/gtest.h>

#include <juce_gui_basics/juce_gui_basics.h>

#include "sys/gui/Clipboard.h"

#include <X11/Xlib.h>                                           // last: its macros take usual names away

TEST (Clipboard, APasteIsWhatWasCopiedLastOrNothing)
{
    sys::gui::pasteOnlyWhatWasCopied();
    juce::SystemClipboard::copyTextToClipboard ("600000");
    EXPECT_EQ (juce::SystemClipboard::getTextFromClipboard(), "600000");

    auto* other = XOpenDisplay (nullptr);                       // copies a code, and is too busy to hand it over
    const auto clipboard = XInternAtom (other, "CLIPBOARD", False);
    XSetSelectionOwner (other, clipboard, XCreateSimpleWindow (other, DefaultRootWindow (other), 0, 0, 1, 1, 0, 0, 0), CurrentTime);
    XSync (other, False);
    EXPECT_EQ (juce::SystemClipboard::getTextFromClipboard(), "");
    XCloseDisplay (other);
}
