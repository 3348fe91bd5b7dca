#pragma once

// The live quote of the one stock that a panel shows, and of its sector. Owned by the panel, told to it on the message
// thread. What the quote is made into belongs to the classes below this one.

#include <atomic>
#include <memory>
#include <mutex>
#include <string>

#include "mdlink/quotes.h"

class CStockInfoDataBase
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void onQuoteChanged() = 0;
        virtual void onBlockQuoteChanged() {}
    };

    virtual ~CStockInfoDataBase();

    // Ends the stream of the one before and forgets its figures. An empty code changes nothing.
    virtual void setStockCode (const std::string& code, bool loadFinancial);
    virtual void setBlockCode (const std::string& code);
    virtual void clearQuote() {}
    virtual void clearBlockQuote() {}

    void setListener (Listener* panel)              { listener = panel; }
    const v1::ObjInfo& getObjInfo() const           { return objInfo; }
    bool isTimeToClear() const                      { return timeToClear; }     // before the opening: yesterday's figures go

protected:
    using Stream = IQuoteStock<mdlink::FetchFullQuote>;
    struct Subscription
    {
        ~Subscription()                             { end(); }
        void begin (const std::string& code, const Stream::Callback&, const Title& columns);
        void end();

        std::shared_ptr<Stream> stream;
        std::string id;
    };

    CStockInfoDataBase() = default;

    std::shared_ptr<void> lifeToken = std::make_shared<int>();      // of calls that are on their way to the message thread
    Listener* listener = nullptr;
    std::mutex lock;                                                // of what the market's threads read too
    v1::ObjInfo objInfo;
    v1::stBlock blockInfo;
    std::atomic<bool> timeToClear { false };
    Subscription stock, block;
};
