// The conditions of a strategy on their page, and the stocks that meet them.

#include <gtest/gtest.h>

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "data/strategy/XgStrategyRecord.h"
#include "harness/Find.h"
#include "harness/ListPage.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"
#include "pages/builder/choice/BlockDialog.h"
#include "pages/builder/chosen/FilterConComponent.h"
#include "pages/builder/mine/XGResultList.h"
#include "settings/Constants.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/QNBubble.h"

namespace {

struct Filter : Page
{
    Filter()
    {
        test::signIn();
        TradeCalendar_Mgr::getInstance()->start (0);
        test::show (*page, 1280, 700);
        data->requestFactorCatalogue();
        EXPECT_TRUE (test::waitFor ([&] { return ! data->getFactorCatalogue().empty(); }));
    }

    ~Filter() override
    {
        page = nullptr;
        TradeCalendar_Mgr::releaseInstance();
        QNBubble::deleteInstance();
    }

    void press (const juce::String& text)
    {
        auto* button = test::findButton (*page, text);
        ASSERT_NE (button, nullptr) << text;
        test::click (*button, { 5.0f, 5.0f });
    }

    void pressCondition (const juce::String& title)
    {
        auto* button = test::find<SignelCom> (*page, [&] (SignelCom& b) { return b.getTitle() == title; });
        ASSERT_NE (button, nullptr) << title;
        test::click (*button, { 5.0f, 5.0f });
    }

    size_t shown()  { return size_t (test::find<CQuotationViewComponent> (*page)->getQuotationData()->listSize()); }

    std::shared_ptr<CreateStrategyData> data = std::make_shared<CreateStrategyData>();
    std::unique_ptr<FilterConComponent> page = std::make_unique<FilterConComponent> (*data);
};

}

TEST_F (Filter, ShowsTheStocksOrSaysWhyThereAreNone)
{
    EXPECT_FALSE (test::findButton (*page, L"查看结果")->isVisible());
    pressCondition (L"放量上涨");
    press (L"查看结果");
    ASSERT_TRUE (test::waitFor ([&] { return shown() > 0; }));
    EXPECT_EQ (shown(), data->getResultRows().size());

    data->setAllResultsChecked (true);
    EXPECT_TRUE (test::findButton (*page, L"加自选")->isEnabled());
    mdlink::services::answerNext ("strategy_factor::getStockResult", R"({"code":1,"msg":"条件无法计算"})");
    press (L"查看结果");
    ASSERT_TRUE (test::waitFor ([&] { return shown() == 0; })) << "old stocks under conditions that gave none";
    EXPECT_EQ (QNBubble::getInstance()->getText(), juce::String (L"条件无法计算"));
    EXPECT_FALSE (test::findButton (*page, L"加自选")->isVisible());

    press (L"清空");
    EXPECT_TRUE (data->getSelectedGroups().empty());
    EXPECT_FALSE (test::findButton (*page, L"查看结果")->isVisible());
}

// Both lists of chosen stocks stay open over night: at 09:00 the market's day is another one, and they are still those of the day before.
TEST_F (Filter, TheDateIsThatOfTheStocksBelowIt)
{
    XGResultList ofSaved;
    pressCondition (L"放量上涨");
    XgStrategyRecord saved;
    saved.tiaoJianTree = data->buildConditionDocument (false);
    const struct { const char* name; CDateBarDyna& bar; std::function<void()> ask; } lists[] {
        { "查看结果", *test::find<CDateBarDyna> (*page), [this] { press (L"查看结果"); } },
        { "选股结果", *test::find<CDateBarDyna> (ofSaved), [&] { ofSaved.setStrategy (saved); } } };
    const auto shows = [] (const CDateBarDyna& bar, const char* day) { return test::waitFor ([&] { return bar.getDisplayDateText() == day; }); };
    for (auto& [name, bar, ask] : lists)
    {
        bar.marketTimeChanged (test::marketTime ("2024-01-05 10:30:00"), false);
        ask();
        EXPECT_TRUE (shows (bar, "2024-01-05")) << name;
    }
    mdlink::market::settle();
    test::runLoop (20);
    for (const auto& [time, day] : { std::pair ("2024-01-08 09:00:00", "2024-01-05"), { "2024-01-08 09:25:00", "2024-01-08" } })
    {
        mdlink::market::setClock (test::marketTime (time));
        ASSERT_TRUE (test::waitFor ([] { return TradeCalendar_Mgr::getInstance()->getLatestTradeDay() == test::marketTime ("2024-01-08 00:00:00"); }));
        for (auto& [name, bar, ask] : lists)
        {
            bar.marketTimeChanged (test::marketTime (time), true);
            EXPECT_EQ (bar.getDisplayDateText(), "2024-01-05") << name;
            ask();
        }
        mdlink::market::settle();
        test::runLoop (20);
        for (auto& [name, bar, ask] : lists)
            EXPECT_EQ (bar.getDisplayDateText(), day) << name << " at " << time;
    }
}

TEST_F (Filter, AnEmptyCatalogueIsAFailure)
{
    const auto saysSo = [&] { return test::find<Network_Error> (*page, [] (auto& e) { return e.isVisible(); }) != nullptr; };
    EXPECT_FALSE (saysSo());
    mdlink::services::answerNext ("strategy_factor::getXgfactor", "", mdlink::indicatorFailed);
    data->requestFactorCatalogue();
    EXPECT_TRUE (test::waitFor (saysSo));
    data->requestFactorCatalogue();
    EXPECT_TRUE (test::waitFor ([&] { return ! saysSo(); }));
}

TEST_F (Filter, ItsButtonsChangeTheGroupThatTheyNameTheStocksIn)
{
    auto& mine = *my_stock_interface_mgr::getInstance();
    mine.init();
    mine.load();
    ASSERT_TRUE (test::waitFor ([&] { return ! mine.getStockList (defaultGroupName()).empty(); }));
    pressCondition (L"放量上涨");
    press (L"查看结果");
    ASSERT_TRUE (test::waitFor ([&] { return shown() > 0; }));
    const juce::String code (data->getResultRows().front().code);
    ASSERT_EQ (mine.addStock ({}, code, mine.getGroups()[1].name, -1), 0);

    auto& list = *test::find<CQuotationViewComponent> (*page);
    const auto isMine = [&] { return mine.isInGroup (defaultGroupName(), code); };
    for (const bool after : { true, false, true })
    {
        list.onCellClick (0, "CaoZuo", 0, code);
        EXPECT_EQ (isMine(), after);
    }
    my_stock_interface_mgr::releaseInstance();
}

TEST_F (Filter, TakesTwentyConditions)
{
    for (auto& group : data->getFactorCatalogue())
        for (auto& condition : group.items)
            if (condition.title != juce::String (L"放量上涨"))
                data->addSelectedCondition (group.key, condition);
    pressCondition (L"放量上涨");
    EXPECT_EQ (QNBubble::getInstance()->getText(), juce::String (L"最多可选20个条件"));
}

TEST_F (Filter, ADoubleClickOnACrossRemovesOneCondition)
{
    for (auto* title : { L"放量上涨", L"均线多头", L"创60日新高" })
        pressCondition (title);
    const auto count = [this]
    {
        size_t all = 0;
        for (auto& group : data->getSelectedGroups()) all += group.items.size();
        return all;
    };
    ASSERT_EQ (count(), 3u);
    test::doubleClick (*test::find<juce::ImageButton> (*test::find<SignalSelectItem> (*page)), { 8, 8 });
    EXPECT_EQ (count(), 2u);
}

TEST_F (Filter, SectorsAreReachedByTab)
{
    BlockDialog dialog (1, *data);
    dialog.setSize (664, 670);
    CQNCommonDialog window ("sectors", &dialog);
    window.showNonModal();
    auto& list = *test::find<BlockListComponent> (dialog);
    auto* view = list.findParentComponentOfClass<juce::Viewport>();
    juce::Component* last = nullptr;
    test::find<CHvButton> (list, [&] (auto& sector) { last = &sector; return false; });
    const auto isSeen = [&] { return view->getLocalBounds().contains (view->getLocalArea (last, last->getLocalBounds())); };
    ASSERT_FALSE (isSeen());
    const auto press = [&] (int key) { test::press (dialog, juce::KeyPress (key)); };
    EXPECT_TRUE (test::waitFor ([&]                              // a busy desktop gives the window its keys twice: it begins anew
    {
        press (juce::KeyPress::tabKey);
        EXPECT_FALSE (test::find<LetterIndexComponent> (dialog)->hasKeyboardFocus (true));
        return last->hasKeyboardFocus (false);
    }));
    EXPECT_TRUE (test::waitFor (isSeen));
    for (const auto& [key, chosen] : { std::pair (juce::KeyPress::returnKey, 1), { juce::KeyPress::deleteKey, 0 } })
        EXPECT_TRUE (test::waitFor ([&, pressed = key, count = chosen]
        {
            last->grabKeyboardFocus();
            press (pressed);
            return dialog.getSelectedCodes().size() == count;
        }));
}

TEST_F (Filter, SectorsAreChosenOnceAndTakenBack)
{
    BlockDialog dialog (2, *data);
    test::show (dialog, 664, 670);
    auto* ok = test::findButton (dialog, L"确定");
    auto* sectors = test::find<BlockSearchComponent> (dialog);
    const auto choose = [&] (const char* title)
    { sectors->onPicked (juce::String::fromUTF8 (title), data->findFactor (L"选股范围", L"概念板块", juce::String::fromUTF8 (title)).sectorCode); };

    EXPECT_FALSE (ok->isEnabled());
    for (auto* title : { "军工", "光伏", "军工" })
        choose (title);
    sectors->onPicked (L"未知", "qn_none");
    EXPECT_EQ (dialog.getSelectedCodes().size(), 2);
    EXPECT_TRUE (ok->isEnabled());
    for (int left = 1; left >= 0; --left)
    {
        EXPECT_TRUE (test::waitFor ([&]                          // a window that is still being placed misses a click
        {
            if (auto* first = test::find<SingleSelectItem> (dialog); first != nullptr && dialog.getSelectedCodes().size() > left)
                test::doubleClick (*first, { 5, 5 });               // it takes one back
            return dialog.getSelectedCodes().size() == left;
        }));
    }
    EXPECT_FALSE (ok->isEnabled());
}
