/*
 * Drives a chart page the way its user does, by keys, menu ids, messages and the mouse, and checks
 * what the series, the panes and the panels beside them then hold. The tests share a fixture with
 * a ready chart; some replace it through make(), which lets them compare a page with its
 * successor. Bars, news and messages may come later than the call that asks for them, so the tests
 * call loaded() or wait for a condition before they read such values.
 */
#include "ChartWindow.h"
#include "data/kline/CChipCalc.h"
#include "data/quotes/Numbers.h"
#include "frame/Commands.h"
#include "harness/SignIn.h"
#include "pages/kchart/chips/CChipGraph.h"
#include "pages/mystock/Groups.h"

namespace {

// Stands in for the layer of drawn lines. It counts position updates and claims that a line is
// under the mouse, so the wheel test runs with the layer in the way.
struct FakeLines : LineLayer
{
    void setPeriodAndAdjustment (int, int) override     {}
    void setPeriod (int) override                       {}
    void setAdjustment (int) override                   {}
    void setStockCode (const juce::String&) override    {}
    void updatePositions() override                     { ++updates; }
    bool hasSelectedLine() override                     { return false; }
    bool isAnyLineUnderMouse() override                 { return true; }
    int updates = 0;
};

// Flattens a menu and its submenus into a map from id to text. Items with an id of 0 or less are
// left out, and if an id occurs twice the later text wins.
void collect (const juce::PopupMenu& menu, std::map<int, juce::String>& out)
{
    for (juce::PopupMenu::MenuItemIterator i (menu, true); i.next();)
    {
        const auto& item = i.getItem();
        EXPECT_TRUE (item.subMenu == nullptr || item.itemID == 0) << item.text << " closes the menu when it is clicked";
        if (item.itemID > 0)
            out[item.itemID] = item.text;
    }
}

}

// Settings have to outlive the chart, so a chart is destroyed and another made before anything is
// compared. F8 moves the period from 5 to 6, Ctrl+B chooses the backward adjustment and Alt+4
// gives three charts below the price.
TEST_F (ChartWindow, findsWhatItsUserLeft)
{
    press (KeyPress::F8Key);
    press ('b', ModifierKeys::ctrlModifier);
    press ('4', ModifierKeys::altModifier);
    chart->placeFormula ("BOLL", QN_KChart::Origin::strip);
    chart->getPriceBlock().setCandleStyles ({ CK_View::hollow, CK_View::solid });
    chart = nullptr;
    EXPECT_EQ (settings ("ZTKColour"), "") << "nobody chose one";

    chart = make (fullPage);
    EXPECT_EQ (series().getPeriod(), 6);
    EXPECT_EQ (series().getExRight(), CK_Data::backwardAdjusted);
    EXPECT_EQ (chart->getShownFormulas().joinIntoString (" "), "BOLL VOL MACD DMA");
    EXPECT_EQ (chart->getPriceBlock().getView().getCandleStyles(), CK_View::Styles (CK_View::hollow, CK_View::solid));
    chart = nullptr;

    // Stored values may be nonsense: period 99 is beyond the last one, 10. Of the ten names under
    // SubChart "gone" is unknown, which leaves nine, and the limit of eight then drops VR from the
    // end.
    CustomMgr::getInstance()->setValue ("test", juce::JSON::parse (R"({"Period": 99, "recoverRight": -7, "FormulaGroup": 55, "YinKStyle": 2, "MainChart": "MA",
        "SubChart": ["VOL", "gone", "MACD", "KDJ", "RSI", "CCI", "BIAS", "DMI", "OBV", "VR"], "extendButton": true})"));
    chart = make (fullPage);
    EXPECT_LE (series().getPeriod(), 10);
    EXPECT_EQ (below(), "VOL MACD KDJ RSI CCI BIAS DMI OBV") << "at most eight, and none that is gone";
    chart = nullptr;
    EXPECT_EQ (settings ("extendButton"), "1") << "another's setting of the same name";

    chart = make (fullPage);
    // The user changes while the chart is open. When it ends, its period must not be stored under
    // the new user.
    test::signIn();
    chart = nullptr;
    EXPECT_EQ (settings ("Period"), "") << "the next user has his own";
}

TEST_F (ChartWindow, doesWhatItsKeysSay)
{
    loaded();
    const int alt = ModifierKeys::altModifier, ctrl = ModifierKeys::ctrlModifier, shift = ModifierKeys::shiftModifier;
    // The rows run in order on one chart, and each expects what the rows before it left. Alt with
    // a digit n gives n - 1 charts below, so 3 gives 2 and 9 gives 8. The last row gets back to
    // period 5 because the one before it went to 4.
    struct { int key, mods; int period, charts, exRight; } const cases[] {
        { '1', alt, 5, 0, 1 },      { KeyPress::numberPad3, alt, 5, 2, 1 }, { '9', alt, 5, 8, 1 },   { '2', alt, 5, 1, 1 },
        { 'n', ctrl, 5, 1, 0 },     { 'v', ctrl, 5, 1, 1 },                 { ']', 0, 4, 1, 1 },     { '[', 0, 5, 1, 1 } };
    for (const auto& c : cases)
    {
        EXPECT_TRUE (press (c.key, c.mods)) << c.key;
        EXPECT_EQ (series().getPeriod(), c.period) << c.key;
        EXPECT_EQ (int (chart->getSubCharts().size()), c.charts) << c.key;
        EXPECT_EQ (series().getExRight(), c.exRight) << c.key;
    }
    // F8 goes round: after the last period, 10, comes 0. The bracket key, in contrast, stops at 0.
    chart->switchPeriod (10);
    press (KeyPress::F8Key);
    EXPECT_EQ (series().getPeriod(), 0);
    press (']');
    EXPECT_EQ (series().getPeriod(), 0) << "nothing before the first";
    // 96 gives period 5, which fits an offset of 91. By that count 90 would be -1 and 102 would be
    // 11, one beyond either end, and the period has to stay as it is.
    for (const char* shortcut : { "90", "102" })
        chart->handleMessage (CallsMessage (messageText ({ { "FunctionNo", 208 }, { "shortcut", shortcut } })));
    EXPECT_EQ (series().getPeriod(), 0);
    chart->handleMessage (CallsMessage (messageText ({ { "FunctionNo", 208 }, { "shortcut", "96" } })));
    EXPECT_EQ (series().getPeriod(), 5);
    EXPECT_FALSE (press ('x', 0, 'x')) << "letters are for the search";

    loaded();
    EXPECT_FALSE (press (KeyPress::escapeKey)) << "there was nothing to close";
    // The first press shows the cross-hair on the newest bar, the last of a hundred slots, so the
    // offset is 99. With Ctrl the step is ten bars, from 99 to 89.
    press (KeyPress::leftKey);
    EXPECT_TRUE (chart->isCrossHairShown());
    EXPECT_EQ (series().getMarkOffset(), 99);
    press (KeyPress::leftKey, ctrl);
    EXPECT_EQ (series().getMarkOffset(), 89);
    // The bar is remembered by its time, because zooming changes both the first index and the
    // offset that together point to it.
    const auto bar = series().getTime (series().getFirstIndex() + 89);
    press (KeyPress::upKey);
    EXPECT_LT (series().getVisibleBarCount(), 100);
    EXPECT_EQ (series().getTime (series().getFirstIndex() + series().getMarkOffset()), bar) << "it stays on its bar";
    press (KeyPress::homeKey);
    EXPECT_EQ (series().getMarkOffset(), 0);
    // With the mark at slot 0 there is no room to its left, so the left key moves the window one
    // bar back instead. Shift with the right key moves it forward again and puts the cross-hair
    // away.
    const int first = series().getFirstIndex();
    press (KeyPress::leftKey);
    EXPECT_EQ (series().getFirstIndex(), first - 1);
    press (KeyPress::rightKey, shift);
    EXPECT_EQ (series().getFirstIndex(), first);
    EXPECT_FALSE (chart->isCrossHairShown());
}

TEST_F (ChartWindow, asksBeforeItTakesAStockOffTheUsersList)        // the key may have been meant for a drawn line
{
    Groups::signIn ("anna", "10001");
    Groups::load (L"默认:SH600000");
    // 2 keeps the stock and 1 removes it. The refusal comes first, since after a removal there
    // would be nothing left to ask about.
    for (const int answer : { 2, 1 })
    {
        // The answer is scheduled before the key is pressed, because the check straight after
        // press() needs the dialog to have been closed by then.
        juce::Timer::callAfterDelay (20, [answer] { Groups::dialog()->exitModalState (answer); });
        press (KeyPress::deleteKey);
        EXPECT_EQ (Groups::groups().isInGroup (L"默认", "SH600000"), answer == 2);
    }
    press (KeyPress::deleteKey);                                     // it has gone: nothing to ask
    my_stock_interface_mgr::releaseInstance();
}

TEST_F (ChartWindow, offersWhatSuitsTheStockAndThePane)
{
    // -1 stands for the price pane and 0 for the first chart below it. The same price menu is
    // collected again for an index and for the lite chart.
    std::map<int, juce::String> onPrice, onPane, ofIndex, small;
    collect (chart->makeMenu (-1), onPrice);
    collect (chart->makeMenu (0), onPane);
    chart->setCode ("SH000001");
    collect (chart->makeMenu (-1), ofIndex);
    // A menu result is handed over directly, without a menu on the screen: 506 selects period 6
    // and 1202 the logarithmic scale.
    chart->onMenuResult (506, -1);
    chart->onMenuResult (1202, -1);
    EXPECT_EQ (series().getPeriod(), 6);
    EXPECT_EQ (chart->getPriceBlock().getScaleMode(), ChartScale::logarithmic);

    auto lite = make (R"({"isLite": true})");
    collect (lite->makeMenu (-1), small);
    EXPECT_EQ (lite->getShownFormulas().joinIntoString (" "), "MA VOL");

    // Each row has an id and the four menus in which it is expected. For example, 301 is missing
    // for an index, and 11 is missing in the lower pane and in the lite chart.
    struct { int id; bool price, pane, index, lite; } const items[] {
        { 1, true, true, true, false },    { 11, true, false, true, false },  { 15, true, true, true, false }, { 301, true, true, false, true },
        { 408, true, true, true, false },  { 510, true, true, true, true },   { 600, true, true, true, false }, { 1202, true, true, true, true } };
    for (const auto& item : items)
    {
        // Looked up with count(), since operator[] would add an empty entry for a missing id and
        // so make it seem present.
        EXPECT_EQ (onPrice.count (item.id) > 0, item.price) << item.id;
        EXPECT_EQ (onPane.count (item.id) > 0, item.pane) << item.id;
        EXPECT_EQ (ofIndex.count (item.id) > 0, item.index) << item.id;
        EXPECT_EQ (small.count (item.id) > 0, item.lite) << item.id;
    }
    EXPECT_NE (onPrice[600], onPane[600]) << "formulas of that pane";
}

TEST_F (ChartWindow, showsTheMinutesOfTheMarkedDay)
{
    // Takes the place of the real minutes panel and writes the day it is told into a variable of
    // the test, since the page owns the panel and the test has no pointer to it.
    struct Minutes : BaseComponent
    {
        explicit Minutes (juce::int64& d) : BaseComponent ("Dlg_MinuteView", {}), day (d)  {}
        void handleMessage (const juce::Message& message) override
        {
            BaseComponent::handleMessage (message);
            if (juce::var data; getMessageData (data))
                day = data["HistoryDate"];
        }
        juce::int64& day;
    };
    juce::int64 day = 0;
    // The factory captures a local variable by reference, so it has to be erased before this test
    // returns.
    pageServices().panels["MinuteView"] = [&day] (const PanelRequest&) { return std::make_unique<Minutes> (day); };
    loaded();
    // Counts back from the newest bar in the window: 0 is the newest, 1 the one before it.
    const auto timeOf = [this] (int back) { return series().getTime (series().getLastIndex() - back); };
    press (KeyPress::leftKey);
    press (KeyPress::spaceKey);
    EXPECT_TRUE (test::waitFor ([&] { return day == timeOf (0); }));
    // With exactly one top-level window, number 0 below must be the one with the minutes.
    ASSERT_EQ (juce::TopLevelWindow::getNumTopLevelWindows(), 1);
    // The key goes to the panel's window and not to the chart, yet it has to move the mark one bar
    // back, which the panel learns as a new day.
    test::press (*juce::TopLevelWindow::getTopLevelWindow (0), KeyPress (KeyPress::leftKey));       // it has the keys now
    EXPECT_TRUE (test::waitFor ([&] { return day == timeOf (1); }));
    pageServices().panels.erase ("MinuteView");
}

// The page engine makes the new page while the old one still stands.
TEST_F (ChartWindow, takesNothingSharedWithIt)
{
    chart->addAndMakeVisible (toolbar);
    // Adding the toolbar to the second chart takes it from the first, which is still alive at this
    // point.
    auto next = make (fullPage);
    next->addAndMakeVisible (toolbar);
    // The assignment destroys the old chart after the new one has taken over. Its destructor must
    // leave the toolbar and the chip calculator's source alone, as both belong to the new chart by
    // now.
    chart = std::move (next);
    EXPECT_EQ (toolbar.getParentComponent(), chart.get());
    loaded();
    EXPECT_TRUE (CChipCalc::getInstance()->isApplicable());
    EXPECT_GE (CChipCalc::getInstance()->targetIndex(), 0);
    EXPECT_TRUE (press (KeyPress::escapeKey));
    EXPECT_FALSE (toolbar.isVisible());
    // The pauses of 0, 3, 6, 9 and 12 milliseconds end the charts at different stages of their
    // loading.
    for (int i = 0; i < 5; ++i)
    {
        chart = make (fullPage);
        test::runLoop (i * 3);
    }
    chart.reset();
    // Lets late answers and timers run while there is no chart left to receive them.
    test::runLoop (30);
}

TEST_F (ChartWindow, selectsAnIntervalInEitherDirection)
{
    loaded();
    test::show (*chart, 900, 700);
    auto& price = chart->getPriceBlock();
    // getBarPoint() counts from the corner of the price pane, while the selection works in the
    // chart's coordinates, so the pane's position is added.
    const auto at = [&] (int slot) { return price.getBarPoint (slot) + price.getPosition().toFloat(); };
    for (const bool back : { false, true })
    {
        // The selection runs from slot 20 to 40 or from 40 to 20. Both ends are included, so
        // either way the zoom shows 40 - 20 + 1 = 21 bars beginning at slot 20.
        AreaOperator area (*chart, price);
        area.startSelection (at (back ? 40 : 20));
        EXPECT_FALSE (area.endSelection (at (back ? 40 : 20))) << "a click selects nothing";
        area.startSelection (at (back ? 40 : 20));
        area.dragSelection (at (30));
        ASSERT_TRUE (area.endSelection (at (back ? 20 : 40)));
        const auto first = series().getTime (series().getFirstIndex() + 20);
        area.zoomToSelection();
        EXPECT_EQ (series().getTime (series().getFirstIndex()), first);
        EXPECT_EQ (series().getVisibleBarCount(), 21);
        EXPECT_EQ (area.getState(), AreaOperator::idle);
        // Going to another stock and back undoes the zoom, so that the second direction starts
        // from the usual window again.
        chart->setCode ("SZ000001");
        chart->setCode ("SH600000");
        loaded();
    }
    // The edge lies halfway between two bars. A drag from one pixel left of it to two pixels right
    // of it changes the slot although it covers just three pixels, and must still count as a
    // click. Thirty pixels are a selection and open the menu.
    const auto edge = (at (20) + at (21)) * 0.5f;
    for (const float moved : { 3.0f, 30.0f })
    {
        test::drag (*chart, edge.translated (-1, 0), edge.translated (moved - 1, 0));
        EXPECT_EQ (juce::PopupMenu::dismissAllActiveMenus(), moved > 3) << "a hand's click moves a little";
    }
}

TEST_F (ChartWindow, sharesItsHeight)
{
    press ('4', ModifierKeys::altModifier);
    const auto& charts = chart->getSubCharts();
    // Three lower charts get a fifth of the height each and the price pane the rest, including
    // what the division leaves over. With 502 pixels the unit is 100 and the price pane gets 502 -
    // 300 = 202.
    const int whole = charts[2]->getBottom() - chart->getPriceBlock().getY(), unit = whole / 5;
    EXPECT_EQ (chart->getPriceBlock().getHeight(), whole - 3 * unit);
    DragResize border;
    border.setPanes (&chart->getPriceBlock(), charts[0].get());
    const int top = charts[0]->getY();
    // This would leave the upper pane ten pixels, so the drag is refused and the border stays.
    border.dragTo (chart->getPriceBlock().getY() + 10);
    EXPECT_EQ (charts[0]->getY(), top) << "the upper pane keeps twenty pixels";
    // The border takes two pixels around the place it is dragged to: the upper pane ends one pixel
    // before it and the lower one begins one pixel after it.
    border.dragTo (top - 50);
    EXPECT_EQ (charts[0]->getY(), top - 49);
    EXPECT_EQ (chart->getPriceBlock().getBottom(), top - 51);
    chart->placeFormula ("KDJ", QN_KChart::Origin::strip);
    EXPECT_EQ (chart->getPriceBlock().getBottom(), top - 51) << "another indicator leaves the borders alone";

    test::show (*chart, 900, 700);
    // Two clicks in the same place make a double click, which enlarges this chart and squeezes its
    // neighbours to twenty pixels.
    test::click (*charts[1], { 200, 60 });
    test::click (*charts[1], { 200, 60 });
    EXPECT_EQ (charts[0]->getHeight(), 20);
    EXPECT_EQ (charts[2]->getHeight(), 20);
    test::picture (*chart);                                     // axes without room for a label
}

TEST_F (ChartWindow, sharesPricesAndWheelWithDrawnLines)
{
    // Owned by the chart and merely watched here, so the pointer is good as long as that chart
    // lives.
    FakeLines* lines = nullptr;
    pageServices().chartLines.makeLineLayer = [&lines] (LineChart&)
    {
        auto made = std::make_unique<FakeLines>();
        lines = made.get();
        return made;
    };
    // The chart of the fixture was made before the factory was set, so another is needed to get
    // the fake layer. The factory is emptied straight afterwards because it refers to a local
    // variable.
    chart = make (fullPage);
    pageServices().chartLines.makeLineLayer = {};
    loaded();
    test::show (*chart, 900, 700);
    const int before = lines->updates;
    // The new close lies between the bar's high and low, so the price range need not change. The
    // lines must be told of a new price even then.
    takePrice ([] (KBar& bar) { bar.close = (bar.high + bar.low) / 2 + 0.001; });
    EXPECT_GT (lines->updates, before) << "also where the scale stays";

    // Goes to the next stock and back to learn its code, which the wheel has to reach below.
    press (KeyPress::pageDownKey);
    const auto next = chart->getCurrentCode();
    press (KeyPress::pageUpKey);
    ASSERT_NE (chart->getCurrentCode(), next);
    // The event enters through the window's peer, so it takes the usual route to whatever lies
    // under the mouse. Were it handled by both the layer and the chart, it would move two stocks
    // on.
    chart->getPeer()->handleMouseWheel (juce::MouseInputSource::InputSourceType::mouse, chart->getLocalPoint (lines, juce::Point<float> (300, 100)),
                                        juce::Time::currentTimeMillis(), { 0, -0.5f, false, false, false });
    EXPECT_EQ (chart->getCurrentCode(), next) << "one step";
}

TEST_F (ChartWindow, tellsTheNewValuesUnderAMouseAtRest)
{
    loaded();
    test::show (*chart, 900, 700);
    auto& axis = chart->getPriceBlock().getAxis();
    const auto newest = chart->getPriceBlock().getBarPoint (99) + chart->getPriceBlock().getPosition().toFloat();
    press (KeyPress::leftKey);
    test::moveMouse (*chart, newest);
    // Doubling the high stretches the scale, so the mouse, which has not moved, now points at a
    // different price.
    takePrice ([] (KBar& bar) { bar.high = bar.close = bar.high * 2; });
    // The scale counts from the top of the axis, so the offsets of the pane and of the axis within
    // it are both taken off.
    const float y = newest.y - float (chart->getPriceBlock().getY() + axis.getY());
    EXPECT_EQ (axis.getVernierText(), axis.textOf (axis.getScale().valueAt (y)));
    const double close = series().getBars()[series().getLastIndex()].close;
    EXPECT_EQ (chart->getDataPanel().getRows()[3].text, formatDecimals (close, series().getDecimals()));
}

TEST_F (ChartWindow, showsTheValuesBesideTheDrawingTools)
{
    loaded();
    // Left shows the cross-hair, and Home and End take it to the first bar and then to the newest,
    // which the panel of values must not cover.
    press (KeyPress::leftKey);
    press (KeyPress::homeKey);
    press (KeyPress::endKey);
    auto* values = test::find<CQN_ReticleView> (*chart);
    const auto latest = chart->getPriceBlock().getBarPoint (99) + chart->getPriceBlock().getPosition().toFloat();
    for (const auto size : { juce::Point<int> (600, 70), juce::Point<int> (84, 470) })         // in a row or in columns
    {
        // Hidden first, so that the click on the button has to show it again at its new size.
        toolbar.setVisible (false);
        toolbar.setSize (size.x, size.y);
        test::findButton (*chart, L"画线")->onClick();
        ASSERT_TRUE (toolbar.isVisible());
        EXPECT_FALSE (values->getBounds().intersects (toolbar.getBounds())) << size.x;
        EXPECT_FALSE (values->getBounds().contains (latest.toInt())) << size.x;
        EXPECT_TRUE (chart->getLocalBounds().contains (values->getBounds())) << size.x;
    }
}

TEST_F (ChartWindow, leavesTheCrossHairToTheKeysWhileTheMouseRests)
{
    loaded();
    test::show (*chart, 900, 700);
    test::moveMouse (*chart, { 300, 300 });
    press (KeyPress::leftKey);
    press (KeyPress::leftKey);
    const int chosen = series().getMarkOffset();
    // Without a marked bar the two comparisons below would say nothing about who moved it.
    ASSERT_GE (chosen, 0);
    // A mouse found again where it already was must not take the mark from the keys. A real move
    // of twenty pixels does.
    test::findRestingMouse (*chart);
    EXPECT_EQ (series().getMarkOffset(), chosen);
    test::moveMouse (*chart, { 320, 300 });
    EXPECT_NE (series().getMarkOffset(), chosen);
}

TEST_F (ChartWindow, tellsTheCloseOfTheBarThatKeysHaveChosen)
{
    // Receives the chart's messages under the name of the main component and keeps the price from
    // those about the cursor.
    struct Main : BaseComponent
    {
        Main() : BaseComponent ("MAINCOMPONENT", {})  {}
        void handleMessage (const juce::Message& message) override
        {
            BaseComponent::handleMessage (message);
            if (juce::var data; getMessageData (data) && int (data["FunctionNo"]) == commands::chartCursor)
                price = data["Value2"];
        }
        double price = 0;
    } main;
    loaded();
    test::show (*chart, 900, 700);
    // Nothing has the focus, so the chart must take it itself when a key shows the cross-hair.
    juce::Component::unfocusAllComponents();
    press (KeyPress::leftKey);
    EXPECT_TRUE (chart->hasKeyboardFocus (false)) << "Escape is for the cross-hair, not for the panel beside it";
    for (int i = 0; i < 5; ++i)
    {
        press (KeyPress::leftKey);
        KBar bar;
        ASSERT_TRUE (series().getBar (series().getFirstIndex() + series().getMarkOffset(), bar));
        // Compared without a tolerance: the close has to arrive unrounded. It comes as a message,
        // hence the wait.
        EXPECT_TRUE (test::waitFor ([&] { return main.price == bar.close; }, 1000)) << main.price - bar.close;
    }
    juce::Component::unfocusAllComponents();
    press (KeyPress::homeKey);
    EXPECT_TRUE (chart->hasKeyboardFocus (false));
}

TEST_F (ChartWindow, tellsNoDateWhenTheMouseHasLeftOverTheTabs)
{
    loaded();
    test::show (*chart, 900, 700);
    const auto& date = *test::find<CVernier> (*test::find<CX_Coordinate> (*chart));
    const auto tabs = test::find<CTabBarWithBorderLine> (*chart)->getBounds().getCentre();
    // The place over the bars comes first, so that the date has been seen before the tabs have to
    // make it vanish.
    for (const auto& [place, isTold] : { std::pair (juce::Point<int> (300, 300), true), std::pair (tabs, false) })
    {
        juce::Desktop::setMousePosition (chart->localPointToGlobal (place));     // the display's own: the chart asks where it is
        // A structured binding cannot be captured by plain reference in C++17, so the lambda gets
        // a named reference to it.
        EXPECT_TRUE (test::waitFor ([&, &isTold = isTold] { return date.isVisible() == isTold; }));
    }
}

TEST_F (ChartWindow, hasTheChipsBesideTheirPrices)
{
    juce::Component page;
    CChipGraph panel ("chip", {});
    page.addAndMakeVisible (*chart);
    page.addAndMakeVisible (panel);
    panel.setBounds (900, 0, 300, 700);
    test::show (page, 1200, 700);
    loaded();
    auto& price = chart->getPriceBlock();
    // Asks the price pane which price it shows at the height of each row and compares that with
    // the row's own. Without rows the answer is no, since all_of would accept an empty list.
    const auto areBeside = [&]
    {
        const auto& rows = test::find<CChip> (panel)->getRows();
        return ! rows.empty() && std::all_of (rows.begin(), rows.end(), [&] (const ChipRow& row)
        { return std::abs (price.getValueAt (row.y - float (price.getPlotArea().getY())) - row.price) < 0.001; });
    };
    for (const int scale : { 1202, 1200 })
    {
        chart->onMenuResult (scale, -1);
        EXPECT_TRUE (areBeside()) << scale;
    }
    // Kept from before the overlay. The wait below needs a changed scale as well as matching rows,
    // or it would succeed at once on the old scale.
    const double top = price.getValueAt (0);
    price.addOverlay ("SZ000001");
    EXPECT_TRUE (test::waitFor ([&] { return price.getValueAt (0) != top && areBeside(); })) << "the other stock needs more room";
}

TEST_F (ChartWindow, marksDaysWithNews)
{
    loaded();
    const auto* news = chart->getPriceBlock().getNewsStrip();
    ASSERT_TRUE (test::waitFor ([&] { return news->getMarkerCount() > 0; }));
    int marked = 0;
    // Goes through the bars in sight and counts those with a marker. If the sum equals the strip's
    // own count, no marker stands outside the window.
    for (int i = series().getFirstIndex(); i <= series().getLastIndex(); ++i)
        if (auto* marker = news->getMarker (series().getTime (i)))
        {
            ++marked;
            const float x = chart->getPriceBlock().getBarPoint (i - series().getFirstIndex()).x;
            // The marker's bounds are whole pixels and the bar's position is not, so a small
            // difference is allowed.
            EXPECT_NEAR (float (marker->getBounds().getCentreX() + news->getX()), x, 1.5f);
        }
    EXPECT_EQ (marked, news->getMarkerCount());
    const int shown = marked;
    press (KeyPress::downKey);
    press (KeyPress::downKey);
    ASSERT_TRUE (test::waitFor ([&] { return series().getVisibleBarCount() > 150; }));
    EXPECT_GT (news->getMarkerCount(), shown) << "bars that came into sight have theirs";
    chart->switchPeriod (6);
    EXPECT_EQ (news->getMarkerCount(), 0);
    chart->switchPeriod (5);
    // Follows at once on the return to period 5, so news asked for the stock may still be on its
    // way when the index is shown.
    chart->setCode ("SH000001");
    test::runLoop (50);
    EXPECT_EQ (news->getMarkerCount(), 0) << "an index has none, also when the stock's come late";
}

TEST_F (ChartWindow, marksNewsThatCameSinceItWasOpened)
{
    chart = nullptr;
    // Set before the chart is made, so that its strip already works with the short pause of 20
    // milliseconds. The old value returns when the test ends.
    const juce::ScopedValueSetter<int> soon (InfoLandMine::refreshPause, 20);
    chart = make (fullPage);
    loaded();
    test::show (*chart, 900, 700);
    const auto& news = *chart->getPriceBlock().getNewsStrip();
    ASSERT_TRUE (test::waitFor ([&] { return news.getMarkerCount() > 0; }));
    const auto today = series().getTime (series().getLastIndex());
    // The newest day must have no marker yet, or its marker below would prove nothing.
    ASSERT_EQ (news.getMarker (today), nullptr);
    const int before = news.getMarkerCount();

    mdlink::market::hold (true);
    std::uint64_t asked = 0;
    // Looks through the held requests until one for news turns up and keeps its id; 0 means none
    // so far.
    ASSERT_TRUE (test::waitFor ([&]
    {
        for (const auto& one : mdlink::market::held())
            asked = one.operation == "QNdata_getNews" ? one.id : asked;
        return asked != 0;
    }));
    EXPECT_EQ (news.getMarkerCount(), before) << "the old ones stay meanwhile";
    // The series gives seconds and the answer is keyed in milliseconds, hence the factor of 1000.
    const v1::NewsAnswer answer { { std::uint64_t (today) * 1000, { { "news", "10/xw/news.html" } } } };
    mdlink::market::answer (asked, std::pair (std::string ("SH600000"), answer));
    mdlink::market::settle();
    EXPECT_TRUE (test::waitFor ([&] { return news.getMarker (today) != nullptr; }));
    mdlink::market::hold (false);
}

TEST_F (ChartWindow, keepsItsPlace)
{
    loaded();
    press (KeyPress::downKey);
    press (KeyPress::downKey);
    ASSERT_TRUE (test::waitFor ([this] { return series().getVisibleBarCount() == 210; }));
    // Waits after each press until the window ends earlier than before. It compares times, since
    // an index would shift if older bars were put in front.
    const auto scrollBack = [this]
    {
        const auto end = series().getTime (series().getLastIndex());
        press (KeyPress::leftKey, ModifierKeys::shiftModifier | ModifierKeys::ctrlModifier);
        return test::waitFor ([&] { return series().getTime (series().getLastIndex()) < end; });
    };
    for (int i = 0; i < 60; ++i)
        ASSERT_TRUE (scrollBack());
    const auto window = [this] { return std::pair (series().getTime (series().getFirstIndex()), series().getTime (series().getLastIndex())); };
    const auto shown = window();

    // Period and adjustment are those already in use, so the window is compared at once, without a
    // wait. A different adjustment needs new bars and gets one.
    chart->switchPeriod (5);
    chart->setAdjustment (series().getExRight());
    EXPECT_EQ (window(), shown) << "nothing has changed";
    chart->setAdjustment (CK_Data::backwardAdjusted);
    EXPECT_TRUE (test::waitFor ([&] { return window() == shown; })) << "another adjustment";

    chart->getPriceBlock().addOverlay ("SZ000001");
    chart->getPriceBlock().setScaleMode (ChartScale::logarithmic);
    // Taken after the overlay and the scale are set, so that it holds them along with the window.
    const auto left = chart->getArchiveData();
    // The same stock without an archive counts as a fresh choice and goes to the newest bars.
    chart->handleMessage (CallsMessage (R"({"FunctionNo": 200, "Code": "SH600000", "BY_COMPONENT_NAME": "KEYBOARDSPIRIT"})"));
    EXPECT_TRUE (series().isAtLatest()) << "typed anew";
    // The archive belongs to SH600000. With that code the 210 bars, the window, the overlay and
    // the logarithmic scale come back; with the other code the chart starts with 100 bars, a
    // linear scale and no overlay.
    for (const char* code : { "SH600000", "SZ000002" })
    {
        chart = make (fullPage);
        chart->handleMessage (CallsMessage (messageText ({ { "FunctionNo", 200 }, { "Code", code }, { "extend", left } })));
        const bool same = juce::String (code) == "SH600000";
        EXPECT_TRUE (test::waitFor ([&] { return series().getVisibleBarCount() == (same ? 210 : 100) && (window() == shown) == same; })) << code;
        EXPECT_EQ (chart->getPriceBlock().getOverlayLegend().size(), same ? 1u : 0u);
        EXPECT_EQ (chart->getPriceBlock().getScaleMode(), same ? ChartScale::logarithmic : ChartScale::linear);
    }
}
