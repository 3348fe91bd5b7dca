#pragma once

// Return curves of strategies and benchmarks, and how a part of them is chosen to be drawn. Days are days at UTC+8.

#include <array>
#include <limits>
#include <vector>

#include <juce_graphics/juce_graphics.h>

static constexpr double InvalidValue = -1000.0;                     // a missing value
inline bool isMissing (double value) { return value < -100.0; }

struct SeriesStyle
{
    juce::String name;                                              // empty: there is no such series
    juce::Colour colour;
};

struct DataPoint
{
    juce::int64 date = -1;                                          // seconds since 1970
    double value = InvalidValue;                                    // a fraction: 0.05 is 5 %
};

using DataSeries = std::vector<DataPoint>;                          // by ascending date
using SeriesSet = std::array<DataSeries, 3>;

struct CurvePoint
{
    double x = 0.0;
    double y = 0.0;                                                 // not a number: nothing to draw here
};

namespace returns {

juce::int64 dayOf (juce::int64 seconds);                            // whole days since 1970
juce::String dayText (juce::int64 seconds);                         // "2024-01-31", empty below 1
juce::String valueText (double value);                              // "1.23%", "--" for a missing one

int longest (const SeriesSet&);                                     // its index, the first of equals

// All start on the first day of the one that starts last; a series without that day is left out.
void align (SeriesSet&);

int findNearestDay (const DataSeries&, juce::int64 day, bool forward);      // -1: none on that side
void cutToDays (SeriesSet&, juce::int64 start, juce::int64 end);            // by the days of the longest
void zoom (SeriesSet&, int& divisor);                                       // keeps the latest part

struct Range { double max, min; };
Range symmetricRange (const SeriesSet&);                            // around zero; ±9 % without values

using DateLabel = std::pair<juce::int64, int>;                      // seconds, index in the series
std::vector<DateLabel> pickDateLabels (const DataSeries&, int count);

}
