#pragma once

// The quote of one stock with its financial figures, and the quote of its sector. Message thread.

#include "data/quotes/CStockInfoDataBase.h"

class CStockInfoData final : public CStockInfoDataBase
{
public:
    void setStockCode (const std::string& code, bool loadFinancial) override;
    void setBlockCode (const std::string& code) override;
    void followIndustry();                          // of the stock: its quote is the block quote from now on
    void clearQuote() override;
    void clearBlockQuote() override                 { blockQuote = {}; }

    const v1::Dyna& getQuote() const                { return quote; }           // all 0 until it comes
    const v1::Dyna& getBlockQuote() const           { return blockQuote; }
    const v1::stBlock& getIndustry() const          { return industry; }
    const v1::Financial& getFinancial() const       { return financial; }       // NaN: not loaded, or not published

private:
    v1::Dyna quote, blockQuote;
    v1::Financial financial;
    v1::stBlock industry;
};

// Trades and their mean size; -1 for Shanghai, which does not tell them.
void deriveTradeCounts (v1::Dyna&);
