#pragma once

// The minutes of one instrument: live, with the four trading days before, or one past day. Owned by its chart; message
// thread. Answers come over by themselves, and those for what is no longer shown are dropped.

#include <cstdint>
#include <limits>
#include <map>
#include <memory>
#include <vector>

#include <juce_core/juce_core.h>

#include "data/minute/TradePeriods.h"
#include "mdlink/quotes.h"

struct MinDayData
{
    int key = 0;                                                 // 20240105
    double preClose = 0;
    std::vector<v1::HisQuote> minutes;                           // rising times; volume and amount with what came after hours
    unsigned revision = 0;                                       // another one after each change, never used again
};

class Min_Data final
{
public:
    static constexpr double none = std::numeric_limits<double>::lowest();        // no price; as a minimum: -none
    static constexpr int mostDays = 5;

    struct Listener
    {
        virtual ~Listener() = default;

        // Minutes from this moment on are new or others, all before are as they were. 0: anything may have changed.
        virtual void minDataChanged (std::int64_t since) = 0;
        virtual void noMinData() {}                              // the day that was asked for has none
    };

    explicit Min_Data (Listener&);
    ~Min_Data();

    void setCode (const juce::String&);                          // live; nothing when it is shown live already
    void requestHistory (const juce::String& code, std::int64_t day);    // any moment of the day
    void setDays (int);                                          // the last 1 to 5 days; other numbers change nothing
    void showIndexInstead()                                      { indexInstead = true; }    // of the stock's market

    enum Auction { auctionOn, auctionOff, auctionAuto };         // stored with the user's settings
    void setAuctionMode (int);
    int getAuctionMode() const                                   { return auctionMode; }
    bool isCallAuctionShown() const                              { return auctionShown; }

    const std::string& getCode() const                           { return code; }
    const v1::ObjInfo& getInfo() const                           { return info; }
    juce::String getName() const                                 { return juce::String::fromUTF8 (info.name.c_str()); }
    std::int64_t getHistoryDate() const                          { return historyDate; }     // 0: live
    bool isMainIndex() const;                                    // one of the four with a leading line
    bool hasAfterHours() const                                   { return info.checkType (v1::objAfterHours); }

    int getDayCount() const                                      { return dayCount; }        // asked for; fewer may be there
    const std::vector<const MinDayData*>& getDays() const        { return shownDays; }       // shown, oldest first
    const std::vector<v1::HisQuote>& getAuction() const          { return auction; }         // of the latest day
    double getPreClose() const                                   { return preClose; }        // of the latest day; none: unknown
    double getPreCloseOf (int day) const;                        // of one that is shown: 20240105
    int getStatus() const                                        { return status; }
    double getMax() const                                        { return maximum; }
    double getMin() const                                        { return minimum; }

    const TradeInterval& getTradeIntervals() const               { return tradePeriods (hasAfterHours(), auctionShown); }
    bool isInCallAuction (int clock) const;                      // false while it is hidden
    bool isAfterHours (int clock) const;

    // The minute that is shown for a moment, -1: the latest. Time 0: there is none.
    v1::HisQuote findRecordAt (std::int64_t moment) const;

private:
    void prepare (const std::string& newCode);
    void unsubscribe();
    void reset();
    void receive (const veltra::MinChart&, mdlink::getter_indicator);
    void clearDay (int key);
    void setPreCloses (const juce::StringArray&);
    std::int64_t merge (const std::vector<v1::HisQuote>& minutes);               // since when there is something new
    void mergeAuction (const std::vector<v1::HisQuote>&, int day);
    void selectDays();
    void updateAuctionShown();
    void computePriceRange();
    std::function<void (const veltra::MinChart&, mdlink::getter_indicator)> makeCallback();

    Listener& listener;
    std::string code;
    v1::ObjInfo info;
    bool indexInstead = false;
    std::shared_ptr<IQuoteStock<mdlink::FetchMinData>> stream;
    std::string subscription;
    int request = 0;                                             // answers of earlier ones are dropped
    std::int64_t historyDate = 0;

    std::map<int, MinDayData> allDays;
    std::vector<const MinDayData*> shownDays;
    std::vector<v1::HisQuote> auction;
    double preClose = none, maximum = none, minimum = -none;
    int status = 4, dayCount = 1, auctionMode = auctionAuto;
    bool auctionShown = false;
    unsigned revisions = 0;
    std::shared_ptr<void> token = std::make_shared<int> (0);

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Min_Data)
};
