#pragma once

// One row of a quotation or result list: the records of one code. Built in one go, then shared and only read.

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include <juce_core/juce_core.h>

#include "mdlink/records.h"

struct TitleCell                                 // one value of an extra column
{
    int tag = 0;
    std::vector<juce::String> texts;             // readers show the first
    std::uint32_t colour = 0xffffffff;
    std::vector<std::shared_ptr<void>> items;

    TitleCell() = default;
    TitleCell (const juce::String& text) : texts { text } {}
};

struct ResultSlot                                // where a row keeps what a service sent beside the quote
{
    enum Id : int
    {
        none = -1, mainFunds = 1, institutionBought = 2, mainForceBought = 3, seatBought = 4, daysHeld = 12,
        shareOfMoney = 13, openedAt = 14, closedAt = 15, yield = 16, buyPrice = 17, sellPrice = 18, matchPrice = 19,
        matchVolume = 20, matchedAt = 21, researcher = 22, reportDay = 24, seatFunds = 26, institutionFunds = 27,
        expectedRevenue = 28, expectedProfit = 29, expectedEarnings = 30, expectedPe = 31, expectedGrowth = 32,
        rating = 33, opinion = 34, news = 35, event = 36, heat = 37, daysSinceStart = 41, strengthState = 42,
        strengthFactor = 43, againstIndustry = 44, againstMarket = 45, testedYield = 48, reason = 49,
        testedModel = 50, changedAt = 66, side = 67, cost = 68, weight = 69, exitPrice = 70, riseSince = 71,
        profit = 72, status = 74, soldAfterRise = 78, signalDays = 83, signalStatus = 84
    };
};

namespace quote_data {

struct stUserDefineOfTitleData                   // extra columns of one code, by ResultSlot
{
    static constexpr int slots = 85;

    std::string name, code;
    std::vector<std::shared_ptr<void>> items;

    TitleCell& cell (int slot)                   { return written[slot]; }
    const TitleCell& cell (int slot) const;      // an empty one where nothing was written
    juce::String text (int slot) const
    {
        auto& c = cell (slot);
        return c.texts.empty() ? juce::String() : c.texts.front();
    }

private:
    std::map<int, TitleCell> written;
};

struct stUserDefineItem                          // what a list's owner puts into a cell of its own columns
{
    enum Kind { plain = 0, checkBox = 1 };
    struct Part { int id = 0; juce::String text; };

    int kind = plain;
    std::vector<juce::String> texts;             // the first is shown
    std::vector<Part> parts;                     // buttons or tags side by side, in place of a text
    std::uint32_t colour = 0;                    // 0: that of the column
};

struct stFullQuote
{
    struct Signal { std::string code; int status = 0; };

    v1::Dyna dyna;
    v1::FundFlow fundFlow;
    v1::Financial financial;
    Signal signal;
    stUserDefineOfTitleData extra;
};

using QuoteRows = std::vector<std::pair<std::string, std::shared_ptr<stFullQuote>>>;     // code first

}

// The order of ranked pairs (item, number): by number alone, numbers without a value last in both directions.
struct RankOrder
{
    bool descending = false;

    bool operator() (double a, double b) const;
    template <class Item> bool operator() (const std::pair<Item, double>& a, const std::pair<Item, double>& b) const
    {
        return (*this) (a.second, b.second);
    }
};
