#pragma once

// "当日委托": today's orders. In the terminal a double-click cancels one; inside another page it shows only the orders that
// this one asks for, and a double-click opens the stock. Message thread.

#include "frame/TradeLists.h"
#include "pages/trade/CPositionTable.h"
#include "pages/trade/CTradeRefresh.h"
#include "pages/trade/ListNote.h"
#include "pages/trade/TradeRows.h"

class CTodayCommissPage : public TradeListPage,
                          public CTradeRefresh
{
public:
    CTodayCommissPage (bool openDetailOnDoubleClick, bool embedded);

    void loadRows (const std::set<juce::String>& keys) override;
    void refresh() override                                     { loadRows (lastKeys); }

    void handleCommandMessage (int) override;
    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::black); }
    void resized() override                                     { table.setBounds (note.takeRoom (getLocalBounds().reduced (10, 0).withTrimmedTop (10))); }

private:
    void askToCancel (OrderInfo);

    CPositionTable table;
    std::vector<OrderInfo> shown;                               // one for each row, in the order in which the table got them
    std::set<juce::String> lastKeys;
    const bool embedded;
    ListNote note { { qntd::Order }, [this] { refresh(); resized(); }, embedded };
};
