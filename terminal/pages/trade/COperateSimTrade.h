#pragma once

// Buying or selling: the order form, the five levels of its stock, and what the account holds. Owned by COperateSimTradeView.
// Message thread.

#include "pages/trade/CHoldTable.h"
#include "pages/trade/CTradeInput.h"
#include "pages/trade/ListNote.h"

class COperateSimTrade : public BaseComponent
{
public:
    COperateSimTrade (EOperateSimTradeType side, const juce::String& componentName);

    // Set by the owner. An order is to be confirmed; it comes back through sendBuyOrder or sendSellOrder.
    std::function<void (const qntd::EntrustOrderInfo&, EOperateSimTradeType, const juce::String& stockName)> onSubmitOrder;
    std::function<void (const juce::String& code)> onPositionClicked, onPositionDoubleClicked;

    void setStockCode (const juce::String& code)                        { orderInput.setCode (code); }
    void sendBuyOrder (const qntd::EntrustOrderInfo& order)             { send (order); }
    void sendSellOrder (const qntd::EntrustOrderInfo& order)            { send (order); }
    void refreshPositions();
    void takeFocus()                                                    { orderInput.takeFocus(); }
    void startNextOrder()                                               { orderInput.startNextOrder(); }
    void mendOrder()                                                    { orderInput.mendOrder(); }

    static constexpr int neededHeight = CTradeInput::neededHeight + 8;
    // A Return too many is not for the lists and charts around the form.
    bool keyPressed (const juce::KeyPress& key) override                { return key.isKeyCode (juce::KeyPress::returnKey); }
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void send (const qntd::EntrustOrderInfo&);

    CStockInfoFiveTrade fiveLevelPanel { "TradePanKou" };
    CTradeInput orderInput;
    CHoldTable positionsTable;
    ListNote note { { qntd::Fund, qntd::Position }, [this] { refreshPositions(); resized(); } };
};
