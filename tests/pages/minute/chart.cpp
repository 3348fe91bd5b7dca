#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/minute/MinuteTime.h"
#include "data/quotes/CRecentBrowseDataMgr.h"
#include "frame/PageServices.h"
#include "frame/page/ReadJson.h"
#include "harness/BuiltInMarket.h"
#include "harness/Saved.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/minute/MinuteView.h"
#include "pages/mystock/Groups.h"
#include "settings/Constants.h"
#include "settings/CustomMgr.h"
#include "widgets/looks/Colours.h"

namespace {

constexpr const char* page = R"({"mainModule":true,"ArchiveName":"min","TabBarWithBorderLine":{"id":["min","day","days"],"text":["min","day","days"],"current":"min"}})";

struct Chart : testing::Test
{
    Chart()                  { open(); }
    ~Chart() override
    {
        view.reset();
        CustomMgr::releaseInstance();
        CUserMgr::releaseInstance();
        test::forgetSaved();
    }

    void open()
    {
        view.reset();
        view = std::make_unique<MinuteView> ("MinuteView", juce::String());
        juce::var entry;
        readJson (page, entry);
        view->setPageProperties (entry);
        test::show (*view, 1100, 700);
        show ("SH600000");
    }

    void show (const char* code)
    {
        view->setCode (code);
        filled();
    }

    void filled()            { ASSERT_TRUE (test::waitFor ([this] { return ! view->getMinutes().getDays().empty(); })); }
    void send (const juce::String& json)     { view->handleMessage (CallsMessage (json)); }
    void press (int key, int modifiers = 0)  { view->keyPressed (juce::KeyPress (key, juce::ModifierKeys (modifiers), 0)); }

    template <class Part> Part* find (juce::Component& in)
    {
        for (auto* child : in.getChildren())
            if (auto* part = dynamic_cast<Part*> (child))
                return part;
        return nullptr;
    }
    juce::String indicator() { return find<SecondBlock> (*view)->getFormulaName(); }

    test::Theme theme { 0 };
    test::BuiltInMarket market;
    std::unique_ptr<MinuteView> view;
};

int countDifferent (const juce::Image& one, const juce::Image& other)
{
    int pixels = 0;
    for (int y = 0; y < one.getHeight(); ++y)
        for (int x = 0; x < one.getWidth(); ++x)
            pixels += one.getPixelAt (x, y) != other.getPixelAt (x, y);
    return pixels;
}

}

TEST_F (Chart, paintsOnlyTheMinuteThatChanges)       // and the picture is the same as if it had painted everything
{
    struct Case { const char* code; int days; const char* indicator; };
    for (const auto& c : { Case { "SH600000", 1, "VOL" }, Case { "SH688001", 1, "MACD" }, Case { "SH000001", 5, "CJE" } })
    {
        show (c.code);
        view->setDays (c.days);
        send (R"({"FunctionNo":204,"FormulaKey":")" + juce::String (c.indicator) + "\"}");
        test::runLoop (50);
        test::picture (*view);

        auto minute = view->getMinutes().getDays().back()->minutes.back();
        minute.price = (minute.price + view->getMinutes().getPreClose()) / 2;
        minute.volume += 1000;
        minute.bullBear *= 50;                       // an index: its older sticks become shorter
        veltra::MinChart record;
        record.head.code = c.code;
        record.head.date = std::int32_t (midnightOf (minute.time));
        record.minutes = { minute };
        mdlink::market::push<mdlink::FetchMinData> (c.code, record);
        mdlink::market::settle();
        ASSERT_TRUE (test::waitFor ([&] { return view->getMinutes().getDays().back()->minutes.back().price == minute.price; }));

        const auto partly = test::picture (*view);
        for (juce::Component* pane : std::initializer_list<juce::Component*> { find<MainBlock> (*view), find<SecondBlock> (*view) })
            pane->repaint();
        const auto whole = test::picture (*view);
        EXPECT_EQ (countDifferent (whole, partly), 0) << c.code;
    }
}

TEST_F (Chart, goesFromStockToStockAndThroughTheDays)
{
    EXPECT_EQ (indicator(), "VOL");
    press ('3', juce::ModifierKeys::altModifier);
    EXPECT_EQ (view->getMinutes().getDays().size(), 3u);
    press (juce::KeyPress::downKey);
    EXPECT_EQ (view->getMinutes().getDays().size(), 4u);
    press (juce::KeyPress::upKey);
    EXPECT_EQ (view->getMinutes().getDays().size(), 3u);

    send (R"({"FunctionNo":200,"Code":"SH600000","StockList":["SH600000","SZ000001","SH000001"]})");
    press (juce::KeyPress::pageDownKey);
    EXPECT_EQ (view->getCurrentCode(), "SZ000001");
    press (juce::KeyPress::pageDownKey);
    EXPECT_EQ (view->getCurrentCode(), "SH000001");
    EXPECT_EQ (indicator(), "CJE") << "the volume of an index says nothing";
    press (juce::KeyPress::pageDownKey);
    EXPECT_EQ (view->getCurrentCode(), "SH600000");
    EXPECT_EQ (indicator(), "VOL");
    send (R"({"FunctionNo":200,"Code":"SH600000","StockList":["SH600000",""]})");
    press (juce::KeyPress::pageDownKey);
    EXPECT_EQ (view->getCurrentCode(), "SH600001") << "a list of one leads nowhere, the market's does";

    const auto day = test::marketTime ("2024-01-03 11:00:00");
    send (R"({"FunctionNo":206,"Code":"SZ000001","HistoryDate":)" + juce::String (day) + "}");
    filled();
    EXPECT_EQ (view->getMinutes().getDays().front()->key, 20240103);
    send (R"({"FunctionNo":206,"Code":"SH600000","HistoryDate":0})");
    EXPECT_EQ (view->getCurrentCode(), "SZ000001");
    view->setDays (2);
    filled();
    EXPECT_EQ (view->getMinutes().getDays().size(), 2u) << "live ones again";
    send (R"({"FunctionNo":206,"Code":"SZ000001","HistoryDate":)" + juce::String (day) + "}");
    send (R"({"FunctionNo":200,"Code":"SZ000001","extend":{"Formula":"MACD"}})");
    filled();
    EXPECT_EQ (view->getMinutes().getHistoryDate(), 0);
    EXPECT_EQ (indicator(), "MACD");
}

TEST_F (Chart, showsTheNextStocksOfTheListBesideTheChosenOne)
{
    juce::var entry;
    readJson (R"({"place":2,"otherwise":"SH000001"})", entry);
    view->setPageProperties (entry);
    CRecentBrowseDataMgr::getInstance()->clearAll();
    send (R"({"FunctionNo":200,"Code":"SZ000001","StockList":["SH600000","SH600001","SZ000001"]})");
    EXPECT_EQ (view->getCurrentCode(), "SH600001");
    send (R"({"FunctionNo":200,"Code":"SH600000"})");
    EXPECT_EQ (view->getCurrentCode(), "SZ000001") << "the main chart went on, the list stays";
    send (R"({"FunctionNo":200,"Code":"SH600000","StockList":["SH600000","SH600001"]})");
    EXPECT_EQ (view->getCurrentCode(), "SH000001") << "the list is too short";
    send (R"({"FunctionNo":200,"Code":"SH000001","StockList":[]})");
    EXPECT_EQ (view->getCurrentCode(), "SH000300") << "not the chosen index once more";
    std::vector<v1::ObjInfo> recent;
    CRecentBrowseDataMgr::getInstance()->getTodayList (recent);
    EXPECT_TRUE (recent.empty()) << "the user chose none of them";
}

TEST_F (Chart, asksBeforeItTakesAStockOffTheUsersList)
{
    Groups::signIn ("anna", "10001");
    Groups::load (L"默认:SH600000");
    for (const int answer : { 2, 1 })
    {
        juce::Timer::callAfterDelay (20, [answer] { Groups::dialog()->exitModalState (answer); });
        press (juce::KeyPress::deleteKey);
        EXPECT_EQ (Groups::groups().isInGroup (L"默认", "SH600000"), answer == 2);
    }
    press (juce::KeyPress::deleteKey);                                     // it has gone: nothing to ask
    my_stock_interface_mgr::releaseInstance();
}

// Beside others on the stock's page, or on a page of another kind.
TEST_F (Chart, opensTheStockThatItShows)
{
    struct Page : BaseComponent, StockDetailView
    {
        explicit Page (const char* name) : BaseComponent (name, {}) {}
        int getViewKind() const override                        { return 4; }
        void handleMessage (const juce::Message& message) override
        {
            BaseComponent::handleMessage (message);
            getMessageData (told);
        }
        juce::var told;
    };
    Page window ("MAINCOMPONENT"), page ("StockDetail");
    view->handleMessage (CallsMessage (R"({"FunctionNo":200,"Code":"SH600000","StockList":["SH600000","SZ000002"]})"));
    press (juce::KeyPress::returnKey);
    EXPECT_TRUE (test::waitFor ([&] { return window.told["Code"] == "SH600000"; }));
    EXPECT_EQ (window.told["StockList"].size(), 2) << "for the way on from there";
    EXPECT_TRUE (page.told.isVoid());

    page.addAndMakeVisible (*view);
    for (const int key : { juce::KeyPress::F10Key, juce::KeyPress::F5Key })
    {
        press (key);
        EXPECT_TRUE (test::waitFor ([&] { return int (page.told["DetailType"]) == (key == juce::KeyPress::F10Key ? 2 : 1); }));
        EXPECT_EQ (page.told["stock"].toString(), "SH600000");
    }
    page.removeAllChildren();
}

TEST_F (Chart, putsTheCrossHairOnItsMinutes)
{
    auto& cross = *find<CrossStar> (*view);
    auto& axis = *find<XCoordinate> (*view);
    press (juce::KeyPress::rightKey);
    EXPECT_TRUE (cross.isVisible());
    EXPECT_EQ (clockOf (axis.getCursorMoment()), 930);
    press (juce::KeyPress::leftKey);
    EXPECT_EQ (clockOf (axis.getCursorMoment()), 930) << "nothing is before it";
    press (juce::KeyPress::rightKey);
    EXPECT_EQ (clockOf (axis.getCursorMoment()), 931);
    press (juce::KeyPress::escapeKey);
    EXPECT_FALSE (cross.isVisible());
    juce::Component::unfocusAllComponents();
    press (juce::KeyPress::leftKey);
    EXPECT_TRUE (view->hasKeyboardFocus (false)) << "Escape is for the cross-hair, not for the panel beside it";
    EXPECT_EQ (axis.getCursorMoment(), view->getMinutes().getDays().back()->minutes.back().time) << "from the end";

    const auto textBeside = [this] (juce::Component* valueAxis)  { return find<juce::Label> (*valueAxis)->getText(); };
    auto& price = view->getPriceBlock();
    for (int i = 0; i < 60; ++i)
    {
        const double told = view->getMinutes().findRecordAt (axis.getCursorMoment()).price, base = view->getMinutes().getPreClose();
        EXPECT_EQ (textBeside (find<MainNumberY> (price)), juce::String (told, 2)) << "the minute's own, not that of a row of pixels";
        EXPECT_EQ (textBeside (find<MainPercentY> (price)), juce::String ((told / base - 1) * 100, 2) + "%");
        press (juce::KeyPress::leftKey);
    }
    show ("SZ000001");
    EXPECT_FALSE (cross.isVisible());
}

TEST_F (Chart, givesTheKeysBackWithTheCrossHair)
{
    juce::Component window;
    juce::TextEditor list;
    window.addAndMakeVisible (list);
    window.addAndMakeVisible (*view);
    test::show (window, 1100, 750);
    view->setTopLeftPosition (0, 50);
    list.setSize (1100, 50);
    for (const bool isClicked : { false, true })
    {
        list.grabKeyboardFocus();
        press (juce::KeyPress::leftKey);
        EXPECT_TRUE (view->hasKeyboardFocus (false));
        if (isClicked)
            test::click (*view, { 300, 300 });
        press (juce::KeyPress::escapeKey);
        EXPECT_EQ (list.hasKeyboardFocus (false), ! isClicked);
    }
}

TEST_F (Chart, tellsOfEachDayWhatThatDayAloneTells)
{
    const auto& axis = *find<XCoordinate> (*view);
    const auto told = [this]
    {
        test::runLoop (5);
        const auto price = find<M_Title_Legend> (*view)->getItems().back();
        return std::tuple { price.text, price.colourId, test::picture (*find<MinuteTips> (*view)) };
    };
    view->setDays (3);
    for (size_t i = 0; i < 3; ++i)
    {
        const auto last = view->getMinutes().getDays()[i]->minutes.back().time;
        do
            press (juce::KeyPress::leftKey);
        while (axis.getCursorMoment() != last);
        const auto [text, colour, panel] = told();

        view->showHistory ("SH600000", last);
        filled();
        press (juce::KeyPress::leftKey);
        const auto [textAlone, colourAlone, panelAlone] = told();
        EXPECT_EQ (text, textAlone);
        EXPECT_EQ (colour, colourAlone) << i;
        EXPECT_EQ (countDifferent (panel, panelAlone), 0) << i;
        view->setDays (3);
        filled();
    }
}

TEST_F (Chart, leavesNoCrossHairOfADayThatHasGone)
{
    auto& cross = *find<CrossStar> (*view);
    press (juce::KeyPress::leftKey);
    ASSERT_TRUE (cross.isVisible());
    mdlink::market::setClock (test::marketTime ("2024-01-08 09:31:00"));
    EXPECT_TRUE (test::waitFor ([&cross] { return ! cross.isVisible(); }));
}

TEST_F (Chart, coversNoPriceThatTheCrossHairTells)
{
    press (juce::KeyPress::leftKey);
    const auto& tips = *find<MinuteTips> (*view);
    for (const float y : { 90.0f, 200.0f, 350.0f, 600.0f })
    {
        test::moveMouse (*view, { 300, y });
        EXPECT_TRUE (test::waitFor ([&] { return tips.isVisible() && ! tips.getBounds().contains (1, int (y)); })) << y;
    }
}

TEST_F (Chart, leavesTheCrossHairToTheKeysWhileTheMouseRests)
{
    const auto& cross = *find<CrossStar> (*view);
    test::moveMouse (*view, { 300, 300 });
    press (juce::KeyPress::leftKey);
    const auto chosen = cross.getPoint();
    test::findRestingMouse (*view);
    EXPECT_EQ (cross.getPoint(), chosen);
    test::moveMouse (*view, { 320, 310 });
    EXPECT_NE (cross.getPoint(), chosen);
}

TEST_F (Chart, tellsTheLastRecordOfTheCallAuctionUpToTheCrossHair)
{
    CustomMgr::getInstance()->setValue (kMinuteArchiveName, juce::JSON::parse (R"({"AuctionStatus":0})"));
    open();
    ASSERT_TRUE (view->getMinutes().isCallAuctionShown());
    const auto& axis = *find<XCoordinate> (*view);
    press (juce::KeyPress::leftKey);
    for (int x = 1; x < axis.getAuctionAreaWidth() - 1; ++x)
    {
        test::moveMouse (*view, { float (BasicXCoordinate::margin + x), 300 });
        test::runLoop (1);
        const auto record = view->getMinutes().findRecordAt (axis.getCursorMoment());
        EXPECT_EQ (find<M_Title_Legend> (*view)->getItems().back().text, juce::String (record.price, 2)) << "as the panel says it: " << x;
    }
}

TEST_F (Chart, closesTheCallAuctionByItsCrossAndNoMore)
{
    CustomMgr::getInstance()->setValue (kMinuteArchiveName, juce::JSON::parse (R"({"AuctionStatus":0})"));
    open();
    view->setSize (1400, 700);                                  // there is room for the buttons
    ASSERT_TRUE (view->getMinutes().isCallAuctionShown());
    test::doubleClick (*find<juce::ImageButton> (*find<CallAuctionTitle> (*view)), { 10, 10 });
    EXPECT_FALSE (view->getMinutes().isCallAuctionShown());
    EXPECT_FALSE (find<CrossStar> (*view)->isVisible()) << "the second click was for the chart";
}

TEST_F (Chart, showsTheVolumeOfTheClosingAuction)
{
    mdlink::market::setClock (test::marketTime ("2024-01-05 15:10:00"));
    show ("SZ000001");
    ASSERT_TRUE (test::waitFor ([this] { return clockOf (view->getMinutes().findRecordAt (-1).time) == 1500; }));
    auto& pane = *find<SecondBlock> (*view);
    const auto end = pane.getLocalBounds().withTrimmedRight (BasicXCoordinate::margin).removeFromRight (3);
    const auto picture = test::picture (pane);
    EXPECT_TRUE (test::hasColour (picture, pane.findColour (colours::minuteRise), end) || test::hasColour (picture, juce::Colour (0xff25d1db), end));
}

TEST_F (Chart, overlaysThreeInstruments)
{
    auto& price = view->getPriceBlock();
    press (juce::KeyPress::leftKey);
    for (const char* code : { "SH000001", "SZ000001", "SH000001", "SZ399001", "SH600004" })
        price.addOverlay (code);
    EXPECT_EQ (price.getOverlayCount(), 3);
    ASSERT_TRUE (test::waitFor ([&] { return test::hasColour (test::picture (*view), view->findColour (colours::minuteOverlay3)); }));
    test::keepPicture (test::picture (*view), "minute-overlays");
    EXPECT_TRUE (test::waitFor ([&]
    {
        return std::ranges::none_of (find<M_Title_Legend> (*view)->getItems(), [] (const auto& item) { return item.text.endsWith ("--"); });
    })) << "their prices stand in the legend, also while the cross-hair is shown";
    price.removeOverlay (2);
    EXPECT_FALSE (price.hasOverlay ("SZ000001"));
    price.addOverlay ("SH600004");
    juce::PopupMenu menu;
    price.fillOverlayMenu (menu);
    EXPECT_EQ (menu.getNumItems(), 1);
    price.removeOverlay (0);
    EXPECT_EQ (price.getOverlayCount(), 0);
}

TEST_F (Chart, keepsWhatTheUserChose)
{
    find<M_Title_Button> (*view);
    send (R"({"FunctionNo":204,"FormulaKey":"MACD"})");
    view->saveArchive();
    open();
    EXPECT_EQ (indicator(), "MACD");
    juce::var damaged;
    readJson (R"({"AuctionStatus":683})", damaged);
    CustomMgr::getInstance()->setValue ("min_Archive", damaged);
    open();
    EXPECT_EQ (view->getMinutes().getAuctionMode(), Min_Data::auctionAuto);
}

TEST_F (Chart, hasNoPriceBeyondWhatIsKnown)          // a stock without a previous close, a chart without height
{
    view->setSize (300, 60);
    view->setCode ("XX123456");
    test::runLoop (50);
    press (juce::KeyPress::leftKey);
    test::picture (*view);
    view->setSize (5, 5);
    test::picture (*view);
}
