#pragma once

// A page of the trading terminal, as the terminal sees it. Message thread.

#include <functional>

#include <juce_core/juce_core.h>

class CTradeRefresh
{
public:
    virtual ~CTradeRefresh() = default;
    virtual void refresh() = 0;                                 // shows what the session holds now

    std::function<void (const juce::String& code)> onRowDoubleClick, onRowClick;        // "SH600000"
};

// A page that asks the broker itself, or that follows the open orders.
class TradeReload
{
public:
    virtual ~TradeReload() = default;
    virtual void reload() = 0;
};
