#pragma once

// The program's colours by name, for findColour and setColour: g.setColour (findColour (colours::rise)).

#include <juce_gui_basics/juce_gui_basics.h>

namespace colours {

enum Id : int
{
#define COLOUR(name, id, base, dark, light) name = int (id),
#include "widgets/looks/ColourTable.inc"
#undef COLOUR
};

enum class Theme { base, dark, light };
void apply (juce::LookAndFeel&, Theme);         // the program's own and those of the framework

}
