#pragma once

// The data behind one quotation list: its codes in order, the rows on screen, the latest records of each code.
// Owned by the list (always a shared pointer); message thread. Tells its one listener, at most ten times a second.

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include <juce_events/juce_events.h>

#include "data/quotes/CNetQuoteMgr.h"
#include "data/quotes/stFullQuote.h"
#include "mdlink/QuoteField.h"

namespace ns_quote {

class CQuotationData : public juce::MessageListener, public std::enable_shared_from_this<CQuotationData>
{
public:
    using Codes = std::vector<std::string>;
    enum DataKind { fullQuotes = 2, financialData = 4, fundFlowData = 8 };

    struct Listener
    {
        virtual ~Listener() = default;
        // All that came together is told between these two.
        virtual void updatesBegin() {}
        virtual void updatesEnd() {}
        virtual void rowsChanged() {}                                    // other codes in the rows, or another order
        virtual void quoteChanged (const std::string& code) = 0;
        virtual void extraChanged() {}
        virtual void fundFlowChanged (const juce::String&, CQuotationData*) {}
        virtual void financialsChanged (const Codes&) {}
        virtual void codeRemoved() {}
    };

    CQuotationData();
    ~CQuotationData() override;
    void handleMessage (const juce::Message&) override {}

    // a list that the server ranks; field and direction as in la::Sort
    virtual void setSource (std::string code, int sortField, bool descending, bool wholeList);
    virtual void sortBy (int sortField, bool descending);
    virtual void requestRows (int start, int count, bool wholeList);
    void applyRequest (const la::Sort&, bool wholeList);

    // a list whose codes the owner hands over
    void setCodes (const Codes&, bool notify);
    void setAllCodes (const Codes&);
    void setOrder (const Codes&);                // the same codes in another order: streams and records stay
    struct Order { Codes codes; std::vector<double> values; };           // of the sort column, beside each code; NaN: not known
    void offerOrder (Order);                     // the same, shown once the values on screen are those that it was made from
    void sortWindow (int sortField, bool descending);
    void sortCodes (Codes&, int sortField, bool descending) const;
    void removeCode (const std::string& code);
    void reset();

    // the rows on screen
    void setWindow (int start, int count);
    void setWindowStart (int start)              { windowStart = start; }
    int getWindowStart() const                   { return windowStart; }
    void setWindowCount (int count)              { windowCount = count; }
    int getWindowCount() const                   { return windowCount; }
    int rowCount() const                         { return int (rowCodes.size()); }
    int listSize() const                         { return int (allCodes.size()); }
    std::string getCodeAt (int row) const;
    void copyRowCodes (Codes& out) const;        // an empty list leaves out as it is; so do the visible codes
    void copyVisibleCodes (Codes& out);
    void copyAllCodes (Codes& out) const         { out = allCodes; }
    void copyAllCodesTo (juce::StringArray& out) const;
    std::vector<double> rankedValuesOf (const Codes&) const;             // NaN where the ranking has none
    std::vector<int> findRows (const std::string& code) const;
    // also outside the window; -1, empty: not in the list
    int findRowInList (const std::string& code) const;
    std::string codeInList (int row) const;
    std::vector<int> findRowsByNumber (const juce::String& number) const;    // "600000"

    void setListener (Listener* l)               { listener = l; }
    void setDataKinds (int mask)                 { dataKinds = mask; }
    int getDataKinds() const                     { return dataKinds; }
    void subscribeCodes (const Codes& visible);  // these from now on, and no others
    void subscribeQuotes (const Codes&);
    void subscribeFundFlows (const Codes&);
    void fetchFinancials (const Codes&);
    bool isTimeToClear() const                   { return timeToClear; }     // a new day has begun, nothing traded yet

    bool isNews (const std::string& code) const  { return ! firstValues.contains (code); }   // false: its first since it is followed

    // records of a code
    const quote_data::stFullQuote* rowOf (const std::string& code) const;    // null: none yet
    const v1::Dyna* dynaOf (const std::string& code) const;
    const v1::FundFlow* fundFlowOf (const std::string& code) const;
    const v1::Financial* financialOf (const std::string& code) const;
    bool findDyna (const juce::String& code, v1::Dyna& out) const;
    bool findFundFlow (const juce::String& code, v1::FundFlow& out) const;
    bool findFinancial (const std::string& code, std::shared_ptr<v1::Financial>& out) const;
    std::shared_ptr<quote_data::stUserDefineOfTitleData> findTitleData (const std::string& code, int index) const;
    void getMarketBlock (const juce::String& code, v1::stBlock& out);
    void getIndustryBlock (const juce::String& code, v1::stBlock& out);

    void putQuote (std::shared_ptr<quote_data::stFullQuote>);
    void putFundFlow (const v1::FundFlow&);
    void putFundFlows (const std::vector<v1::FundFlow>&);
    void putFinancials (const std::vector<v1::Financial>&);                  // what is there stays
    void putTitleData (const std::vector<quote_data::stUserDefineOfTitleData>&);

    std::function<void (const std::string& code, const juce::String& key, TitleCell& out)> titleDataProvider;
    void callTitleDataProvider (const juce::String& code, const juce::String& key, TitleCell& out) const;

    std::string sourceCode;                      // block, market or board; empty = codes of the owner
    int sortField = QuoteField::changeRatio;
    bool descending = true;
    la::Sort request;                            // that started the ranking in force

private:
    struct Updates;
    struct Inbox;                                // what the streams brought since it was last emptied
    class Pace;                                  // when the next look is due

    static bool isBlock (const std::string& source);                     // else a market or board, ranked among all instruments
    bool isInMarket (const std::string& code) const;
    void readMarket (int instruments);
    void beginDay();
    void startSortStream (const la::Sort&);
    void startLocalSource (const la::Sort&);
    void openQuoteStreams (const Codes&);
    void openFundFlowStreams (const Codes&);

    void userWaits();                            // what he asked for shows as soon as it is there
    void showWhenDue();
    void collectUpdates();
    void takeRanking (const mdlink::UnionBlockSort::ReturnT&);
    void expectOrder (Order);
    bool isComplete() const;
    void showUpdates();
    void indexRows (const Codes&, int firstRow);
    void notifyRows();

    Listener* listener = nullptr;
    std::shared_ptr<SortStream> sortStream;
    std::uint64_t sortNumber = 0;                // an answer of an earlier ranking is dropped
    std::map<std::string, std::shared_ptr<QuoteStream>> quoteStreams;
    std::map<std::string, std::shared_ptr<FundFlowStream>> fundFlowStreams;

    Codes allCodes, rowCodes, marketCodes;
    int rankedInstruments = 0;                   // that marketCodes were chosen from
    std::vector<double> allValues;               // that allCodes were ranked by; empty: not known
    std::optional<Order> nextOrder;              // waits for its values
    bool rankingAwaited = false;
    std::set<std::string> awaited, firstValues;  // followed codes without a quote yet, and with one only
    std::string loadedSource;                    // whose codes allCodes are; empty = the owner's
    std::map<std::string, std::vector<int>> rowIndex;

    std::unordered_map<std::string, std::shared_ptr<quote_data::stFullQuote>> quotes;
    std::unordered_map<std::string, std::shared_ptr<v1::Financial>> financials;
    std::unordered_map<std::string, v1::FundFlow> fundFlows;
    std::map<std::string, std::vector<std::shared_ptr<quote_data::stUserDefineOfTitleData>>> titleData;
    std::map<std::string, v1::stBlock> industryBlocks, marketBlocks;

    std::atomic<int> windowStart { 0 }, windowCount { 0 };
    std::atomic<bool> timeToClear { false };
    int dataKinds = 0;

    std::shared_ptr<Inbox> inbox;
    std::unique_ptr<Updates> updates;            // taken from there, not shown yet
    std::unique_ptr<Pace> pace;
};

}
