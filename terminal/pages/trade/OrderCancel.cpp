#include "pages/trade/OrderCancel.h"

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeOutcomes.h"
#include "pages/trade/TradePrompt.h"
#include "pages/trade/TradeStyle.h"

static constexpr int longestList = 120;                         // what went wrong follows it, and long notices are cut
static std::map<juce::String, juce::StringArray> answered;      // order numbers by what went wrong, if anything: told together, once all are answered

// Whether any was cancelled.
static bool tellAnswered()
{
    if (CTradeData::getInstance()->isCancelUnderWay()) return false;
    const auto all = std::exchange (answered, {});
    for (const auto& [problem, orders] : all)
    {
        const auto numbers = trade::shortened (orders.joinIntoString (juce::String (L"、")), longestList);
        if (problem.isEmpty()) tellOutcome (L"撤单已提交,合同号是" + numbers);
        else                   tellOutcome (L"撤单（委托编号" + numbers + L"）\n" + problem, true);
    }
    return all.contains ({});
}

bool trade::askToCancel (const std::vector<OrderInfo>& orders, juce::Component& page, const std::function<void()>& changed)
{
    const juce::Component::SafePointer<juce::Component> alive (&page);
    if (showTradePrompt (cancelQuestion (orders), true) != 1 || alive == nullptr) return false;
    for (const auto& order : orders)
    {
        if (isOfDayBefore (order))
        {
            answered[cancelFailure ("非当日委托，不能撤单", {})].add (juce::String (order.orderNO));
            continue;
        }
        CTradeData::getInstance()->cancelOrder (order.orderNO, order.exchCode, [number = order.orderNO, alive, changed]
                                                (bool success, const std::string& message, const CancelOrderResp& answer)
        {
            answered[success ? juce::String() : cancelFailure (message, answer)].add (juce::String (number));
            if (tellAnswered() && changed && alive != nullptr) changed();
        });
    }
    tellAnswered();
    return true;
}
