/*
 * Turns the trades of TradeStrategyListMgr into rows, which are copies, and adds the figures that
 * overview holds for each plan. reload builds the rows anew, shows them with the figures known so
 * far and then asks for fresh ones. When overview reports a change, figuresChanged fills the same
 * rows again and tells the page through the callbacks, which may be left empty.
 */
#include "data/strategy/TradeListData.h"

#include <algorithm>
#include <set>

#include "data/quotes/Numbers.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "data/trade/CTradeData.h"
#include "mdlink/QuoteField.h"

TradeListData::TradeListData()
{
    overview.onOverviewChanged = [this] { figuresChanged(); };
}

void TradeListData::figuresChanged()
{
    // The rows are filled before the callbacks, so a page that reads them there finds the new
    // figures.
    fillPositions();

    if (onTotalsChanged)
        onTotalsChanged();

    if (onPositionsChanged)
        onPositionsChanged();
}

void TradeListData::reload()
{
    // Ticks are remembered by id, because a trade may have another place after the reload.
    std::set<juce::String> ticked;

    for (auto& row : rows)
        if (row.selected)
            ticked.insert (row.record.id);

    rows.clear();

    // A trade that has no id yet cannot be matched and comes back without its tick.
    for (auto& trade : TradeStrategyListMgr::getInstance()->getStrategies())
        rows.push_back ({ trade, trade.id.isNotEmpty() && ticked.count (trade.id) > 0, {}, {}, {} });

    fillPositions();

    if (onListChanged)
        onListChanged();

    overview.requestOverview();
}

const TradeListRow& TradeListData::rowAt (int index) const
{
    // Static, so the reference is still good after the return.
    static const TradeListRow none;
    return juce::isPositiveAndBelow (index, int (rows.size())) ? rows[size_t (index)] : none;
}

// One that the service has not confirmed yet has no id, but a row all the same.
std::vector<std::string> TradeListData::rowIds() const
{
    std::vector<std::string> ids;

    for (auto& row : rows)
        ids.push_back (row.record.id.isNotEmpty() ? row.record.id.toStdString() : "new " + row.record.jymc.toStdString());

    return ids;
}

std::vector<TradeListRow> TradeListData::selectedRows() const
{
    std::vector<TradeListRow> selected;
    // These are copies, which stay usable when a reload replaces the rows.
    std::copy_if (rows.begin(), rows.end(), std::back_inserter (selected), [] (auto& row) { return row.selected; });
    return selected;
}

bool TradeListData::anySelectedRunning() const
{
    return std::any_of (rows.begin(), rows.end(), [] (auto& row) { return row.selected && row.record.isRunning(); });
}

void TradeListData::toggleSelected (int index)
{
    if (! juce::isPositiveAndBelow (index, int (rows.size())))
        return;

    auto& selected = rows[size_t (index)].selected;
    selected = ! selected;

    if (onPositionsChanged)
        onPositionsChanged();
}

void TradeListData::selectAll (bool select)
{
    for (auto& row : rows)
        row.selected = select;

    if (onPositionsChanged)
        onPositionsChanged();
}

void TradeListData::deleteSelected (const std::vector<juce::String>& ids)
{
    auto* trades = TradeStrategyListMgr::getInstance();
    std::vector<juce::String> stopped;

    // Asked of the manager and not of the rows, whose copies may be older. removeStrategies itself
    // does not look at the running state.
    for (auto& id : ids)
        if (! trades->getStrategyById (id).isRunning())
            stopped.push_back (id);

    trades->removeStrategies (stopped);
}

void TradeListData::fillPositions()
{
    const auto* session = CTradeData::getInstance();
    // Without an account session the assets count as 0, which makes the share "--" below.
    const double assets = session != nullptr ? session->getFundRecord().grossAssetAmt : 0;

    for (auto& row : rows)
    {
        const auto& item = overview.getSummaryItem (row.record.zxfa);
        row.positionAmount = item.listPositionValue;
        row.rowFloatProfit = item.floatProfit;
        // A value of 2500 with assets of 10000 gives 25 percent. An unknown value leaves the share
        // empty, while a known one without usable assets shows "--".
        row.positionRatio = item.listPositionValue.isEmpty()      ? juce::String()
                          : hasValue (assets) && assets > 0       ? juce::String (item.listPositionValue.getDoubleValue() / assets * 100)
                                                                  : juce::String ("--");
    }
}

void TradeListData::sortRows (int columnId, bool descending)
{
    // The figures are texts, so they are compared as numbers; an empty one or "--" counts as 0.
    const auto keyOf = [columnId] (const TradeListRow& row)
    {
        switch (columnId)
        {
            case QuoteField::positionValue:    return row.positionAmount.getDoubleValue();
            case QuoteField::positionShare:    return row.positionRatio.getDoubleValue();
            case QuoteField::floatingProfit:   return row.rowFloatProfit.getDoubleValue();
            case QuoteField::createdAt:        return double (row.record.createTime);
            case QuoteField::runSince:         return double (row.record.runTime);
            default:                         return 0.0;
        }
    };

    // Rows with equal keys keep their order, and a column without a key gives 0 for all rows and
    // so moves none. Descending swaps the comparison and does not negate it, since equal rows must
    // compare as false both ways.
    std::stable_sort (rows.begin(), rows.end(), [&] (auto& a, auto& b) { return descending ? keyOf (a) > keyOf (b) : keyOf (a) < keyOf (b); });

    if (onSorted)
        onSorted();
}
