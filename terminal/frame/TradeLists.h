#pragma once

// Tables of the trading terminal that stand in pages of others as well. Message thread.

#include <functional>
#include <set>

#include <juce_gui_basics/juce_gui_basics.h>

// Today's orders, or today's matches, of the signed-in account.
struct TradeListPage : juce::Component
{
    // By "order number-date"; "empty" alone stands for all. Stays in force when the session brings new rows.
    virtual void loadRows (const std::set<juce::String>& keys) = 0;

    std::function<void()> onLoad;               // asked once the page is there: time to call loadRows
};

// What the account holds.
struct TradePositionsPage : juce::Component
{
    std::function<void (const juce::String& code)> onStockChosen;
};
