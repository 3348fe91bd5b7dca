// The strategy being built, against the built-in service.

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "data/strategy/StrategyListMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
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
        UserInfo user;
        user.name = "80010001";
        user.id = "10001";
        user.loginType = CUserMgr::accountUser;
        CUserMgr::getInstance()->setCurrentUser (user);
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
