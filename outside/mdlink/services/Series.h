#pragma once

// The past of one stock as strategies read it: forward-adjusted day bars side by side, and its finance.

#include <string>
#include <vector>

#include "mdlink/services.h"

namespace mdlink::services {

// The trading days that a pass covers, oldest first. The last one is over.
struct Calendar
{
    std::vector<std::int64_t> times;                // 00:00

    int count () const                              { return int (times.size()); }
    int upTo (std::int64_t time) const;             // number of the last day not after that date; -1 = none
};
Calendar calendarOf (const Market&, int days, bool withToday);

struct Series
{
    std::string code, name;
    double limitRatio = 0, floatShares = 0, totalShares = 0, eps = 0, navPerShare = 0, roe = 0;
    std::vector<int> days;                          // numbers in the calendar; suspended days are missing
    std::vector<double> open, high, low, close, volume, amount, mainNet;

    int count () const                              { return int (days.size()); }
    int last (int day) const;                       // place of the last bar not after that day; -1 = none
    bool traded (int day) const;

    double average (int i, int n) const;            // of the closes up to i; not a number when there are too few
    double meanVolumeBefore (int i, int n) const;
};
Series seriesOf (const Market&, const Calendar&, const std::string& code, bool withFlows);

}
