#pragma once

// Answers of the stock-pool, selection and finance services as rows of a quotation list. Any thread.

#include <string>

#include "data/quotes/stFullQuote.h"

void parseStockPoolResult (const std::string& text, quote_data::QuoteRows& rows);
void parseFinancialResult (const std::string& text, quote_data::QuoteRows& rows);
juce::String stockPoolStateText (int state);                 // 1 "启动", 2 "领跑", 3 "跟随"
