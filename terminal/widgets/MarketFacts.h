#pragma once

// What widgets ask about the market and the user's stocks. The program sets these functions at its start, a test sets
// its own; until then each answers "nothing known". Message thread only.

#include <functional>
#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

struct MarketFacts
{
    // What the quote lists know of a column with this caption, the first entry first.
    struct HeaderColumn
    {
        juce::String key;
        juce::String caption;
        juce::String explanation;                                   // not empty: a question mark beside the caption
        int justification = juce::Justification::centred;
        bool hasButton = false;
    };
    std::function<std::vector<HeaderColumn> (const juce::String& caption)> headerColumns = [] (auto&)
    { return std::vector<HeaderColumn>(); };

    // Trading days as seconds since 1970 of their midnight at UTC+8; 0 and an empty list when unknown.
    std::function<juce::int64()> latestTradeDay = [] { return juce::int64 (0); };
    std::function<std::vector<juce::int64> (juce::int64 from, juce::int64 to)> tradeDays = [] (auto, auto)
    { return std::vector<juce::int64>(); };

    // Tells the market's time (seconds since 1970) at once and whenever it moves, until the answer is let go.
    using MarketTime = std::function<void (juce::int64 seconds, bool newTradingDay)>;
    std::function<std::shared_ptr<void> (MarketTime)> watchMarketTime = [] (auto) { return std::shared_ptr<void>(); };

    // The user's own stocks. Results carry the id that watchMyStocks gave to the one who asked.
    std::function<bool (const juce::String& code)> isMyStock = [] (auto&) { return false; };
    using MyStockResult = std::function<void (int kind, const juce::String& text, const juce::String& group, int id)>;
    std::function<int (MyStockResult)> watchMyStocks = [] (auto) { return 0; };
    std::function<void (int id)> forgetMyStocks = [] (auto) {};

    std::function<void (const juce::String& sender, const juce::String& code, const juce::StringArray& list)>
        openStock = [] (auto&, auto&, auto&) {};
};

inline MarketFacts marketFacts;
