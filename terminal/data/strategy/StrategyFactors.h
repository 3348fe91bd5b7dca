#pragma once

// What a stock-selection strategy is made of: entries of the services' catalogues, and the user's choice of them. A chosen entry
// is the catalogue's own, its children cut down to the chosen ones.

#include <algorithm>
#include <vector>

#include <juce_core/juce_core.h>

struct st_xgFactor                              // a condition that stocks must meet
{
    juce::String title, id, pid, abbr, sectorCode, remarks;
    int blockType = 0;                          // 1 industry, 2 concept, 3 region
    bool hasChild = false, mustSelectChild = false, canCustom = false;
    juce::String canCustomUnit;                 // of a range that the user types: 亿股, 万, % …
    int canCustomPointLength = 0;
    juce::String minInputValue { "0" }, maxInputValue { "0" };
    bool childHasMultipleChoices = false, hasAndOrShow = false;
    int defAndOr = 0;                           // 1 all of the chosen children, 2 any of them
    std::vector<st_xgFactor> children;

    bool isCustomRange() const                  { return title == juce::String (L"自定义"); }
};

struct st_buyPri                                // what the stocks that can be bought are ranked by
{
    juce::String title, id, pid, abbr;
    juce::String sortDirection { L"由大到小" };   // or 由小到大
    int titleType = 0;
    bool hasChild = false;
    int arrangeInOrder = 0;
    std::vector<st_buyPri> children;
};

struct st_sellRule                              // a signal to sell
{
    juce::String title, id, pid, abbr, arrangeInOrder, type, remarks;
    std::vector<st_sellRule> children;
};

template <class Entry> struct CatalogueGroup
{
    juce::String key;                           // its title
    std::vector<Entry> items;
};
using FactorGroup = CatalogueGroup<st_xgFactor>;
using BuyPriGroup = CatalogueGroup<st_buyPri>;

struct st_buyAll
{
    std::vector<BuyPriGroup> sortItems;
    juce::String buyTime, singleDayBuyLimit, holdingLimit;
    juce::String maximumPosition;               // percent of the capital for one stock
    juce::String buyTimeMark { "0" };           // "1": buyTime is a time of day
};

struct st_sellAll
{
    std::vector<st_sellRule> sellSignals;
    juce::String holdingPeriod { "3" };         // days
    int sellSignalJoin = 1;                     // 1 all signals, else any
    juce::String takeProfit { "10" }, stopLoss { "7" }, fallBack { "5" }, fallBackPoint { "5" };   // percent, all positive
    bool stopProfitLossSales = false;
};

//==============================================================================
template <class Entry> bool isSameEntry (const Entry& a, const Entry& b)    { return a.title == b.title && a.id == b.id; }

// In place of its earlier choice, or at the end.
template <class Entry> void putEntry (std::vector<Entry>& list, const Entry& entry)
{
    const auto found = std::find_if (list.begin(), list.end(), [&] (auto& e) { return isSameEntry (e, entry); });
    if (found != list.end())
        *found = entry;
    else
        list.push_back (entry);
}

template <class Entry> void removeEntry (std::vector<Entry>& list, const Entry& entry)
{
    std::erase_if (list, [&] (auto& e) { return isSameEntry (e, entry); });
}

// The way from the top of a catalogue to the first entry with this text, everything beside it cut off. Nothing found: an empty entry.
template <class Entry> Entry findBranch (const std::vector<Entry>& list, const juce::String Entry::* member, const juce::String& text)
{
    for (const auto& entry : list)
    {
        const bool isHere = entry.*member == text;
        const auto below = isHere ? Entry() : findBranch (entry.children, member, text);
        if (isHere || (below.*member).isNotEmpty())
        {
            auto branch = entry;
            branch.children.clear();
            if (! isHere)
                branch.children.push_back (below);
            return branch;
        }
    }
    return {};
}

// Two ways that begin with the same entry share it.
template <class Entry> void addBranch (std::vector<Entry>& list, const Entry& branch)
{
    const auto found = std::find_if (list.begin(), list.end(), [&] (auto& e) { return isSameEntry (e, branch); });
    if (found == list.end())
        list.push_back (branch);
    else
        for (const auto& child : branch.children)
            addBranch (found->children, child);
}

template <class Entry> CatalogueGroup<Entry>* findGroup (std::vector<CatalogueGroup<Entry>>& groups, const juce::String& key)
{
    const auto found = std::find_if (groups.begin(), groups.end(), [&] (auto& g) { return g.key == key; });
    return found != groups.end() ? &*found : nullptr;
}
