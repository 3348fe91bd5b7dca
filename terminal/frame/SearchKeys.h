#pragma once

// What the search box offers besides instruments: its keys in the order of the list, and what each of them opens.

#include <span>

struct SearchKey
{
    enum class Action { list, stock, keyF5, keyF10, myStocks, kLines, period, blocks, market, trade };

    const char* key;
    const char* caption;                 // null: it works, but is not offered
    Action action;
    const char* target = nullptr;        // a page file, a code or a market
    const char* block = nullptr;         // that the page file lists
};

constexpr int firstPeriodKey = 91;       // of those that stand for the periods of K-lines, one after the other

std::span<const SearchKey> searchKeys();
