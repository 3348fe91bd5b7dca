#pragma once

// The rows of the list of trades: each trade with its tick and what it holds. They follow the user's trades only when told
// to reload; ticks stay with their trades. Rows are named by the trade's id, for their places change. Message thread.

#include <deque>
#include <functional>
#include <vector>

#include "data/strategy/TradeStrategyRecord.h"
#include "data/strategy/TradeZongLanData.h"

struct TradeListRow
{
    TradeStrategyRecord record;
    bool selected = false;
    juce::String positionAmount, positionRatio, rowFloatProfit;         // yuan, percent or "--", yuan; empty: not known
};

class TradeListData final
{
public:
    TradeListData();

    std::function<void()> onListChanged;                        // other rows
    std::function<void()> onPositionsChanged;                   // the same rows show something else
    std::function<void()> onSorted;
    std::function<void()> onTotalsChanged;                      // of all trades together

    void reload();
    void figuresChanged();                                      // of the trades, or of the account that they belong to
    const std::deque<TradeListRow>& getRows() const             { return rows; }
    const TradeListRow& rowAt (int index) const;                // an empty one outside
    const TradeZongLanData::TopData& getTotals() const          { return overview.getTopData(); }
    std::vector<std::string> rowIds() const;

    std::vector<TradeListRow> selectedRows() const;
    bool anySelectedRunning() const;
    void toggleSelected (int index);
    void selectAll (bool);
    void deleteSelected (const std::vector<juce::String>& ids); // those of them that do not run by now

    void sortRows (int columnId, bool descending);

private:
    void fillPositions();

    TradeZongLanData overview;
    std::deque<TradeListRow> rows;
};
