/*
 * Keeps the minutes of a second instrument and draws them against its own previous close, so that
 * a rise from 10 to 10.5 and one from 200 to 210 lie at the same height. load() asks for the days
 * the chart shows, and minDataChanged() turns the records into two lists that paint() and
 * getLegend() read. The range goes to the percent axis before onChange tells the price pane to
 * update it.
 */
#include "pages/minute/MinAddBlock.h"

#include "data/minute/MinuteTime.h"
#include "data/quotes/Numbers.h"
#include "pages/minute/MinuteIndicatorBaseView.h"
#include "widgets/curve/ChartLine.h"

MinAddBlock::MinAddBlock (const XCoordinate& x, MainPercentY& y, int colour) : colourId (colour), timeAxis (x), percentAxis (y)
{
    setInterceptsMouseClicks (false, false);
}

void MinAddBlock::load (const juce::String& code, const Min_Data& shown)
{
    if (shown.getHistoryDate() != 0)
    {
        // follow() comes here with each data change of the chart, so a day already asked for under
        // the same code is not requested again.
        if (minutes.getHistoryDate() != shown.getHistoryDate() || getCode() != code)
            minutes.requestHistory (code, shown.getHistoryDate());
        return;
    }
    minutes.setCode (code);
    minutes.setDays (shown.getDayCount());
}

void MinAddBlock::minDataChanged (std::int64_t)
{
    moments.clear();
    prices.clear();
    // After-hours minutes are left out only when several days are shown and the instrument has
    // such minutes; a single day keeps them.
    const bool skipsLate = minutes.hasAfterHours() && minutes.getDays().size() > 1;
    for (const auto* day : minutes.getDays())
        for (const auto& record : day->minutes)
            if (record.price > 0 && ! (skipsLate && minutes.isAfterHours (clockOf (record.time))))
            {
                // Both lists grow together, so one index gives the time and price of a minute.
                // Records without a positive price enter neither.
                moments.push_back (record.time);
                prices.push_back (record.price);
            }
    // Must come before onChange, whose handler reads the ranges.
    enterRange();
    if (onChange)
        onChange();
}

void MinAddBlock::enterRange()
{
    // Uses the code as key, the same one by which the price pane removes the range along with the
    // overlay.
    if (prices.empty())                                          // then its range is what it may reach
        percentAxis.ranges.remove (minutes.getCode());
    else
        percentAxis.ranges.update (minutes.getCode(), minutes.getMax(), minutes.getMin(), minutes.getPreClose());
}

void MinAddBlock::paint (juce::Graphics& g)
{
    // Written as a negation so that a previous close that is not a number is turned away as well
    // as zero.
    if (! percentAxis.hasRange() || ! (minutes.getPreClose() > 0))
        return;
    std::vector<juce::Point<float>> points;
    forVisibleMinutes (g, timeAxis, moments, [&] (size_t i, float x)
    {
        points.emplace_back (x, percentAxis.lineYOfPrice (minutes.getPreClose(), prices[i]));
    });
    drawChartLine (g, points, findColour (colourId));
}

LegendItems MinAddBlock::getLegend (std::int64_t moment) const
{
    const auto at = std::ranges::find (moments, moment);
    // A moment that is not in the list, such as -1, gives the last price; with no prices at all 0
    // leads to "--".
    const double price = prices.empty() ? 0 : at == moments.end() ? prices.back() : prices[size_t (at - moments.begin())];
    return { { getName(), colourId }, { "  " + (price > 0 ? formatDecimals (price, juce::jmax (2, minutes.getInfo().getDecimal())) : juce::String ("--")), colourId } };
}
