/*
 * Polls the strategy service for the user's trades and keeps the last figures as ready texts; logs
 * come only on request. requestOverview() starts the timer that calls it again, so one call sets
 * the polling going. An answer passes through parseOverview() and then to the listener. The lock
 * acts on the getters alone: the figures beneath go on being updated.
 */
#include "data/strategy/TradeZongLanData.h"

#include <algorithm>

#include "data/strategy/StrategyAnswer.h"
#include "data/strategy/StrategyFigures.h"
#include "mdlink/strategy.h"

static constexpr int overviewPeriod = 3000;

void TradeZongLanData::requestOverview()
{
    // Without a user nothing is sent, but a timer that already runs goes on, so polling resumes at
    // the first tick that finds one.
    const auto user = strategyUser();

    if (! user)
        return;

    if (std::exchange (userId, user->id) != user->id)           // nothing of the former user's stays on the screen
    {
        topData = {};
        items.clear();

        if (onOverviewChanged)
            onOverviewChanged();
    }

    // startTimer() on a running timer begins its countdown anew, so a call in between would shift
    // the beat.
    if (! isTimerRunning())
        startTimer (overviewPeriod);

    strategyTrade_data::getTradeStrategyListData (user->id, user->name, user->token, overviewRequests.next ([this] (const std::string& answer)
    {
        parseOverview (answer);

        // Told also when the answer was unusable and the figures are the old ones.
        if (onOverviewChanged)
            onOverviewChanged();
    }));
}

void TradeZongLanData::requestLogs (const juce::String& planId, const juce::String& date, const juce::String& startDate, int levels)
{
    const auto user = strategyUser();

    if (! user)
        return;

    strategyTrade_data::getTradeLogsWithStrategy (user->name, user->token, planId.toStdString(), date.toStdString(), startDate.toStdString(),
                                                  unsigned (levels), logRequests.latest ([this] (const std::string& answer)
    {
        parseLogs (answer);

        if (onLogsChanged)
            onLogsChanged();
    }), 1, 20000);
}

const TradeZongLanData::TopData& TradeZongLanData::getTopData() const
{
    static const TopData none;
    return lock.isLocked() ? none : topData;
}

const tradeGaiKuang& TradeZongLanData::getSummaryItem (const juce::String& planId) const
{
    static const tradeGaiKuang none;
    // The result may point into items, which the next usable answer clears, so it must not be
    // kept.
    const auto found = std::find_if (items.begin(), items.end(), [&] (auto& item) { return item.strategyId == planId; });
    return found != items.end() && ! lock.isLocked() ? *found : none;
}

void TradeZongLanData::parseOverview (const std::string& text)
{
    const StrategyAnswer answer (text);

    if (! answer.data.isObject())                               // the last figures stay
        return;

    const auto top = answer.data["topData"], list = answer.data["listData"];
    topData = { figureText (top["todayReturnRate"]), figureText (top["strategyReturnRate"]), figureText (top["positionValue"]),
                figureText (top["floatProfit"]) };
    items.clear();

    // The ids come from the members' values, not their names; without an object here the list
    // stays empty.
    if (auto* members = list.getDynamicObject())
        for (auto& member : members->getProperties())
        {
            const auto& item = member.value;
            // Filled by position: the order must be that of tradeGaiKuang's fields.
            items.push_back ({ item["strategyId"].toString(), figureText (item["strategyTotalReturnRate"]), figureText (item["benchmarkReturnRate"]),
                               figureText (item["todayReturnRate"]), figureText (item["floatProfit"]), figureText (item["maxDrawdown"]),
                               figureText (item["positionValue"]), figureText (item["winRate"]), figureText (item["sharpeRatio"]),
                               figureText (item["positionValue"]) });
        }
}

void TradeZongLanData::parseLogs (const std::string& text)
{
    const StrategyAnswer answer (text);
    // Unlike the overview, an unreadable answer empties the list; logsKnown then tells a failure
    // from a log without lines.
    logsKnown = answer.isReadable;
    logs.clear();

    if (const auto* lines = answer.data.getArray())
        for (auto& line : *lines)
            logs.push_back ({ line["strategyId"].toString(), line["logLevel"].toString(), line["logMessage"].toString(), line["queryDate"].toString() });
}
