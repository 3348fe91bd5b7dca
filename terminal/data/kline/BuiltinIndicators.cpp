/*
 * Turns the bars held by a formula object into the lines and marks of the built-in indicators. A
 * compute starts over with begin (VOL clears by hand), takes a column out of the bars, passes it
 * through the series functions and stores the outcome with addLine or addDraw. The results are a
 * member and are returned by reference, so the next compute on the same object changes what an
 * earlier caller still refers to. Indicators that read fixed places of params first pass that
 * count to begin and return early when it refuses.
 */
#include "data/kline/BuiltinIndicators.h"

#include "settings/Constants.h"

using Results = std::vector<QNFormulaResult>;
using Params = std::vector<std::int32_t>;

namespace {

constexpr std::uint32_t yellow = 0xFFFFFF00, magenta = 0xFFFF00FF, red = 0xFFFF0000;

}

const Params& indicatorParameters (const char* name)
{
    // Static because the function returns a reference: for an unknown name it must still refer to
    // something after the call.
    static const Params none;
    const auto found = INDICATOR_PARAMETERS.find (name);
    return found == INDICATOR_PARAMETERS.end() ? none : found->second;
}

//==============================================================================
const Results& MA::compute()
{
    static constexpr std::uint32_t colours[] = { 0x0000F689, 0x00FF00FF, 0x00FFFF00, 0x00F8F8F8, 0x00F8F8F8, 0x00FBFBFB };

    begin();
    const auto price = column (&v1::HisQuote::price);
    // Stops at the shorter of the two lists. Parameters 5 and 10 give MA5 and MA10; a seventh
    // parameter gets no line, and the colour table is not read past its end.
    for (size_t i = 0; i < params.size() && i < std::size (colours); ++i)
        addLine ("MA" + std::to_string (params[i]), seriesMa (price, params[i]), colours[i]);
    return results;
}

const Results& BOLL::compute()
{
    // Guards the two reads by place below, params[0] and params[1].
    if (! begin (2))
        return results;
    const auto price = column (&v1::HisQuote::price);
    const auto middle = seriesMa (price, params[0]);
    // With a deviation of 0.05 and a second parameter of 2 the bands run 0.1 above and below the
    // average at every bar.
    const double width = seriesPopulationStd (price) * params[1];          // one width for the whole day
    addLine ("MID", middle);
    addLine ("UPPER", seriesAddConst (middle, width), yellow);
    addLine ("LOWER", seriesAddConst (middle, -width), magenta);
    return results;
}

const Results& VOL::compute()
{
    // Times are collected here from two lists, auction bars first, so they are emptied by hand.
    // Without that a second run would append to the times of the first.
    results.clear();
    times.clear();
    auto& line = addLine ({}, {}, QNFormulaLine::defaultColour, QNFormulaLine::volumeSticks);
    for (const auto* part : { &auctionBars, &bars })
        for (const auto& bar : *part)
        {
            times.push_back (bar.time);
            // Divided before the conversion, so a whole-number volume loses its fraction: 250
            // shares give 2 here, while the total in third, divided by 100.0, would keep 2.5.
            line.values.push_back (double (bar.volume / 100));             // in hands
            line.second.push_back (bar.price);
            line.third.push_back (double (bar.volume + bar.afterHoursVolume) / 100.0);
            line.fourth.push_back (double (bar.afterHoursVolume / 100));
            // The -1 fills bars without such a marker, which keeps markers as long as values, one
            // entry for each bar.
            line.markers.push_back (bar.markerKind == 2 ? bar.marker : -1);
        }
    return results;
}

const Results& MACD::compute()
{
    if (! begin (3))
        return results;
    const auto price = column (&v1::HisQuote::price);
    const auto difference = seriesSub (seriesEma (price, params[0]), seriesEma (price, params[1]));
    // Smooths the difference, not the price, so it depends on all three parameters.
    const auto average = seriesEma (difference, params[2]);
    addLine ("DIFF", difference);
    addLine ("DEA", average);
    // Twice the gap between the two lines: 0.30 and 0.20 give a stick of 0.20, and it turns
    // negative once the difference falls below its average.
    addLine ("MACD", seriesMulConst (seriesSub (difference, average), 2.0), QNFormulaLine::defaultColour, QNFormulaLine::sticks);
    return results;
}

const Results& DMA::compute()
{
    if (! begin (3))
        return results;
    const auto price = column (&v1::HisQuote::price);
    const auto difference = seriesSub (seriesMa (price, params[0]), seriesMa (price, params[1]));
    addLine ("DDA", difference);
    // The third parameter averages the difference again, as in MACD, but with a plain moving
    // average.
    addLine ("AMA", seriesMa (difference, params[2]), yellow);
    return results;
}

const Results& RSI::compute()
{
    static constexpr std::uint32_t colours[] = { QNFormulaLine::defaultColour, yellow, magenta };

    if (! begin (3))
        return results;
    const auto price = column (&v1::HisQuote::price);
    const auto change = seriesSub (price, seriesRef (price, 1));
    // Changes of +2, -1 and +1 become rises 2, 0, 1 and moves 2, 1, 1. The ratio of the two, once
    // smoothed, is the share of upward movement, so both need the same smoothing below.
    const auto rise = seriesMax (change, 0), move = seriesAbs (change);
    // Runs over the three colours, which begin (3) has matched with parameters. Labels carry the
    // place, RSI1 to RSI3, not the parameter.
    for (size_t i = 0; i < std::size (colours); ++i)
        addLine ("RSI" + std::to_string (i + 1),
                 seriesMulConst (seriesDiv (seriesSma (rise, params[i], 1), seriesSma (move, params[i], 1)), 100.0), colours[i]);
    return results;
}

const Results& BIAS::compute()
{
    static constexpr std::uint32_t colours[] = { QNFormulaLine::defaultColour, yellow, magenta };

    if (! begin (3))
        return results;
    const auto price = column (&v1::HisQuote::price);
    for (size_t i = 0; i < std::size (colours); ++i)
    {
        const auto average = seriesMa (price, params[i]);
        // Distance from the average in percent of the average: a price of 10.5 over an average of
        // 10 gives 5.
        addLine ("BIAS" + std::to_string (i + 1), seriesMulConst (seriesDiv (seriesSub (price, average), average), 100.0), colours[i]);
    }
    return results;
}

const Results& CJE::compute()
{
    begin();
    // The price goes into second, the same place where VOL puts it for its volume sticks.
    addLine ({}, column (&v1::HisQuote::amount), QNFormulaLine::defaultColour, QNFormulaLine::volumeSticks).second = column (&v1::HisQuote::price);
    return results;
}

const Results& AVERAGE::compute()
{
    begin();
    addLine ("AVERAGE", column (&v1::HisQuote::average));
    return results;
}

const Results& LINGXIAN::compute()
{
    begin();
    addLine ("LINGXIAN", column (&v1::HisQuote::leading));
    return results;
}

const Results& DKX::compute()
{
    begin();
    addLine ("DKX", column (&v1::HisQuote::bullBear), QNFormulaLine::defaultColour, QNFormulaLine::sticks);
    return results;
}

const Results& QN_FundsFlow::compute()
{
    begin();
    Series large, middle, small;
    // Gives one value for each entry of fundFlows, not for each bar.
    for (const auto& flow : fundFlows)
    {
        // Two sizes are netted as one: 50 and 30 in, 20 and 10 out, give 50.
        large.push_back (double (flow.superLarge.in + flow.large.in - flow.superLarge.out - flow.large.out));
        middle.push_back (double (flow.middle.in - flow.middle.out));
        small.push_back (double (flow.small.in - flow.small.out));
    }
    addLine ("大单净额", std::move (large), red);
    addLine ("中单净额", std::move (middle), magenta);
    addLine ("小单净额", std::move (small), yellow);
    return results;
}

//==============================================================================
namespace {

// Points of the band where one buys or sells, as the chart knows them: -1 none, 1 buy, anything else sell.
struct BandPoints
{
    // 1 at a bar with such a point, 0 elsewhere; as long as the bars, so that index i means the
    // same bar as in the price series.
    Series buy, sell;

    explicit BandPoints (const QNFormula& day)
        : buy (day.bars.size(), 0.0), sell (day.bars.size(), 0.0)
    {
        // Without a provider the loop does not run and both series stay zero.
        for (size_t i = 0; day.valueProvider && i < day.bars.size(); ++i)
        {
            const int point = int (day.valueProvider ("BDJXPX", std::int32_t (day.bars[i].time)));
            // The conditional picks one of the two series by reference, so a bar cannot carry both
            // marks.
            if (point != -1)
                (point == 1 ? buy : sell)[i] = 1;
        }
    }
};

}

const Results& BDJX::compute()
{
    constexpr std::uint32_t outer = 0xFF009900, inner = 0xFF0064FF;

    begin();
    const auto price = column (&v1::HisQuote::price);
    // A flat line: one provider value repeated for every bar, or 0 without a provider.
    const auto level = [this] (int which) { return seriesFill (bars.size(), valueProvider ? valueProvider ("BDJXGDZ", which) : 0.0); };
    const BandPoints points (*this);
    addLine ({}, level (0), outer);
    addLine ({}, level (1), inner);
    addLine ({}, price, 0xFF3B7EEE);
    addLine ({}, level (2), inner);
    addLine ({}, level (3), outer);
    // The price series gives the height of the marks, and code tells the two kinds apart.
    addDraw (QNFormulaDraw::tradeMark, points.buy, price).code = 1;
    addDraw (QNFormulaDraw::tradeMark, points.sell, price).code = 2;
    return results;
}

// Sets the same marks as BDJX but adds none of its five lines.
const Results& BDJX_MAIN::compute()
{
    begin();
    const auto price = column (&v1::HisQuote::price);
    const BandPoints points (*this);
    addDraw (QNFormulaDraw::tradeMark, points.buy, price).code = 1;
    addDraw (QNFormulaDraw::tradeMark, points.sell, price).code = 2;
    return results;
}
