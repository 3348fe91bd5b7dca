#include "data/strategy/CreateStrategyData.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/ConditionDocument.h"
#include "data/strategy/JsonText.h"
#include "data/strategy/RulesDocument.h"
#include "data/strategy/StrategyAnswer.h"
#include "data/strategy/StrategyCatalogues.h"
#include "data/strategy/StrategyListMgr.h"
#include "mdlink/strategy.h"
#include "settings/ReadJson.h"

using juce::String;

CreateStrategyData::CreateStrategyData()
    : user (CUserMgr::getInstance()->getUserId()),
      listListener (StrategyListMgr::getInstance()->onChanged.add ([this] (auto...) { listChanged(); }))
{
}

CreateStrategyData::~CreateStrategyData()  { StrategyListMgr::getInstance()->onChanged.remove (listListener); }

// Copied: a listener may put another one in its place.
template <class... P, class... A> void CreateStrategyData::tell (const std::function<void (P...)>& notice, A&&... arguments)
{
    if (const auto f = notice)
        f (std::forward<A> (arguments)...);
}

void CreateStrategyData::tellCanBackTest()  { tell (onCanBackTestChanged, canBackTest()); }

void CreateStrategyData::tellEverything()
{
    if (! factorCatalogue.empty())
        tell (onFactorsLoaded);
    if (! buyPriorityCatalogue.empty())
        tell (onBuyPrioritiesLoaded);
    if (! sellRuleCatalogue.empty())
        tell (onSellRulesLoaded);
    tell (onSelectionChanged);
    if (! resultRows.empty())
        tell (onAllResultsCheckedChanged);
    setBuyRules (st_buyAll (buyRules));
    setSellRules (st_sellAll (sellRules));
    restore();
}

mdlink::ServiceCallback CreateStrategyData::answerTo (std::function<void (const std::string&)> take)
{
    return bindReplyToMessageThread (weak_from_this(), [user = CUserMgr::getInstance()->getUserId(), take = std::move (take)]
                                                       (const std::string& answer, auto&&...)
    {
        if (user == CUserMgr::getInstance()->getUserId())
            take (answer);
    });
}

mdlink::ServiceCallback CreateStrategyData::answerTo (int& request, std::function<void (const std::string&)> take)
{
    return answerTo ([&request, number = ++request, take = std::move (take)] (const std::string& answer)
    {
        if (number == request)
            take (answer);
    });
}

// The user may ask again before the first answer has come.
template <class Catalogue>
void CreateStrategyData::takeCatalogue (Catalogue& catalogue, Catalogue answer, const std::function<void()>& notice)
{
    if (! catalogue.empty())
        return;
    catalogue = std::move (answer);
    tell (notice);
    if (! catalogue.empty())
        restore();
    else if (! isRestored())
        tell (onRestoreFailed);
}

//==============================================================================
void CreateStrategyData::requestFactorCatalogue()
{
    const auto user = strategyUser();
    if (! user)
        return;
    factorCatalogue.clear();
    strategy_factor::getXgfactor (user->id, answerTo ([this] (const std::string& answer)
    {
        takeCatalogue (factorCatalogue, parseFactorCatalogue (answer), onFactorsLoaded);
    }));
}

void CreateStrategyData::requestBuyPriorityCatalogue()
{
    const auto user = strategyUser();
    if (! user)
        return;
    buyPriorityCatalogue.clear();
    strategy_factor::getBuyPriority (user->id, answerTo ([this] (const std::string& answer)
    {
        takeCatalogue (buyPriorityCatalogue, parseBuyPriorityCatalogue (answer), onBuyPrioritiesLoaded);
    }));
}

void CreateStrategyData::requestSellRuleCatalogue()
{
    const auto user = strategyUser();
    if (! user)
        return;
    sellRuleCatalogue.clear();
    strategy_factor::getSellRule (user->id, answerTo ([this] (const std::string& answer)
    {
        takeCatalogue (sellRuleCatalogue, parseSellRuleCatalogue (answer), onSellRulesLoaded);
    }));
}

st_xgFactor CreateStrategyData::findFactor (const String& groupKey, const String& factorTitle, const String& childTitle,
                                            const String& grandchildTitle) const
{
    return ::findFactor (factorCatalogue, groupKey, factorTitle, childTitle, grandchildTitle);
}

st_xgFactor CreateStrategyData::findBlockFactor (int blockType, const String& code) const
{
    return ::findBlockFactor (factorCatalogue, blockType, code);
}

//==============================================================================
// At once, and once: what the user changes after that is his.
void CreateStrategyData::restore()
{
    auto& list = *StrategyListMgr::getInstance();
    if (isRestored() || factorCatalogue.empty() || buyPriorityCatalogue.empty() || sellRuleCatalogue.empty() || ! list.isLoaded())
        return;
    restored = true;
    const auto strategy = list.getStrategyById (getEditedStrategyId());
    restoreConditions (strategy);
    restoreRules (strategy);
    tell (onRestored);
    tellCanBackTest();
}

bool CreateStrategyData::isRestored() const  { return restored || ! getEditedStrategyId || getEditedStrategyId().isEmpty(); }

// An answer may be late or lost: the list tells what became of it.
void CreateStrategyData::listChanged()
{
    restore();
    if (sent.isEmpty() || isSaving())
        return;
    const auto& saved = StrategyListMgr::getInstance()->getStrategies();
    const bool isSaved = std::any_of (saved.begin(), saved.end(), [this] (auto& s)
    {
        return s.name == sent.name && s.tiaoJianTree == sent.tiaoJianTree && s.huiCeTree == sent.huiCeTree;
    });
    if (isSaved)
    {
        savedAs = sentAs;
        sent = {};
    }
    tell (onSaveAnswered, isSaved);
}

bool CreateStrategyData::isSaving() const  { return ! StrategyListMgr::getInstance()->findUnsavedByName (sent.name).isEmpty(); }

void CreateStrategyData::restoreConditions (const XgStrategyRecord& strategy)
{
    if (strategy.isEmpty())
        return;
    if (const auto place = strategy.standardLine.getIntValue(); juce::isPositiveAndBelow (place, int (std::size (benchmarkIndices))))
        backtest.benchmarkCode = benchmarkIndices[place].code;
    const auto document = parseJson (strategy.tiaoJianTree);
    if (document.isVoid())
        return;
    if (const auto* params = document["params"].getArray())
        for (const auto& param : *params)
            if (const auto condition = readCondition (param, factorCatalogue))
            {
                auto* group = findGroup (selectedGroups, condition->first);
                if (group == nullptr)
                    group = &selectedGroups.emplace_back (FactorGroup { condition->first, {} });
                putEntry (group->items, condition->second);
            }
    writeTime = 0;
    tell (onSelectionChanged);
}

void CreateStrategyData::restoreRules (const XgStrategyRecord& strategy)
{
    const auto document = parseJson (strategy.huiCeTree);
    if (document.isVoid())
        return;
    readBacktestPeriod (document, backtest);
    auto buy = buyRules;
    readBuyRules (document, buyPriorityCatalogue, buy);
    setBuyRules (buy);
    auto sell = sellRules;
    readSellRules (document, sellRuleCatalogue, sell);
    setSellRules (sell);
}

//==============================================================================
// The stocks that met the conditions before say nothing about these.
void CreateStrategyData::conditionsChanged()
{
    ++resultRequest;
    resultRows.clear();
    allResultsChecked = false;
    tell (onAllResultsCheckedChanged);
    tellCanBackTest();
}

void CreateStrategyData::addSelectedCondition (const String& groupKey, const st_xgFactor& condition)
{
    size_t count = 0;
    for (const auto& group : selectedGroups)
        count += group.items.size();
    auto* group = findGroup (selectedGroups, groupKey);
    const bool isNew = group == nullptr || std::none_of (group->items.begin(), group->items.end(), [&] (auto& c) { return isSameEntry (c, condition); });

    if (isNew && count >= maxConditions)
    {
        tell (onConditionLimitReached);
        return tell (onSelectionChanged);                                  // its button was pressed all the same
    }
    if (group != nullptr)
        putEntry (group->items, condition);
    else
        selectedGroups.push_back ({ groupKey, { condition } });
    tell (onSelectionChanged);
    conditionsChanged();
}

void CreateStrategyData::removeSelectedCondition (const String& groupKey, const st_xgFactor& condition)
{
    auto* group = findGroup (selectedGroups, groupKey);
    if (group == nullptr)
        return;
    removeEntry (group->items, st_xgFactor (condition));                   // a copy: it may be the one in the list
    std::erase_if (selectedGroups, [] (auto& g) { return g.items.empty(); });
    tell (onSelectionChanged);
    conditionsChanged();
}

void CreateStrategyData::clearSelectedConditions()
{
    selectedGroups.clear();
    tell (onConditionsCleared);
    conditionsChanged();
}

//==============================================================================
void CreateStrategyData::setBuyPriority (const String& groupKey, const st_buyPri& priority)
{
    buyRules.sortItems = { { groupKey, { priority } } };
    tell (onBuyPriorityChanged);
    tellCanBackTest();
}

void CreateStrategyData::setBuyRules (const st_buyAll& rules)
{
    buyRules = rules;
    tell (onBuyRulesChanged, st_buyAll (buyRules));
    tellCanBackTest();
}

void CreateStrategyData::setSellRules (const st_sellAll& rules)
{
    sellRules = rules;
    tell (onSellRulesChanged, st_sellAll (sellRules));
    tellCanBackTest();
}

void CreateStrategyData::setSellRule (const st_sellRule& rule)
{
    putEntry (sellRules.sellSignals, rule);
    tell (onSelectedSellRulesChanged);
    tellCanBackTest();
}

void CreateStrategyData::removeSellRule (const st_sellRule& rule)
{
    removeEntry (sellRules.sellSignals, st_sellRule (rule));
    tell (onSelectedSellRulesChanged);
    tellCanBackTest();
}

//==============================================================================
String CreateStrategyData::buildConditionDocument (bool forBackTest)
{
    const juce::int64 latest = TradeCalendar_Mgr::getInstance()->getLatestTradeDay() * 1000;
    if (! forBackTest && writeTime == 0)
        writeTime = latest;
    return jsonText (jsonObject ({ { "params", describeConditions (selectedGroups) }, { "selfParams", buildSelfParams (forBackTest ? latest : writeTime) },
                                   { "pageSize", 100000 }, { "pageNum", 1 } }));
}

void CreateStrategyData::queryStockResult (juce::int64 date)
{
    requestStockResult (buildConditionDocument (false), date);
    if (date == 0)
        tell (onResultQueryStarted);
}

void CreateStrategyData::requestStockResult (const String& document, juce::int64 date)
{
    const auto user = strategyUser();
    if (! user)
        return;
    writeTime = (date != 0 ? date : TradeCalendar_Mgr::getInstance()->getLatestTradeDay()) * 1000;
    strategy_factor::getStockResult (user->id, refreshSelfParamsTime (document, writeTime).toStdString(),
                                     answerTo (resultRequest, [this] (const std::string& answer) { parseStockResult (answer); }));
}

// Stocks of an earlier query must not stand under the new date or conditions.
void CreateStrategyData::parseStockResult (const std::string& text)
{
    const StrategyAnswer answer (text);
    const auto* stocks = answer.isAccepted() ? answer.data["dataList"].getArray() : nullptr;
    resultRows.clear();
    allResultsChecked = false;
    if (const juce::int64 day = answer.data["writeTime"]; day > 0)         // before today's opening match they are those of the last close
        writeTime = day;
    if (stocks != nullptr)
        for (const auto& stock : *stocks)
        {
            auto code = stock["id"].toString();
            if (code.isEmpty())
                if (const auto bare = stock["secCode"].toString(); bare.isNotEmpty() && String ("036").containsChar (bare[0]))
                    code = (bare[0] == '6' ? "SH" : "SZ") + bare;
            if (code.isNotEmpty())
                resultRows.push_back ({ code.toStdString() });
        }
    tell (onAllResultsCheckedChanged);
    if (stocks == nullptr)
        tell (onResultQueryFailed, answer.message.isNotEmpty() ? answer.message : String (L"选股失败，请稍后重试"));
}

CreateStrategyData::ResultRow CreateStrategyData::getResultRow (int index) const
{
    return juce::isPositiveAndBelow (index, int (resultRows.size())) ? resultRows[size_t (index)] : ResultRow();
}

std::vector<CreateStrategyData::ResultRow> CreateStrategyData::getCheckedResults() const
{
    std::vector<ResultRow> checked;
    std::copy_if (resultRows.begin(), resultRows.end(), std::back_inserter (checked), [] (auto& row) { return row.checked; });
    return checked;
}

void CreateStrategyData::setAllResultsChecked (bool checked)
{
    allResultsChecked = checked;
    for (auto& row : resultRows)
        row.checked = checked;
    tell (onAllResultsCheckedChanged);
}

void CreateStrategyData::toggleResultChecked (int index)
{
    if (! juce::isPositiveAndBelow (index, int (resultRows.size())))
        return;
    auto& row = resultRows[size_t (index)];
    row.checked = ! row.checked;
    allResultsChecked = allResultsChecked && row.checked;
    tell (onResultCheckToggled);
}

void CreateStrategyData::setResultOrder (const std::vector<std::string>& codes)
{
    std::map<std::string, ResultRow> rows;
    for (auto& row : resultRows)
        rows.emplace (row.code, row);
    resultRows.clear();
    for (const auto& code : codes)
        if (const auto row = rows.find (code); row != rows.end())
            resultRows.push_back (row->second);
}

//==============================================================================
bool CreateStrategyData::canBackTest() const  { return isRestored() && getMissingParts().isEmpty(); }

String CreateStrategyData::getMissingParts() const
{
    const auto isPositive = [] (const String& text) { return text.getDoubleValue() > 0; };
    const auto isPositiveInteger = [] (const String& text) { return text.getIntValue() > 0; };
    const auto& sell = sellRules;
    const struct { const wchar_t* name; std::vector<std::pair<const wchar_t*, bool>> parts; } tabs[] {
        { L"股票筛选", { { L"筛选条件",     ! selectedGroups.empty() } } },
        { L"买入规则", { { L"买入优先级",   ! buyRules.sortItems.empty() },
                         { L"买入时机",     buyRules.buyTime.isNotEmpty() },
                         { L"单次最大买入", isPositiveInteger (buyRules.singleDayBuyLimit) },
                         { L"持仓上限",     isPositiveInteger (buyRules.holdingLimit) },
                         { L"单股最大仓位", isPositiveInteger (buyRules.maximumPosition) } } },
        { L"卖出规则", { { L"持有天数",     isPositiveInteger (sell.holdingPeriod) },
                         { L"止盈止损",     ! sell.stopProfitLossSales || (isPositive (sell.takeProfit) && isPositive (sell.stopLoss) && isPositive (sell.fallBackPoint)
                                                                           && sell.fallBack.getDoubleValue() < sell.takeProfit.getDoubleValue()) } } },
        { L"策略回测", { { L"股票资金",     backtest.initialCapital >= 100 } } } };
    juce::StringArray all;
    for (const auto& tab : tabs)
    {
        juce::StringArray missing;
        for (const auto& [name, isThere] : tab.parts)
            if (! isThere)
                missing.add (name);
        if (! missing.isEmpty())
            all.add (String (L"“") + tab.name + L"”中的" + missing.joinIntoString (String (L"、")));
    }
    return all.joinIntoString (String (L"；"));
}

String CreateStrategyData::describe (const BacktestSettings& settings) const
{
    return jsonText (describeConditions (selectedGroups)) + buildRulesJson (buyRules, sellRules, settings, false) + settings.benchmarkCode;
}

void CreateStrategyData::setInitialCapital (int capital)
{
    backtest.initialCapital = capital;
    tellCanBackTest();
}

void CreateStrategyData::runBackTest (const String& benchmark, juce::int64 startTime, juce::int64 endTime, int initialCapital)
{
    backtest = { benchmark, startTime, endTime, initialCapital };
    const auto user = strategyUser();
    if (! user)
        return;
    strategy_mgr::doBackTest (user->id, user->name, user->token, buildConditionDocument (true).toStdString(),
                              buildRulesJson (buyRules, sellRules, backtest, false).toStdString(), CUserMgr::getInstance()->getMacAddress(),
                              answerTo (backTestRequest, [this, benchmark] (const std::string& text)
    {
        const StrategyAnswer answer (text);
        const auto reportId = answer.data["backtesDocID"].toString();
        if (! answer.isAccepted() || reportId.isEmpty())
        {
            latestRun = {};
            return tell (onBackTestRefused, answer.message);
        }
        latestRun.reportId = reportId;
        latestRun.benchmarkCode = benchmark;
        tell (onBackTestAccepted, reportId, benchmark);
    }));
}

int CreateStrategyData::saveStrategy (const String& name, const String& benchmark, juce::int64 startTime, juce::int64 endTime, int initialCapital)
{
    backtest = { benchmark, startTime, endTime, initialCapital };
    XgStrategyRecord record;
    record.name = name;
    int place = 0;
    for (const auto& index : benchmarkIndices)
    {
        if (benchmark == index.code)
            break;
        ++place;
    }
    record.standardLine = String (place);                                   // 6: another one
    record.tiaoJianTree = buildConditionDocument (true);
    record.huiCeTree = buildRulesJson (buyRules, sellRules, backtest, true);
    record.tiaoJianSelectTree = buildTradeModelJson (buyRules, sellRules);
    const int result = StrategyListMgr::getInstance()->addStrategy (record, true);
    if (result == StrategyList::done)
    {
        sent = record;
        sentAs = describe (backtest);
    }
    return result;
}
