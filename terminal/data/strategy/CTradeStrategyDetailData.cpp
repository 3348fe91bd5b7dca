#include "data/strategy/CTradeStrategyDetailData.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "data/quotes/Numbers.h"
#include "data/strategy/StrategyAnswer.h"
#include "mdlink/strategy.h"

namespace {

constexpr int refreshPeriod = 3000;

struct Metric
{
    const char* key;
    int decimals;
    bool percent, bySign, grouped;
};

const Metric metrics[] {
    { "strategyTotalReturnRate",       2, true,  true,  false },
    { "todayProfit",                   2, false, true,  true },
    { "strategyProfit",                2, false, true,  true },
    { "strategyReturnRate",            2, true,  true,  false },
    { "benchmarkReturnRate",           2, true,  true,  false },
    { "maxDrawdown",                   2, true,  false, false },
    { "annualizedStrategyReturnRate",  2, true,  true,  false },
    { "annualizedBenchmarkReturnRate", 2, true,  true,  false },
    { "excessReturnRate",              2, true,  true,  false },
    { "annualizedExcessReturnRate",    2, true,  true,  false },
    { "winRate",                       2, true,  true,  false },
    { "dailyWinRate",                  2, true,  true,  false },
    { "profitableCount",               0, false, true,  false },
    { "lossCount",                     0, false, true,  false },
    { "closePositionCount",            0, false, false, false },
    { "sharpeRatio",                   2, false, false, false },
    { "sortinoRatio",                  2, false, false, false },
    { "calmarRatio",                   2, false, false, false } };

const std::string withoutFigures = R"({"data":{}})";

constexpr size_t longestPlain = 15;

bool needsScientific (double value, int decimals)
{
    const auto size = std::abs (value);
    return size != 0 && (size >= 1e12 || size <= 1e-6 || size_t (formatDecimals (value, decimals).length()) > longestPlain);
}

// "1.5E+12", "2E-7"
juce::String formatScientific (double value, int decimals)
{
    char text[64];
    std::snprintf (text, sizeof text, "%.*e", decimals, value);
    const juce::String written (text);
    auto mantissa = written.upToFirstOccurrenceOf ("e", false, false);
    const int exponent = written.fromFirstOccurrenceOf ("e", false, false).getIntValue();

    if (mantissa.containsChar ('.'))
        mantissa = mantissa.trimCharactersAtEnd ("0").trimCharactersAtEnd (".");

    return mantissa + (exponent >= 0 ? "E+" : "E") + juce::String (exponent);
}

}

CTradeStrategyDetailData::CTradeStrategyDetailData (const juce::String& id)
{
    setStrategy (id);
}

void CTradeStrategyDetailData::setStrategy (const juce::String& id)
{
    planId = id;
    dataRequests.forget();
    curveRequests.forget();
    requestTradeData();
    requestEarnings();
    startTimer (refreshPeriod);
}

void CTradeStrategyDetailData::lockChanged()
{
    if (lock.isLocked())                                        // at once, not with the next answers
    {
        handleTradeData ({});
        handleEarnings ({});
    }
    else
        setStrategy (planId);
}

void CTradeStrategyDetailData::timerCallback()
{
    requestTradeData();
    requestEarnings();                                          // there is a new day after each close
}

void CTradeStrategyDetailData::requestTradeData()
{
    if (const auto user = strategyUser())
        strategyTrade_data::getStrategyTradeData (user->id, user->name, user->token, planId.toStdString(),
                                                  dataRequests.next ([this] (const std::string& answer) { handleTradeData (answer); }));
}

void CTradeStrategyDetailData::requestEarnings()
{
    if (const auto user = strategyUser())
        strategyTrade_data::getStrategyEarnings (user->id, user->name, user->token, planId.toStdString(),
                                                 curveRequests.next ([this] (const std::string& answer) { handleEarnings (answer); }));
}

CTradeStrategyDetailData::Figure CTradeStrategyDetailData::formatMetric (const juce::var& field, bool bySign, bool percent, int decimals, bool grouped)
{
    const auto value = figureOf (field);

    if (! hasFigure (value))
        return { "--", plainFigure };

    const auto shown = percent ? value * 100 : value;
    auto text = needsScientific (shown, decimals) ? formatScientific (shown, decimals) + (percent ? "%" : "")
                                                  : formatStrategyValue (shown, percent, grouped, decimals);
    return { text, bySign ? riseFallColour (value) : plainFigure };
}

void CTradeStrategyDetailData::handleTradeData (const std::string& text)
{
    const StrategyAnswer answer (lock.isLocked() ? withoutFigures : text);

    if (! answer.isReadable)                                    // the last figures stay
        return;

    const auto& data = answer.data;

    if (! data.isObject())                                      // nothing is known of this strategy
    {
        if (onSummary)
            onSummary ({});
        return;
    }

    std::vector<Figure> figures;

    for (auto& m : metrics)
        figures.push_back (formatMetric (data[m.key], m.bySign, m.percent, m.decimals, m.grouped));

    const auto startDate = data["startDate"].toString();
    figures.emplace_back (startDate.isNotEmpty() ? startDate : juce::String ("--"), plainFigure);

    const auto today = figureText (data["todayReturnRate"]);
    tradeGaiKuang summary;
    summary.strategyTotalReturnRate = figures[0].first;
    summary.benchmarkReturnRate = figures[4].first;
    summary.todayReturnRate = today.isEmpty() ? today : juce::String (today.getDoubleValue() * 100);
    summary.floatProfit = figureText (data["floatProfit"]);
    summary.maxDrawdown = figures[5].first;
    summary.positionValue = figureText (data["positionValue"]);
    summary.winRate = figures[10].first;
    summary.sharpeRatio = figures[15].first;

    const auto tellMetrics = onMetrics;                         // whoever listens may replace this object
    const auto tellSummary = onSummary;

    if (tellMetrics)
        tellMetrics (figures);

    if (tellSummary)
        tellSummary (summary);
}

void CTradeStrategyDetailData::handleEarnings (const std::string& text)
{
    const StrategyAnswer answer (lock.isLocked() ? withoutFigures : text);

    if (! answer.isReadable)
        return;

    ReturnCurve strategy, benchmark, excess;
    double highest = std::numeric_limits<double>::lowest(), lowest = std::numeric_limits<double>::max();

    if (const auto* points = answer.data.getArray())
        for (auto& point : *points)
        {
            const auto time = midnightOfDay (point["date"].toString().toStdString());
            const auto own = figureOf (point["profitRate"]), index = figureOf (point["hs300ProfitRate"]);
            const double values[] { own, index, own - index };

            if (time <= 0 || ! hasFigure (values[2]))           // one that is missing, too
                continue;

            highest = std::max ({ highest, values[0], values[1], values[2] });
            lowest = std::min ({ lowest, values[0], values[1], values[2] });
            strategy.emplace_back (time, values[0]);
            benchmark.emplace_back (time, values[1]);
            excess.emplace_back (time, values[2]);
        }

    if (onCurve)
        onCurve (strategy, benchmark, excess, highest, lowest);
}
