#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>

#include "data/formula/BarTimes.h"
#include "sys/Clock.h"

// Date and time of the bars, of now, and the conversions between the language's numbers for them.

namespace formula_functions {

using Series = FormulaCall::Series;
using namespace bar_times;

namespace {

template <typename Function>
void ofTimes (FormulaCall& call, Function function)
{
    double* out = call.output();
    const auto& times = call.getBars().time;
    for (int i = 0; i < call.bars; ++i)
        out[i] = double (function (times[size_t (i)]));
    call.give (0);
}

Date dateOf (std::int64_t time)          { return dateOfDay (dayOf (time)); }
int clockOf (std::int64_t time)          { return timeNumber (secondOfDay (time)); }

// The language's numbers are whole; what is read from a series may be a little off.
template <typename Function>
void convert (FormulaCall& call, Function function)
{
    if (call.isNumber (0))
        return call.giveNumber (double (function (std::int64_t (wholeNumber (std::round (call.number (0)))))));
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    double* out = call.output();
    for (int i = x.first; i < call.bars; ++i)
        out[i] = double (function (std::int64_t (wholeNumber (x[i] + 0.3))));
    call.give (x.first);
}

}

void barDay (FormulaCall& call)          { ofTimes (call, [] (std::int64_t t) { return dateOf (t).day; }); }
void barMonth (FormulaCall& call)        { ofTimes (call, [] (std::int64_t t) { return dateOf (t).month; }); }
void barYear (FormulaCall& call)         { ofTimes (call, [] (std::int64_t t) { return dateOf (t).year; }); }
void barDate (FormulaCall& call)         { ofTimes (call, [] (std::int64_t t) { return dateNumber (dateOf (t)); }); }
void barWeekday (FormulaCall& call)      { ofTimes (call, [] (std::int64_t t) { return (dayOf (t) % 7 + 11) % 7; }); }    // 1970 began on a Thursday
void barHour (FormulaCall& call)         { ofTimes (call, [] (std::int64_t t) { return secondOfDay (t) / 3600; }); }
void barDays (FormulaCall& call)         { ofTimes (call, [] (std::int64_t t) { return dayOf (t); }); }
void barSeconds (FormulaCall& call)      { ofTimes (call, [] (std::int64_t t) { return secondOfDay (t); }); }

// Bars of a day or more have no time of their own.
void barMinute (FormulaCall& call)
{
    const bool within = call.getData().getPeriod() < dayPeriod;
    ofTimes (call, [within] (std::int64_t t) { return within ? secondOfDay (t) / 60 % 60 : 0; });
}

void barTime (FormulaCall& call)
{
    const bool within = call.getData().getPeriod() < dayPeriod;
    ofTimes (call, [within] (std::int64_t t) { return within ? clockOf (t) : 0; });
}

void currentDate (FormulaCall& call)     { call.giveNumber (dateNumber (dateOf (sys::now()))); }
void currentTime (FormulaCall& call)     { call.giveNumber (clockOf (sys::now())); }

//==============================================================================
void dateFromDays (FormulaCall& call)
{
    constexpr std::int64_t lastDay = 50'000'000;     // beyond any calendar: the seconds themselves
    convert (call, [] (std::int64_t days) -> std::int64_t
    {
        return days > lastDay ? days * daySeconds : dateNumber (dateOfDay (std::max<std::int64_t> (days, 1)));
    });
}

void daysFromDate (FormulaCall& call)    { convert (call, dayOfNumber); }
void timeFromSeconds (FormulaCall& call) { convert (call, [] (std::int64_t s) { return timeNumber (int (s)); }); }

void secondsFromTime (FormulaCall& call)
{
    convert (call, [] (std::int64_t t) { return t / 10000 * 3600 + t / 100 % 100 * 60 + t % 100; });
}

// Minutes of trade from the opening to a time of the day: the noon break does not count.
void openMinutes (FormulaCall& call)
{
    convert (call, [] (std::int64_t t)
    {
        const std::int64_t minute = t / 10000 * 60 + t / 100 % 100;
        const auto within = [minute] (int from, int to) { return std::clamp<std::int64_t> (minute, from, to) - from; };
        return within (9 * 60 + 30, 11 * 60 + 30) + within (13 * 60, 15 * 60);
    });
}

void dateDifference (FormulaCall& call)
{
    if (call.areNumbers())
        return call.giveNumber (double (dayOfNumber (wholeNumber (call.number (1) + 0.2)) - dayOfNumber (wholeNumber (call.number (0) + 0.2))));
    const Series a = call.series (0), b = call.series (1);
    const int start = call.start ({ a, b });
    if (start < 0)
        return call.giveInvalid();
    double* out = call.output();
    for (int i = start; i < call.bars; ++i)
        out[i] = double (dayOfNumber (wholePeriod (b[i])) - dayOfNumber (wholePeriod (a[i])));
    call.give (start);
}

//==============================================================================
namespace {

template <typename Function>
void ofBars (FormulaCall& call, Function function)
{
    const double* open = call.column (FormulaBars::open);
    const double* close = call.column (FormulaBars::close);
    double* out = call.output();
    for (int i = 0; i < call.bars; ++i)
        out[i] = function (open[i], close[i]) ? 1.0 : 0.0;
    call.give (0);
}

}

void isUp (FormulaCall& call)            { ofBars (call, [] (double open, double close) { return close > open; }); }
void isDown (FormulaCall& call)          { ofBars (call, [] (double open, double close) { return open > close; }); }
void isEqual (FormulaCall& call)         { ofBars (call, [] (double open, double close) { return std::abs (close - open) < 1e-4; }); }

void trueRange (FormulaCall& call)
{
    const double* high = call.column (FormulaBars::high);
    const double* low = call.column (FormulaBars::low);
    const double* close = call.column (FormulaBars::close);
    double* out = call.output();
    for (int i = 1; i < call.bars; ++i)
        out[i] = std::max ({ high[i] - low[i], high[i] - close[i - 1], close[i - 1] - low[i] });
    call.give (1);
}

void barPosition (FormulaCall& call)
{
    double* out = call.output();
    for (int i = 0; i < call.bars; ++i)
        out[i] = i + 1;
    call.give (0);
}

void barStatus (FormulaCall& call)
{
    double* out = call.output();
    for (int i = 0; i < call.bars; ++i)
        out[i] = i == call.bars - 1 ? 2 : i == 0 ? 1 : 0;
    call.give (0);
}

void isLastBar (FormulaCall& call)
{
    double* out = call.output();
    for (int i = 0; i < call.bars; ++i)
        out[i] = i == call.bars - 1 ? 1 : 0;
    call.give (0);
}

}
