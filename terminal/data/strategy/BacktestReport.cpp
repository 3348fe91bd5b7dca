/*
 * Turns the JSON of a finished back-test into cells of text and colour. The constructor parses the
 * text, walks three tables of keys in order and formats each figure through formatValue. A
 * figure's place in its table decides its place in the result, and the enum of BacktestReport
 * counts on that. The yield entries become the curve, whether or not there is an analysis.
 */
#include "data/strategy/BacktestReport.h"

#include <cmath>

#include "data/quotes/Numbers.h"
#include "settings/ReadJson.h"

namespace {

// form is a set of bits: money | bySign is 5, a coloured amount. count passes 0 decimals to
// formatValue, every other form 2.
struct Figure
{
    const char* key;
    enum { plain = 0, bySign = 1, percent = 2, money = 4, count = 8 };
    int form;
};

// "--" is no key: the benchmark's bars fill that place.
constexpr Figure overviewFigures[] {
    { "initialCapital", Figure::money },
    { "availableFunds", Figure::money },
    { "totalProfit", Figure::money | Figure::bySign },
    { "totalCommission", Figure::money },
    { "totalRevenue", Figure::percent | Figure::bySign },
    { "--", Figure::plain },
    { "--", Figure::plain },
    { "annualizedReturn", Figure::percent | Figure::bySign },
    { "--", Figure::plain },
    { "maxRetreat", Figure::percent },
    { "annualizedVolatility", Figure::percent },
    { "--", Figure::plain },
    { "--", Figure::plain },
    { "sharpeRatio", Figure::plain },
    { "sortinoRatio", Figure::plain },
    { "kamaRatio", Figure::plain },
    { "--", Figure::plain },
    { "treynorRatio", Figure::plain } };

// These 24 fill places 0 to 23 of trades. The constructor adds three text cells and limitUpFigures
// behind them, 30 in all, so a new entry here moves every later one.
constexpr Figure tradeFigures[] {
    { "pcTimes", Figure::count },
    { "profitTimes", Figure::count },
    { "lossTimes", Figure::count },
    { "dailyVolatilityRate", Figure::percent },                     // days that rose
    { "winningRate", Figure::percent },
    { "tradeDays", Figure::count },
    { "emptyDays", Figure::count },
    { "riskDays", Figure::count },                                  // days that rose
    { "fallDays", Figure::count },
    { "maxSingleProfit", Figure::money | Figure::bySign },
    { "avgSingleProfit", Figure::money | Figure::bySign },
    { "maxSingleLoss", Figure::money | Figure::bySign },
    { "avgSingleLoss", Figure::money | Figure::bySign },
    { "avgHoldingDays", Figure::count },
    { "avgPosition", Figure::percent },
    { "maxSinglePositionRatio", Figure::percent },
    { "maxSingleRise", Figure::percent | Figure::bySign },
    { "maxSingleFall", Figure::percent | Figure::bySign },
    { "maxRiseDays", Figure::count },
    { "maxFallDays", Figure::count },
    { "maxRetreatSustainDays", Figure::count },
    { "maxRetreatDay", Figure::percent },
    { "maxRetreatWeek", Figure::percent },
    { "maxRetreatMonth", Figure::percent } };

constexpr Figure limitUpFigures[] {
    { "golpeTimes", Figure::count },
    { "sealingPlateRate", Figure::percent },
    { "nextDayIncr", Figure::percent | Figure::bySign } };

ReportCell textCell (const juce::String& text)  { return { text.isEmpty() ? "--" : text, plainFigure }; }

template <size_t count>
void addFigures (const juce::var& analysis, const Figure (&figures)[count], std::vector<ReportCell>& to)
{
    for (const auto& [key, form] : figures)
        to.push_back (formatValue (figureOf (analysis[key]), form & Figure::bySign, form & Figure::percent, form & Figure::count ? 0 : 2, form & Figure::money));
}

// As many digits as it has, six at most, but never "1e+06".
juce::String shortNumber (double value)
{
    // %g keeps six digits and turns to an exponent for large and tiny numbers: 1234567 would read
    // 1.23457e+06.
    if (const auto size = std::abs (value); size >= 1e6 || (size > 0 && size < 1e-4))
        return formatDecimals (value, 0);
    return juce::String::formatted ("%g", value);
}

}

ReportCell formatValue (double value, bool colourBySign, bool percent, int decimals, bool thousands)
{
    if (! hasFigure (value))
        return textCell ({});

    // A fraction of 0.125 becomes 12.5 here, before formatStrategyValue gets it.
    const auto shown = percent ? value * 100 : value;
    // decimals only separates 0 from the rest; its size is not passed on.
    return { decimals == 0 ? shortNumber (shown) : formatStrategyValue (shown, percent, thousands),
             colourBySign ? riseFallColour (value) : plainFigure };
}

bool BacktestReport::isReport (const juce::var& document)
{
    return document["analysis"].isObject() || document["yieldVos"].isArray();
}

BacktestReport::BacktestReport (const std::string& text)
{
    const auto document = parseJson (juce::String::fromUTF8 (text.c_str()));
    const auto& analysis = document["analysis"];
    isReadable = isReport (document);
    // Set outside the test for an analysis, since the header gives these two no initial value.
    totalRevenue = figureOf (analysis["totalRevenue"]);
    annualizedReturn = figureOf (analysis["annualizedReturn"]);

    if (analysis.isObject())
    {
        hasDays = int (analysis["tradeDays"]) > 0;
        // Either figure above 0 is enough; a missing one converts to 0.
        hasTrades = double (analysis["totalCommission"]) > 0 || int (analysis["pcTimes"]) > 0;
        isShortOfMoney = int (analysis["shortOfMoneyTimes"]) > 0;
        cutPurchases = analysis["shortOfVolumeTimes"];
        dates = analysis["startDate"].toString() + " - " + analysis["endDate"].toString();
        addFigures (analysis, overviewFigures, overview);
        addFigures (analysis, tradeFigures, trades);
        trades.push_back (textCell ({}));                           // the industry held most: no service tells it
        trades.push_back (textCell (analysis["maxProfitStock"].toString()));
        // The inner textCell puts -- for a missing end, so a start alone gives "2023-11-01 - --".
        trades.push_back (textCell (textCell (analysis["maxRetreatCycleStart"].toString()).first + " - "
                                    + textCell (analysis["maxRetreatCycleEnd"].toString()).first));
        addFigures (analysis, limitUpFigures, trades);
    }

    // midnightOfDay returns 0 for an unreadable date; such entries and those without a number are
    // left out. The order stays that of the document, and ComparedCurves needs it ascending.
    if (const auto* yields = document["yieldVos"].getArray())
        for (const auto& entry : *yields)
            if (const auto day = midnightOfDay (entry["time"].toString().toStdString()); day != 0 && hasFigure (figureOf (entry["yield"])))
                curve.emplace_back (day, figureOf (entry["yield"]));
}
