/*
 * Keeps its own copies of the records to draw: one line for the call auction, one for the trading
 * minutes. rebuildPoints() fills them from Min_Data and has to run after the data changes, since
 * painting, the legend and the cross-hair all read the copies. For the cross-hair both lines form
 * one row of stops, numbered from the first auction record to the last minute. stopAt() turns a
 * moment into such a number and makeStop() turns the number into a position.
 */
#include "pages/minute/MinuteIndicatorMainView.h"

#include "data/minute/MinuteTime.h"
#include "data/quotes/Numbers.h"
#include "widgets/curve/ChartLine.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Palette.h"

MinuteIndicatorMainView::MinuteIndicatorMainView (const Min_Data& data, const XCoordinate& x, const MainPercentY& y)
    : MinuteIndicatorBaseView (x, y), minutes (data), percentAxis (y)
{
}

void MinuteIndicatorMainView::rebuildPoints()
{
    const auto add = [] (Line& line, const v1::HisQuote& record)
    {
        line.moments.push_back (record.time);
        line.prices.push_back (record.price);
    };
    // Both lines start empty, so that a repeated call does not add the same records twice.
    auction = {};
    trading = {};
    if (minutes.isCallAuctionShown())
        for (const auto& record : minutes.getAuction())
            add (auction, record);
    // With more than one day shown, the minutes after hours are left out. Minutes without a price
    // are left out in any case, so the line runs straight over them.
    const bool skipsLate = minutes.hasAfterHours() && minutes.getDays().size() > 1;
    for (const auto* day : minutes.getDays())
        for (const auto& record : day->minutes)
            if (record.price > 0 && ! (skipsLate && minutes.isAfterHours (clockOf (record.time))))
                add (trading, record);
}

//======================================================================================================================
// Stops are the records of the auction, then the minutes.
int MinuteIndicatorMainView::stopAt (std::int64_t moment) const
{
    // The result is the last stop at or before the moment: with minutes at 09:31, 09:32 and 09:33,
    // 09:32:30 gives 09:32. A negative moment gives the latest stop, and -1 comes back when there
    // are no records.
    const int before = int (auction.moments.size()), all = before + int (trading.moments.size());
    if (moment < 0 || all == 0)
        return all - 1;
    if (before > 0 && minutes.isInCallAuction (clockOf (moment)))
        return juce::jmax (0, int (std::ranges::upper_bound (auction.moments, moment) - auction.moments.begin()) - 1);
    // A moment before the first minute gives that minute and not the last auction record. If there
    // are 5 auction records and no minutes yet, the lower bound is jmin (5, 4), so the last
    // auction record is taken.
    return juce::jmax (juce::jmin (before, all - 1), before + int (std::ranges::upper_bound (trading.moments, moment) - trading.moments.begin()) - 1);
}

MinuteIndicatorMainView::Stop MinuteIndicatorMainView::makeStop (int index) const
{
    const int before = int (auction.moments.size()), all = before + int (trading.moments.size());
    if (all == 0 || ! percentAxis.hasRange())
        return {};
    // Thanks to this limit callers may pass numbers beyond either end: a step past the last stop
    // stays there, and jumpCursor() can ask for the largest int.
    index = juce::jlimit (0, all - 1, index);
    const auto& line = index < before ? auction : trading;
    const auto at = size_t (index < before ? index : index - before);
    return { line.moments[at], juce::roundToInt (timeAxis.timeToX (line.moments[at])) - BasicXCoordinate::margin,
             percentAxis.yOfPrice (minutes.getPreClose(), line.prices[at]) };
}

MinuteIndicatorMainView::Stop MinuteIndicatorMainView::findCursor() const      { return makeStop (stopAt (timeAxis.getCursorMoment())); }

MinuteIndicatorMainView::Stop MinuteIndicatorMainView::stepCursor (bool left) const
{
    return makeStop (stopAt (timeAxis.getCursorMoment()) + (left ? -1 : 1));
}

MinuteIndicatorMainView::Stop MinuteIndicatorMainView::jumpCursor (bool toEnd) const
{
    return makeStop (toEnd ? std::numeric_limits<int>::max() : 0);
}

LegendItems MinuteIndicatorMainView::buildLegend (std::int64_t moment, bool withChange) const
{
    const int index = stopAt (moment), before = int (auction.moments.size());
    if (index < 0)
        return {};
    const auto& line = index < before ? auction : trading;
    const auto at = size_t (index < before ? index : index - before);
    // The base is the previous close of the stop's own day, which matters when several days are
    // shown. At 10.50 over a base of 10.00 the change is 5.00%; without a base it reads "--".
    const double price = line.prices[at], base = minutes.getPreCloseOf (dayKeyOf (line.moments[at]));
    const int decimals = minutes.getInfo().getDecimal() < 1 ? 2 : minutes.getInfo().getDecimal();
    const int colour = price > base ? colours::minuteRise : colours::minuteFall;
    const auto text = formatDecimals (price, decimals);
    if (! withChange)
        return { { juce::String (L"现价:"), colours::minuteLabel }, { text, colour } };
    return { { text + "  ", colour }, { base > 0 ? formatDecimals ((price / base - 1) * 100, decimals) + "%" : juce::String ("--"), colour } };
}

//======================================================================================================================
void MinuteIndicatorMainView::paintContent (juce::Graphics& g)
{
    const double base = minutes.getPreClose();
    std::vector<juce::Point<float>> points;
    // Both lines share `points`, which is cleared here, so the auction must be drawn before the
    // trading minutes are collected.
    const auto collect = [&] (const Line& line)
    {
        points.clear();
        forVisibleMinutes (g, timeAxis, line.moments, [&] (size_t i, float x)
        {
            points.emplace_back (x, percentAxis.lineYOfPrice (base, line.prices[i]));
        });
    };

    if (! auction.moments.empty())
    {
        collect (auction);
        const auto colour = findColour (colours::minuteCross);
        if (! points.empty() && points.front().x < 3)            // from the previous close
            points.insert (points.begin(), { 0.0f, float (percentAxis.yOfPrice (base, base)) });
        drawChartLine (g, points, colour);
        g.setColour (colour);
        // The point put in for the previous close has x 0, and the test for p.x > 0 keeps it from
        // getting a dot like a real record.
        if (timeAxis.isAuctionExpanded())
            for (const auto& p : points)
                if (p.x > 0)
                    g.fillEllipse (p.x - 2, p.y - 2, 4, 4);
    }

    collect (trading);
    if (minutes.hasAfterHours() && ! thinLine)
    {
        auto area = points;                                      // up to the close
        // The area ends at 15:00 of the last day. The 0.01 keeps the closing minute itself, whose
        // x has been rounded to float. Points are erased from the copy alone, so the line still
        // runs on after the close.
        const double close = timeAxis.getDays().empty() ? 0 : timeAxis.timeToX (momentOf (timeAxis.getDays().back().key, 1500));
        std::erase_if (area, [close] (const auto& p) { return p.x > close - BasicXCoordinate::margin + 0.01; });
        paintArea (g, area);
    }
    drawChartLine (g, points, findColour (colours::minutePrice), thinLine ? 1.0f : 2.0f);
}

void MinuteIndicatorMainView::paintArea (juce::Graphics& g, const std::vector<juce::Point<float>>& line) const
{
    if (line.size() < 2)
        return;
    // The outline goes down to the bottom at both ends. The gradient spans the view's height and
    // not the line's, so a given y has the same tint wherever the price stands.
    const auto height = float (getHeight());
    juce::Path area;
    area.startNewSubPath (line.front().x, height - 1);
    for (const auto& p : line)
        area.lineTo (p);
    area.lineTo (line.back().x, height - 1);
    area.closeSubPath();
    g.setGradientFill (juce::ColourGradient::vertical (juce::Colour (palette::blue).withAlpha (0.6f), 0, juce::Colour (palette::blue).withAlpha (0.0f), height));
    g.fillPath (area);
}
