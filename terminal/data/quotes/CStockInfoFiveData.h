#pragma once

// The five best levels on both sides of one stock. Message thread.

#include "data/quotes/CStockInfoDataBase.h"

using FiveLevelRecord = v1::FiveOrder;

class CStockInfoFiveData final : public CStockInfoDataBase
{
public:
    void setStockCode (const std::string& code, bool loadFinancial) override;
    void clearQuote() override;                     // follows no stock from then on

    const FiveLevelRecord& getFiveLevels() const    { return levels; }          // without a code until its first quote
    int getTradingStatus() const                    { return status; }          // -1: no quote yet

private:
    FiveLevelRecord levels;
    int status = -1;
};

FiveLevelRecord fiveLevelsOf (const veltra::FullQuote&);            // in the opening auction: the one matched price
