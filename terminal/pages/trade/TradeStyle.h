#pragma once

// The trading pages are dark in every theme: their colours, and what several of them set up alike. Message thread.

#include "widgets/buttons/CHvButton.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

namespace trade {

inline const juce::Colour ground (0xff121417), line (0xff282828), outline (0xff363636), tableLine (0xff3d3d3d), caption (0xffabaeb0),
                          text (0xfff0f0f0), buy (0xfff04848), sell (palette::blue), gain (0xfff04848), loss (0xff22a875), blue (palette::blue),
                          warning (0xffff7700);

using Colours = std::initializer_list<std::pair<int, juce::Colour>>;

inline void setColours (juce::Component& component, Colours list)
{
    for (const auto& [id, colour] : list) component.setColour (id, colour);
}

void setUpLabel (juce::Label&, const juce::String& text, juce::Colour, float fontHeight = 18.0f);
void setUpEditor (juce::TextEditor&, float fontHeight);             // black, framed
void setUpBlueButton (CHvButton&, float fontHeight);

juce::String fixed (double value, int decimals = 2);                // "--" for a missing value
juce::String wholeNumber (double value);                            // without its fraction; "--" for a missing or negative one
juce::String shortened (const juce::String&, int most);             // what others wrote may be of any length

}
