#include "data/strategy/CStrategyEntrustMatchData.h"

#include "data/strategy/StrategyAnswer.h"
#include "mdlink/strategy.h"

void CStrategyEntrustMatchData::requestOrders (juce::String id)
{
    if (std::exchange (planId, id) != id)
        requests.forget();

    const auto user = strategyUser();

    if (id.isEmpty() || ! user)
        return;

    strategyTrade_data::getOrderListWithStrategy (user->name, user->token, id.toStdString(), requests.next ([this] (const std::string& text)
    {
        const StrategyAnswer answer (text);
        std::set<juce::String> keys;

        if (! answer.isReadable && ! text.empty())              // nobody can read it; the rows stay
            return;

        if (const auto* orders = answer.data.getArray())
            for (auto& order : *orders)
                if (const auto number = order["orderNo"].toString(), date = order["orderDate"].toString(); number.isNotEmpty() && date.isNotEmpty())
                    keys.insert (number + "-" + date);

        if (onOrderKeys)
            onOrderKeys (keys);
    }));
}
