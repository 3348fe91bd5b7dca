// Drawing, choosing, moving and deleting lines with the mouse, among others and beside the chart's own gestures.

#include <gtest/gtest.h>

#include "TestChart.h"
#include "harness/Find.h"
#include "pages/drawing/toolbar/Brush.h"

namespace {

struct Mouse : testing::Test
{
    Mouse()
    {
        chart = std::make_unique<TestChart> (bars);
        test::show (*chart, 700, 460);
        chart->layer->setPeriodAndAdjustment (5, 1);
        chart->layer->setStockCode ("SH600000");
    }

    ~Mouse() override
    {
        chart.reset();
        CDrawLineTools::releaseInstance();
        LineOptionMgr::releaseInstance();
        CustomMgr::releaseInstance();
        CUserMgr::releaseInstance();
    }

    void draw (int tool, Point a, Point b)
    {
        choose (chart->tools, tool);
        test::drag (*chart->layer, a, b);
    }
    const std::vector<std::shared_ptr<CLine>>& lines() const    { return chart->layer->getLines(); }
    static Point at (const CLine& line, int i)                  { return { line.data.keyPoints[size_t (i)].x, line.data.keyPoints[size_t (i)].y }; }
    void clickItem (int type)
    {
        auto* item = chart->tools.findItem (type);
        test::click (*item, { 12, 12 });
    }

    const test::OwnProgramFolder folder;
    const test::Theme theme { 0 };
    TestBars bars { 40 };
    std::unique_ptr<TestChart> chart;
};

// Waits for a dialog, types into it and presses a button, or Return.
struct Answer : private juce::Timer
{
    Answer (const char* n, const juce::String& t, const wchar_t* b) : name (n), text (t), button (b)    { startTimer (50); }

    void timerCallback() override
    {
        auto* dialog = juce::Component::getCurrentlyModalComponent();
        if (dialog == nullptr)
            return;
        stopTimer();
        isGiven = true;
        if (auto* editor = test::find<juce::TextEditor> (*dialog); editor != nullptr && text.isNotEmpty())
        {
            EXPECT_TRUE (test::waitFor ([&] { return editor->hasKeyboardFocus (true); })) << "the user types at once";
            editor->setText (text);
        }
        test::keepPicture (test::picture (*dialog), name);
        if (button.isEmpty())
            test::press (*dialog, juce::KeyPress (juce::KeyPress::returnKey));
        else
            test::findButton (*dialog, button)->triggerClick();
    }

    const juce::String name, text, button;
    bool isGiven = false;
};

TEST_F (Mouse, OnlyTheLineUnderItIsSelectedMovedAndDeleted)
{
    const auto& bin = *chart->tools.findItem (CDrawLineTools::deleteAll);
    EXPECT_FALSE (bin.isEnabled());
    draw (1, { 100, 50 }, { 300, 250 });
    draw (1, { 100, 250 }, { 300, 50 });
    ASSERT_EQ (lines().size(), 2u);
    EXPECT_TRUE (bin.isEnabled());
    auto& falling = *lines()[0];
    auto& rising = *lines()[1];
    EXPECT_FALSE (falling.selected);
    EXPECT_TRUE (rising.selected);

    const auto middle = [] (const CLine& line)  { return at (line, 0) + (at (line, 1) - at (line, 0)) * 0.25f; };
    test::click (*chart->layer, middle (falling));
    EXPECT_TRUE (falling.selected);
    EXPECT_FALSE (rising.selected);

    const auto before = at (falling, 0), other = at (rising, 0);
    const double length = falling.data.keyPoints[1].Price - falling.data.keyPoints[0].Price;
    test::drag (*chart->layer, middle (falling), middle (falling) + Point (28, 30));
    EXPECT_NEAR (at (falling, 0).x, before.x + 28, 0.1);
    EXPECT_NEAR (at (falling, 0).y, before.y + 30, 5.1);         // attracted by a price of its bar
    EXPECT_NEAR (falling.data.keyPoints[1].Price - falling.data.keyPoints[0].Price, length, 1.0);
    EXPECT_EQ (at (rising, 0), other);

    const auto end = at (falling, 1);
    test::drag (*chart->layer, end, end + Point (-42, -20));
    EXPECT_NEAR (at (falling, 1).x, end.x - 42, 0.1);
    EXPECT_NEAR (at (falling, 0).x, before.x + 28, 0.1);

    clickItem (CDrawLineTools::deleteLine);
    test::click (chart->plot, { 200, 290 });
    EXPECT_EQ (chart->tools.getSelectedToolType(), -1) << "he missed";
    clickItem (CDrawLineTools::deleteLine);
    test::click (*chart->layer, middle (rising));
    ASSERT_EQ (lines().size(), 1u);
    EXPECT_EQ (lines()[0].get(), &falling);
    EXPECT_EQ (chart->tools.getSelectedToolType(), -1);

    test::click (*chart->layer, middle (falling));
    EXPECT_TRUE (chart->layer->keyPressed (juce::KeyPress (juce::KeyPress::deleteKey)));
    EXPECT_TRUE (lines().empty());
    EXPECT_FALSE (bin.isEnabled());
    EXPECT_FALSE (chart->layer->keyPressed (juce::KeyPress (juce::KeyPress::deleteKey)));
}

TEST_F (Mouse, EachFinishedChangeIsSaved)
{
    const auto saved = []
    {
        DrawLineFile file ([] (int) { return 1; });
        return file.load ("SH600000");
    };
    draw (1, { 100, 50 }, { 300, 250 });
    ASSERT_EQ (saved().size(), 1u);
    test::drag (*chart->layer, { 150, 100 }, { 178, 100 });
    EXPECT_EQ (saved()[0].keyPoints[0].Time, lines()[0]->data.keyPoints[0].Time);
    test::click (*chart->layer, { 178, 100 });
    chart->layer->keyPressed (juce::KeyPress (juce::KeyPress::deleteKey));
    EXPECT_EQ (saved().size(), lines().size());
}

// Whoever deletes what he sees keeps the rest.
TEST_F (Mouse, DeletingAllSparesWhatIsNotOnTheChart)
{
    for (const float y : { 50.0f, 100.0f, 150.0f })
        draw (1, { 100, y }, { 300, y });
    lines()[1]->data.IsHide = true;
    lines()[2]->data.keyPoints[0].Time = 5;                     // older than all bars
    bars.scale = 9.0f;
    chart->layer->updatePositions();
    EXPECT_EQ (bars.oldestWanted, 5) << "the chart loads back to it";

    Answer yes ("drawing-delete-all", {}, L"");
    clickItem (CDrawLineTools::deleteAll);
    ASSERT_TRUE (test::waitFor ([&] { return lines().size() == 2; }));
    EXPECT_TRUE (lines()[0]->data.IsHide);
    EXPECT_EQ (lines()[1]->data.keyPoints[0].Time, 5);
}

TEST_F (Mouse, BelongsToTheChartWhereNoLineIs)
{
    draw (1, { 100, 50 }, { 300, 50 });
    ASSERT_TRUE (chart->layer->hasSelectedLine());
    EXPECT_EQ (chart->presses, 0);

    test::drag (chart->plot, { 100, 200 }, { 300, 200 });
    EXPECT_EQ (chart->presses, 1);
    EXPECT_GT (chart->drags, 0);
    EXPECT_FALSE (chart->layer->hasSelectedLine());             // the press let it go all the same
    EXPECT_FALSE (chart->layer->isAnyLineUnderMouse());

    clickItem (CDrawLineTools::hideLines);
    test::click (chart->plot, { 200, 50 });
    EXPECT_EQ (chart->presses, 2);
    chart->tools.releaseTool (-1);
    chart->tools.setVisible (false);
    chart->tools.setVisible (true);
    EXPECT_TRUE (chart->tools.isDown (CDrawLineTools::hideLines));
    for (const char* code : { "SZ000001", "SH600000" })
    {
        chart->layer->setStockCode (code);
        EXPECT_EQ (chart->tools.isDown (CDrawLineTools::hideLines), ! lines().empty()) << code;
    }
    clickItem (CDrawLineTools::hideLines);
    EXPECT_FALSE (lines()[0]->data.IsHide);
}

TEST_F (Mouse, AClickDrawsOnlyWhatHasOnePoint)
{
    for (const auto& tool : getTools())
    {
        const auto before = lines().size();
        choose (chart->tools, tool.id);
        test::click (*chart->layer, { 200, 120 });
        test::drag (*chart->layer, { 200, 120 }, { 201, 121 }); // the hand is not quite still
        if (tool.picks == 3)
            test::click (*chart->layer, { 260, 80 });
        EXPECT_EQ (lines().size() > before, tool.picks == 1 || tool.isNote()) << tool.id;
        EXPECT_EQ (chart->tools.getSelectedToolType() < 0, tool.picks == 1 || tool.isNote()) << tool.id << ": it waits for a drag";
    }
}

TEST_F (Mouse, ALineIsFittedToTheNewestBarAlsoFromBesideIt)
{
    draw (52, { 100, 120 }, { 40 * 14 + 60, 120 });
    ASSERT_EQ (lines().size(), 1u);
    EXPECT_EQ (lines()[0]->data.keyPoints[1].Time, bars.timeOf (39));
}

TEST_F (Mouse, TheToolbarMovesBySingleItemsAndThePenCoversTheWholeChart)
{
    auto& note = *chart->tools.findItem (34);
    const auto before = chart->tools.getPosition();
    test::drag (note, { 12, 12 }, { 42, 32 });
    EXPECT_NE (chart->tools.getPosition(), before);
    EXPECT_EQ (chart->tools.getSelectedToolType(), -1) << "it was no click";
    clickItem (CDrawLineTools::freePen);
    chart->setSize (900, 600);
    EXPECT_EQ (test::find<Brush> (*chart)->getBounds(), chart->getLocalBounds());
}

TEST_F (Mouse, AToolThatWasLetGoDrawsNothing)
{
    choose (chart->tools, 5);
    test::drag (*chart->layer, { 100, 50 }, { 200, 60 });       // waits for its third point
    EXPECT_TRUE (lines().empty());
    clickItem (CDrawLineTools::deleteLine);
    test::click (chart->plot, { 150, 100 });
    EXPECT_TRUE (lines().empty());

    choose (chart->tools, 1);
    clickItem (CDrawLineTools::freePen);
    clickItem (CDrawLineTools::freePen);
    test::drag (chart->plot, { 100, 50 }, { 200, 60 });
    EXPECT_TRUE (lines().empty());

    choose (chart->tools, 35);                                  // the press that makes a mark does not let it go again
    test::click (*chart->layer, { 150, 100 });
    ASSERT_EQ (lines().size(), 1u);
    EXPECT_TRUE (lines()[0]->selected);
}

TEST_F (Mouse, LinesStayOnTheirBarsAndPricesAndOnTheirPeriod)
{
    draw (2, { 100, 50 }, { 300, 250 });
    const auto stored = lines()[0]->data.keyPoints;
    const auto x = at (*lines()[0], 0).x;

    bars.first = 2;
    bars.scale = 5.0f;
    chart->layer->updatePositions();
    EXPECT_FLOAT_EQ (at (*lines()[0], 0).x, x - 28);
    EXPECT_FLOAT_EQ (at (*lines()[0], 0).y, bars.yOf (stored[0].Price));
    EXPECT_EQ (lines()[0]->data.keyPoints[0].Price, stored[0].Price);
    EXPECT_EQ (lines()[0]->data.keyPoints[0].Time, stored[0].Time);

    const auto line = at (*lines()[0], 0);
    EXPECT_TRUE (chart->layer->hitTest (int (line.x), int (line.y)));
    chart->layer->setPeriod (6);
    EXPECT_FALSE (chart->layer->hitTest (int (line.x), int (line.y)));
    chart->layer->setPeriod (5);

    chart->layer->setStockCode ("SZ000001");
    EXPECT_TRUE (lines().empty());
    chart->layer->setStockCode ("SH600000");
    ASSERT_EQ (lines().size(), 1u);
    EXPECT_EQ (lines()[0]->data.keyPoints[1].Price, stored[1].Price);
    EXPECT_TRUE (chart->layer->hitTest (int (line.x), int (line.y)));
}

TEST_F (Mouse, DrawsOnlyOnTheChartThatShowsTheToolbar)
{
    TestBars otherBars { 40 };
    TestChart other (otherBars);                                // takes the toolbar
    test::show (other, 700, 460);
    other.layer->setStockCode ("SZ000002");
    choose (other.tools, 1);
    chart->toFront (true);                                      // each window gets only what no other one covers
    test::drag (chart->plot, { 100, 50 }, { 200, 60 });
    EXPECT_EQ (chart->presses, 1);
    EXPECT_TRUE (lines().empty());
    other.toFront (true);
    test::drag (*other.layer, { 100, 50 }, { 200, 60 });
    EXPECT_EQ (other.layer->getLines().size(), 1u);
}

TEST_F (Mouse, TheSettingsChangeAllLinesOfAToolOrNone)
{
    draw (1, { 100, 50 }, { 300, 50 });
    draw (1, { 100, 100 }, { 300, 100 });
    draw (7, { 100, 150 }, { 100, 150 });
    const auto colour = lines()[0]->data.Color;
    EXPECT_EQ (lines()[1]->data.Color, colour);                 // as the one before

    for (const bool accepts : { false, true })
    {
        juce::Timer::callAfterDelay (100, [&]
        {
            auto* dialog = juce::Component::getCurrentlyModalComponent();
            ASSERT_NE (dialog, nullptr);
            test::keepPicture (test::picture (*dialog), "drawing-settings");
            test::find<juce::ToggleButton> (*dialog, [] (auto& b) { return b.getButtonText() == juce::String (L"粗"); })->triggerClick();
            ASSERT_TRUE (test::waitFor ([&] { return lines()[1]->data.Thick == 3.0f || lines()[2]->data.Thick == 3.0f; }));
            test::findButton (*dialog, juce::String (accepts ? L"确 定" : L"取 消"))->triggerClick();
        });
        test::click (*chart->layer, { 200, 50 });
        clickItem (CDrawLineTools::settings);
        ASSERT_TRUE (test::waitFor ([] { return juce::Component::getCurrentlyModalComponent() == nullptr; }));
        EXPECT_EQ (lines()[0]->data.Thick, accepts ? 3.0f : 1.0f);
        EXPECT_EQ (lines()[1]->data.Thick, accepts ? 3.0f : 1.0f);
        EXPECT_EQ (lines()[2]->data.Thick, 1.0f);
    }

    LineOption option;
    ASSERT_TRUE (LineOptionMgr::getInstance()->getOption (1, option));
    EXPECT_EQ (option.Thick, 3.0f);
}

TEST_F (Mouse, ANoteAsksForItsText)
{
    const juce::String text (L"放量突破，关注回踩");
    {
        const Answer answer ("drawing-note", text, L"确 定");
        draw (34, { 200, 200 }, { 260, 120 });
        ASSERT_TRUE (test::waitFor ([&] { return answer.isGiven; }));
    }
    ASSERT_EQ (lines().size(), 1u);
    EXPECT_EQ (lines()[0]->data.Text, text);
    test::keepPicture (test::picture (*chart), "drawing-note-chart");

    const auto anchor = at (*lines()[0], 0);
    test::drag (*chart->layer, { 300, 110 }, { 330, 90 });      // moves the bubble, not what it points at
    EXPECT_EQ (at (*lines()[0], 0), anchor);
    EXPECT_GT (at (*lines()[0], 1).x, 280);

    {
        const Answer answer ("drawing-note-2", {}, L"取 消");
        draw (34, { 400, 200 }, { 460, 120 });
        ASSERT_TRUE (test::waitFor ([&] { return answer.isGiven; }));
    }
    EXPECT_EQ (lines()[1]->data.Text, juce::String (L"输入文字"));

    const Answer answer ("drawing-delete-all", {}, L"确 定");
    clickItem (CDrawLineTools::deleteAll);
    ASSERT_TRUE (test::waitFor ([this] { return lines().empty(); }));
}

TEST_F (Mouse, TheToolbarHoldsItsItemsInBothLayouts)
{
    const auto check = [this] (const char* name)
    {
        for (auto* child : chart->tools.getChildren())
            EXPECT_TRUE (chart->tools.getLocalBounds().contains (child->getBounds())) << name;
        test::keepPicture (test::picture (chart->tools), name);
    };
    EXPECT_EQ (chart->tools.getBounds().withZeroOrigin(), juce::Rectangle<int> (610, 70));
    check ("drawing-toolbar-row");
    clickItem (CDrawLineTools::freePen);
    auto* pen = test::find<Brush> (*chart);
    ASSERT_NE (pen, nullptr);
    test::drag (*pen, { 50, 50 }, { 120, 90 });
    test::click (*pen, { 150, 50 });
    EXPECT_EQ (pen->strokeCount(), 1);
    test::keepPicture (test::picture (*chart), "drawing-pen");
    clickItem (CDrawLineTools::switchLayout);
    EXPECT_EQ (chart->tools.getBounds().withZeroOrigin(), juce::Rectangle<int> (80, 390));
    check ("drawing-toolbar-columns");
    EXPECT_EQ (test::find<Brush> (*chart), pen);
    chart->tools.setVisible (false);
    EXPECT_EQ (test::find<Brush> (*chart), nullptr);
    EXPECT_EQ (chart->tools.getSelectedToolType(), -1);
}

}
