// Catalogues as a service may send them, and the rules of a strategy as documents.

#include <gtest/gtest.h>

#include "data/strategy/RulesDocument.h"
#include "data/strategy/StrategyCatalogues.h"

using juce::String;

// Factor groups without a usable list are dropped, so one of three is left. Buy priorities keep
// such a group, which is why two are counted there.
TEST (StrategyCatalogues, TakeWhatIsUsable)
{
    // The id comes as a number and blockType as a string, and both must be read. A title path that
    // leads nowhere gives an empty factor instead of a failure.
    const auto factors = parseFactorCatalogue (R"({"data":[{"title":"empty","list":[]},{"title":"none"},{"title":"a","list":[
        {"title":"f","id":7,"blockType":"2","canCustomPointLength":3,"defAndOr":"1","hasChild":true,"child":[{"title":"c","child":[{"title":"g","id":"g1"}]}]}]}]})");
    ASSERT_EQ (factors.size(), 1u);
    const auto& f = factors[0].items[0];
    EXPECT_EQ (f.id, "7");
    EXPECT_EQ (f.blockType, 2);
    EXPECT_EQ (f.canCustomPointLength, 3);
    EXPECT_EQ (f.defAndOr, 1);
    EXPECT_EQ (findFactor (factors, "a", "f", "c", "g").id, "g1");
    EXPECT_EQ (findFactor (factors, "a", "f", "x", "").title, "");

    const auto priorities = parseBuyPriorityCatalogue (R"({"data":[{"title":"empty","list":[]},{"title":"b","list":[{"title":"p","id":"1","abbr":"k"}]}]})");
    ASSERT_EQ (priorities.size(), 2u);
    EXPECT_EQ (findBuyPriorityFactor (priorities, "k").first, "b");

    // hasChild 0 outweighs a child array that is there all the same, so r has no children. Looking
    // up "by" returns the rule s narrowed to the child that matched: w is gone, and so is the z
    // below y.
    const auto rules = parseSellRuleCatalogue (R"({"data":[{"title":"r","id":"1","abbr":"a","hasChild":0,"child":[{"title":"x"}]},
        {"title":"s","id":"2","abbr":"b","hasChild":1,"child":[{"title":"y","id":"21","abbr":"by","child":[{"title":"z"}]},{"title":"w","id":"22","abbr":"bw"}]}]})");
    ASSERT_EQ (rules.size(), 2u);
    EXPECT_TRUE (rules[0].children.empty());
    const auto way = findSellSignalFactor (rules, "by");
    EXPECT_EQ (way.title, "s");
    ASSERT_EQ (way.children.size(), 1u);
    EXPECT_TRUE (way.children[0].title == "y" && way.children[0].children.empty());

    for (const char* bad : { "", "no json", "[]", "{}", R"({"data":1})" })
        EXPECT_TRUE (parseFactorCatalogue (bad).empty() && parseBuyPriorityCatalogue (bad).empty() && parseSellRuleCatalogue (bad).empty()) << bad;
}

TEST (StrategyRules, ComeBackAsTheyWereTyped)
{
    st_buyAll buy;
    buy.buyTime = "10:05";
    buy.buyTimeMark = "1";
    // A loop over whole numbers catches slips that hit single values: 0.29 * 100 is 28.999... in
    // binary floating point and would be cut to 28.
    for (int position = 1; position <= 100; ++position)
    {
        buy.maximumPosition = String (position);
        st_buyAll read;
        readBuyRules (juce::JSON::parse (buildRulesJson (buy, {}, {}, true)), {}, read);
        EXPECT_EQ (read.maximumPosition, buy.maximumPosition);
        EXPECT_EQ (read.buyTime + read.buyTimeMark, "10:051");
    }

    // The stop loss is typed without a sign and sent with one: "7.5" goes out as "-7.5" and must
    // come back as "7.5". A blank field is sent as the largest or smallest 32-bit integer, and
    // reading has to turn that back into a blank.
    const struct { const char *takeProfit, *stopLoss, *sentProfit, *sentLoss; } cases[] = {
        { "10", "7.5", "10", "-7.5" }, { "", "", "2147483647", "-2147483648" }, { "0.25", "99.99", "0.25", "-99.99" } };
    for (const auto& c : cases)
    {
        st_sellAll sell, read;
        sell.takeProfit = c.takeProfit;
        sell.stopLoss = c.stopLoss;
        const auto document = juce::JSON::parse (buildRulesJson ({}, sell, {}, false));
        EXPECT_EQ (document["takeProfit"].toString(), c.sentProfit);
        EXPECT_EQ (document["stopLoss"].toString(), c.sentLoss);
        readSellRules (document, {}, read);
        EXPECT_EQ (read.takeProfit, c.takeProfit);
        EXPECT_EQ (read.stopLoss, c.stopLoss);
    }
}

TEST (StrategyRules, AreSummedUpInWords)
{
    // Returns "none" when no line has the key, which keeps a missing line apart from a line with
    // an empty value. The child entry must be an array, since its pointer is used unchecked.
    const auto lineOf = [] (const st_sellAll& sell, const wchar_t* key)
    {
        const auto summary = juce::JSON::parse (buildTradeModelJson ({}, sell));
        for (const auto& line : *summary["transactionModel"]["child"].getArray())
            if (line["key"].toString() == String (key))
                return line["value"].toString();
        return String ("none");
    };
    st_sellAll sell;
    EXPECT_EQ (lineOf (sell, L"止盈止损"), "none");
    EXPECT_EQ (lineOf (sell, L"持有天数"), String (L"3天"));
    EXPECT_EQ (lineOf (sell, L"卖出信号"), "");
    sell.holdingPeriod = "0";
    EXPECT_EQ (lineOf (sell, L"持有天数"), "none");
    sell.sellSignals = { { "a", {}, {}, {}, {}, {}, {}, {} }, { "b", {}, {}, {}, {}, {}, {}, {} } };
    EXPECT_EQ (lineOf (sell, L"卖出信号"), String (L"a 且 b"));
    sell.stopProfitLossSales = true;
    EXPECT_EQ (lineOf (sell, L"止盈止损"), String (L"收益率>=10%时继续持有,直到最高收益回落5%时卖出,收益率<= -7%卖出,最高点回落5%卖出"));
    // With 100000 and 150 the profit and loss clauses vanish from the sentence; the fall from the
    // highest point does not depend on them and stays.
    sell.takeProfit = "100000";
    sell.stopLoss = "150";
    EXPECT_EQ (lineOf (sell, L"止盈止损"), String (L"最高点回落5%卖出"));
}
