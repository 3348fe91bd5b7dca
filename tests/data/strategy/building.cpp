// The strategy being built, against the built-in service.

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "data/strategy/StrategyListMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"

using juce::String;
namespace services = mdlink::services;

namespace {

String text (const char* utf8)  { return String::fromUTF8 (utf8); }

struct Building : testing::Test
{
    using Holder = std::shared_ptr<CreateStrategyData>;

    Building()
    {
        test::signIn();
        TradeCalendar_Mgr::getInstance()->start (0);
        list.requestStrategyList();
        EXPECT_TRUE (test::waitFor ([&] { return list.isLoaded() && TradeCalendar_Mgr::getInstance()->getLatestTradeDay() != 0; }));
    }

    ~Building() override
    {
        services::record (false);
        StrategyListMgr::releaseInstance();
        TradeCalendar_Mgr::releaseInstance();
        CUserMgr::releaseInstance();
    }

    // With all catalogues; of a saved strategy, with everything that was chosen in it.
    static Holder open (const String& strategyId = {})
    {
        auto holder = std::make_shared<CreateStrategyData>();
        int loaded = 0;
        holder->getEditedStrategyId = [strategyId] { return strategyId; };
        holder->onFactorsLoaded = holder->onBuyPrioritiesLoaded = holder->onSellRulesLoaded = [&] { ++loaded; };
        holder->requestFactorCatalogue();
        holder->requestBuyPriorityCatalogue();
        holder->requestSellRuleCatalogue();
        EXPECT_FALSE (holder->canBackTest());
        EXPECT_TRUE (test::waitFor ([&] { return loaded == 3; }));
        holder->onFactorsLoaded = holder->onBuyPrioritiesLoaded = holder->onSellRulesLoaded = nullptr;
        return holder;
    }

    static void completeRules (CreateStrategyData& holder)
    {
        holder.setBuyRules ({ {}, "10:05", "2", "5", "7", "1" });
        const auto& prices = holder.getBuyPriorityCatalogue().front();
        auto priority = prices.items[1];
        priority.sortDirection = text ("由小到大");
        holder.setBuyPriority (prices.key, priority);
        st_sellAll sell;
        sell.sellSignals = { holder.getSellRuleCatalogue()[0], holder.getSellRuleCatalogue()[2] };     // with both sub-rules of the first
        sell.sellSignalJoin = 0;
        sell.holdingPeriod = "12";
        sell.stopProfitLossSales = true;
        sell.takeProfit = "33.5";
        holder.setSellRules (sell);
    }

    XgStrategyRecord save (CreateStrategyData& holder, const String& name)
    {
        EXPECT_EQ (holder.saveStrategy (name, "SZ399006", 1672675200, 1704384000, 200000), StrategyList::done);
        const auto find = [&] { return list.findUnsavedByName (name).isEmpty(); };
        EXPECT_TRUE (test::waitFor (find));
        for (const auto& strategy : list.getStrategies())
            if (strategy.name == name)
                return strategy;
        ADD_FAILURE() << "refused: " << name;
        return {};
    }

    test::BuiltInMarket market { "2024-01-05 10:30:00", 60 };
    StrategyListMgr& list = *StrategyListMgr::getInstance();
};

st_xgFactor typedRange (st_xgFactor option)
{
    option.minInputValue = "0.5";
    option.maxInputValue = "20";
    return option;
}

// Everything that can be chosen of a condition: each option alone, and two together where it takes several.
std::vector<st_xgFactor> choicesOf (const st_xgFactor& entry)
{
    if (entry.children.empty())
        return { entry.isCustomRange() ? typedRange (entry) : entry };
    std::vector<st_xgFactor> below, choices;
    for (const auto& child : entry.children)
        for (const auto& choice : choicesOf (child))
            below.push_back (choice);
    for (size_t i = 0; i < below.size(); ++i)
    {
        choices.push_back (entry);
        choices.back().children = { below[i] };
        if (entry.childHasMultipleChoices && i > 0 && ! isSameEntry (below[i], below[0]))
        {
            choices.push_back (entry);
            choices.back().children = { below[0], below[i] };
            choices.back().defAndOr = entry.hasAndOrShow ? 1 : entry.defAndOr;
        }
    }
    return choices;
}

}

TEST_F (Building, EveryEntryOfTheCatalogueIsAnsweredSavedAndRestored)
{
    const auto first = open();
    struct Choice { String group; st_xgFactor condition; };
    std::vector<std::vector<Choice>> rounds;                                // one choice of each condition in each
    std::map<String, size_t> found;
    for (const auto& group : first->getFactorCatalogue())
        for (const auto& factor : group.items)
        {
            const auto choices = choicesOf (factor);
            rounds.resize (std::max (rounds.size(), choices.size()));
            for (size_t i = 0; i < choices.size(); ++i)
                rounds[i].push_back ({ group.key, choices[i] });
        }
    ASSERT_GT (rounds[0].size(), CreateStrategyData::maxConditions);

    int saved = 0;
    for (const auto& round : rounds)
        for (size_t from = 0; from < round.size(); from += CreateStrategyData::maxConditions)
        {
            const auto holder = open();
            int answers = 0, failures = 0;
            holder->onAllResultsCheckedChanged = [&] { ++answers; };
            holder->onResultQueryFailed = [&] (auto&&) { ++failures; };
            for (size_t i = from; i < std::min (round.size(), from + CreateStrategyData::maxConditions); ++i)
            {
                const auto& [group, condition] = round[i];
                holder->clearSelectedConditions();
                holder->addSelectedCondition (group, condition);
                answers = 0;
                holder->queryStockResult (0);
                ASSERT_TRUE (test::waitFor ([&] { return answers == 1; }));
                EXPECT_EQ (failures, 0) << holder->buildConditionDocument (false);
                found[condition.id] += holder->getResultRows().size();
            }

            holder->clearSelectedConditions();
            for (size_t i = from; i < std::min (round.size(), from + CreateStrategyData::maxConditions); ++i)
                holder->addSelectedCondition (round[i].group, round[i].condition);
            completeRules (*holder);
            EXPECT_TRUE (holder->canBackTest());
            const auto strategy = save (*holder, "s" + String (++saved));
            const auto edited = open (strategy.id);
            EXPECT_TRUE (edited->canBackTest());
            const auto copy = save (*edited, "copy" + String (saved));
            EXPECT_EQ (copy.tiaoJianTree, strategy.tiaoJianTree);
            EXPECT_EQ (copy.tiaoJianSelectTree, strategy.tiaoJianSelectTree);
            EXPECT_EQ (copy.huiCeTree, strategy.huiCeTree);
            list.removeStrategies ({ strategy.id, copy.id });
        }
    for (const auto& [id, stocks] : found)
        EXPECT_GT (stocks, 0u) << "no option of " << id << " finds a stock";
}

TEST_F (Building, ConditionsTravelInWords)
{
    const auto leaf = [] (const char* id, const char* abbr, const char* title)
    {
        st_xgFactor f;
        f.id = id;
        f.abbr = abbr;
        f.title = text (title);
        return f;
    };
    const auto node = [&] (const char* title, std::vector<st_xgFactor> children)
    {
        auto f = leaf ("9", "n", title);
        f.children = std::move (children);
        return f;
    };
    const auto range = [&] (const char* id, const char* unit, const char* min, const char* max)
    {
        auto f = leaf (id, "c", "自定义");
        f.canCustomUnit = text (unit);
        f.minInputValue = min;
        f.maxInputValue = max;
        return f;
    };
    const struct
    {
        const char* title;
        int join;
        std::vector<st_xgFactor> children;
        const char *desc, *path, *ids, *titles;
        int joinSent;
        const char *canMax, *firstMin;
    }
    cases[] = {
        { "均线多头", 2, {}, "", "", "100", "", 2, "", "" },
        { "自选股", 2, {}, "", "", "100", "默认", 2, "", "" },
        { "市值", 2, { node ("总市值", { leaf ("1001", "dp", "大盘股") }), node ("流通市值", { leaf ("1002", "xp", "小盘股") }) },
          "总市值:大盘股 或 流通市值:小盘股", "总市值:大盘股 或 流通市值:小盘股", "1001,1002", "大盘股,小盘股", 2, "0", "" },
        { "市值", 1, { node ("甲", { leaf ("1", "", "x"), leaf ("2", "", "y") }), leaf ("3", "", "z") }, "甲:x 且 y 且 z", "甲:x 且 y 且 z", "1,2,3", "x,y,z", 1, "0", "" },
        { "股本", 2, { range ("1", "亿股", "1.5", "20") }, "1.5亿股-20亿股", "自定义:1.5-20", "1", "自定义", 2, "2000000000", "" },
        { "主力净额", 1, { node ("5日", { range ("2001", "亿", "1", "2") }), node ("10日", { leaf ("2002", "", "大于0") }) },
          "5日:1亿-2亿 且 10日:大于0", "5日:1亿-2亿 且 10日:大于0", "2001,2002", "自定义,大于0", 3, "0", "100000000" },
        { "市盈率", 2, { range ("1", "", "5", "7"), leaf ("2", "", "大于50") }, "5-7 或 大于50", "5-7 或 大于50", "1,2", "自定义,大于50", 4, "0", "5" },
        { "机构持仓", 2, { node ("基金", { node ("持股比例", { leaf ("1", "", ">1%") }), node ("持股变动", { leaf ("2", "", ">5%") }) }), node ("券商", { node ("持股比例", { leaf ("3", "", ">5%") }) }) },
          "基金:持股比例>1%,持股变动>5% 或 券商:持股比例>5%", "基金:持股比例>1%,持股变动>5% 或 券商:持股比例>5%", "1,2,3", ">1%,>5%,>5%", 2, "0", "" } };

    for (const auto& c : cases)
    {
        CreateStrategyData data;
        auto condition = leaf ("100", "own", c.title);
        condition.defAndOr = c.join;
        condition.children = c.children;
        data.addSelectedCondition (text ("组"), condition);
        const auto document = juce::JSON::parse (data.buildConditionDocument (true));
        const auto sent = document["params"][0];
        EXPECT_EQ (sent["selectDesc"].toString(), text (c.desc));
        EXPECT_EQ (sent["selectItem"].toString(), text ("组>>") + text (c.title) + ">>" + text (c.path));
        EXPECT_EQ (sent["ids"].toString(), c.ids);
        EXPECT_EQ (sent["titles"].toString(), text (c.titles));
        EXPECT_EQ (int (sent["hasAndOr"]), c.joinSent) << c.title;
        EXPECT_EQ (sent["canMaxCustom"].toString(), c.canMax) << c.title;
        const auto* choices = sent["andOrList"].getArray();
        EXPECT_EQ (choices != nullptr ? (*choices)[0]["canMinCustom"].toString() : String(), c.firstMin) << c.title;
        EXPECT_EQ (juce::int64 (document["selfParams"][0]["value"]), TradeCalendar_Mgr::getInstance()->getLatestTradeDay() * 1000);
    }
}

TEST_F (Building, ConditionsThatTheCatalogueLostAreReadFromTheirTexts)
{
    const auto first = open();
    const auto choose = [&] (const char* group, const char* title, std::vector<std::vector<int>> options)
    {
        for (const auto& g : first->getFactorCatalogue())
            for (auto factor : g.items)
                if (g.key == text (group) && factor.title == text (title))
                {
                    const auto known = factor.children;
                    factor.children.clear();
                    for (const auto& way : options)
                    {
                        std::vector<st_xgFactor> path;
                        for (const auto* level = &known; const int i : way)
                        {
                            path.push_back ((*level)[size_t (i)]);
                            level = &(*level)[size_t (i)].children;
                        }
                        auto branch = path.back().isCustomRange() ? typedRange (path.back()) : path.back();
                        for (size_t i = path.size() - 1; i-- > 0;)
                        {
                            path[i].children = { branch };
                            branch = path[i];
                        }
                        addBranch (factor.children, branch);
                    }
                    first->addSelectedCondition (g.key, factor);
                }
    };
    choose ("价格走势", "均线多头", {});
    choose ("价格走势", "股价位置", { { 0, 0 }, { 1, 3 } });
    choose ("价格走势", "股价", { { 3 } });
    choose ("量能与资金", "机构持仓", { { 0, 0, 0 }, { 0, 1, 1 }, { 2, 0, 1 } });
    ASSERT_EQ (first->getSelectedGroups().size(), 2u);
    completeRules (*first);
    const auto strategy = save (*first, "lost");

    // Other ids: nothing is found by them, but the titles still are there.
    services::answerNext ("strategy_factor::getXgfactor", R"({"code":0,"data":[{"title":"x","list":[{"title":"y","id":"1"}]}]})");
    const auto edited = open (strategy.id);
    const auto before = juce::JSON::parse (strategy.tiaoJianTree)["params"], after = juce::JSON::parse (edited->buildConditionDocument (true))["params"];
    ASSERT_EQ (after.size(), 4);
    for (int i = 0; i < 4; ++i)
        for (const char* key : { "selectTitle", "selectId", "ids", "abbrs", "titles", "hasAndOr" })
            EXPECT_EQ (after[i][key].toString(), before[i][key].toString()) << key;

    // One that does not fit together is left out; the others stay.
    auto broken = juce::JSON::parse (strategy.tiaoJianTree);
    broken["params"][3].getDynamicObject()->setProperty ("ids", "1");
    auto record = strategy;
    record.tiaoJianTree = juce::JSON::toString (broken);
    list.updateStrategy (record, false);
    services::answerNext ("strategy_factor::getXgfactor", R"({"code":0,"data":[{"title":"x","list":[{"title":"y","id":"1"}]}]})");
    EXPECT_EQ (juce::JSON::parse (open (strategy.id)->buildConditionDocument (true))["params"].size(), 3);
}

TEST_F (Building, AStrategyIsCompleteOnlyWithAllItsParts)
{
    const auto data = open();
    bool told = false;
    data->onCanBackTestChanged = [&] (bool can) { told = can; };
    const auto& group = data->getFactorCatalogue().front();
    data->addSelectedCondition (group.key, group.items.back());
    completeRules (*data);
    EXPECT_TRUE (told);

    const auto buy = data->getBuyRules();
    const auto sell = data->getSellRules();
    const std::vector<std::function<void (st_buyAll&, st_sellAll&)>> faults {
        [] (auto& b, auto&) { b.sortItems.clear(); },           [] (auto& b, auto&) { b.buyTime.clear(); },
        [] (auto& b, auto&) { b.holdingLimit = "0"; },          [] (auto& b, auto&) { b.singleDayBuyLimit.clear(); },
        [] (auto& b, auto&) { b.maximumPosition = "0"; },       [] (auto&, auto& s) { s.holdingPeriod = "0"; },
        [] (auto&, auto& s) { s.takeProfit.clear(); },          [] (auto&, auto& s) { s.fallBack = s.takeProfit; },
        [] (auto&, auto& s) { s.fallBackPoint = "0"; },         [] (auto&, auto& s) { s.stopLoss = "."; } };
    for (size_t i = 0; i < faults.size(); ++i)
    {
        auto b = buy;
        auto s = sell;
        faults[i] (b, s);
        data->setBuyRules (b);
        data->setSellRules (s);
        EXPECT_FALSE (told) << i;
    }
    auto unranked = buy;
    unranked.sortItems.clear();
    data->setBuyRules (unranked);
    data->setSellRules (sell);
    EXPECT_EQ (data->getMissingParts(), String (L"“买入规则”中的买入优先级"));
    data->setInitialCapital (99);
    EXPECT_EQ (data->getMissingParts(), String (L"“买入规则”中的买入优先级；“策略回测”中的股票资金"));
    data->setBuyRules (buy);
    EXPECT_FALSE (told);
    data->setInitialCapital (100);
    EXPECT_TRUE (told);
    data->clearSelectedConditions();
    EXPECT_FALSE (told);

    // Twenty at most; one of them can still be changed.
    int refused = 0;
    data->onConditionLimitReached = [&] { ++refused; };
    st_xgFactor condition;
    for (int i = 0; i < 21; ++i)
    {
        condition.id = String (i);
        data->addSelectedCondition ("group", condition);
    }
    EXPECT_EQ (refused, 1);
    condition.id = "3";
    condition.defAndOr = 7;
    data->addSelectedCondition ("group", condition);
    EXPECT_EQ (refused, 1);
    EXPECT_EQ (data->getSelectedGroups()[0].items[3].defAndOr, 7);
}

TEST_F (Building, OnlyTheLatestQueryHasStocks)
{
    const auto data = open();
    int answers = 0;
    String failure;
    data->onAllResultsCheckedChanged = [&] { ++answers; };
    data->onResultQueryFailed = [&] (const String& message) { failure = message; };
    const auto query = [&] (const char* answer)
    {
        const int before = answers;
        services::answerNext ("strategy_factor::getStockResult", answer);
        data->queryStockResult (0);
        return test::waitFor ([&] { return answers > before; });
    };

    ASSERT_TRUE (query (R"({"code":0,"data":{"dataList":[{"id":"SH600000"},{"secCode":"000001"},{"secCode":"300001"},{"secCode":"600009"},{"secCode":"830001"},{}]}})"));
    String codes;
    for (const auto& row : data->getResultRows())
        codes << row.code << " ";
    EXPECT_EQ (codes, "SH600000 SZ000001 SZ300001 SH600009 ");
    data->setAllResultsChecked (true);
    data->toggleResultChecked (1);
    EXPECT_FALSE (data->isAllResultsChecked());
    data->setResultOrder ({ "SZ300001", "SZ000001", "SH600000", "SH601000" });
    ASSERT_EQ (data->getResultRows().size(), 3u);
    EXPECT_EQ (data->getCheckedResults().size(), 2u);
    EXPECT_EQ (data->getResultRow (1).code, "SZ000001");
    EXPECT_FALSE (data->getResultRow (1).checked);
    EXPECT_EQ (data->getResultRow (3).code, "");

    data->setAllResultsChecked (true);
    ASSERT_TRUE (query (R"({"code":1,"msg":"no"})"));
    EXPECT_EQ (failure, "no");
    EXPECT_TRUE (data->getResultRows().empty());
    EXPECT_FALSE (data->isAllResultsChecked());

    const int before = answers;
    services::answerNext ("strategy_factor::getStockResult", R"({"code":0,"data":{"dataList":[{"id":"SH1"}]}})");
    data->queryStockResult (0);
    services::answerNext ("strategy_factor::getStockResult", R"({"code":0,"data":{"dataList":[{"id":"SH2"}]}})");
    data->queryStockResult (0);
    mdlink::market::settle();
    test::runLoop (50);
    EXPECT_EQ (answers, before + 1);
    EXPECT_EQ (data->getResultRow (0).code, "SH2");

    const auto& group = data->getFactorCatalogue().front();
    services::answerNext ("strategy_factor::getStockResult", R"({"code":0,"data":{"dataList":[{"id":"SH3"}]}})");
    data->queryStockResult (0);
    data->addSelectedCondition (group.key, group.items.front());
    EXPECT_TRUE (data->getResultRows().empty());
    mdlink::market::settle();
    test::runLoop (50);
    EXPECT_TRUE (data->getResultRows().empty()) << "of the conditions before";
}

TEST_F (Building, ABackTestIsAcceptedOrRefused)
{
    const auto data = open();
    String heard;
    data->onBackTestAccepted = [&] (const String& id, const String& benchmark) { heard = id + " " + benchmark; };
    data->onBackTestRefused = [&] (const String& message) { heard = "refused " + message; };
    const struct { const char* answer; const char* heard; } cases[] = {
        { R"({"code":0,"data":{"backtesDocID":"b1"}})", "b1 SH000300" }, { R"({"code":0,"data":{"backtesDocID":""}})", "refused " },
        { R"({"code":3,"msg":"full"})", "refused full" }, { "no json", "refused " } };
    data->setWriteTime (1704124800000);
    for (const auto& c : cases)
    {
        heard.clear();
        services::answerNext ("strategy_mgr::doBackTest", c.answer);
        data->runBackTest ("SH000300", 1, 2, 100000);
        EXPECT_TRUE (test::waitFor ([&] { return heard.isNotEmpty(); }));
        EXPECT_EQ (heard, c.heard);
    }
    EXPECT_EQ (data->getWriteTime(), 1704124800000);            // the stocks found before stay those of their day
}

TEST_F (Building, AStrategyComesBackWithTheListThatHoldsIt)
{
    StrategyListMgr::releaseInstance();                         // as after a restart on this page
    const auto edited = open ("s1");
    EXPECT_TRUE (edited->getSelectedGroups().empty());
    EXPECT_FALSE (edited->canBackTest());
    StrategyListMgr::getInstance()->requestStrategyList();
    EXPECT_TRUE (test::waitFor ([&] { return edited->canBackTest(); }));
    EXPECT_EQ (edited->getSelectedGroups().size(), 2u);
}
