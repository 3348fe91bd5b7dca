#pragma once

// "撤单": today's open orders, to be cancelled one by one or together. Message thread.

#include "pages/trade/COperateSimCancelTable.h"
#include "pages/trade/CTradeRefresh.h"
#include "pages/trade/ListNote.h"
#include "widgets/buttons/CHvButton.h"

class COperateSimCancel : public juce::Component,
                          public CTradeRefresh,
                          public TradeReload
{
public:
    COperateSimCancel();

    void refresh() override                                     { reloadOrders(); }
    void takeFocus()                                            { table.takeFocus(); }
    void reload() override                                      { reloadOrders(); }
    void reloadOrders();                                        // from the session

    void mouseExit (const juce::MouseEvent&) override           { if (! table.isUnderMouse()) reloadOrders(); }
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    COperateSimCancelTable table;
    ListNote note { { qntd::Order }, [this] { refresh(); resized(); } };
    CHvButton cancelButton { juce::String (L"撤单") }, checkAllButton { juce::String (L"全选中") }, uncheckAllButton { juce::String (L"全不选") };
};
