/*
 * Draws rows of coloured texts in a JUCE table list and passes clicks and sort changes on.
 * setColumns stores each column's justification in the header's look, and the cells read it back
 * from there, so titles and texts line up. Columns are numbered from 1, as the JUCE header wants,
 * while the cells of a row count from 0. Nothing here fills or sorts the rows: that is left to a
 * subclass, which gets refresh as its hook when the order changes.
 */
#include "widgets/table/CGenericTable.h"

#include "widgets/dialogs/emptyData_Component.h"
#include "widgets/looks/Fonts.h"
#include "widgets/table/CHeaderLookAndFeel.h"

using Header = juce::TableHeaderComponent;

CGenericTable::CGenericTable (int rowHeight, int headerHeight)
    : listBox (std::make_shared<juce::TableListBox>()), headerLookAndFeel (std::make_shared<CHeaderLookAndFeel>()),
      emptyState (std::make_shared<emptyData_ComponentEx> (0)), cellFont (makeYaHeiFont (20.0f))
{
    // onRowSelected is looked up at the time of the call, so it may be set later. Replacing
    // onSelectionChanged cuts this path.
    onSelectionChanged = [this] (const juce::String& key)
    {
        if (onRowSelected != nullptr)
            onRowSelected (key);
    };

    headerLookAndFeel->firstColumnIndent = firstColumnIndent;
    listBox->getHeader().setLookAndFeel (headerLookAndFeel.get());
    listBox->getHeader().setPopupMenuActive (false);
    listBox->setRowHeight (rowHeight);
    listBox->setHeaderHeight (headerHeight);
    listBox->getViewport()->setScrollBarThickness (10);
    addAndMakeVisible (*listBox);
    addAndMakeVisible (*emptyState);
    // It lies over the list and would otherwise swallow the clicks meant for what is beneath.
    emptyState->setInterceptsMouseClicks (false, false);
    setEmptyText (juce::String::fromUTF8 ("暂无数据"));
    lookAndFeelChanged();
    // Last, because from here on the list may ask this object for its rows.
    listBox->setModel (this);
}

CGenericTable::~CGenericTable()
{
    // The list holds a plain pointer to its model, and JUCE wants no component left using a look
    // that is being destroyed, so both are unhooked first.
    listBox->setModel (nullptr);
    listBox->getHeader().setLookAndFeel (nullptr);
}

// The list and its scroll bars hold colours of their own, so a change of theme has to be pushed
// into them from here.
void CGenericTable::lookAndFeelChanged()
{
    const auto background = findColour (colours::panel);
    listBox->setColour (juce::ListBox::backgroundColourId, background);
    for (auto* bar : { &listBox->getVerticalScrollBar(), &listBox->getHorizontalScrollBar() })
        bar->setColour (juce::ScrollBar::thumbColourId,
                        juce::Colour (background.getPerceivedBrightness() > 0.5f ? 0xffcacaca : 0xff27292f));
}

void CGenericTable::setColumns (const std::vector<Column>& columns)
{
    if (columns == shownColumns)
        return;                                                     // as wide as the user made them
    shownColumns = columns;
    auto& header = listBox->getHeader();
    header.removeAllColumns();
    headerLookAndFeel->columnFormats.clear();
    proportions.clear();
    totalColumnWidth = 0;
    const auto flags = Header::visible | Header::resizable | (columnsSortable ? Header::sortable : 0);
    for (auto& column : columns)
    {
        headerLookAndFeel->columnFormats.emplace_back (column.justification, 0);
        // The id is the number of formats so far, so the first column gets 1. The width is also
        // the minimum: the user can widen a column but not squeeze it below that.
        header.addColumn (column.name, (int) headerLookAndFeel->columnFormats.size(), column.width, column.width, -1,
                          flags);
        totalColumnWidth += column.width;
    }
    for (auto& column : columns)
        proportions.push_back ((float) column.width / (float) juce::jmax (1, totalColumnWidth));
    // Sorted by column 5 and now given 3 columns, the table drops the sorting. If the number still
    // exists it is kept, whatever that column now holds.
    if (sortColumnId > (int) columns.size())
        sortColumnId = -1;
    if (sortColumnId > 0)
        header.setSortColumnId (sortColumnId, ! sortDescending);    // the mark went with the old columns
    resized();
}

const std::vector<CGenericTable::ColumnFormat>& CGenericTable::getColumnFormats() const
{
    return headerLookAndFeel->columnFormats;
}

void CGenericTable::setHeaderColours (juce::Colour background, juce::Colour line)
{
    headerLookAndFeel->background = background;
    headerLookAndFeel->lineColour = line;
    listBox->getHeader().repaint();
}

void CGenericTable::setRowColours (juce::Colour background, juce::Colour line)
{
    setHeaderColours (background, line);
    // Colours set on the component itself win over the theme's. They must be in place before
    // lookAndFeelChanged, which reads the panel colour to hand it to the list.
    setColour (colours::panel, background);
    setColour (colours::tableRow, background);
    setColour (colours::tableLine, line);
    setColour (colours::tableSelectedRow, background.contrasting (0.2f));
    lookAndFeelChanged();
    repaint();
}

void CGenericTable::setFonts (const juce::Font& header, const juce::Font& cells)
{
    headerLookAndFeel->font = header;
    cellFont = cells;
    repaint();
}

void CGenericTable::setFirstColumnIndent (int indent)
{
    headerLookAndFeel->firstColumnIndent = indent;
    repaint();
}

void CGenericTable::setEmptyText (const juce::String& text)
{
    emptyState->setText (text);
}

// The caller decides; the number of rows is not looked at.
void CGenericTable::showEmptyState (bool shown)
{
    emptyState->setVisible (shown);
}

void CGenericTable::refresh (bool)
{
}

void CGenericTable::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
}

void CGenericTable::resized()
{
    listBox->setBounds (getLocalBounds());
    fitColumnsToWidth();
    emptyState->setBounds (getLocalBounds().withTrimmedBottom (listBox->getViewport()->getScrollBarThickness()));
}

void CGenericTable::fitColumnsToWidth()
{
    const auto available =
        getWidth() - listBox->getViewport()->getScrollBarThickness() - 2 * listBox->getOutlineThickness();
    // Never less than the columns' own widths together, so a narrow table scrolls instead of
    // squeezing them. Widths of 100 and 200 in 600 available pixels become 200 and 400. Rounding
    // down keeps the sum within the width, and the 0.001 saves a product like 199.9999 from losing
    // a pixel.
    const auto width = juce::jmax (totalColumnWidth, available);
    for (int i = 0; i < (int) proportions.size(); ++i)
        listBox->getHeader().setColumnWidth (
            i + 1, juce::roundToInt (std::floor ((float) width * proportions[(size_t) i] + 0.001f)));
}

// Null outside the data, so a row with fewer cells than columns leaves the rest blank. The pointer
// holds only until rows changes.
const CGenericTable::Cell* CGenericTable::findCell (int row, int columnIndex) const
{
    if (! juce::isPositiveAndBelow (row, (int) rows.size())
        || ! juce::isPositiveAndBelow (columnIndex, (int) rows[(size_t) row].size()))
        return nullptr;
    return &rows[(size_t) row][(size_t) columnIndex];
}

void CGenericTable::paintRowBackground (juce::Graphics& g, int, int width, int height, bool selected)
{
    g.fillAll (findColour (colours::tableRow));
    g.setColour (findColour (colours::tableLine));
    // In a row 30 high the line is at y = 29 and the selection below covers 0 to 28, so the line
    // stays visible.
    g.fillRect (0, height - 1, width - 1, 1);
    if (selected)
    {
        g.setColour (findColour (colours::tableSelectedRow));
        g.fillRect (0, 0, width, height - 1);
    }
}

void CGenericTable::paintCellText (juce::Graphics& g, int columnId, int width, int height, const juce::String& text,
                                   juce::Colour colour) const
{
    // With an indent of 17, the first column at a width of 120 has its text between 23 and 114:
    // withRight fixes the right edge, then 6 pixels go from each side.
    const auto [justification, indent] = headerLookAndFeel->getFormat (columnId);
    const auto left = headerLookAndFeel->getTextLeft (columnId);
    g.setColour (colour);
    g.setFont (cellFont);
    // As far from the edges as the title above.
    g.drawText (text, juce::Rectangle<int> (left, 0, width - indent, height).withRight (width).reduced (6, 0),
                justification, true);
}

void CGenericTable::paintCell (juce::Graphics& g, int row, int columnId, int width, int height, bool)
{
    if (const auto* cell = findCell (row, columnId - 1))
        paintCellText (g, columnId, width, height, cell->text, cell->colour);
}

// The key is the first cell's text, whichever column was clicked, and a row without cells is not
// reported. It goes out as a copy, since the callback may replace the rows.
void CGenericTable::cellClicked (int row, int, const juce::MouseEvent&)
{
    if (const auto* cell = findCell (row, 0); cell != nullptr && onCellClicked != nullptr)
        onCellClicked (juce::String (cell->text), row);
}

void CGenericTable::cellDoubleClicked (int row, int, const juce::MouseEvent&)
{
    if (const auto* cell = findCell (row, 0); cell != nullptr && onCellDoubleClicked != nullptr)
        onCellDoubleClicked (juce::String (cell->text), row);
}

// Only notes the order; the rows move when an override of refresh sorts them.
void CGenericTable::sortOrderChanged (int columnId, bool forwards)
{
    sortColumnId = columnId;
    sortDescending = ! forwards;
    refresh (true);
}
