/*
 * Turns buy rules, sell rules and back-test settings into JSON text, and reads such a document
 * back into those structures. buildRulesJson writes the values to calculate with,
 * buildTradeModelJson labelled lines for people to read. The read functions undo the encoding of
 * the first: the position in tenths, the extreme numbers for empty limits and the comma-separated
 * signal ids. Priorities and signals are stored by their abbr alone, so reading needs the
 * catalogues to find the rest.
 */
#include "data/strategy/RulesDocument.h"

#include <cmath>
#include <limits>

#include "data/strategy/JsonText.h"
#include "data/strategy/StrategyCatalogues.h"

using juce::String;
using juce::var;

namespace {

// Compared literally with the texts in the rules: a sort direction that differs from the first is
// written as ascending, and a buying time that differs from the third is read with mark 1.
const String falling { L"由大到小" }, rising { L"由小到大" }, atOpen { L"开盘买入" };

// A field left empty travels as the farthest value that there is.
const String noTakeProfit (std::numeric_limits<int>::max()), noStopLoss (std::numeric_limits<int>::min());

// Six significant digits without trailing zeros: 7.50 gives 7.5, and 1234567 gives 1.23457e+06.
String sixDigits (double value)
{
    char text[32];
    std::snprintf (text, sizeof text, "%g", value);
    return text;
}

// Dropping the sign makes 7 and -7 the same loss; text that is no number gives 0.
String positiveNumber (const String& text)  { return sixDigits (std::abs (text.getDoubleValue())); }

String orZero (const String& text)          { return text.isEmpty() ? "0" : text; }

// The last group that has items wins, with its first item. Null means that nothing is chosen;
// otherwise the pointer leads into the caller's rules and lives no longer than they do.
const st_buyPri* chosenPriority (const st_buyAll& buy)
{
    const st_buyPri* chosen = nullptr;
    for (const auto& group : buy.sortItems)
        if (! group.items.empty())
            chosen = &group.items.front();
    return chosen;
}

// Only leaves are written. The same text goes through the recursion, so at any depth its being
// empty tells whether a comma is due: a group with leaves a and b, then a leaf c, gives a,b,c.
void joinSignalIds (const std::vector<st_sellRule>& rules, String& text)
{
    for (const auto& rule : rules)
        if (rule.children.empty())
            text << (text.isEmpty() ? "" : ",") << rule.abbr;
        else
            joinSignalIds (rule.children, text);
}

}

//==============================================================================
String buildRulesJson (const st_buyAll& buy, const st_sellAll& sell, const BacktestSettings& settings, bool forSave)
{
    // The largest position travels in tenths of the whole: 25 percent is written as 2.5. The stop
    // loss gets its minus sign here, whether it was entered as 7 or -7.
    const auto* priority = chosenPriority (buy);
    String signals;
    joinSignalIds (sell.sellSignals, signals);
    return jsonText (jsonObject ({
        { "buyDateMark", 0 },
        { "buyDate", "" },
        { "buyTime", buy.buyTime },
        { "buyTimeMark", buy.buyTimeMark },
        { "holdingPeriod", sell.holdingPeriod },
        { "holdingLimit", buy.holdingLimit.getIntValue() },
        { "singleDayBuyLimit", buy.singleDayBuyLimit.getIntValue() },
        { "signalsSales", sell.sellSignals.empty() ? 0 : 1 },
        { "stopProfitLossSales", sell.stopProfitLossSales },
        { "takeProfit", sell.takeProfit.isEmpty() ? noTakeProfit : sell.takeProfit },
        { "fallBack", orZero (sell.fallBack) },
        { "stopLoss", sell.stopLoss.isEmpty() ? noStopLoss : "-" + positiveNumber (sell.stopLoss) },
        { "fallBackSales", sell.stopProfitLossSales && sell.fallBackPoint.isNotEmpty() ? 1 : 0 },
        { "fallBackPoint", orZero (sell.fallBackPoint) },
        { "tradingPosition", 0 },
        { "positionRatio", 10 },
        { "maximumPosition", double (float (buy.maximumPosition.getIntValue()) / 10.0f) },
        { "sortField", priority != nullptr ? priority->abbr : String() },
        { "sort", priority == nullptr ? "" : priority->sortDirection == falling ? "desc" : "asc" },
        { "type", forSave ? 2 : 1 },
        { "initialCapital", settings.initialCapital },
        { "startTime", juce::int64 (settings.startTime) },
        { "endTime", juce::int64 (settings.endTime) },
        { "signalsSalesItem", signals },
        { "signalsSalesItemCondition", sell.sellSignalJoin },
        { "conditionText", "" } }));
}

static String takeProfitAndLossText (const st_sellAll& sell)
{
    // A take profit from 100000 percent and a stop loss from 100 percent count as none, which also
    // covers the farthest values used for empty fields. The fall from the highest yield belongs to
    // the take profit, so it is mentioned only together with it.
    String text;
    if (sell.takeProfit.isNotEmpty() && sell.takeProfit.getDoubleValue() < 100000)
    {
        text << L"收益率>=" << sell.takeProfit << L"%时继续持有,";
        if (sell.fallBack.getDoubleValue() > 0)
            text << L"直到最高收益回落" << sell.fallBack << L"%时卖出,";
    }
    if (sell.stopLoss.isNotEmpty() && std::abs (sell.stopLoss.getDoubleValue()) < 100)
        text << L"收益率<= -" << positiveNumber (sell.stopLoss) << L"%卖出,";
    if (sell.fallBackPoint.getDoubleValue() > 0)
        text << L"最高点回落" << sell.fallBackPoint << L"%卖出";
    return text;
}

String buildTradeModelJson (const st_buyAll& buy, const st_sellAll& sell)
{
    juce::Array<var> lines;
    const auto add = [&] (const wchar_t* label, const String& value) { lines.add (jsonObject ({ { "key", label }, { "value", value } })); };

    const auto* priority = chosenPriority (buy);
    add (L"买入优先级", priority != nullptr ? priority->title + priority->sortDirection : String());
    add (L"买入时机", buy.buyTime);
    add (L"单次最大买入", buy.singleDayBuyLimit + L"只");
    add (L"持仓上限", buy.holdingLimit + L"只");
    add (L"单股最大仓位", buy.maximumPosition + "%");
    if (sell.holdingPeriod.getIntValue() > 0)
        add (L"持有天数", sell.holdingPeriod + L"天");
    // Titles of the top level only, unlike the leaf ids in buildRulesJson. Without signals the
    // line stays, with an empty value.
    juce::StringArray signals;
    for (const auto& rule : sell.sellSignals)
        signals.add (rule.title);
    add (L"卖出信号", signals.joinIntoString (String (sell.sellSignalJoin == 1 ? L" 且 " : L" 或 ")));
    if (sell.stopProfitLossSales)
        add (L"止盈止损", takeProfitAndLossText (sell));

    return jsonText (jsonObject ({ { "stockFilter", {} },
                                   { "transactionModel", jsonObject ({ { "title", L"交易模型" }, { "child", lines } }) } }));
}

//==============================================================================
void readBuyRules (const var& document, const std::vector<BuyPriGroup>& catalogue, st_buyAll& buy)
{
    buy.buyTime = document.getProperty ("buyTime", 0).toString();
    // Derived from the text; the mark in the document is not read.
    buy.buyTimeMark = buy.buyTime == atOpen ? "0" : "1";
    // Rounding removes the float error: 33 percent is stored as about 3.29999995 and comes back as
    // 33. A missing key gives 10 percent.
    buy.maximumPosition = String (juce::roundToInt (10 * double (document.getProperty ("maximumPosition", 1))));
    buy.singleDayBuyLimit = document.getProperty ("singleDayBuyLimit", 1).toString();
    buy.holdingLimit = document.getProperty ("holdingLimit", 0).toString();

    auto [group, priority] = findBuyPriorityFactor (catalogue, document["sortField"].toString());
    // A priority that is not found leaves the earlier choice in place.
    if (priority.id.isEmpty())
        return;
    priority.sortDirection = document.getProperty ("sort", "desc") == "desc" ? falling : rising;
    buy.sortItems = { { group, { priority } } };
}

void readSellRules (const var& document, const std::vector<st_sellRule>& catalogue, st_sellAll& sell)
{
    // The second argument is for a missing key only: without takeProfit the field becomes 10,
    // while the farthest value makes it empty.
    const auto text = [&] (const char* key, const var& missing) { return document.getProperty (key, missing).toString(); };
    sell.takeProfit = text ("takeProfit", 10);
    if (sell.takeProfit == noTakeProfit)
        sell.takeProfit.clear();
    sell.stopLoss = text ("stopLoss", -7);
    // The comparison has to come before positiveNumber, which would turn -2147483648 into
    // 2.14748e+09, a limit like any other. A stored -7 becomes 7, as writing adds the sign again.
    sell.stopLoss = sell.stopLoss == noStopLoss ? String() : positiveNumber (sell.stopLoss);
    sell.fallBack = text ("fallBack", 5);
    sell.fallBackPoint = text ("fallBackPoint", 5);
    sell.holdingPeriod = text ("holdingPeriod", 3);
    sell.sellSignalJoin = document["signalsSalesItemCondition"];
    sell.stopProfitLossSales = document["stopProfitLossSales"];
    // Earlier signals go first, so that only those of the document remain. Empty tokens and ids
    // without a rule in the catalogue are skipped.
    sell.sellSignals.clear();
    for (const auto& abbr : juce::StringArray::fromTokens (text ("signalsSalesItem", ""), ",", ""))
        if (const auto rule = findSellSignalFactor (catalogue, abbr); abbr.isNotEmpty() && rule.id.isNotEmpty())
            addBranch (sell.sellSignals, rule);
}

void readBacktestPeriod (const var& document, BacktestSettings& settings)
{
    // Missing times become 0; only the capital has a default of its own.
    settings.startTime = juce::int64 (document["startTime"]);
    settings.endTime = juce::int64 (document["endTime"]);
    settings.initialCapital = document.getProperty ("initialCapital", 100000);
}
