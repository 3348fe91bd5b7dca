/*
 * Spreads trading days over the width and converts between moments and x. layout must run first:
 * it sets the two scales, minutes for trading and seconds for the auction, and gives each day
 * labels at the phase starts, at steps between them and at the close. The conversions then find
 * the day, take the nearest label to the left as a rule, and measure from it, so breaks between
 * phases take no width.
 */
#include "pages/minute/BasicXCoordinate.h"

#include <algorithm>
#include <cmath>

#include "data/minute/MinuteTime.h"

static int lengthOf (const TradePeriod& p)           { return minutesOf (p.end) - minutesOf (p.start); }
static juce::String clockText (int clock)            { return juce::String::formatted ("%02d:%02d", clock / 100, clock % 100); }

static int labelMinutes (double dayWidth)            // 0: only the phases have labels
{
    return dayWidth >= 2000 ? 15 : dayWidth >= 1000 ? 30 : dayWidth >= 400 ? 60 : 0;
}

void BasicXCoordinate::layout (int width, const std::vector<int>& dayKeys, const TradeInterval& interval)
{
    days.clear();
    periods = interval;
    // With unusable input days stays empty, and both conversions answer -1.
    if (dayKeys.empty() || periods.empty() || width <= 2 * margin)
        return;

    // Two pixels per day are kept back, one at each edge.
    const double dayWidth = double (width - 2 * margin) / double (dayKeys.size()), usable = dayWidth - 2;
    int all = 0, auction = 0;
    for (const auto& p : periods)
        (p.kind == TradePeriod::callAuction ? auction : all) += lengthOf (p);
    // Example: width 952, one day, 10 minutes of auction and 240 of trading. dayWidth is 852 and
    // usable 850; the auction gets a 17th, 50 pixels or 0.083 per second, and trading 800 pixels
    // or 3.33 per minute. Expanded, the auction takes a third, about 283.
    const double auctionShare = auction == 0 ? 0 : expanded ? 1.0 / 3 : 1.0 / 17;
    pixelsPerMinute = usable * (1 - auctionShare) / all;
    pixelsPerSecond = auction == 0 ? pixelsPerMinute / 60 : usable * auctionShare / (auction * 60);

    const int spacing = labelMinutes (dayWidth);
    double left = margin;
    for (const int key : dayKeys)
    {
        XScaleDay day { left, key, juce::String::formatted ("%02d/%02d", key / 100 % 100, key % 100), {} };
        const auto midnight = momentOf (key, 0);
        double x = left + 1;
        const auto add = [&] (double at, int minutes, bool minor)
        {
            // Minutes are turned into a clock number for the text: 570 becomes 930 and then
            // "09:30".
            day.labels.push_back ({ at, midnight + minutes * 60, clockText (minutes / 60 * 100 + minutes % 60), minor });
        };
        for (const auto& p : periods)
        {
            const double minuteWidth = p.kind == TradePeriod::callAuction ? pixelsPerSecond * 60 : pixelsPerMinute;
            const int start = minutesOf (p.start);
            add (x, start, false);
            // Stops before the phase's end, where the next phase or the close puts its own label:
            // 120 minutes in steps of 60 get one label between.
            for (int i = 1; spacing > 0 && i < lengthOf (p) / spacing; ++i)
                add (x + i * spacing * minuteWidth, start + i * spacing, true);
            x += lengthOf (p) * minuteWidth;
        }
        add (x, minutesOf (periods.back().end), false);
        days.push_back (std::move (day));
        left += dayWidth;
    }
}

int BasicXCoordinate::getAuctionAreaWidth() const
{
    if (! hasAuction() || days.empty() || days.front().labels.size() < 2)
        return 0;
    // The second label is the start of the next phase as long as the auction is shorter than two
    // label steps and so has no labels inside.
    return std::max (0, int (days.front().labels[1].x) - margin);
}

//======================================================================================================================
double BasicXCoordinate::timeToX (std::int64_t moment) const
{
    // The first day that has not ended by then. A moment between two days finds the later one,
    // lies before its first label and gives -1.
    const auto day = std::ranges::find_if (days, [moment] (const XScaleDay& d) { return moment <= d.labels.back().moment; });
    if (day == days.end() || moment < day->labels.front().moment)
        return -1;
    const auto next = std::ranges::upper_bound (day->labels, moment, {}, &XScalePoint::moment);
    if (next == day->labels.end())
        return day->labels.back().x;
    const auto& label = *(next - 1);
    const auto seconds = moment - label.moment;
    const bool inAuction = hasAuction() && moment - day->labels.front().moment <= lengthOf (periods.front()) * 60;
    // The auction is placed to the second, trading to the whole minute: 119 seconds after a label
    // count as one minute.
    return label.x + (inAuction ? double (seconds) * pixelsPerSecond : double (seconds / 60) * pixelsPerMinute);
}

bool BasicXCoordinate::isInAuctionArea (int x, bool inclusive) const
{
    if (! hasAuction() || days.empty())
        return false;
    const int end = int (timeToX (days.back().labels.front().moment + lengthOf (periods.front()) * 60));
    return inclusive ? x <= end : x < end;
}

std::int64_t BasicXCoordinate::xToTime (double x, bool inAuction) const
{
    if (days.empty())
        return -1;
    if (x <= days.front().x)
        return days.front().labels.front().moment;
    // The added pixel is the one kept back at the right edge, so neighbouring days meet without a
    // gap.
    const auto day = std::ranges::find_if (days, [x] (const XScaleDay& d) { return x <= d.labels.back().x + 1; });
    if (day == days.end())
        return days.back().labels.back().moment;

    const auto& labels = day->labels;
    const double unit = inAuction ? pixelsPerSecond : pixelsPerMinute;
    if (x <= labels.front().x + unit / 2)
        return labels.front().moment;
    if (x > labels.back().x)
        return labels.back().moment;
    // Here x lies beyond the first label's half unit and not beyond the last label, so a label is
    // found and it is not the first; stepping back one is valid.
    auto label = std::ranges::find_if (labels, [x, unit] (const XScalePoint& l) { return x <= l.x + unit / 2; }) - 1;
    // The first label belongs to the auction, whose scale differs. An x left of the next label
    // then counts back from it in minutes.
    if (label == labels.begin() && hasAuction() && ! inAuction)
        ++label;                                                 // trading is never measured from the auction's start
    // Rounds to the nearest unit: 11 pixels at 3.33 per minute are 3.3, so 3 minutes or 180
    // seconds are added.
    return label->moment + std::llround ((x - label->x) / unit) * (inAuction ? 1 : 60);
}
