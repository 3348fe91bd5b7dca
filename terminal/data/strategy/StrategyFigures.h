#pragma once

// Figures of strategies as the user reads them. Colours are 0xaarrggbb: red has gained, green has lost. Any thread.

#include <cstdint>

#include <juce_core/juce_core.h>

constexpr std::uint32_t risingFigure = 0xfff04848, fallingFigure = 0xff22a875, plainFigure = 0xfff0f0f0;

std::uint32_t riseFallColour (double value);                    // plain for nothing, and for next to nothing

// False for what the services send when they know nothing: infinite, not a number, or one of their marks.
bool hasFigure (double value);

// Of an answer's field: not a number for one that is missing or holds anything else.
double figureOf (const juce::var&);
juce::String figureText (const juce::var&);                     // as it stands there; empty for no number

// "12.34%", "1,234,567.89", "12.34"; "--" for a missing figure. A share of 0.1234 is made a percentage by the caller.
juce::String formatStrategyValue (double value, bool percent, bool grouped, int decimals = 2);
