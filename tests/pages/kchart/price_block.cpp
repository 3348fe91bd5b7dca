#include <gtest/gtest.h>

#include "frame/PageServices.h"
#include "harness/BuiltInMarket.h"
#include "harness/ChartBars.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/kchart/bars/Title_Buttons.h"
#include "pages/kchart/chart/Lite_KChart.h"
#include "pages/kchart/price/CK_MainBlock.h"

namespace {

struct Block
{
    Block()
    {
        block.setDefaultBarCount (60);
        block.setSize (700, 400);
        show ("SH600000");
    }

    void show (const char* code)
    {
        block.setCode (code, 5);
        test::waitFor ([this] { return block.getSeries().getBarCount() > 0; });
    }

    juce::String overlays() const
    {
        juce::StringArray ids;
        for (const auto& entry : block.getOverlayLegend())
            ids.add (juce::String (entry.colourId - colours::chartOverlay1));
        return ids.joinIntoString (" ");
    }

    test::Theme theme { 0 };
    test::BuiltInMarket market;
    CK_MainBlock block;
};

}

TEST (PriceBlock, carriesThreeOverlaysOfDifferentColours)
{
    Block b;
    for (const char* code : { "SZ000001", "SZ000001", "SH600000", "SH600004" })
        b.block.addOverlay (code);
    EXPECT_EQ (b.overlays(), "0 1") << "neither twice nor over itself";
    EXPECT_EQ (b.block.getScaleMode(), ChartScale::percent);
    b.block.addOverlay ("SH000001");
    b.block.setScaleMode (ChartScale::logarithmic);
    b.block.removeOverlay (2);
    EXPECT_EQ (b.block.getScaleMode(), ChartScale::logarithmic) << "the user has chosen it since";
    b.block.addOverlay ("SZ000002");
    EXPECT_EQ (b.overlays(), "0 2 1") << "the colour that became free";

    b.show ("SZ000001");
    EXPECT_EQ (b.overlays(), "2 1") << "the chart shows it itself";
    b.show ("SH600000");
    EXPECT_EQ (b.overlays(), "2 1 0") << "and back";

    b.show ("SZ000001");
    b.block.addOverlay ("SH688001");
    int questions = -1;
    juce::Timer::callAfterDelay (20, [&questions]
    {
        questions = juce::ModalComponentManager::getInstance()->getNumModalComponents();
        juce::ModalComponentManager::getInstance()->cancelAllModalComponents();
    });
    b.show ("SH600000");
    EXPECT_TRUE (test::waitFor ([&questions] { return questions >= 0; }));
    EXPECT_EQ (questions, 0) << "another one has its place: nobody is told that there are too many";
    EXPECT_EQ (b.overlays(), "2 1 0");
    b.block.removeOverlay (0);
    EXPECT_EQ (b.overlays(), "");
    EXPECT_EQ (b.block.getScaleMode(), ChartScale::linear);
}

TEST (PriceBlock, givesItsOverlaysToFormulas)
{
    Block b;
    CFormulaMgr::getInstance()->addFormula (test::formula ("PAIR", "X:DATA2.CLOSE; Y:DATA3.CLOSE;"));
    b.block.setMainFormula ("PAIR");
    const auto& data = *b.block.getFormulaBlocks().front()->getData();
    b.block.addOverlay ("SZ000001");
    EXPECT_TRUE (test::waitFor ([&] { return ! data.isWaiting(); }));
    EXPECT_EQ (data.getRunError(), 113) << "there is no third one";
    b.block.addOverlay ("SH600004");
    ASSERT_TRUE (test::waitFor ([&] { return ! data.getResults().empty(); }));
    int line = 0;
    for (const char* code : { "SZ000001", "SH600004" })
        EXPECT_NEAR (data.getOutputValue (line++, data.getLastIndex(), "FormulaData"), mdlink::market::dayBars (code, 1).back().close, 1e-6) << code;
    b.block.removeOverlay (0);
    EXPECT_EQ (data.getRunError(), 113);
    CFormulaMgr::getInstance()->deleteFormula ("PAIR");
}

TEST (PriceBlock, endsWhileOverlaysAndFormulasAreLoading)
{
    test::Theme theme (0);
    test::BuiltInMarket market;
    CFormulaMgr::getInstance()->loadAll();
    for (int i = 0; i < 10; ++i)
    {
        CK_MainBlock block;
        block.setDefaultBarCount (100);
        block.setSize (400, 300);
        block.setCode ("SH600000", i);
        block.setMainFormula ("MA");
        block.addOverlay ("SZ000001");
        test::runLoop (i % 3);
    }
    test::runLoop (20);
}

TEST (CandleView, tiesDrawnLinesToBars)
{
    Block b;
    auto& view = b.block.getView();
    const auto& series = b.block.getSeries();
    const auto& scale = view.getScale();
    const int last = series.getLastIndex();
    const auto bar = series.getBars()[last - 10];

    KeyPoint point (scale.xOf (49) + 1, scale.yOf (bar.high) + 3);
    view.snapKeyPoint (point, true);
    EXPECT_EQ (point.Time, bar.time);
    EXPECT_DOUBLE_EQ (point.Price, bar.high) << "attracted";

    KeyPoint beyond (scale.xOf (61), 100);
    view.pixelToKeyPoint (beyond);
    EXPECT_EQ (beyond.Time, series.getTime (last));
    EXPECT_EQ (beyond.Offset, 2);

    KeyPoint early (-100000, 100);
    view.pixelToKeyPoint (early);
    EXPECT_EQ (early.Time, series.getTime (0)) << "held at the first bar";
    view.keyPointToPixel (early);
    ASSERT_TRUE (early.isPlaced());
    std::vector<CandleRecord> all;
    view.collectCandles (early, beyond, all);
    EXPECT_EQ (int (all.size()), series.getBarCount()) << "also where they are scrolled out";

    KeyPoint unplaced;
    view.pixelToKeyPoint (unplaced);
    EXPECT_EQ (unplaced.Time, -1);
}

TEST (CandleView, answersForEveryBarItDraws)
{
    Block b;
    auto& view = b.block.getView();
    const auto& scale = view.getScale();
    const auto bar = b.block.getSeries().getBars()[b.block.getSeries().getFirstIndex() + 5];
    const int x = int (scale.xOf (5));
    EXPECT_EQ (view.hitTest (x, int (scale.yOf ((bar.high + bar.low) / 2)), false), 5);
    EXPECT_EQ (view.hitTest (x, int (scale.yOf (bar.high)) - 10, false), -1);
    EXPECT_EQ (view.hitTest (x, 0, true), 5);
    EXPECT_EQ (view.hitTest (-50, 0, true), 0);
    EXPECT_EQ (view.hitTest (5000, 0, true), -1);
    EXPECT_EQ (view.barIndexAtX (5000, true), 59);
    EXPECT_EQ (b.block.barOffsetAt (b.block.getBarPoint (7), false), 7);

    const auto picture = test::picture (b.block);
    const auto& rise = b.block.findColour (colours::candleRise);
    const auto& fall = b.block.findColour (colours::candleFall);
    EXPECT_TRUE (test::hasColour (picture, rise));
    EXPECT_TRUE (test::hasColour (picture, fall));
}

TEST (CandleView, drawsWhateverPricesCome)
{
    Block b;
    const auto& series = b.block.getSeries();
    const auto last = series.getBars()[series.getLastIndex()];
    using Limits = std::numeric_limits<double>;
    for (const double price : { Limits::infinity(), Limits::quiet_NaN(), Limits::lowest(), 1e300, 1e7, -1e7 })
        for (const auto wrong : { &v1::HisQuote::open, &v1::HisQuote::high, &v1::HisQuote::low, &v1::HisQuote::close })
        {
            veltra::CandleStick record;
            record.head.code = "SH600000";
            record.bars.resize (1);
            auto& bar = record.bars[0];
            bar.time = last.time;
            bar.open = bar.high = bar.low = bar.close = last.close;
            bar.*wrong = price;
            mdlink::market::push<mdlink::FetchCandleStick> ("SH600000", record);
            mdlink::market::settle();
            test::runLoop (5);
            for (const int mode : { ChartScale::linear, ChartScale::percent, ChartScale::logarithmic })
            {
                b.block.setScaleMode (mode);
                test::picture (b.block);
            }
        }
}

TEST (SmallKChart, followsTheStockOfItsPage)
{
    test::Theme theme (0);
    test::BuiltInMarket market;
    CFormulaMgr::getInstance()->loadAll();
    Lite_KChart chart ("LiteKChart", {});
    chart.setPageProperties (juce::JSON::parse (R"({"KCount": 80, "MainChart": ["MA"], "SubChart": ["VOL", "no such formula", "MACD"]})"));
    chart.setSize (600, 500);
    chart.handleMessage (CallsMessage (R"({"FunctionNo": 200, "Code": "SH600000", "extend": {"Period": 6}})"));
    EXPECT_EQ (chart.getCurrentCode(), "SH600000");
    auto& series = chart.getPriceBlock().getSeries();
    EXPECT_EQ (series.getPeriod(), 6);
    ASSERT_TRUE (test::waitFor ([&] { return series.getVisibleBarCount() == 80; })) << series.getVisibleBarCount() << " of " << series.getBarCount();
    EXPECT_EQ (chart.getPriceBlock().getHeight(), (500 - 24 - 25) / 5 * 3 + (500 - 24 - 25) % 5) << "two indicators under the price";
    test::keepPicture (test::picture (chart), "small K-line chart");

    chart.handleMessage (CallsMessage (R"({"FunctionNo": 200, "Code": "", "extend": {"Period": 99}})"));
    EXPECT_EQ (chart.getCurrentCode(), "SH600000");
    EXPECT_EQ (series.getPeriod(), 6);
}

// The system also tells of moves when something changes under a mouse that stands still.
TEST (SmallKChart, keysTakeTheCrossHairAwayFromTheMouse)
{
    test::Theme theme (0);
    test::BuiltInMarket market;
    Lite_KChart chart ("LiteKChart", {});
    chart.setPageProperties (juce::JSON::parse (R"({"KCount": 60})"));
    chart.setCode ("SH600000");
    auto& series = chart.getPriceBlock().getSeries();
    test::show (chart, 600, 500);
    ASSERT_TRUE (test::waitFor ([&] { return series.getVisibleBarCount() == 60; }));
    test::moveMouse (chart, { 200, 200 });
    juce::Component::unfocusAllComponents();
    for (int i = 0; i < 3; ++i)
        chart.keyPressed (juce::KeyPress (juce::KeyPress::leftKey));
    EXPECT_TRUE (chart.hasKeyboardFocus (false)) << "Escape is for the cross-hair";
    ASSERT_EQ (series.getMarkOffset(), 57);
    juce::Desktop::getInstance().getMainMouseSource().triggerFakeMove();
    test::runLoop (20);
    EXPECT_EQ (series.getMarkOffset(), 57);

    chart.setCode ("SZ000001");
    ASSERT_TRUE (test::waitFor ([&] { return series.getVisibleBarCount() == 60; }));
    EXPECT_EQ (series.getMarkOffset(), -1) << "another stock has other bars";
}

TEST (SmallKChart, paintsANewPriceAsItWouldPaintAll)
{
    test::Theme theme (0);
    test::BuiltInMarket market;
    CFormulaMgr::getInstance()->loadAll();
    Lite_KChart chart ("LiteKChart", {});
    chart.setPageProperties (juce::JSON::parse (R"({"KCount": 60, "MainChart": ["MA"], "SubChart": ["VOL", "MACD", "KDJ"]})"));
    chart.setCode ("SH600000");
    auto& series = chart.getPriceBlock().getSeries();
    test::show (chart, 600, 500);
    ASSERT_TRUE (test::waitFor ([&] { return series.getVisibleBarCount() == 60; }));
    test::runLoop (50);
    test::picture (chart);                                      // the panes keep what they painted

    const auto last = series.getBars()[series.getLastIndex()];
    const double high = last.high, low = last.low;
    for (const double close : { low, (high + low) / 2, high, high * 1.05, low })
    {
        auto bar = last;
        bar.high = juce::jmax (high, close);
        bar.close = close;
        bar.volume += 1000;
        test::pushBar (series, bar);
        ASSERT_TRUE (test::waitFor ([&] { return series.getBars()[series.getLastIndex()].close == close; }));
        test::runLoop (10);
        const auto part = test::picture (chart);
        std::function<void (juce::Component&)> repaintAll = [&] (juce::Component& c)
        {
            c.repaint();
            for (auto* child : c.getChildren())
                repaintAll (*child);
        };
        repaintAll (chart);
        const auto whole = test::picture (chart);
        int different = 0;
        for (int y = 0; y < part.getHeight(); ++y)
            for (int x = 0; x < part.getWidth(); ++x)
                different += part.getPixelAt (x, y) != whole.getPixelAt (x, y);
        EXPECT_EQ (different, 0) << close;
    }
}

TEST (ChartTitle, reportsWhatWasChosen)
{
    struct Listener : Title_Buttons::Listener
    {
        void onOverlayRequested() override                  { last = "overlay"; }
        void onOverlayItemChosen (int n) override           { last = "item " + juce::String (n); }
        void fillOverlayMenu (juce::PopupMenu&) override    {}
        bool toggleMyStock (bool add) override              { last = add ? "add" : "remove"; return allowed; }
        void onChartCountChosen (int index) override        { last = "count " + juce::String (index); }
        int getChartCountIndex() override                   { return 2; }
        void onExRightChosen (int mode) override            { last = "mode " + juce::String (mode); }
        int getExRightMode() override                       { return 1; }
        void onIndexChosen (const juce::String& code) override { last = code; }
        juce::String last;
        bool allowed = false;
    } listener;
    test::Theme theme (0);
    Title_Buttons title (false);
    title.setListener (&listener);
    const struct { int id; const char* said; } results[] { { 15, "overlay" }, { 404, "count 4" }, { 302, "mode 2" }, { 1603, "item 3" } };
    for (const auto& r : results)
    {
        title.onMenuResult (r.id);
        EXPECT_EQ (listener.last, r.said);
    }
    title.onMenuResult (0);
    EXPECT_EQ (listener.last, "item 3");

    Title_Buttons indices (true);
    indices.setListener (&listener);
    EXPECT_TRUE (test::waitFor ([&] { return listener.last == "SH000001"; })) << "the first index without a click";
}
