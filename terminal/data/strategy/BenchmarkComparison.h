#pragma once

// A strategy's returns beside those of an index: the curves of both, and the figures that need both. Any thread.

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "mdlink/records.h"

using ReturnCurve = std::vector<std::pair<std::int64_t, double>>;   // seconds since 1970, fraction; ascending

std::int64_t midnightOfDay (const std::string& date);               // "2024-01-05", whatever follows; 0 for anything else

struct ComparedCurves
{
    // The index begins on the strategy's first day, at the price that is told or else at the close before. Without a bar of that day
    // it has no curve.
    ComparedCurves (const ReturnCurve& strategy, const std::vector<v1::HisQuote>& benchmarkBars, double benchmarkStart = 0);

    ReturnCurve strategy, benchmark, excess;                        // since the beginning
    ReturnCurve strategyDaily, benchmarkDaily, excessDaily;         // from one day to the next
};

struct ComparedFigures                                              // not a number: there is none
{
    ComparedFigures (const ComparedCurves&, double totalReturn, double annualisedReturn);

    double benchmark, excess, benchmarkAnnualised, alpha, beta, informationRatio;
};
