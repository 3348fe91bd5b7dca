/*
 * Shows one page of closed trades and turns sorting and paging into onPageRequest calls. The owner
 * answers with setHistoryData, which replaces the rows whole, or with showFailure, which covers
 * the table. The sort key and direction are kept here and go with each request. The page bar comes
 * with the first answer, and from then on a change of order goes through it too.
 */
#include "pages/backtest/CStrategyHistoryTrans.h"

#include <numeric>

#include "pages/backtest/CStrategyHisTableHeadLookAndFeel.h"
#include "widgets/looks/Fonts.h"
#include "widgets/table/CPageNumberBarEx.h"

using Where = juce::Justification;

static const juce::Colour ink (0xfff0f0f0), stockName (0xfffff27b), gain (0xfff04848), loss (0xff25d1db), line (0xff282828);
static constexpr int rowHeight = 25, rowsPerPage = 10, scrollBarThickness = 10;
static constexpr int firstSortable = 4, yieldColumn = 8;

struct Column { const wchar_t* title; int width; const char* sortKey; Where::Flags justification; };
static constexpr Column columns[] {
    { L"序号", 42, nullptr, Where::centred },
    { L"代码", 120, nullptr, Where::centredLeft },
    { L"名称", 200, nullptr, Where::centredLeft },
    { L"买入时间", 200, "buyTime", Where::centredRight },
    { L"卖出时间", 200, "sellTime", Where::centredRight },
    { L"买入价", 200, "buyPrice", Where::centredRight },
    { L"卖出价", 200, "sellPrice", Where::centredRight },
    { L"单次收益率%", 200, "yield", Where::centredRight } };

// Column ids count from 1, so id 1 is columns[0]; JUCE uses 0 for "no column".
static bool isColumn (int id)  { return id > 0 && id <= int (std::size (columns)); }

CStrategyHistoryTrans::CStrategyHistoryTrans() : look (std::make_unique<CStrategyHisTableHeadLookAndFeel>())
{
    using Header = juce::TableHeaderComponent;
    auto& header = table.getHeader();
    for (int id = 1; isColumn (id); ++id)
    {
        const auto& c = columns[id - 1];
        header.addColumn (c.title, id, c.width, c.width / 2, c.width,
                          Header::visible | Header::resizable | Header::draggable | Header::appearsOnColumnMenu | (c.sortKey != nullptr ? Header::sortable : 0));
    }
    header.setSortColumnId (firstSortable, true);

    table.setLookAndFeel (look.get());
    table.setModel (this);
    table.setHeaderHeight (rowHeight);
    table.setRowHeight (rowHeight);
    table.setOutlineThickness (1);
    table.getViewport()->setScrollBarThickness (scrollBarThickness);
    table.setColour (juce::ListBox::backgroundColourId, ground);
    table.setColour (juce::ListBox::outlineColourId, line);
    header.setColour (Header::textColourId, juce::Colour (0xffcccccc));
    header.setColour (Header::outlineColourId, juce::Colours::transparentBlack);
    header.setColour (Header::highlightColourId, juce::Colours::transparentBlack);
    for (auto* bar : { &table.getViewport()->getVerticalScrollBar(), &table.getViewport()->getHorizontalScrollBar() })
        bar->setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff27292f));
    addAndMakeVisible (table);
    failure.setInterceptsMouseClicks (false, false);            // the header under it asks again
    addChildComponent (failure);
}

CStrategyHistoryTrans::~CStrategyHistoryTrans()
{
    // Members die in reverse order, so rows goes before table. Once detached, the table can no
    // longer ask this model for them.
    table.setModel (nullptr);
    table.setLookAndFeel (nullptr);
}

//==============================================================================
void CStrategyHistoryTrans::setHistoryData (const Rows& newRows, int total, int page)
{
    failure.setVisible (false);
    rows = newRows;
    // This reads the row count anew. The repaint is for rows whose number stays the same while
    // their texts change.
    table.updateContent();
    table.repaint();

    if (pageBar == nullptr)
    {
        pageBar = std::make_unique<CPageNumberBarEx>();
        pageBar->setStyle (CPageNumberBar::dark);
        pageBar->setNavTexts ("<", ">");
        addAndMakeVisible (*pageBar);
        resized();
    }
    pageBar->setTotal (total, rowsPerPage, page);               // asks for a page only when this one is gone
    // The order is read when the page is turned, so the request carries the one chosen by then.
    // The first setTotal runs before this handler is there.
    pageBar->onPageChanged = [this] (int wanted)
    {
        if (onPageRequest && wanted > 0)
            onPageRequest (wanted, sortKey, ascending);
    };
}

void CStrategyHistoryTrans::showFailure()
{
    rows.clear();
    table.updateContent();
    failure.setVisible (true);
}

void CStrategyHistoryTrans::sortOrderChanged (int columnId, bool forwards)
{
    // Id 0, or a column without a key, falls back to the buying time.
    const auto* key = isColumn (columnId) ? columns[columnId - 1].sortKey : nullptr;
    const auto before = std::pair (sortKey, ascending);
    sortKey = key != nullptr ? key : "buyTime";
    ascending = forwards;
    // The header reports the order set in the constructor later, asynchronously. It equals the
    // buyTime, ascending, held from the start, so without a bar that report asks for nothing. With
    // a bar, the request comes from its onPageChanged handler.
    if (pageBar != nullptr)
        pageBar->setCurrentPage (1, true, true);
    else if (onPageRequest && before != std::pair (sortKey, ascending))
        onPageRequest (1, sortKey, ascending);                  // the first page is still on its way
}

//==============================================================================
juce::Justification CStrategyHistoryTrans::justificationOf (int columnId)
{
    return isColumn (columnId) ? columns[columnId - 1].justification : Where::centredLeft;
}

void CStrategyHistoryTrans::paintGrid (juce::Graphics& g, int width, int height)
{
    g.fillAll (ground);
    g.setColour (line);
    // In a cell of 200 by 25 the lines fall at x = 198 and y = 23; the left and upper ones lie
    // outside the cell.
    g.drawRect (-1, -1, width, height);                         // its right and lower edge
}

void CStrategyHistoryTrans::paintRowBackground (juce::Graphics& g, int, int, int, bool)
{
    g.fillAll (ground);
}

void CStrategyHistoryTrans::paintCell (juce::Graphics& g, int row, int columnId, int width, int height, bool)
{
    paintGrid (g, width, height);
    // JUCE can ask for rows past the last one: they get the grid, but no text.
    if (! juce::isPositiveAndBelow (row, getNumRows()))
        return;

    const auto shown = rows[size_t (row)][columnId - 1];
    g.setFont (makeYaHeiFont (18.0f));
    // Only a leading minus makes a loss: "-3.20" takes that colour, "0.00" the one for gains.
    g.setColour (columnId == yieldColumn ? (shown.startsWithChar ('-') ? loss : gain) : columnId == 3 ? stockName : ink);
    g.drawText (shown, juce::Rectangle<int> (width, height).reduced (columnId == 1 ? 0 : 4, 0), justificationOf (columnId));
}

void CStrategyHistoryTrans::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (0xff121417));
}

void CStrategyHistoryTrans::resized()
{
    auto area = getLocalBounds().reduced (20, 0).withTrimmedTop (20);
    // The header and ten rows of 25 make 275, and the outline adds 2, so a full page fits.
    table.setBounds (area.removeFromTop (280));
    failure.setBounds (table.getBounds());

    // Where they do not all fit, the columns behind the first give way alike.
    const auto first = columns[0].width, room = table.getWidth() - 2 - first;
    const auto wanted = std::accumulate (std::begin (columns), std::end (columns), -first, [] (int sum, auto& c) { return sum + c.width; });
    // The columns behind the first want 1320. A table 1000 wide leaves them 956, so 200 becomes
    // 144 and 120 becomes 86; rounding down keeps the sum within the room. The header lets no
    // column fall below half its listed width.
    for (int id = 2; isColumn (id); ++id)
        table.getHeader().setColumnWidth (id, columns[id - 1].width * juce::jlimit (0, wanted, room) / wanted);
    if (pageBar != nullptr)
        pageBar->setBounds (area);
}
