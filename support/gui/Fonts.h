#pragma once

// The program's own faces, Chinese and Latin in one, and lines that break between Chinese characters. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

juce::Typeface::Ptr typefaceFor (const juce::Font&);                        // for every name that a font may carry
juce::AttributedString wrapChinese (const juce::AttributedString&, float width);

}
