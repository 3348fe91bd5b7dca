#pragma once

// Live quotes of the four indices that the whole program shows, and with them the state of the market. One instance.

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "data/quotes/CNetQuoteMgr.h"
#include "settings/SingleInstance.h"

struct IndexQuote
{
    std::string code, name;
    // last price, previous close, change, change %, amount
    double value1 = 0, value2 = 0, value3 = 0, value4 = 0, value5 = 0;
};

class Global_QuoteDataMgr final : public SingleInstance<Global_QuoteDataMgr>
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void onIndexQuote (const std::string& code) = 0;
    };

    void subscribeIndexQuotes();
    const std::vector<std::string>& getIndexCodes() const                { return indexCodes; }

    void getQuote (const std::string& code, IndexQuote& out) const;      // any thread; unknown code: out stays as it is
    int getMarketStatus() const                                          { return market->status; }
    std::int64_t getMarketTime() const                                   { return market->time; }

    void addListener (Listener*);
    void removeListener (Listener*);

private:
    friend class SingleInstance<Global_QuoteDataMgr>;
    Global_QuoteDataMgr() = default;
    void storeIndexQuote (const v1::Dyna&);

    const std::vector<std::string> indexCodes { "SH000001", "SZ399001", "SZ399006", "SH000688" };
    std::vector<Listener*> listeners;
    std::map<std::string, IndexQuote> quotes;
    mutable std::mutex quotesLock;
    std::map<std::string, std::shared_ptr<ns_quote::QuoteStream>> subscriptions;

    struct MarketState { std::atomic<int> status { 0 }; std::atomic<std::int64_t> time { 0 }; };
    // last, so gone first: late quotes find nobody
    std::shared_ptr<MarketState> market = std::make_shared<MarketState>();
};
