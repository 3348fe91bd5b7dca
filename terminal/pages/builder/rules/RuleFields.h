#pragma once

// The fields and boxes of the rule pages, black in every theme.

#include "pages/builder/BuilderStyle.h"

namespace builder {

inline const juce::Colour warning (0xfff04848);

void setField (juce::TextEditor&, const juce::String& text, int longest, int leftIndent);
void setBox (juce::ComboBox&);

}
