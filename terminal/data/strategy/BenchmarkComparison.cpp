/*
 * Sets a strategy's returns against the bars of an index. ComparedCurves turns both into curves
 * since the beginning and from day to day, then subtracts them on the calendar days they share;
 * both inputs must ascend for that. ComparedFigures boils the curves down to single numbers, where
 * NaN stands for a figure that can't be had.
 */
#include "data/strategy/BenchmarkComparison.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <limits>

#include "data/formula/BarTimes.h"

static constexpr double yearDays = 250.0, riskFreeReturn = 0.02, noFigure = std::numeric_limits<double>::quiet_NaN();

std::int64_t midnightOfDay (const std::string& date)
{
    bar_times::Date day;
    // The length test turns away 2024-1-5, which sscanf alone would read.
    if (date.size() < 10 || std::sscanf (date.c_str(), "%4d-%2d-%2d", &day.year, &day.month, &day.day) != 3)
        return 0;
    return bar_times::startOfDay (bar_times::dayOfDate (day));
}

static double changeOf (double from, double to)  { return from == 0 ? 0 : to / from - 1; }

ComparedCurves::ComparedCurves (const ReturnCurve& curve, const std::vector<v1::HisQuote>& bars, double benchmarkStart) : strategy (curve)
{
    using bar_times::dayOf;
    double before = 0;
    for (const auto& [time, yield] : strategy)
    {
        // Yields count from the beginning, so the day before is divided out: 0.10 followed by 0.21
        // is 1.21 / 1.10 - 1, again 0.10.
        strategyDaily.emplace_back (time, changeOf (1 + before, 1 + yield));
        before = yield;
    }

    const auto isFirstDay = [&] (const v1::HisQuote& bar) { return ! strategy.empty() && dayOf (bar.time) == dayOf (strategy.front().first); };
    const auto first = std::find_if (bars.begin(), bars.end(), isFirstDay);
    if (first != bars.end())
    {
        // When no bar comes before the first day, its own close is the start and that day's change
        // is 0.
        const auto start = benchmarkStart > 0 ? benchmarkStart : first == bars.begin() ? first->close : std::prev (first)->close;
        auto closeBefore = start;
        // closeBefore moves on only after both points are stored: from 3000, closes of 3030 and
        // 3060.3 give 0.01 and 0.0201 since the start, but 0.01 for each day.
        for (auto bar = first; bar != bars.end() && start > 0; closeBefore = bar++->close)
        {
            benchmark.emplace_back (bar->time, changeOf (start, bar->close));
            benchmarkDaily.emplace_back (bar->time, changeOf (closeBefore, bar->close));
        }
    }

    size_t day = 0;
    for (size_t i = 0; i < strategy.size(); ++i)
    {
        const auto time = strategy[i].first;
        // A strategy day without a bar gets no excess point, so excess can be shorter than
        // strategy.
        while (day < benchmark.size() && dayOf (benchmark[day].first) < dayOf (time))
            ++day;
        if (day == benchmark.size() || dayOf (benchmark[day].first) != dayOf (time))
            continue;
        excess.emplace_back (time, strategy[i].second - benchmark[day].second);
        excessDaily.emplace_back (time, strategyDaily[i].second - benchmarkDaily[day].second);
    }
}

//==============================================================================
static double meanOf (const ReturnCurve& curve)
{
    double sum = 0;
    for (const auto& point : curve)
        sum += point.second;
    return curve.empty() ? 0 : sum / double (curve.size());
}

// Of a curve with itself: its variance.
static double covarianceOf (const ReturnCurve& a, const ReturnCurve& b)
{
    // b must be at least as long as a. The sum is divided by the count itself, not by one less.
    const auto meanA = meanOf (a), meanB = meanOf (b);
    double sum = 0;
    for (size_t i = 0; i < a.size(); ++i)
        sum += (a[i].second - meanA) * (b[i].second - meanB);
    return a.empty() ? 0 : sum / double (a.size());
}

// 0.10 in 125 days gives 1.1 squared less 1, which is 0.21. days must not be 0; a benchmark curve
// exists only beside a strategy curve, so both calls keep to that.
static double annualised (double total, size_t days)  { return std::pow (1 + total, yearDays / double (days)) - 1; }
static double ratioOf (double a, double b)            { return b == 0 ? noFigure : a / b; }

ComparedFigures::ComparedFigures (const ComparedCurves& curves, double totalReturn, double annualisedReturn)
    : benchmark (noFigure), excess (noFigure), benchmarkAnnualised (noFigure), alpha (noFigure), beta (noFigure), informationRatio (noFigure)
{
    if (curves.benchmark.empty())
        return;

    benchmark = curves.benchmark.back().second;
    excess = totalReturn - benchmark;
    benchmarkAnnualised = annualised (benchmark, curves.benchmark.size());
    // Pairs are taken by position, so curves of unequal length leave beta NaN, and alpha with it.
    if (curves.strategyDaily.size() == curves.benchmarkDaily.size())
        beta = ratioOf (covarianceOf (curves.strategyDaily, curves.benchmarkDaily), covarianceOf (curves.benchmarkDaily, curves.benchmarkDaily));
    // With returns of 0.12 and 0.08 and a beta of 0.5: 0.10 - 0.06 * 0.5 = 0.07.
    alpha = annualisedReturn - riskFreeReturn - (benchmarkAnnualised - riskFreeReturn) * beta;
    informationRatio = ratioOf (annualised (excess, curves.strategy.size()), std::sqrt (covarianceOf (curves.excessDaily, curves.excessDaily) * yearDays));
}
