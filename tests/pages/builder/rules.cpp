// What the buy and sell rules make of typing and choosing, and how a saved strategy's rules look in them.

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/Find.h"
#include "harness/SignIn.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/builder/rules/BuyRuleComponent.h"
#include "pages/builder/rules/CSaveStrategy.h"
#include "pages/builder/rules/SellRuleComponent.h"
#include "widgets/inputs/NumberText.h"

using juce::String;

namespace {

struct Rules : testing::Test
{
    // The n-th field of a page, counted as they were made.
    static juce::TextEditor& fieldOf (juce::Component& page, int n)
    {
        auto* field = test::find<juce::TextEditor> (page, [&] (auto& e) { return ! e.isReadOnly() && n-- == 0; });
        EXPECT_NE (field, nullptr);
        return *field;
    }

    static void type (juce::TextEditor& field, const String& text, int caret = -1)
    {
        field.setCaretPosition (caret < 0 ? field.getTotalNumChars() : caret);
        field.insertTextAtCaret (text);
        test::runLoop (20);
    }

    static void retype (juce::TextEditor& field, const String& text)
    {
        field.setText ({}, false);
        for (int i = 0; i < text.length(); ++i)
            type (field, text.substring (i, i + 1));
        if (text.isEmpty())
        {
            field.setText ("1", false);
            field.selectAll();
            field.insertTextAtCaret ({});
            test::runLoop (20);
        }
    }

    static bool showsText (juce::Component& page, const wchar_t* text)
    {
        return test::find<juce::Label> (page, [&] (auto& l) { return l.isVisible() && l.getText() == String (text); }) != nullptr;
    }

    const test::Theme theme { 0 };
    std::shared_ptr<CreateStrategyData> data = std::make_shared<CreateStrategyData>();
};

}

TEST_F (Rules, OfBuyingAreCorrectedWhileTheyAreTyped)
{
    BuyRuleComponent page (*data);
    test::show (page, 1200, 620);
    EXPECT_EQ (data->getBuyRules().buyTime, String (L"开盘买入"));
    EXPECT_EQ (data->getBuyRules().buyTimeMark, "0");

    const struct { int field; const char* typed; const char* shown; const wchar_t* hint; } cases[] = {
        { 0, "05", "5", nullptr }, { 1, "150", "100", nullptr }, { 1, "0", "0", L"请输入1到100之间的数值" }, { 2, "", "", L"仓位值必须大于0" }, { 2, "12.5", "12.", nullptr },
        { 2, "33", "33", nullptr } };
    for (auto& c : cases)
    {
        auto& field = fieldOf (page, c.field);
        retype (field, c.typed);
        EXPECT_EQ (field.getText(), c.shown) << c.typed;
        const auto& rules = data->getBuyRules();
        EXPECT_EQ ((c.field == 0 ? rules.singleDayBuyLimit : c.field == 1 ? rules.holdingLimit : rules.maximumPosition), numberIn (field));
        EXPECT_TRUE (c.hint == nullptr || showsText (page, c.hint)) << c.typed;
    }
    EXPECT_FALSE (showsText (page, L"仓位值必须大于0"));

    // A digit put into the middle leaves the caret behind it.
    type (fieldOf (page, 2), "1", 1);
    EXPECT_EQ (fieldOf (page, 2).getText(), "100");
    retype (fieldOf (page, 2), "35");
    type (fieldOf (page, 2), "0", 0);
    EXPECT_EQ (fieldOf (page, 2).getText(), "35");
    EXPECT_EQ (fieldOf (page, 2).getCaretPosition(), 0);
}

TEST_F (Rules, TakeANumberInPlaceOfTheOneBefore)
{
    BuyRuleComponent page (*data);
    test::show (page, 1200, 620);
    auto& field = fieldOf (page, 2);
    EXPECT_EQ (field.getText(), "10");
    ASSERT_TRUE (test::waitFor ([&] { field.grabKeyboardFocus(); return field.hasKeyboardFocus (false); }));
    for (const char* typed : { "25", "30", "45" })
    {
        for (const char* digit = typed; *digit != 0; ++digit) test::press (field, juce::KeyPress (*digit, {}, juce::juce_wchar (*digit)));
        EXPECT_TRUE (test::waitFor ([&] { return data->getBuyRules().maximumPosition == typed; })) << field.getText();
        test::click (field, { 30, 10 });                            // it has the keys
    }
}

TEST_F (Rules, OfBuyingKeepToTheHoursOfTrading)
{
    BuyRuleComponent page (*data);
    test::show (page, 1200, 620);
    auto* hours = test::find<juce::ComboBox> (page, [] (auto& box) { return box.getNumItems() == 5; });
    auto* minutes = test::find<BuyTimeComboBox> (page);
    ASSERT_TRUE (hours != nullptr && minutes != nullptr);

    const struct { const char* hour; const char* first; const char* last; int count; } cases[] = {
        { "09", "30", "59", 30 }, { "11", "00", "30", 31 }, { "13", "00", "59", 60 } };
    for (auto& c : cases)
    {
        hours->setText (c.hour);
        test::runLoop (20);
        EXPECT_EQ (data->getBuyRules().buyTime, String (c.hour) + ":" + c.first);
        EXPECT_EQ (data->getBuyRules().buyTimeMark, "1");
        EXPECT_EQ (minutes->getNumItems(), c.count);
        EXPECT_EQ (minutes->getItemText (c.count - 1), c.last);
    }

    // The minutes open inside the page.
    test::click (*minutes, minutes->getLocalBounds().getCentre().toFloat());
    auto* host = minutes->getParentComponent()->getChildComponent (minutes->getParentComponent()->getNumChildComponents() - 1);
    ASSERT_TRUE (test::waitFor ([&] { return host->isVisible() && host->getNumChildComponents() == 1; }));
    test::keepPicture (test::picture (page), "buy-minutes");
    for (const int key : { juce::KeyPress::downKey, juce::KeyPress::downKey, juce::KeyPress::returnKey })
        host->getChildComponent (0)->keyPressed (juce::KeyPress (key));
    ASSERT_TRUE (test::waitFor ([&] { return ! host->isVisible() && data->getBuyRules().buyTime != "13:00"; }));
    EXPECT_EQ (data->getBuyRules().buyTime, "13:" + minutes->getText());

    // A saved strategy's time is shown, and its minute can be changed at once.
    auto rules = data->getBuyRules();
    rules.buyTime = "10:05";
    data->setBuyRules (rules);
    test::runLoop (20);
    EXPECT_EQ (hours->getText() + minutes->getText(), "1005");
    EXPECT_EQ (data->getBuyRules().buyTime, "10:05");
    minutes->setSelectedId (8);
    test::runLoop (20);
    EXPECT_EQ (data->getBuyRules().buyTime, "10:07");

    rules.buyTime = String (L"开盘买入");
    data->setBuyRules (rules);
    test::runLoop (20);
    EXPECT_FALSE (minutes->isVisible());
    EXPECT_EQ (data->getBuyRules().buyTime, String (L"开盘买入"));
}

TEST_F (Rules, AreThereAgainOnANewPage)
{
    auto rules = data->getBuyRules();
    rules.buyTime = "10:07";
    rules.holdingLimit = "9";
    data->setBuyRules (rules);
    BuyRuleComponent page (*data);
    EXPECT_EQ (test::find<BuyTimeComboBox> (page)->getText(), "07");
    EXPECT_EQ (fieldOf (page, 1).getText(), "9");
    EXPECT_EQ (data->getBuyRules().buyTime, "10:07");
}

TEST_F (Rules, OfSellingAreCorrectedWhileTheyAreTyped)
{
    SellRuleComponent page (*data);
    test::show (page, 1200, 620);
    auto rules = data->getSellRules();
    rules.stopProfitLossSales = true;
    data->setSellRules (rules);

    const struct { int field; const char* typed; const char* shown; const wchar_t* error; } cases[] = {
        { 0, "12.5", "12.", nullptr },      { 1, "7.", "7.", nullptr },
        { 0, "012", "12", nullptr },        { 0, "20000", "10000", nullptr },  { 0, "", "", L"请输入1到10000之间的数值" },
        { 1, "3.14159", "3.14", nullptr },  { 1, "00.5", "0.5", nullptr },     { 1, "10001", "10000", nullptr },
        { 2, "0", "0", L"止盈回落值必须大于0" }, { 3, "100", "10", nullptr },      { 3, "0", "0", L"止损收益率填写必须大于0" },
        { 4, ".5", "0.5", nullptr },        { 4, "", "", L"回落值必须大于0" } };
    const std::array values { &st_sellAll::holdingPeriod, &st_sellAll::takeProfit, &st_sellAll::fallBack, &st_sellAll::stopLoss, &st_sellAll::fallBackPoint };
    for (auto& c : cases)
    {
        auto& field = fieldOf (page, c.field);
        retype (field, c.typed);
        EXPECT_EQ (field.getText(), c.shown) << c.typed;
        EXPECT_EQ (data->getSellRules().*values[size_t (c.field)], numberIn (field));
        EXPECT_TRUE (c.error == nullptr || showsText (page, c.error)) << c.typed;
    }

    retype (fieldOf (page, 1), "10");
    retype (fieldOf (page, 2), "10");
    EXPECT_TRUE (showsText (page, L"止盈回落值必须小于止盈收益率"));
    rules = data->getSellRules();
    rules.stopProfitLossSales = false;
    data->setSellRules (rules);
    EXPECT_FALSE (showsText (page, L"止盈回落值必须小于止盈收益率"));
    EXPECT_EQ (data->getSellRules().fallBack, "10");
}

TEST_F (Rules, ShowWhatIsChosenOfTheCatalogues)
{
    const test::BuiltInMarket market;
    test::signIn();
    BuyRuleComponent buying (*data);
    SellRuleComponent selling (*data);
    data->requestBuyPriorityCatalogue();
    data->requestSellRuleCatalogue();
    ASSERT_TRUE (test::waitFor ([&] { return ! data->getBuyPriorityCatalogue().empty() && ! data->getSellRuleCatalogue().empty(); }));

    test::show (buying, 1200, 620);
    EXPECT_TRUE (showsText (buying, L"无已选条件请从左侧筛选") || ! showsText (buying, L"指标"));
    const auto& group = data->getBuyPriorityCatalogue().front();
    data->setBuyPriority (group.key, group.items[1]);
    auto* direction = test::find<juce::ComboBox> (buying, [] (auto& box) { return box.getNumItems() == 2; });
    ASSERT_NE (direction, nullptr);
    EXPECT_TRUE (showsText (buying, L"指标") && showsText (buying, L"成交额"));
    direction->setSelectedId (2);
    test::runLoop (20);
    EXPECT_EQ (data->getSelectedBuyPriorities().front().items.front().sortDirection, String (L"由小到大"));
    test::keepPicture (test::picture (buying), "buy-rules");

    test::show (selling, 1200, 620);
    auto* join = test::find<juce::Label> (selling, [] (auto& l) { return l.getText() == String (L"或"); });
    ASSERT_NE (join, nullptr);
    data->setSellRule (data->getSellRuleCatalogue()[0]);
    EXPECT_FALSE (join->isShowing()) << "one signal is joined with nothing";
    data->setSellRule (data->getSellRuleCatalogue()[2]);
    EXPECT_TRUE (join->isShowing());
    test::keepPicture (test::picture (selling), "sell-rules");
    auto rules = data->getSellRules();
    rules.stopProfitLossSales = true;
    rules.fallBack = "10";
    data->setSellRules (rules);
    test::keepPicture (test::picture (selling), "sell-rules-stop");
    CUserMgr::releaseInstance();
}

TEST_F (Rules, TheNameOfAStrategyTakesLettersAndDigits)
{
    CSaveStrategy content;
    String confirmed;
    content.onNameConfirmed = [&] (const String& name) { confirmed = name; };
    test::show (content, 400, 160);
    auto& field = fieldOf (content, 0);
    auto* ok = test::findButton (content, String (L"确定"));
    ASSERT_NE (ok, nullptr);
    ok->onClick();
    EXPECT_EQ (confirmed, "");
    for (const auto* typed : { L"a", L"-", L"7", L" ", L"_", L"低", L"!" })
        type (field, String (typed));
    EXPECT_EQ (field.getText(), String (L"a7_低"));
    for (int i = 0; i < 30; ++i)
        type (field, "x");
    EXPECT_EQ (field.getText().length(), 20);
    field.selectAll();
    field.insertTextAtCaret ("y");
    EXPECT_EQ (field.getText(), "y");
    ok->onClick();
    EXPECT_EQ (confirmed, field.getText());
}
