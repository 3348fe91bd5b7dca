#pragma once

// The stock-selection strategy that the user is building: what the services offer, what he has chosen of it, and the stocks that
// meet his conditions now. The pages of the builder keep no copies: they read it, change it here and hear of every change. Owned
// by a shared pointer, so that answers on their way find out whether it still lives. Message thread.

#include <functional>
#include <memory>
#include <string>

#include "data/strategy/BacktestSettings.h"
#include "data/strategy/StrategyFactors.h"
#include "data/strategy/XgStrategyRecord.h"
#include "mdlink/types.h"

// What the pages hear of it; one listener each.
struct StrategyNotices
{
    std::function<void()> onFactorsLoaded, onBuyPrioritiesLoaded, onSellRulesLoaded;
    std::function<void()> onSelectionChanged, onConditionsCleared, onConditionLimitReached;
    std::function<void()> onBuyPriorityChanged, onSelectedSellRulesChanged;
    std::function<void (const st_buyAll&)> onBuyRulesChanged;
    std::function<void (const st_sellAll&)> onSellRulesChanged;
    std::function<void()> onResultQueryStarted;                             // for the latest day
    std::function<void()> onAllResultsCheckedChanged, onResultCheckToggled; // the first one also with every new result
    std::function<void (const juce::String& message)> onResultQueryFailed;  // why there are no stocks now
    std::function<void (const juce::String& reportId, const juce::String& benchmark)> onBackTestAccepted;
    std::function<void (const juce::String& message)> onBackTestRefused;
    std::function<void (bool)> onCanBackTestChanged;
    std::function<void()> onRestored, onRestoreFailed;                      // the saved strategy that is being edited
    std::function<void (bool isSaved)> onSaveAnswered;
    std::function<juce::String()> getEditedStrategyId;                      // empty: a new strategy
};

class CreateStrategyData final : public std::enable_shared_from_this<CreateStrategyData>,
                                 public StrategyNotices
{
public:
    struct ResultRow { std::string code; bool checked = false; };
    static constexpr size_t maxConditions = 20;

    CreateStrategyData();
    ~CreateStrategyData();

    const std::string user;                                             // who builds it, also when the broker has signed him out meanwhile

    void setNotices (const StrategyNotices& n)                          { static_cast<StrategyNotices&> (*this) = n; }  // {}: the pages have gone
    void tellEverything();                                              // to pages that have just come

    // What the services offer. The strategy that is being edited comes back as a whole, once all of it is there.
    void requestFactorCatalogue();
    void requestBuyPriorityCatalogue();
    void requestSellRuleCatalogue();
    const std::vector<FactorGroup>& getFactorCatalogue() const          { return factorCatalogue; }
    const std::vector<BuyPriGroup>& getBuyPriorityCatalogue() const     { return buyPriorityCatalogue; }
    const std::vector<st_sellRule>& getSellRuleCatalogue() const        { return sellRuleCatalogue; }
    st_xgFactor findFactor (const juce::String& groupKey, const juce::String& factorTitle, const juce::String& childTitle,
                            const juce::String& grandchildTitle = {}) const;
    st_xgFactor findBlockFactor (int blockType, const juce::String& code) const;

    // Conditions
    const std::vector<FactorGroup>& getSelectedGroups() const           { return selectedGroups; }
    void addSelectedCondition (const juce::String& groupKey, const st_xgFactor&);       // or changes it
    void removeSelectedCondition (const juce::String& groupKey, const st_xgFactor&);
    void clearSelectedConditions();

    // Rules
    const std::vector<BuyPriGroup>& getSelectedBuyPriorities() const    { return buyRules.sortItems; }
    const std::vector<st_sellRule>& getSelectedSellRules() const        { return sellRules.sellSignals; }
    const st_buyAll& getBuyRules() const                                { return buyRules; }
    const st_sellAll& getSellRules() const                              { return sellRules; }
    void setBuyPriority (const juce::String& groupKey, const st_buyPri&);               // there is only one
    void setBuyRules (const st_buyAll&);
    void setSellRules (const st_sellAll&);
    void setSellRule (const st_sellRule&);                                              // adds or changes
    void removeSellRule (const st_sellRule&);

    // Stocks that meet the conditions
    void queryStockResult (juce::int64 date);                           // seconds; 0 = the latest trading day
    void requestStockResult (const juce::String& document, juce::int64 date);
    void setWriteTime (juce::int64 milliseconds)                        { writeTime = milliseconds; }
    juce::int64 getWriteTime() const                                    { return writeTime; }      // 0: nothing was asked yet
    const std::vector<ResultRow>& getResultRows() const                 { return resultRows; }
    ResultRow getResultRow (int index) const;                           // an empty one outside the list
    std::vector<ResultRow> getCheckedResults() const;
    bool isAllResultsChecked() const                                    { return allResultsChecked; }
    void setAllResultsChecked (bool);
    void toggleResultChecked (int index);
    void setResultOrder (const std::vector<std::string>& codes);        // rows without one of them go

    // Back-test and saving
    bool isRestored() const;                                            // so is a new one
    bool canBackTest() const;
    juce::String getMissingParts() const;                               // with the tabs where they stand; empty: it is complete
    void setInitialCapital (int);
    const BacktestSettings& getBacktestSettings() const                 { return backtest; }
    int getInitialCapital() const                                       { return backtest.initialCapital; }
    void setBacktestSettings (const BacktestSettings& settings)         { backtest = settings; }
    juce::String describe (const BacktestSettings& = {}) const;         // equal texts: equal conditions, rules and settings
    BacktestRun latestRun;                                              // begun by the back-test page
    void giveUpBackTest()                                               { ++backTestRequest; latestRun = {}; }
    void runBackTest (const juce::String& benchmark, juce::int64 startTime, juce::int64 endTime, int initialCapital);
    int saveStrategy (const juce::String& name, const juce::String& benchmark, juce::int64 startTime, juce::int64 endTime,
                      int initialCapital);                              // a StrategyList::Result
    bool isSaving() const;                                              // the service has not answered yet
    juce::String savedAs;                                               // how it was when it was opened, or saved since
    bool isUnsaved() const                                              { return describe (backtest) != savedAs; }

    juce::String buildConditionDocument (bool forBackTest);             // else for the stocks of the day that is shown

private:
    void conditionsChanged();
    template <class... P, class... A> static void tell (const std::function<void (P...)>&, A&&...);
    void tellCanBackTest();
    mdlink::ServiceCallback answerTo (std::function<void (const std::string&)>);
    mdlink::ServiceCallback answerTo (int& request, std::function<void (const std::string&)>);
    template <class Catalogue> void takeCatalogue (Catalogue&, Catalogue answer, const std::function<void()>& notice);

    void listChanged();
    void restore();
    void restoreConditions (const XgStrategyRecord&);
    void restoreRules (const XgStrategyRecord&);
    void parseStockResult (const std::string& answer);

    std::vector<FactorGroup> factorCatalogue, selectedGroups;
    std::vector<BuyPriGroup> buyPriorityCatalogue;
    std::vector<st_sellRule> sellRuleCatalogue;
    st_buyAll buyRules;
    st_sellAll sellRules;

    std::vector<ResultRow> resultRows;
    bool allResultsChecked = false;
    juce::int64 writeTime = 0;                                          // day of the result, in ms

    BacktestSettings backtest { {}, 0, 0, 100000 };

    bool restored = false;                                              // the saved strategy is in it
    XgStrategyRecord sent;                                              // to be saved, until the list holds it
    juce::String sentAs;                                                // how it was then
    const int listListener;                                             // at the list of saved strategies
    int resultRequest = 0, backTestRequest = 0;                         // only the latest one's answer counts

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CreateStrategyData)
};
