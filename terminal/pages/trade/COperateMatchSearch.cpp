#include "pages/trade/COperateMatchSearch.h"

static constexpr int loadMatches = 10001;

COperateMatchSearch::COperateMatchSearch (bool filter) : filterMode (filter)
{
    table.setColumns (trade::matchColumns());
    table.onCellDoubleClicked = [this] (const juce::String&, int place)
    {
        if (juce::isPositiveAndBelow (place, int (shown.size())))
            trade::openStockOf (shown[std::size_t (place)].exchCode, shown[std::size_t (place)].secuCode);
    };
    addAndMakeVisible (table);
    addAndMakeVisible (note);
    if (filterMode) postCommandMessage (loadMatches);
    else            loadRows ({});
}

void COperateMatchSearch::handleCommandMessage (int command)
{
    if (command == loadMatches && onLoad) onLoad();
}

void COperateMatchSearch::loadRows (const std::set<juce::String>& keys)
{
    lastKeys = keys;
    const auto* session = CTradeData::getInstance();
    shown = session != nullptr ? session->getTodayMatches() : std::vector<OrderInfo>();
    trade::sortNewestFirst (shown);
    if (filterMode) std::erase_if (shown, [&] (const OrderInfo& match) { return ! trade::isAskedFor (match, keys); });

    trade::Rows rows;
    for (const auto& match : shown) rows.push_back (trade::matchRowOf (match));
    table.setRows (rows);
}
