#include "pages/trade/CTodayCommissPage.h"

#include "pages/trade/OrderCancel.h"
#include "widgets/dialogs/QNBubble.h"

static constexpr int loadCommand = 10001;

CTodayCommissPage::CTodayCommissPage (bool openDetail, bool isEmbedded) : embedded (isEmbedded)
{
    table.setColumns (trade::orderColumns (400));
    table.onCellDoubleClicked = [this, openDetail] (const juce::String&, int place)
    {
        if (! juce::isPositiveAndBelow (place, int (shown.size()))) return;
        const auto order = shown[std::size_t (place)];
        if (openDetail) trade::openStockOf (order.exchCode, order.secuCode);
        else            askToCancel (order);
    };
    addAndMakeVisible (table);
    addAndMakeVisible (note);
    if (embedded) postCommandMessage (loadCommand);
    else          loadRows ({});
}

void CTodayCommissPage::handleCommandMessage (int command)
{
    if (command == loadCommand && onLoad) onLoad();
}

void CTodayCommissPage::loadRows (const std::set<juce::String>& keys)
{
    lastKeys = keys;
    const auto* session = CTradeData::getInstance();
    shown = session != nullptr ? session->getTodayOrders() : std::vector<OrderInfo>();
    trade::sortNewestFirst (shown);
    if (embedded) std::erase_if (shown, [&] (const OrderInfo& order) { return ! trade::isAskedFor (order, keys); });

    trade::Rows rows;
    std::vector<juce::String> remarks;
    for (const auto& order : shown)
    {
        rows.push_back (trade::rowOf (order));
        remarks.push_back (juce::String (order.operateRemarkText));
    }
    table.setColumns (trade::orderColumns (trade::remarkWidthFor (remarks, table.getCellFont())));
    table.setRows (rows);
}

// Takes the order by value: while the question is open, the list goes on changing.
void CTodayCommissPage::askToCancel (OrderInfo order)
{
    const auto status = juce::String (order.orderStatusCode).getIntValue();
    const auto* refusal = status == 8 ? L"该笔委托已全部成交" : status == 6 ? L"该笔委托已全部撤单" : status == 9 ? L"该笔委托已为废单"
                        : order.orderType == "2" ? L"操作非法，不可撤销撤单委托。" : order.orderNO.empty() ? L"该笔委托没有委托编号，不能撤单" : nullptr;
    if (refusal != nullptr)
    {
        QNBubble::showTipOver (this, refusal);
        return;
    }
    trade::askToCancel ({ order }, *this);
}
