#pragma once

// What the list of trades shows in each of its columns.

#include "data/quotes/stFullQuote.h"
#include "data/strategy/TradeListData.h"

void fillTradeCell (const TradeListRow&, const juce::String& columnKey, quote_data::stUserDefineItem&);
juce::String businessTypeName (int code);                       // 1 股票; empty for one that nobody knows
