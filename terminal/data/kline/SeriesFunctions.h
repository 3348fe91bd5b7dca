#pragma once

// The arithmetic of the built-in indicators of the minute chart: series go in and a new one comes out. A value that is
// missing makes every result missing that would be worked out from it. Free functions without a state; any thread.

#include <cstdint>
#include <limits>
#include <vector>

using Series = std::vector<double>;

constexpr double noValue = std::numeric_limits<double>::lowest();

unsigned seriesFirstValid (const Series&);                               // its size: no value at all
Series seriesFill (size_t length, double value);

// Averages
Series seriesMa (const Series&, int period);                            // period 0: of everything so far
Series seriesEma (const Series&, int period);
Series seriesSma (const Series&, int period, int weight);
Series seriesRef (const Series&, int period);
Series seriesStd (const Series&, const Series& periods);                // of a sample
double seriesPopulationStd (const Series&);                             // of the whole series

// Sums and extremes of the last bars; period 0: of everything so far
Series seriesSum (const Series&, int period);
Series seriesCount (const Series&, int period);
Series seriesHhv (const Series&, int period);
Series seriesLlv (const Series&, int period);
Series seriesHhvBySeries (const Series&, const Series& periods);
Series seriesLlvBySeries (const Series&, const Series& periods);
Series seriesHhvBars (const Series&, const Series& periods);

Series seriesBarsSince (const Series&);                                  // the bar that holds counts as 1
Series seriesRunLength (const Series&);

// Value by value
Series seriesIf (const Series& condition, const Series& yes, const Series& no);
Series seriesNot (const Series&);
Series seriesCeil (const Series&);
Series seriesAbs (const Series&);
Series seriesMax (const Series&, double);
Series seriesTimeOfDay (const std::vector<std::int64_t>& times);         // seconds since midnight in the market

Series seriesGreater (const Series&, const Series&);
Series seriesGreaterEqual (const Series&, const Series&);
Series seriesLess (const Series&, const Series&);
Series seriesLessEqual (const Series&, const Series&);
Series seriesEqual (const Series&, const Series&);
Series seriesAnd (const Series&, const Series&);
Series seriesOr (const Series&, const Series&);
Series seriesGreaterConst (const Series&, double);
Series seriesGreaterEqualConst (const Series&, double);
Series seriesLessConst (const Series&, double);
Series seriesLessEqualConst (const Series&, double);
Series seriesEqualConst (const Series&, double);

Series seriesAdd (const Series&, const Series&);
Series seriesSub (const Series&, const Series&);
Series seriesDiv (const Series&, const Series&);
Series seriesAddConst (const Series&, double);
Series seriesMulConst (const Series&, double);
Series seriesDivConst (const Series&, double);
