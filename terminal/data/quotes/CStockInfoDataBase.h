#pragma once

// The live quote of the one stock that a panel shows, and of its sector. Owned by the panel, told to it on the message
// thread. What the quote is made into belongs to the classes below this one.

#include "data/quotes/StockStream.h"

class CStockInfoDataBase
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void onQuoteChanged() = 0;
        virtual void onBlockQuoteChanged() {}
    };

    virtual ~CStockInfoDataBase() = default;

    // Ends the stream of the one before and forgets its figures. An empty code changes nothing.
    virtual void setStockCode (const std::string& code, bool loadFinancial);
    virtual void setBlockCode (const std::string& code);
    virtual void clearQuote() {}
    virtual void clearBlockQuote() {}

    void setListener (Listener* panel)              { listener = panel; }
    const v1::ObjInfo& getObjInfo() const           { return objInfo; }
    int getDecimals() const                         { return objInfo.getDecimal() < 0 ? 2 : objInfo.getDecimal(); }
    int getVolumeUnit() const                       { return objInfo.volumeUnit < 1 ? 1 : objInfo.volumeUnit; }
    bool isTimeToClear() const                      { return timeToClear; }     // before the opening: yesterday's figures go

protected:
    using QuoteStream = StockStream<mdlink::FetchFullQuote>;

    CStockInfoDataBase() = default;

    Listener* listener = nullptr;
    v1::ObjInfo objInfo;
    bool timeToClear = false;
    QuoteStream stock, block;
};
