/*
 * Marks up to two minutes a day at which the price climbs on unusual volume. A thrust is a new
 * high with heavy turnover; a second kind of signal is a renewed climb after a quiet pause that
 * follows a thrust. Both are joined, thinned out and split into first and second. Each series has
 * one value per minute, and what is compared with the current minute is mostly shifted by one, so
 * that the minute is not measured against itself.
 */
#include "data/kline/BuiltinIndicators.h"

// The first two rises of the day with volume behind them, as labels over the price.

const std::vector<QNFormulaResult>& STZF::compute()
{
    constexpr double morningEnd = 41'400, dayStart = 34'200, dayStartLessBreak = 39'600;      // 11:30, 9:30, 11:00

    // Divided by 100 like the volume below, so that their ratio is a true share of the capital.
    const double capital = valueProvider ? valueProvider ("CirculateEquityA", date) / 100 : 0;
    // A previous close of 10 gives 10.60. Without a provider the limit is 0, no positive price is
    // below it, and neither kind of signal can arise.
    const double limit = (valueProvider ? valueProvider ("PreClose", date) : 0) * 1.06;

    results.clear();
    // With fewer than three bars the chart still gets as many times as bars, all 0; otherwise
    // begin() fills in the real ones.
    times.assign (bars.size(), 0);
    if (bars.size() < 3)
        return results;
    begin();

    const Series price = column (&v1::HisQuote::price);
    Series volume;
    for (const auto& bar : bars)
        volume.push_back (double (bar.volume / 100));

    // The minute of the day, 1 at 9:30, without the break at noon.
    const size_t count = bars.size();
    const Series clock = seriesTimeOfDay (times);
    const Series base = seriesIf (seriesLessEqualConst (clock, morningEnd), seriesFill (count, dayStart), seriesFill (count, dayStartLessBreak));
    // 11:30 gives (41400 - 34200) / 60 + 1 = 121, and 13:01 gives (46860 - 39600) / 60 + 1 = 122,
    // so the afternoon follows on directly.
    const Series minute = seriesAddConst (seriesCeil (seriesDivConst (seriesSub (clock, base), 60)), 1);

    // What was usual until now.
    const Series usual = seriesRef (seriesMa (volume, 0), 1), spread = seriesRef (seriesStd (volume, minute), 1);
    const Series volumeSoFar = seriesSum (volume, 0);
    const Series highest = seriesRef (seriesHhv (price, 0), 1), lowest = seriesRef (seriesLlv (price, 0), 1);
    const Series before = seriesRef (price, 1), twoBefore = seriesRef (price, 2);
    // Yuan per share since the open: 1,000,000 yuan over 1,000 hundreds of shares is 1,000, and
    // divided by 100 it is 10.
    const Series average = seriesDivConst (seriesDiv (seriesSum (column (&v1::HisQuote::amount), 0), volumeSoFar), 100);

    // With a usual volume of 100 and a spread of 40, a minute above 200 is enough, or one above
    // 120 that is at least the third in a row above 100.
    const Series surge = seriesOr (seriesGreater (volume, seriesMulConst (usual, 2)),
                                   seriesAnd (seriesGreaterEqualConst (seriesRunLength (seriesGreater (volume, usual)), 3),
                                              seriesGreater (volume, seriesAdd (usual, seriesDivConst (spread, 2)))));
    // At minute 60 this is 0.04 * 60 / 240 = 0.01, so one percent must have changed hands by then.
    const Series wantedTurnover = seriesDivConst (seriesMulConst (minute, 0.04), 240);         // 4 % of the capital a day

    const auto all = [] (const std::vector<Series>& terms)
    {
        Series joined = terms.front();
        for (size_t i = 1; i < terms.size(); ++i)
            joined = seriesAnd (joined, terms[i]);
        return joined;
    };
    const Series thrust = all ({ seriesGreater (seriesDivConst (volumeSoFar, capital), wantedTurnover),
                                 seriesGreater (average, seriesRef (average, 1)),
                                 seriesGreater (price, highest),
                                 surge,
                                 seriesLessConst (price, limit),
                                 seriesGreaterConst (minute, 15),
                                 seriesLessConst (minute, 210) });

    // The window reaches back to a thrust and so differs from minute to minute, which is why the
    // range below takes a series as its length.
    const Series sinceTop = seriesHhvBars (price, seriesBarsSince (thrust));
    const Series rangeSinceTop = seriesSub (seriesHhvBySeries (price, sinceTop), seriesLlvBySeries (price, sinceTop));
    // The pause must last more than ten minutes after the top and stay narrow: if the day has
    // ranged over 0.40 so far, less than 0.20. Then two rises in a row, above the average price,
    // end it.
    const Series next = all ({ seriesGreaterEqualConst (seriesCount (thrust, 0), 1),
                               seriesGreaterConst (sinceTop, 10),
                               seriesLess (rangeSinceTop, seriesDivConst (seriesSub (highest, lowest), 2)),
                               seriesLessConst (price, limit),
                               surge,
                               seriesGreater (before, twoBefore),
                               seriesGreater (price, before),
                               seriesGreater (price, average),
                               seriesLessConst (minute, 210) });
    // A thrust from minute 16 to 45 gives no signal itself, but it still opens the way for the
    // second kind.
    const Series signal = seriesOr (seriesAnd (thrust, seriesGreaterConst (minute, 45)), next);

    // One signal in fifteen minutes, and the first two of the day.
    const Series alone = seriesAnd (seriesEqualConst (seriesCount (signal, 15), 1), signal);
    const Series firstTwo = seriesAnd (seriesLessEqualConst (seriesCount (alone, 0), 2), alone);
    const Series second = seriesAnd (seriesEqualConst (seriesCount (firstTwo, 0), 2), firstTwo);
    const Series first = seriesAnd (firstTwo, seriesNot (second));

    // Both drawings are added even if their condition never holds, so the chart finds two results
    // for any day of three bars or more.
    const struct { const char* name; const Series& condition; const char* label; std::uint32_t colour; } labels[] = {
        { "一冲", first, "★一冲", 0xFF00FFFF }, { "双冲", second, "★双冲", 0xFFFF00F4 } };
    for (const auto& one : labels)
    {
        auto& draw = addDraw (QNFormulaDraw::text, one.condition, price);
        draw.name = one.name;
        draw.label = one.label;
        draw.colour = one.colour;
    }
    return results;
}
