#pragma once

// "当日成交": today's matches; inside another page only those of the orders that this one asks for. Message thread.

#include "frame/TradeLists.h"
#include "pages/trade/CPositionTable.h"
#include "pages/trade/CTradeRefresh.h"
#include "pages/trade/ListNote.h"
#include "pages/trade/TradeRows.h"

class COperateMatchSearch : public TradeListPage,
                            public CTradeRefresh
{
public:
    explicit COperateMatchSearch (bool filterMode);

    void loadRows (const std::set<juce::String>& keys) override;
    void refresh() override                                     { loadRows (lastKeys); }

    void handleCommandMessage (int) override;
    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::black); }
    void resized() override                                     { table.setBounds (note.takeRoom (getLocalBounds().reduced (10, 0).withTrimmedTop (10))); }

private:
    CPositionTable table;
    std::vector<OrderInfo> shown;                               // one for each row, in the order in which the table got them
    std::set<juce::String> lastKeys;
    const bool filterMode;
    ListNote note { { qntd::Match }, [this] { refresh(); resized(); }, filterMode };
};
