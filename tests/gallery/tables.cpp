/*
 * Fills gallery sheets with tables, page bars, date pickers, tips and curves, using sample data
 * written here. Helpers build cells, rows and whole tables, and the fill functions hand the
 * results to the sheet, then scroll or send mouse events where a state needs it. What the widgets
 * would ask of the running program comes from two shared hooks, marketFacts and the clock, which
 * are set before the widgets that may consult them are built. fillDates gives the clock back at
 * its end, while the marketFacts entries set by fillTables stay until fillCurves clears them.
 */
#include "Sheet.h"

#include "sys/Clock.h"
#include "widgets/MarketFacts.h"
#include "widgets/curve/CCurveChart.h"
#include "widgets/curve/CProfitCurve.h"
#include "widgets/dates/CDateBar.h"
#include "widgets/dates/CDoubleDateBar.h"
#include "widgets/looks/Colours.h"
#include "widgets/table/CCommonTable.h"
#include "widgets/table/CPageNumberBarEx.h"
#include "widgets/table/CTableController.h"
#include "widgets/tips/ImageWithTipComponent.h"

using Header = juce::TableHeaderComponent;

// Returns a shared pointer so that callers can go on to add marks or icon flags before the cell
// goes into a row.
static std::shared_ptr<CCellBase> textCell (const juce::String& text, juce::Colour colour)
{
    auto cell = std::make_shared<CCellBase>();
    cell->text = text;
    cell->textColour = colour;
    return cell;
}

// The key is the index as text, so a second row built with index 2 has key "2" again and stands
// for the same line of the table. Cells are matched to columns by position.
static std::shared_ptr<stRowCellInfo> rowOf (int index, std::vector<std::shared_ptr<CCellBase>> cells)
{
    auto row = std::make_shared<stRowCellInfo>();
    row->index = index;
    row->key = std::to_string (index);
    row->cells = std::move (cells);
    return row;
}

// look serves to find colours and is not kept. The table is returned filled, with one row
// selected.
static std::unique_ptr<CTableController> quoteTable (juce::Component& look)
{
    auto table = std::make_unique<CTableController> (nullptr, 0xff);
    const int flags = Header::visible | Header::sortable | Header::draggable;
    const auto left = juce::Justification::centredLeft, right = juce::Justification::centredRight,
               centred = juce::Justification::centred;
    // Nine columns, and each row below passes nine cells in the same order, so a new column needs
    // a cell at the same place. XianJia alone carries sortedForwards, which marks it as the sorted
    // column from the start. fillTables also relies on the order: it points the mouse at the
    // column with index 7, HangYe.
    table->resetColumns ({
        { "XuHao", L"序号", 50, 40, -1, centred, flags, false },
        { "DaiMa", L"代码", 90, 40, -1, left, flags, false },
        { "MingCheng", L"名称", 110, 40, -1, left, flags, false },
        { "HotWheel", L"标记", 80, 40, -1, left, flags, false },
        { "XianJia", L"现价", 90, 40, -1, right, flags | Header::sortedForwards, true },
        { "ZhangFu", L"涨幅%", 90, 40, -1, right, flags, false },
        { "PKHangYe", L"PK行业", 110, 40, -1, right, flags, false },
        { "HangYe", L"行业", 100, 40, -1, left, flags, false },
        { "BiaoQian", L"标签", 220, 40, -1, left, flags, false },
    });
    const juce::Colour name = look.findColour (colours::quoteName), rise = look.findColour (colours::rise),
                       fall = look.findColour (colours::fall);
    const struct { const wchar_t* code; const wchar_t* stock; double price, change; const wchar_t* trade;
    } stocks[] { { L"600000", L"浦发银行", 7.12, 0.56, L"银行" },   { L"000001", L"平安银行", 10.5, -1.24, L"银行" },
                { L"600519", L"贵州茅台", 1685.0, 2.31, L"白酒" }, { L"300750", L"宁德时代", 182.6, -0.45, L"电池" },
                { L"688981", L"中芯国际", 52.08, 0.0, L"半导体" }, { L"000002", L"万科A", 9.87, -2.5, L"房地产" },
                { L"601318", L"中国平安", 41.3, 1.1, L"保险" } };
    // Sends the seven rows with more added to each price. The changes in percent stay the same, so
    // between two calls the price is the one cell whose text differs.
    const auto fill = [&] (double more)
    {
        int index = 0;
        for (auto& stock : stocks)
        {
            // The sign of the change picks the colour of both price and change: 0.56 rises, -1.24
            // falls, and exactly 0.0 gets the unchanged colour.
            const auto colour = stock.change > 0   ? rise
                                : stock.change < 0 ? fall
                                                   : look.findColour (colours::unchanged);
            auto icons = textCell ({}, name);
            // Runs from 1 to 7, which as bits is each combination of the lowest three except none:
            // index 2 gives 3, the first two bits together.
            icons->iconFlags = index + 1;
            auto tags = std::make_shared<CCellMultiText>();
            for (auto* tag : { L"龙头", L"外资重仓" })
            {
                auto item = textCell (tag, juce::Colours::white);
                item->markKind = CCellBase::roundedBackground;
                item->markColour = juce::Colour (0xff3b7eee);
                tags->items.push_back (item);
            }
            table->updateRow (rowOf (
                index, { textCell (juce::String (index + 1), name), textCell (stock.code, name),
                         textCell (stock.stock, name), icons, textCell (juce::String (stock.price + more, 2), colour),
                         textCell (juce::String (stock.change, 2), colour), textCell (juce::String (12 + index), name),
                         textCell (stock.trade, name), tags }));
            ++index;
        }
    };
    // The order matters: the count first, then a first set of prices, and after the content update
    // a second set. 7.12 then turns into 7.13, and the table has an earlier price to compare with;
    // a single fill would show no change.
    table->setRowCount ((int) std::size (stocks));
    fill (0.0);
    table->updateContent();
    fill (0.01);                                            // prices that have just changed
    table->selectRow (2, true);
    return table;
}

static std::unique_ptr<CTableController> cellTable (juce::Component& look)
{
    auto table = std::make_unique<CTableController> (nullptr, 0xff);
    const auto centred = juce::Justification::centred;
    // The flag 1 is Header::visible alone, so these columns can be neither sorted nor dragged,
    // unlike those of quoteTable.
    table->resetColumns ({
        { "CheckBoxComponent", "_CheckBoxComponent", 50, 40, -1, centred, 1, false },
        { "ToggleComponent", L"全选", 60, 40, -1, centred, 1, false },
        { "MarkA", L"圆点", 120, 40, -1, juce::Justification::centredLeft, 1, false },
        { "MarkB", L"勾", 120, 40, -1, juce::Justification::centredLeft, 1, false },
        { "JieTao", L"操作", 90, 40, -1, centred, 1, false },
        { "ChanceRiskSignal", L"机会风险", 140, 40, -1, juce::Justification::centredLeft, 1, false },
        { "MyStrategyOperation", L"删除", 120, 40, -1, centred, 1, false },
    });
    table->setRowCount (4);
    for (int i = 0; i < 4; ++i)
    {
        auto dot = textCell (L"新消息", look.findColour (colours::quoteName)),
             tick = textCell (L"已完成", look.findColour (colours::quoteName));
        dot->markKind = CCellBase::dot;
        tick->markKind = CCellBase::tick;
        const auto name = look.findColour (colours::quoteName);
        // Rows 0 and 2 pass "1" for the check box and the chance text, rows 1 and 3 pass "0" and
        // the risk text. The cells for JieTao and MyStrategyOperation are empty, so whatever shows
        // there is drawn by the table and not taken from the row.
        table->updateRow (
            rowOf (i, { textCell (i % 2 == 0 ? "1" : "0", name), textCell ("0", name), dot, tick, textCell ({}, name),
                        textCell (i % 2 == 0 ? L"机会信号" : L"风险信号", name), textCell ({}, name) }));
    }
    table->updateContent();
    return table;
}

struct Holdings : CCommonTable
{
    Holdings() : CCommonTable ("gallery", "gallery", 30, 40) {}
    // Column 0 holds the stock code, as set up in commonTable. It must follow the code if the
    // columns are reordered.
    int getStockColumn() const override { return 0; }
};

static std::unique_ptr<CCommonTable> commonTable (bool filled)
{
    auto table = std::make_unique<Holdings>();
    table->setHeaderColours (table->findColour (colours::tableHeader), table->findColour (colours::tableLine));
    table->setColumns ({ { juce::Justification::centredLeft, 100, L"证券代码" },
                         { juce::Justification::centredLeft, 110, L"证券名称" },
                         { juce::Justification::centredRight, 120, L"持仓,可用" },
                         { juce::Justification::centredRight, 130, L"浮动盈亏" } });
    const auto text = table->findColour (colours::quoteName);
    // Each cell has a text, a colour and a plain value. Amounts pass the number itself as the
    // value, which lets a sort go by size: as text, "17.50" would come before "5.00". The profits
    // are -20, -7.5, 5 and 17.5. Without filling, the empty list is still handed over.
    std::vector<CGenericTable::Row> rows;
    if (filled)
        for (int i = 0; i < 4; ++i)
            rows.push_back ({ { "60000" + juce::String (i), text, "60000" + juce::String (i) },
                              { L"浦发银行", text, L"浦发银行" },
                              { juce::String (i * 100), text, i * 100 },
                              { juce::String (i * 12.5 - 20, 2), text, i * 12.5 - 20 } });
    table->setRows (rows);
    table->getListBox().getHeader().setSortColumnId (4, true);
    return table;
}

// Builds a mouse event by hand, with no buttons, keys or clicks, so a hover can be shown without a
// real mouse. The position counts from the given component's top left corner. A default juce::Time
// is the epoch and not the present, so the event is the same in each run.
static juce::MouseEvent mouseAt (juce::Component& component, juce::Point<float> at)
{
    const juce::Time now;
    return { juce::Desktop::getInstance().getMainMouseSource(), at, {}, 0, 0, 0, 0, 0, &component, &component, now, at, now, 0, false };
}

void fillTables (Sheet& sheet)
{
    // Looks a column up by its visible caption and returns the matches, or an empty list for a
    // caption that is not in the table. Set before the tables are built, so that their headers can
    // find it.
    marketFacts.headerColumns = [] (const juce::String& caption)
    {
        std::vector<MarketFacts::HeaderColumn> found;
        const struct
        {
            const char* key;
            const wchar_t* caption;
            // Holds juce::Justification flags as a number: 32 for vertically centred plus 1 for
            // left or 2 for right, hence 33 and 34.
            int justification;
            const wchar_t* explanation;
            bool button;
        } known[] { { "XianJia", L"现价", 34, L"", false },         { "ZhangFu", L"涨幅%", 34, L"今日涨跌幅", false },
                   { "PKHangYe", L"PK行业", 34, L"", true },       { "DaiMa", L"代码", 33, L"", false },
                   { "MingCheng", L"名称", 33, L"", false },       { "HangYe", L"行业", 33, L"", false },
                   { "ToggleComponent", L"全选", 33, L"", false }, { "HotWheel", L"标记", 33, L"", false },
                   { "BiaoQian", L"标签", 33, L"", false } };
        for (auto& column : known)
            if (caption == column.caption)
                found.push_back ({ column.key, caption, column.explanation, column.justification, column.button });
        return found;
    };
    // The second row of commonTable has this code, so one row of four counts as the user's own.
    marketFacts.isMyStock = [] (const juce::String& code) { return code == "600001"; };

    sheet.heading ("CTableController");
    sheet.add ("a chosen row, prices just changed", 1000, 220, quoteTable (sheet));
    auto& narrow = sheet.add ("narrow: three columns stay, the others scroll", 560, 220, quoteTable (sheet));
    // The columns add up to 940 pixels and the entry has 560, so there is something to scroll. The
    // synchronous notification moves the columns at once, without waiting for the message loop.
    narrow.view->getColumnScrollBar().setCurrentRangeStart (2.0, juce::sendNotificationSync);
    auto& hovered = sheet.add ("mouse over a link", 1000, 220, quoteTable (sheet));
    hovered.setVisible (true);
    auto& header = hovered.view->getHeader();
    // The seven columns before HangYe take 620 pixels and it is 100 wide, so x is 670. The point
    // is given in the header's coordinates, and the added 40 moves it from the header's middle
    // down to the rows.
    hovered.view->mouseMove (mouseAt (header, header.getColumnPosition (7).getCentre().toFloat().translated (0.0f, 40.0f)));
    sheet.add ("cells with buttons", 760, 140, cellTable (sheet));
    sheet.heading ("CCommonTable");
    sheet.add ("sorted, one of the user's stocks", 500, 190, commonTable (true));
    sheet.add ("empty", 400, 190, commonTable (false));

    sheet.heading ("CPageNumberBarEx");
    // Works back from a number of pages: 30 pages become 300 entries at 10 each. Style and texts
    // are set before the total.
    const auto pages = [&] (const juce::String& state, int style, int count, int page)
    {
        auto bar = std::make_unique<CPageNumberBarEx>();
        bar->setStyle (style);
        if (style == CPageNumberBar::dark)
            bar->setNavTexts ("<", ">");
        bar->setTotal (count * 10, 10, page);
        sheet.add (state, 760, 36, std::move (bar));
    };
    sheet.background (juce::Colours::white);
    pages ("light, many pages", CPageNumberBar::light, 30, 12);
    sheet.background (juce::Colours::black);
    pages ("dark, few pages", CPageNumberBar::dark, 5, 2);
    pages ("dark, many pages", CPageNumberBar::dark, 30, 12);
    sheet.background (juce::Colour());
}

void fillDates (Sheet& sheet)
{
    // 04:00 UTC on that day, so the date is still the 15th in zones up to four hours behind UTC
    // and in those ahead of it. Set before the date widgets are built, so that today does not
    // depend on when the gallery runs.
    sys::useClock ([] { return std::int64_t (1710475200); });      // 2024-03-15
    sheet.heading ("CDateBar, CDoubleDateBar");
    sheet.add ("no date", 150, 30, std::make_unique<CDateBar> (juce::String (L"开始日期")));
    sheet.add ("date", 150, 30, std::make_unique<CDateBar> (juce::String())).setDate (parseDate ("2024-03-15"));
    auto& off = sheet.add ("disabled", 150, 30, std::make_unique<CDateBar> (juce::String()));
    off.setDate (parseDate ("2024-03-15"));
    off.setEnabled (false);
    sheet.add ("range", 250, 32, std::make_unique<CDoubleDateBar> (true)).setDates ("2024-01-10", "2024-03-20");

    sheet.heading ("CCalendar, CDoubleDateCom");
    // Kept in a variable until its limits are set, as the pointer is empty once moved into the
    // sheet. Choosing is limited to eleven days, while paging may go back a whole year.
    auto limited = std::make_unique<CCalendar> (parseDate ("2024-03-15"), juce::String(), 40, 25);
    limited->setSelectableRange (parseDate ("2024-03-05"), parseDate ("2024-03-15"));
    limited->setNavigationLimits (parseDate ("2023-03-15"), parseDate ("2024-03-15"));
    limited->setBorderColour (juce::Colour (0xff363636));
    sheet.add ("only the 5th to the 15th can be chosen", 282, 220, std::move (limited));
    // The text adds a button, for which the entry is 40 pixels taller than the one above.
    auto clear = std::make_unique<CCalendar> (parseDate ("2024-09-01"), juce::String (L"长期有效"), 40, 25);
    sheet.add ("with a button", 282, 260, std::move (clear));
    sheet.add ("range", 652, 243,
               std::make_unique<CDoubleDateCom> (parseDate ("2024-01-10"), parseDate ("2024-03-20"), true));

    sheet.heading ("Tips");
    auto tip = std::make_unique<TipComponentEx> (juce::String (L"今日收盘价相对昨日收盘价的涨跌幅度"));
    // The tip takes its size from its text, so the size is read first and passed on; after the
    // move there would be no tip to ask.
    const auto size = tip->getLocalBounds();
    sheet.add ("explanation", size.getWidth(), size.getHeight(), std::move (tip));
    sheet.add ("warning", 220, 30, std::make_unique<TipComponent> (juce::String (L"存在同名板块！")));
    // An empty component that gives showTip something to refer to. The bounds are read after
    // showTip, once the text and the side are known.
    juce::Component target;
    for (const bool isAbove : { false, true })
    {
        auto lines = std::make_unique<TipComponentExx> (juce::String());
        lines->showTip (&target, juce::String::repeatedString (juce::String (L"该公司股票可能被实施退市风险警示，"), 3), isAbove ? TipComponentExx::above : TipComponentExx::below, 300, 0, 0);
        const auto bounds = lines->getLocalBounds();
        sheet.add (isAbove ? "lines, above" : "lines, below", bounds.getWidth(), bounds.getHeight(), std::move (lines));
    }
    sheet.add ("question mark", 16, 16, std::make_unique<QuestionComponent> (juce::String (L"说明")));
    // Takes the fixed clock away again, so that code running later does not stay on this day.
    sys::useClock ({});
}

// Makes a repeatable curve: the same seed gives the same points. It starts at 0.0 and each step
// adds the drift and a random part between -0.01 and 0.01. With 250 points and a drift of 0.001,
// the drift alone adds 0.249 by the end. The points are calendar days, weekends included, so 250
// run from 2023-03-15 to 2023-11-19. A count of 0 gives an empty series.
static DataSeries walk (int count, double drift, int seed)
{
    juce::Random random (seed);
    DataSeries series;
    double value = 0.0;
    for (int i = 0; i < count; ++i)
    {
        series.push_back ({ secondsOfDate (parseDate ("2023-03-15")) + i * 24 * 3600, value });
        value += drift + (random.nextDouble() - 0.5) * 0.02;
    }
    return series;
}

void fillCurves (Sheet& sheet)
{
    // Set before the graphs are built, so that periods counted back from the latest trading day do
    // not move with the calendar.
    marketFacts.latestTradeDay = [] { return secondsOfDate (parseDate ("2024-03-15")); };
    const SeriesStyle strategy { L"策略收益", juce::Colour (0xfff04848) }, index { L"沪深300收益", juce::Colour (0xff3b7eee) },
                      excess { L"超额收益", juce::Colour (0xffff7700) };
    sheet.heading ("CDataGraph, CProfitCurveEx");
    auto& graph = sheet.add ("with periods, three curves, the mouse over them", 1000, 400, std::make_unique<CDataGraph> (strategy, index, excess, true, false));
    graph.setData (walk (250, 0.001, 1), walk (250, 0.0, 2), walk (250, 0.001, 3));
    // Comes after add and setData, because the chart needs its size and its points before a
    // position can mean a day on the curve.
    graph.chart->mouseMove (mouseAt (*graph.chart, { 300.0f, 120.0f }));
    sheet.add ("six points", 480, 300, std::make_unique<CDataGraph> (strategy, SeriesStyle(), SeriesStyle(), false, false))
        .setData (walk (6, 0.01, 4), {});
    sheet.add ("no data", 480, 300, std::make_unique<CDataGraph> (strategy, index, SeriesStyle(), false, false))
        .setData ({}, {});
    // Takes the colours of the styles above but names of its own, since the bars show returns by
    // day and not the running total.
    sheet
        .add ("daily returns as bars", 600, 300,
              std::make_unique<CDataGraph> (SeriesStyle { L"策略日收益", strategy.colour },
                                            SeriesStyle { L"基准日收益", index.colour }, SeriesStyle(), false, true))
        .setData (walk (120, 0.0, 5), walk (120, 0.0, 6));
    sheet.add ("title and caption", 500, 300, std::make_unique<CProfitCurveEx> (strategy, index, excess))
        .setData (walk (90, 0.001, 7), walk (90, 0.0, 8), walk (90, 0.0, 9), 0, 0, L"近三个月");
    // Drops the hooks set here together with those from fillTables, so tables that need them must
    // be built before this point.
    marketFacts = {};
}
