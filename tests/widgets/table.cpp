#include "widgets/table/CTableController.h"
#include "widgets/table/KeptLetters.h"

#include <gtest/gtest.h>

#include "harness/Theme.h"
#include "harness/Window.h"
#include "widgets/MarketFacts.h"
#include "widgets/looks/Colours.h"
#include "widgets/table/CCommonTable.h"
#include "widgets/table/CToggleCell.h"

namespace {

using Header = juce::TableHeaderComponent;

std::shared_ptr<CCellBase> cell (const juce::String& text)
{
    auto made = std::make_shared<CCellBase>();
    made->text = text;
    made->textColour = juce::Colours::white;
    return made;
}

std::shared_ptr<stRowCellInfo> row (int index, const std::string& key, const juce::StringArray& texts)
{
    auto made = std::make_shared<stRowCellInfo>();
    made->index = index;
    made->key = key;
    for (auto& text : texts)
        made->cells.push_back (cell (text));
    return made;
}

struct Table : testing::Test, CTableView::Listener
{
    ~Table() override { marketFacts = {}; }

    void fill (const juce::StringArray& keys, int rows, int flags = Header::visible | Header::sortable)
    {
        std::vector<TableColumnInfo> columns;
        for (auto& key : keys)
            columns.push_back (
                { key, "title " + key, 100, 30, -1, juce::Justification::centredRight, flags, key == "price" });
        controller.resetColumns (columns);
        controller.setRowCount (rows);
        for (int i = 0; i < rows; ++i)
            set (i, "1");
        controller.updateContent();
    }
    void set (int index, const juce::String& text, const std::string& key = "stock")
    {
        juce::StringArray texts;
        for (size_t i = 0; i < controller.view->getColumns().size(); ++i)
            texts.add (text);
        controller.updateRow (row (index, key + std::to_string (index), texts));
    }
    juce::String shownColumns()
    {
        juce::String ids;
        auto& header = controller.view->getHeader();
        for (int i = 0; i < header.getNumColumns (true); ++i)
            ids << header.getColumnIdOfIndex (i, true) << " ";
        return ids.trimEnd();
    }
    juce::Component& cellAt (int columnId, int index)
    {
        return *controller.view->getListBox().getCellComponent (columnId, index);
    }
    juce::Point<float> inTable (int columnId, int index)
    {
        auto& list = controller.view->getListBox();
        return controller.getLocalPoint (&list, list.getCellPosition (columnId, index, true).getCentre()).toFloat();
    }

    void tableCellClicked (CTableView*, int r, int column, int item) override
    {
        events.add ("click " + juce::String (r) + " " + juce::String (column) + " " + juce::String (item));
    }
    void tableCellRightClicked (CTableView*, int r, int column) override
    {
        events.add ("right " + juce::String (r) + " " + juce::String (column));
    }
    void tableReturnKeyPressed (CTableView*, int r) override { events.add ("return " + juce::String (r)); }
    void tableRowDropped (CTableView*, int from, int to) override
    {
        events.add ("drop " + juce::String (from) + " " + juce::String (to));
    }
    void tableSortOrderChanged (CTableView*, int column, bool forwards) override
    {
        events.add ("sort " + juce::String (column) + (forwards ? " forwards" : " back"));
    }
    void tableHeaderToggleChanged (const juce::String& type, bool state, const juce::String&) override
    {
        events.add (type + (state ? " on" : " off"));
    }
    void tableHeaderImageClicked (const juce::String& key) override           { events.add ("image " + key); }
    void tableColumnDragStateChanged (juce::TableHeaderComponent*, int column) override
    {
        events.add ("drag " + juce::String (column));
    }
    void tableVisibleRowsChanged (CTableView*, int first, int end) override   { shown = { first, end }; }

    const test::Theme dark { 0 };
    CTableController controller { this, 0xff };
    juce::StringArray events;
    juce::Range<int> shown;
};

}

// Hands are slow.
TEST_F (Table, HearsAPressThatIsHeld)
{
    fill ({ "a", "b" }, 3);
    test::show (controller, 600, 300);
    controller.selectRow (1, true);
    const auto use = [this] (juce::Point<float> at, const juce::String& actions)
    {
        const auto place = controller.localPointToGlobal (at).roundToInt();
        test::useDisplay ("mousemove " + juce::String (place.x) + " " + juce::String (place.y) + " sleep 0.1 " + actions);
        return std::exchange (events, {}).joinIntoString (", ");
    };
    EXPECT_TRUE (use ({ 150, 10 }, "mousedown 1 sleep 0.4 mouseup 1").contains ("sort"));
    EXPECT_TRUE (use (inTable (1, 1), "mousedown 1 sleep 0.4 mouseup 1").contains ("click 1 1")) << "chosen already";
    for (const int now : { 2, 0 })                                  // a live list moves its rows, and the selection goes with them
    {
        EXPECT_EQ (use (inTable (1, 2), "mousedown 3 mousemove_relative 0 5"), "");
        controller.selectRow (now, true);
        EXPECT_TRUE (use (inTable (1, 2), "mouseup 3").contains ("right " + juce::String (now) + " 1"));
    }
}

TEST_F (Table, ScrollsColumnsBehindTheFrozenOnesAndStaysThereWhenRowsAreFilledAnew)
{
    controller.setSize (600, 300);
    fill ({ "a", "b", "c", "d", "e", "f", "g", "h" }, 500);
    auto& bar = controller.view->getColumnScrollBar();
    EXPECT_TRUE (bar.isVisible());
    EXPECT_DOUBLE_EQ (bar.getRangeLimit().getEnd(), 4.1);
    EXPECT_EQ (shownColumns(), "1 2 3 4 5 6 7 8");

    bar.setCurrentRangeStart (100.0, juce::sendNotificationSync);
    EXPECT_DOUBLE_EQ (bar.getCurrentRangeStart(), 3.1);
    EXPECT_EQ (shownColumns(), "1 2 3 7 8");
    bar.setCurrentRangeStart (2.0, juce::sendNotificationSync);
    EXPECT_EQ (shownColumns(), "1 2 3 6 7 8");

    controller.selectRow (210, true);
    auto& viewport = *controller.view->getListBox().getViewport();
    viewport.setViewPosition (0, 5000);
    test::runLoop (50);
    EXPECT_EQ (shown.getStart(), 200);
    const auto position = viewport.getViewPosition();
    for (int i = 0; i < 500; ++i)
        set (i, "2");
    controller.setRowCount (501);
    controller.updateContent();
    controller.resized();
    test::runLoop (50);
    EXPECT_EQ (shownColumns(), "1 2 3 6 7 8");
    EXPECT_EQ (viewport.getViewPosition(), position);
    EXPECT_TRUE (controller.getSelectedRows().contains (210));
    EXPECT_EQ (controller.getSelectedRows().size(), 1);

    controller.setSize (1000, 300);                         // room for all
    EXPECT_FALSE (bar.isVisible());
    EXPECT_EQ (shownColumns(), "1 2 3 4 5 6 7 8");
    EXPECT_EQ (controller.view->getHeader().getColumnWidth (1), (1000 - 14 - 2) / 8);
    EXPECT_EQ (controller.view->getListBox().getHeight(), 300);

    controller.setSize (805, 300);                          // for all but a strip that the bar of the rows takes
    EXPECT_FALSE (bar.isVisible());
    EXPECT_LE (controller.view->getHeader().getColumnPosition (7).getRight(), viewport.getMaximumVisibleWidth());

    controller.setSize (600, 300);                          // the bar is back, and covers no row
    EXPECT_TRUE (bar.isVisible());
    EXPECT_EQ (controller.view->getListBox().getBottom(), bar.getY());
}

TEST_F (Table, ColumnsThatAreOffNeedNoScrollBar)
{
    controller.setSize (600, 300);
    fill ({ "a", "b", "c", "d", "e", "f", "g", "h" }, 5);
    for (int id : { 2, 5, 6 })
        controller.view->setColumnShown (id, false, true);
    EXPECT_FALSE (controller.view->getColumnScrollBar().isVisible());
    EXPECT_EQ (shownColumns(), "1 3 4 7 8");

    controller.setSize (300, 300);
    auto& bar = controller.view->getColumnScrollBar();
    ASSERT_TRUE (bar.isVisible());
    bar.setCurrentRangeStart (1.0, juce::sendNotificationSync);
    EXPECT_EQ (shownColumns(), "1 3 7 8");
}

TEST_F (Table, ShowsItsOwnColoursAtOnce)
{
    controller.setSize (600, 300);
    fill ({ "a", "b" }, 3);
    const juce::Colour own (0xff204060);
    controller.view->setColour (colours::tableRow, own);
    EXPECT_TRUE (test::hasColour (test::picture (controller), own));
}

TEST_F (Table, TheBoxForAllStandsAboveThoseOfItsColumn)
{
    for (auto* key : { "ToggleComponent", "CheckBoxComponent" })
    {
        controller.resetColumns ({ { key, juce::String ("all_") + key, 60, 30, -1, 36, 17, false }, { "b", "b", 300, 30, -1, 36, 17, false } });
        controller.setRowCount (2);
        set (0, "0");
        set (1, "0");
        controller.updateContent();
        test::show (controller, 600, 200);
        test::picture (controller);
        auto* all = controller.view->getHeader().findToggleItem (juce::String ("all_") + key);
        ASSERT_NE (all, nullptr);
        auto* box = cellAt (1, 0).getChildComponent (0);
        EXPECT_NEAR (controller.getLocalPoint (all, juce::Point<int> (8, 0)).x, controller.getLocalPoint (box, box->getLocalBounds().getCentre()).x, 2) << key;
    }
}

TEST_F (Table, FramesAChangedValueForAMomentAndAsksForThatCellOnly)
{
    struct Dirty : juce::CachedComponentImage
    {
        void paint (juce::Graphics&) override {}
        bool invalidateAll() override { areas.add ({ -1, -1 }); return true; }
        bool invalidate (const juce::Rectangle<int>& area) override { areas.add (area); return true; }
        void releaseResources() override {}
        juce::RectangleList<int> areas;
    };
    controller.setSize (400, 300);
    controller.setVisible (true);
    fill ({ "name", "price", "sum" }, 5);
    test::runLoop (50);
    test::picture (controller);
    auto* dirty = new Dirty;
    controller.setCachedComponentImage (dirty);

    controller.updateRow (row (2, "stock2", { "1", "2", "1" }));
    auto price = controller.model->getCell (2, 1);
    const auto area = controller.getLocalArea (&controller.view->getListBox(),
                                               controller.view->getListBox().getCellPosition (2, 2, true));
    EXPECT_TRUE (price->changed);
    EXPECT_EQ (dirty->areas.getBounds(), area);
    controller.setCachedComponentImage (nullptr);

    const auto frame = [&] { return test::picture (controller).getPixelAt (area.getX(), area.getY()); };
    EXPECT_EQ (frame(), juce::Colours::white);
    EXPECT_TRUE (test::waitFor ([&] { return frame() != juce::Colours::white; }));

    controller.updateRow (row (2, "other", { "1", "3", "1" }));    // after a sort another stock stands here
    EXPECT_FALSE (controller.model->getCell (2, 1)->changed);
    controller.updateRow (row (2, "other", { "9", juce::String::fromUTF8 ("一"), "9" }));
    controller.updateRow (row (2, "other", { "8", "4", "8" }));    // the first value in place of "none yet"
    EXPECT_FALSE (controller.model->getCell (2, 1)->changed);
    EXPECT_FALSE (controller.model->getCell (2, 0)->changed);
}

TEST_F (Table, ShowsTheRowUnderTheMouseInBothThemes)
{
    for (const int style : { 0, 1 })
    {
        const test::Theme theme (style);
        CTableController table (nullptr, Header::visible);
        table.resetColumns ({ { "name", "name", 100, 30, -1, juce::Justification::centredLeft, Header::visible, false } });
        table.setRowCount (4);
        table.updateContent();
        test::show (table, 300, 200);
        auto& list = table.view->getListBox();
        const auto middle = [&] (int row) { return table.getLocalArea (&list, list.getRowPosition (row, true)).getCentre(); };
        test::moveMouse (table, middle (1).toFloat());
        const auto picture = test::picture (table);
        const auto over = picture.getPixelAt (middle (1).x, middle (1).y), other = picture.getPixelAt (middle (2).x, middle (2).y);
        EXPECT_GT (std::abs (over.getRed() - other.getRed()), 20) << style;

        test::moveMouse (table, { 50.0f, 10.0f });              // the header is no row
        const auto below = test::picture (table);
        EXPECT_EQ (below.getPixelAt (middle (0).x, middle (0).y), below.getPixelAt (middle (2).x, middle (2).y)) << style;
    }
}

TEST_F (Table, TurnsOneToggleOnAndReportsNoClickForIt)
{
    controller.setSize (400, 300);
    fill ({ "ToggleComponent", "CheckBoxComponent", "name" }, 6);
    test::show (controller, 400, 300);
    const auto on = [&] (int index) { return dynamic_cast<CToggleCell&> (cellAt (1, index)).getToggleState(); };

    test::click (controller, inTable (1, 2));
    ASSERT_TRUE (test::waitFor ([&] { return on (2); }));
    test::click (controller, inTable (1, 4));
    ASSERT_TRUE (test::waitFor ([&] { return on (4); }));
    EXPECT_FALSE (on (2));
    EXPECT_TRUE (events.isEmpty());
    EXPECT_TRUE (controller.getSelectedRows().isEmpty());

    test::click (controller, inTable (2, 3));
    ASSERT_TRUE (test::waitFor ([&] { return ! events.isEmpty(); }));
    EXPECT_EQ (events[0], "click 3 2 -1");
    EXPECT_TRUE (controller.getSelectedRows().contains (3));

    controller.view->setHeaderToggleState (true);
    EXPECT_TRUE (on (0) && on (2) && on (4));
}

TEST_F (Table, AnswersKeysClicksAndDroppedRows)
{
    fill ({ "a", "b" }, 5);
    test::show (controller, 400, 300);
    test::click (controller, inTable (2, 1));
    test::click (controller, inTable (2, 3), juce::ModifierKeys::rightButtonModifier);
    controller.selectRow (0, false);
    const auto key = [&] (int code) { return controller.view->keyPressed (juce::KeyPress (code)); };
    EXPECT_TRUE (key (juce::KeyPress::upKey));
    EXPECT_TRUE (key (juce::KeyPress::returnKey));
    EXPECT_TRUE (key (juce::KeyPress::downKey));
    EXPECT_TRUE (key (juce::KeyPress::downKey));
    EXPECT_TRUE (key (juce::KeyPress::returnKey));
    EXPECT_FALSE (key (juce::KeyPress::F5Key));
    EXPECT_EQ (events.joinIntoString (", "), "click 1 2 -1, right 3 2, return 4, return 1");

    events.clear();
    auto& view = *controller.view;
    juce::SparseSet<int> dragged;
    dragged.addRange ({ 3, 5 });
    EXPECT_TRUE (view.getDragSourceDescription (dragged).isVoid());
    view.setRowDragEnabled (true);
    EXPECT_EQ (view.getDragSourceDescription (dragged).toString(), "4,5");
    const auto drop = [&] (juce::Point<int> at)
    {
        const juce::DragAndDropTarget::SourceDetails details ("4,5", &view, at);
        view.itemDragMove (details);
        view.itemDropped (details);
    };
    drop (inTable (1, 1).toInt());
    drop ({ 10, 290 });                                     // below the last row
    EXPECT_EQ (events.joinIntoString (", "), "drop 3 1");
    EXPECT_TRUE (controller.getSelectedRows().contains (1));
}

TEST_F (Table, MovesColumnsWhereTheirOrderIsSaved)
{
    for (const bool saved : { false, true })
    {
        events.clear();
        const int flags = Header::visible | Header::resizable | (saved ? Header::draggable : 0);
        fill ({ "XuHao", "b", "c", "d" }, 3, flags);
        if (controller.getPeer() == nullptr)
            test::show (controller, 500, 200);
        auto& header = controller.view->getHeader();
        test::drag (header, { 150.0f, 10.0f }, { 290.0f, 12.0f });
        test::runLoop (50);
        EXPECT_EQ (shownColumns(), saved ? "1 3 2 4" : "1 2 3 4");
        EXPECT_EQ (events.joinIntoString (", "), saved ? "drag 2, drag 0" : "");
        const auto width = header.getColumnWidth (1);
        test::drag (header, { (float) width - 1.0f, 10.0f }, { (float) width + 40.0f, 10.0f });     // the border
        EXPECT_EQ (header.getColumnWidth (1), width);
    }
}

TEST_F (Table, HeaderHoldsTheItemsOfItsColumns)
{
    marketFacts.headerColumns = [] (const juce::String& caption)
    {
        std::vector<MarketFacts::HeaderColumn> found;
        if (caption == "title asked")
            found.push_back ({ "asked", caption, "why", juce::Justification::centred, true });
        return found;
    };
    std::vector<TableColumnInfo> columns;
    for (auto* title : { "hidden", "all_CheckBoxComponent", "title asked" })
        columns.push_back ({ title, title, 150, 30, -1, 36, juce::String (title) == "hidden" ? 0 : 17, false });
    controller.resetColumns (columns);
    test::show (controller, 600, 200);
    test::picture (controller);                             // the look places the items while it draws

    auto& header = controller.view->getHeader();
    ASSERT_NE (header.findToggleItem ("all_CheckBoxComponent"), nullptr);
    ASSERT_NE (header.findMarkerItem ("title asked"), nullptr);
    ASSERT_NE (header.findImageItem ("title asked"), nullptr);
    EXPECT_GE (header.findMarkerItem ("title asked")->getX(), header.getColumnPosition (1).getX());
    header.findToggleItem ("all_CheckBoxComponent")->triggerClick();
    header.findImageItem ("title asked")->triggerClick();
    test::waitFor ([&] { return events.size() == 2; });
    EXPECT_EQ (events.joinIntoString (", "), "CheckBoxComponent on, image asked");
}

TEST (CommonTable, SortsNumbersThenTextsAndKeepsTheSelectedStock)
{
    const test::Theme dark (0);
    CCommonTable table ("a", "b", 30, 30);
    table.setColumns ({ { juce::Justification::centredLeft, 100, "code" },
                        { juce::Justification::centredRight, 200, "sum" },
                        { 36, 100, "x" } });
    table.setSize (810, 300);
    for (const int column : { 1, 2, 3 })
        EXPECT_EQ (table.getListBox().getHeader().getColumnWidth (column), column == 2 ? 400 : 200);

    const juce::Colour white (0xffffffff);
    const auto made = [&] (const char* code, const juce::var& value) {
        return CGenericTable::Row { { code, white, code }, { value.toString(), white, value } };
    };
    const std::vector<CGenericTable::Row> rows { made ("A", 10),  made ("B", {}),   made ("C", 9.5),
                                                made ("D", "x"), made ("E", 10.0), made ("F", juce::int64 (-3)),
                                                made ("G", std::nan ("")) };
    table.setRows (rows);
    const auto order = [&]
    {
        juce::String keys;
        for (int i = 0; i < table.getNumRows(); ++i)
            keys << table.getRowKey (i);
        return keys;
    };
    juce::StringArray picked;
    table.onRowSelected = [&] (auto& key) { picked.add (key); };
    table.getListBox().selectRow (2);
    table.sortOrderChanged (2, true);
    EXPECT_EQ (order(), "FCAEDBG");
    table.sortOrderChanged (2, false);
    EXPECT_EQ (order(), "AECFDBG");
    table.setRows (rows);
    EXPECT_EQ (order(), "AECFDBG");
    EXPECT_EQ (table.getRowKey (table.getListBox().getSelectedRow()), "C");
    EXPECT_EQ (picked.joinIntoString (" "), "C");           // once, by the user
}

// Today's orders: the first column, the table's key, is the same date in every row.
TEST (CommonTable, OrdersOfOneDayAreToldApart)
{
    const test::Theme dark (0);
    CCommonTable table ("a", "", 28, 30);
    const auto columns = [] (int remarkWidth) -> std::vector<CGenericTable::Column>
    {
        return { { 33, 110, "date" }, { 34, 110, "price" }, { 34, 110, "number" }, { 36, remarkWidth, "remark" } };
    };
    table.setColumns (columns (400));
    table.setSize (900, 300);
    const auto row = [] (const char* price, const char* number)
    {
        CGenericTable::Row made;
        for (auto* text : { "20240105", price, number, "" })
            made.push_back ({ text, juce::Colours::white, text });
        made.id = number;
        return made;
    };
    const auto column = [&] (size_t index)
    {
        juce::StringArray texts;
        for (auto& one : table.getRows())
            texts.add (one[index].text);
        return texts.joinIntoString (" ");
    };
    std::vector<CGenericTable::Row> orders { row ("9.50", "1003"), row ("--", "1002"), row ("100.00", "1001"), row ("-20.10", "1000") };
    table.setRows (orders);
    auto& header = table.getListBox().getHeader();
    header.setSortColumnId (2, false);
    ASSERT_TRUE (test::waitFor ([&] { return column (1) == "100.00 9.50 -20.10 --"; })) << column (1);

    juce::StringArray asked;
    table.onCellDoubleClicked = [&] (auto&, int order) { asked.add (orders[(size_t) order].id); };
    table.getListBox().selectRow (1);
    const juce::MouseEvent twice { juce::Desktop::getInstance().getMainMouseSource(), {}, {}, 0, 0, 0, 0, 0, &table, &table, {}, {}, {}, 2, false };
    const auto click = [&] (int shown) { table.cellClicked (shown, 1, twice); };
    for (const int shown : { 0, 1, 2, 3 })
    {
        for (int i = 0; i < 2; ++i) click (shown);
        table.cellDoubleClicked (shown, 1, twice);
    }
    EXPECT_EQ (asked.joinIntoString (" "), "1001 1003 1000 1002");
    click (1);

    // a refresh brings a newer order, and the longest remark another width
    orders.insert (orders.begin(), row ("50.00", "1004"));
    table.setRows (orders);
    table.setColumns (columns (700));
    EXPECT_EQ (column (2), "1001 1004 1003 1000 1002");
    click (1);
    table.cellDoubleClicked (1, 1, twice);
    EXPECT_EQ (asked.size(), 4) << "another order came under the second click";
    EXPECT_EQ (table.getListBox().getSelectedRow(), 2);
    EXPECT_EQ (header.getSortColumnId(), 2);
    EXPECT_FALSE (header.isSortedForwards());

    // what the user made wider stays so while the columns are the same
    header.setColumnWidth (2, 150);
    table.setColumns (columns (700));
    EXPECT_EQ (header.getColumnWidth (2), 150);

    orders.erase (orders.begin() + 1);
    table.setRows (orders);
    EXPECT_EQ (table.getListBox().getNumSelectedRows(), 0);
}

TEST (KeptLetters, LookLikeTheFrameworks)
{
    const auto font = makeYaHeiFont (18.0f);
    KeptLetters letters ([] { return makeYaHeiFont (18.0f); });
    const auto paint = [&] (bool kept, juce::Rectangle<int> clip)
    {
        juce::Image image (juce::Image::ARGB, 200, 60, true);
        image.clear (image.getBounds(), juce::Colours::darkblue);
        juce::Graphics g (image);
        g.reduceClipRegion (clip);
        g.setOrigin (7, 3);
        g.setColour (juce::Colours::orange);
        juce::GlyphArrangement line;
        line.addCurtailedLineOfText (font, L"平安 -12.34万", 0.0f, 0.0f, 150.0f, true);
        line.justifyGlyphs (0, line.getNumGlyphs(), 10.0f, 5.0f, 150.0f, 30.0f, juce::Justification::centredRight);
        kept ? letters.draw (g, L"平安 -12.34万", { 10, 5, 150, 30 }, juce::Justification::centredRight) : line.draw (g);
        return image;
    };
    for (const auto clip : { juce::Rectangle<int> (0, 0, 200, 60), juce::Rectangle<int> (100, 20, 31, 7) })
        for (int time = 0; time < 2; ++time)                    // painted, then copied
        {
            const auto kept = paint (true, clip), framework = paint (false, clip);
            int inked = 0;
            for (int y = 0; y < 60; ++y)
                for (int x = 0; x < 200; ++x)
                {
                    ASSERT_NEAR (kept.getPixelAt (x, y).getRed(), framework.getPixelAt (x, y).getRed(), 32) << x << ", " << y;
                    inked += framework.getPixelAt (x, y).getRed() > 128;
                }
            EXPECT_GT (inked, 20);
        }
}
