#include "pages/trade/OrderCancel.h"

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeOutcomes.h"
#include "pages/trade/TradePrompt.h"

static juce::StringArray cancelled;                             // told together, once all are answered

static void tellCancelled()
{
    if (cancelled.isEmpty() || CTradeData::getInstance()->isCancelUnderWay()) return;
    tellOutcome (L"撤单已提交,合同号是" + cancelled.joinIntoString (juce::String (L"、")));
    cancelled.clear();
}

bool trade::askToCancel (const std::vector<OrderInfo>& orders, juce::Component& page, const std::function<void()>& changed)
{
    const juce::Component::SafePointer<juce::Component> alive (&page);
    const auto question = orders.size() == 1 ? cancelQuestion (orders.front()) : L"共有" + juce::String (int (orders.size())) + L"笔委托需要撤单，请确认";
    if (showTradePrompt (question, true) != 1 || alive == nullptr) return false;
    for (const auto& order : orders)
    {
        if (isOfDayBefore (order))
        {
            tellOutcome (cancelFailure (order.orderNO, "非当日委托，不能撤单", {}), true);
            continue;
        }
        CTradeData::getInstance()->cancelOrder (order.orderNO, order.exchCode, [number = order.orderNO, alive, changed]
                                                (bool success, const std::string& message, const CancelOrderResp& answer)
        {
            if (success) cancelled.add (juce::String (number));
            else         tellOutcome (cancelFailure (number, message, answer), true);
            tellCancelled();
            if (success && changed && alive != nullptr) changed();
        });
    }
    return true;
}
