#include <gtest/gtest.h>

#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/strategy/OperationCells.h"
#include "pages/strategy/install.h"
#include "widgets/buttons/SubHvButton.h"
#include "widgets/table/CTableController.h"

namespace {

std::shared_ptr<CCellBase> text (const juce::String& t)
{
    auto cell = std::make_shared<CCellBase>();
    cell->text = t;
    return cell;
}

std::shared_ptr<CCellBase> items (const juce::StringArray& texts)
{
    auto cell = std::make_shared<CCellMultiText>();
    for (auto& t : texts)
        cell->items.push_back (text (t));
    return cell;
}

template <class Cell> juce::String shownButtons (Cell& cell, const char* state)
{
    cell.setCellData (text (state), 0, 0, false);
    juce::String shown;
    for (int i = 0; i < 4; ++i)
        if (cell.getButton (i).isVisible())
            shown << cell.getButton (i).getButtonText() << " ";
    return shown.trimEnd();
}

}

TEST (StrategyCells, OfferWhatTheStateAllows)
{
    const test::Theme dark (0);
    TradeStrategyOperation trade;
    EXPECT_EQ (shownButtons (trade, "1"), juce::String (L"停止 查看 删除"));
    EXPECT_EQ (shownButtons (trade, "0"), juce::String (L"运行 查看 删除"));
    GridStrategyOperation grid;
    EXPECT_EQ (shownButtons (grid, "0"), juce::String (L"修改 暂停 作废"));
    EXPECT_EQ (shownButtons (grid, "1"), juce::String (L"修改 启动 作废"));
    EXPECT_EQ (shownButtons (grid, "2"), juce::String (L"复制参数并新建"));
}

TEST (StrategyCells, ReportTheirButtonsWithoutSelectingTheRow)
{
    struct Listener : CTableView::Listener
    {
        void tableCellClicked (CTableView*, int row, int column, int item) override
        {
            clicks.add (juce::String (row) + " " + juce::String (column) + " " + juce::String (item));
        }
        juce::StringArray clicks;
    };
    const test::Theme dark (0);
    installStrategyPages();
    Listener listener;
    CTableController table (&listener, 0xff);
    std::vector<TableColumnInfo> columns;
    for (auto* key : { "CeLueBiaoDi", "CeLueMoXing", "YouXiaoQi", "JiaoYiMingCheng", "JiaoYiCaoZuo", "CeLueCaoZuo" })
        columns.push_back ({ key, key, 280, 30, -1, 36, 1, false });
    table.resetColumns (columns);
    table.view->getListBox().setRowHeight (68);
    table.setRowCount (3);
    for (int i = 0; i < 3; ++i)
    {
        auto row = std::make_shared<stRowCellInfo>();
        row->index = i;
        row->key = std::to_string (i);
        const auto number = juce::String (i);
        row->cells = { items ({ "SH600000", number, "1", juce::String (L"今日失效") }),
                       items ({ juce::String (i % 2), juce::String (i < 2 ? L"均线突破" : L"一") }),
                       items ({ "2024-01-02", juce::String (L"至 2024-03-02"), number }),
                       items ({ juce::String (L"小盘成长"), juce::String (i + 1) }), text (number), text (number) };
        table.updateRow (row);
    }
    test::show (table, 1700, 250);

    auto& view = table.view->getListBox();
    auto& trade = dynamic_cast<TradeStrategyOperation&> (*view.getCellComponent (5, 1));
    test::click (trade.getButton (2), { 10.0f, 5.0f });
    ASSERT_TRUE (test::waitFor ([&] { return ! listener.clicks.isEmpty(); }));
    EXPECT_EQ (listener.clicks[0], "1 5 2");
    EXPECT_TRUE (table.getSelectedRows().isEmpty());
    test::click (*view.getCellComponent (2, 2), { 10.0f, 10.0f });  // a click goes through to the row
    ASSERT_TRUE (test::waitFor ([&] { return listener.clicks.size() > 1; }));
    EXPECT_EQ (listener.clicks[1], "2 2 -1");
    EXPECT_TRUE (table.getSelectedRows().contains (2));
    test::keepPicture (test::picture (table), "strategy-cells");
}
