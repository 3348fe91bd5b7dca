#pragma once

// The past of the shares as strategies read it: day bars side by side, and their finance.

#include <atomic>
#include <cmath>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "mdlink/market/Bars.h"
#include "mdlink/services.h"
#include "mdlink/services/Evenings.h"

namespace mdlink::services {

inline int dayNumber (std::int64_t time)      { return int ((time + 28800) / 86400); }     // its date, counted since 1970
inline std::int64_t dayTime (int number)      { return std::int64_t (number) * 86400 - 28800; }

// Without the last digits, by which equal values differ: a close that is the average is neither above nor below it, and a rise
// of 3 % not above 3 %.
inline double withoutNoise (double value)     { return std::round (value * 1e6) / 1e6; }

// The trading days up to now, oldest first, the running one too once it trades.
struct Calendar
{
    std::vector<std::int64_t> times;                // 00:00
    std::int64_t dataDay = 0;                       // the day whose ex-right events the prices contain already
    bool running = false;                           // the last one is not over

    int count () const                              { return int (times.size()); }
    int upTo (std::int64_t time) const;             // place of the last day not after that date; -1 = none
    std::int64_t lastOver () const;                 // 0 = none
};
Calendar calendarOf (const Market&, int days);

struct Series
{
    std::string code, name;
    double limitRatio = 0, floatShares = 0, totalShares = 0, eps = 0, navPerShare = 0, roe = 0;
    std::vector<int> days;                          // dates, counted since 1970; suspended days are missing
    std::vector<int> still;                         // those of them with one price from morning to evening
    std::vector<double> open, high, low, close;
    std::vector<float> volume;
    mutable std::vector<float> amount, mainNet;     // not a number = not known yet, see amountOn
    double issue = std::numeric_limits<double>::quiet_NaN();        // price before the first bar, when the share was new then
    double volumeRatio = std::numeric_limits<double>::quiet_NaN();  // of a last day that is not over, as the quote has it
    int start = -1;                                 // place of the first bar that is no adjusted one
    const market::ShareDay* source = nullptr;       // the day of the first bar; null = nothing more will be known

    void add (int day, double open, double high, double low, double close, double volume, double amount, double mainNet);
    int count () const                              { return int (days.size()); }
    int last (int day) const;                       // place of the last bar not after that date; -1 = none
    bool traded (int day) const;

    double closeBefore (int i, int n) const;        // so many bars; not a number when there is none
    double reference (int i) const;                 // what a bar's rise is reckoned from, as the quote has it
    double average (int i, int n) const;            // of the closes up to i; not a number when there are too few
    double meanVolumeBefore (int i, int n) const;
    double limitAfter (int i, int way) const;       // 1: the upper limit of the day after bar i, -1: the lower; not a number = it has none

    // Worked out when they are asked for, which of a long past they seldom are. With a source, by one thread at a time.
    double amountOn (int i) const;
    double mainNetOn (int i) const;
};

// Dates: the days that are asked about, how many more to look back on, the first with money flow.
struct Span { int first = 0, last = 0, lookBack = 0, flowFrom = 1 << 30; };

// One share. Every day counts as it was: an ex-right day or a report later on changes nothing of what a strategy did before it. So
// there is a series for each stretch between two reports, forward adjusted to its start, which begins with the days to look back on.
struct Past
{
    struct Bar { const Series* series = nullptr; int i = -1; };

    std::vector<Series> stretches;
    std::vector<int> starts;                        // first own day of each
    std::vector<v1::ExRight_t> rights;              // up to the latest one
    std::vector<market::ShareDay> source;           // of the stretches

    Bar last (int day) const;                       // the last bar not after that day; i -1 = none
    bool traded (int day) const;
    const Series& latest () const                   { return stretches.back(); }
    std::vector<market::ShareDay> takeSource ();    // from now on any thread may read; its memory serves the next share
};
Past pastOf (const Market&, const std::string& code, const Span&, std::vector<market::ShareDay> memory = {});

// Closes of an index on the days between these two that are over.
std::vector<std::pair<std::int64_t, double>> closesOf (const Market&, const std::string& index, std::int64_t from, std::int64_t to);

std::vector<std::string> shareCodes ();             // all A shares

// All of them over the latest days. Every selection and every running strategy asks for these, so they are kept for the day.
struct Shares
{
    static constexpr int mostDays = 600;            // by the calendar

    Span span;
    std::unique_ptr<Evenings> evenings;             // of the days that are asked about and some before
    std::vector<Past> all;                          // in the order of shareCodes
};
// Up to the last day that is over. Null when the service ended meanwhile.
std::shared_ptr<const Shares> latestShares (const Market&, const Calendar&, Span, const std::atomic<bool>& ended);

}
