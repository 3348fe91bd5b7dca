#include "widgets/table/CTableView.h"

#include <numeric>

#include "widgets/buttons/CHvButton.h"
#include "widgets/curve/PixelFill.h"
#include "widgets/looks/Fonts.h"
#include "widgets/table/CToggleCell.h"

static constexpr int barThickness = 14;
static constexpr int lineHeight = 25;
static constexpr int flashPeriod = 1000;

static const juce::String numberColumn = "XuHao", toggleColumn = "ToggleComponent", reportColumn = "YanBaoBiaoTi";

// Their cells open something else: pointing hand and another colour under the mouse.
static const juce::StringArray linkColumns { "LingZhangGu", "YanBaoBiaoTi", "HangYe", "ChiGuJiGou",
                                             "YanJiuYuan", "HuiCei", "ChanceRiskSignal", "SignalTip" };

using Header = juce::TableHeaderComponent;

CTableView::CTableView (Listener* l, std::shared_ptr<CTableModel> m, int mask)
    : listener (l), model (std::move (m)), columnFlagMask (mask)
{
    listBox = std::make_unique<CTableListBox> (static_cast<CTableListBox::Listener&> (*this), toggleAllState);
    listBox->setModel (this);
    listBox->setMultipleSelectionEnabled (true);
    lookAndFeelChanged();
    listBox->setColour (juce::ListBox::backgroundColourId, juce::Colours::transparentBlack);
    listBox->setOutlineThickness (1);
    listBox->setRowHeight (lineHeight);
    listBox->setHeaderHeight (lineHeight);
    listBox->getHeader().setPopupMenuActive (false);
    listBox->getViewport()->setScrollBarThickness (barThickness);
    for (auto* bar : { &listBox->getVerticalScrollBar(), &listBox->getHorizontalScrollBar() })
    {
        bar->setColour (juce::ScrollBar::backgroundColourId, juce::Colours::transparentBlack);
        bar->setColour (juce::ScrollBar::trackColourId, juce::Colour (0xff3d404a));
    }
    addAndMakeVisible (*listBox);

    columnScrollBar.setSingleStepSize (1.0);
    columnScrollBar.setColour (juce::ScrollBar::backgroundColourId, juce::Colours::transparentBlack);
    columnScrollBar.setColour (juce::ScrollBar::trackColourId, juce::Colour (0x6627292f));
    columnScrollBar.setAutoHide (false);
    columnScrollBar.addListener (this);
    addChildComponent (columnScrollBar);
    setFrozenColumnCount (frozenColumnCount);

    restoreButton = std::make_shared<CHvButton> (juce::String::fromUTF8 ("默"), CHvButton::horizontal);
    restoreButton->setFont (makeYaHeiFont (17.0f, juce::Font::bold));
    restoreButton->setColour (colours::buttonBackground, juce::Colours::transparentBlack);
    restoreButton->setColour (colours::buttonOutline, juce::Colour (0xff999999));
    restoreButton->setColour (colours::buttonText, juce::Colour (0xff999999));
    restoreButton->setColour (colours::buttonTextOn, juce::Colour (0xffff0000));
    restoreButton->setTooltip (juce::String::fromUTF8 ("恢复默认列表排序"));
    restoreButton->onClick = [this]
    {
        if (listener != nullptr)
            listener->tableRestoreDefaultClicked();
    };
    addChildComponent (*restoreButton);

    if (model != nullptr)
        model->onRowChanged = [this] (int row, auto& changed) { repaintCells (row, changed); };
    addMouseListener (this, true);
}

CTableView::~CTableView()
{
    removeMouseListener (this);
    if (model != nullptr)
        model->onRowChanged = nullptr;
    listener = nullptr;
    listBox.reset();
}

//==============================================================================
// Columns

int CTableView::setColumns (const std::vector<TableColumnInfo>& newColumns)
{
    if (model != nullptr)
    {
        model->clearRows();
        model->clearFlashColumns();
    }
    flashing.clear();
    const auto sameKeys = std::equal (columns.begin(), columns.end(), newColumns.begin(), newColumns.end(),
                                      [] (auto& a, auto& b) { return a.key == b.key; });
    if (! sameKeys)
        // another list begins at its first columns
        columnScrollBar.setCurrentRangeStart (0.0, juce::dontSendNotification);
    columns = newColumns;
    cellMakers.clear();
    for (auto& column : columns)
        cellMakers.push_back (findCellType (column.key));

    auto& header = getHeader();
    const auto number = findColumnIdByKey (numberColumn);
    const auto restorable = number > 0 && (columns[(size_t) number - 1].propertyFlags & Header::draggable) != 0;
    if (restorable)
        columnFlagMask |= Header::draggable;
    header.setColumnsDraggable ((columnFlagMask & Header::draggable) != 0);
    if (number > 0)
        restoreButton->setVisible (restorable);

    for (int i = 0; i < (int) columns.size(); ++i)
    {
        const auto& column = columns[(size_t) i];
        // Dragging a header moves columns; their widths follow the table.
        const auto flags = column.propertyFlags & columnFlagMask & ~Header::resizable;
        header.addColumn (restorable && i + 1 == number ? juce::String() : column.title, i + 1,
                          juce::jmax (1, column.width), column.minimumWidth, column.maximumWidth, flags, -1);
        if (column.flashOnChange && model != nullptr)
            model->addFlashColumn (i);
    }
    listBox->updateHeaderItems();
    return (int) columns.size();
}

void CTableView::resetColumns (const std::vector<TableColumnInfo>& newColumns)
{
    getHeader().removeAllColumns();
    setColumns (newColumns);
    resized();
    listBox->updateContent();
}

bool CTableView::getColumnInfo (int columnId, TableColumnInfo& out) const
{
    if (columnId < 1 || columnId > (int) columns.size())
        return false;
    out = columns[(size_t) columnId - 1];
    return true;
}

int CTableView::findColumnIdByKey (const juce::String& key) const
{
    const auto found = std::find_if (columns.begin(), columns.end(), [&] (auto& column) { return column.key == key; });
    return key.isEmpty() || found == columns.end() ? -1 : int (found - columns.begin()) + 1;
}

int CTableView::getColumnJustification (int columnIndex) const
{
    return juce::isPositiveAndBelow (columnIndex, (int) columns.size()) ? columns[(size_t) columnIndex].justification
                                                                       : juce::Justification::centredLeft;
}

bool CTableView::isColumnShown (int columnId) const
{
    return columnId >= 1 && columnId <= (int) columns.size()
        && (columns[(size_t) columnId - 1].propertyFlags & Header::visible) != 0;
}

void CTableView::setColumnShown (int columnId, bool shown, bool relayout)
{
    if (columnId < 1 || columnId > (int) columns.size())
        return;
    auto& flags = columns[(size_t) columnId - 1].propertyFlags;
    flags = shown ? flags | Header::visible : flags & ~Header::visible;
    getHeader().setColumnVisible (columnId, shown);
    if (relayout)
        resized();
}

void CTableView::setFrozenColumnCount (int count)
{
    frozenColumnCount = count;
    const auto ownBar = count >= 1;
    // Sideways scrolling of the list itself would carry the frozen columns away.
    listBox->getViewport()->setScrollBarsShown (true, ! ownBar);    // without bars the wheel scrolls what lies around the table
    columnScrollBar.setVisible (ownBar);
    if (! ownBar)
        scrollColumnsTo (0.0);
}

// A column narrower than it may be is drawn at its smallest width.
static int designWidth (const TableColumnInfo& column)
{
    const auto width = juce::jmax (column.width, column.minimumWidth);
    return column.maximumWidth > 0 ? juce::jmin (width, column.maximumWidth) : width;
}

int CTableView::getShownColumnsWidth() const
{
    int width = 0;
    for (auto& column : columns)
        if ((column.propertyFlags & Header::visible) != 0)
            width += designWidth (column);
    return width;
}

// What the bar beside the rows leaves to the columns.
int CTableView::getRoomForColumns() const
{
    return getWidth() - barThickness - 2 * listBox->getOutlineThickness();
}

void CTableView::fitColumnsToWidth()
{
    const auto shown = getShownColumnsWidth();
    if (shown == 0)
        return;
    const auto scale = shown > getWidth() ? 1.0 : getRoomForColumns() / (double) shown;     // for a few pixels nobody scrolls
    for (int i = 0; i < (int) columns.size(); ++i)
        getHeader().setColumnWidth (i + 1, (int) (scale * designWidth (columns[(size_t) i]) + 1.0e-9));
}

void CTableView::resized()
{
    if (frozenColumnCount < 1)
        listBox->setBounds (getLocalBounds());
    fitColumnsToWidth();
    updateHorizontalScrollBar();
    placeRestoreButton();
}

void CTableView::updateHorizontalScrollBar()
{
    if (frozenColumnCount < 1)
        return;
    auto& header = getHeader();
    auto area = getLocalBounds();
    columnScrollBar.setBounds (area.removeFromBottom (barThickness));

    // Columns that are off need no room; those scrolled out of sight do.
    std::vector<int> widths;
    for (int i = 0; i < header.getNumColumns (false); ++i)
    {
        const auto id = header.getColumnIdOfIndex (i, false);
        widths.push_back (isColumnShown (id) ? header.getColumnWidth (id) : 0);
    }
    int total = std::accumulate (widths.begin(), widths.end(), 0);

    auto start = columnScrollBar.getCurrentRangeStart();
    const auto room = getRoomForColumns();
    const auto needed = total > room;
    if (needed)
    {
        int steps = 1;
        for (int i = frozenColumnCount; i < int (widths.size()) && total > room; ++i)
            if (widths[size_t (i)] > 0)
            {
                total -= widths[size_t (i)];
                ++steps;
            }
        columnScrollBar.setRangeLimits (0.0, steps + 0.1, juce::sendNotificationAsync);
        start = columnScrollBar.getCurrentRangeStart();
    }
    else
    {
        start = 0.0;
    }
    columnScrollBar.setVisible (needed);
    listBox->setBounds (needed ? area : getLocalBounds());
    scrollColumnsTo (start);
}

// Whole columns go out of sight behind the frozen ones.
void CTableView::scrollColumnsTo (double start)
{
    auto& header = getHeader();
    const auto hidden = (int) std::floor (start + 0.5);
    std::vector<int> ids;
    for (int i = 0; i < header.getNumColumns (false); ++i)
        ids.push_back (header.getColumnIdOfIndex (i, false));
    int toHide = frozenColumnCount >= 1 ? hidden : 0;
    for (int i = 0; i < (int) ids.size(); ++i)
    {
        const auto shown = isColumnShown (ids[(size_t) i]);
        const auto behind = shown && i >= frozenColumnCount && toHide > 0;
        toHide -= behind ? 1 : 0;
        header.setColumnVisible (ids[(size_t) i], shown && ! behind);
    }
    header.updateItemVisibility();
}

void CTableView::scrollBarMoved (juce::ScrollBar* bar, double start)
{
    if (bar == &columnScrollBar)
        scrollColumnsTo (start);
    if (listener != nullptr)
        listener->tableScrollBarMoved (bar, start);
}

void CTableView::placeRestoreButton()
{
    static constexpr int size = 22;
    const auto cell = getHeader().getColumnPosition (0);
    restoreButton->setBounds (getLocalArea (&getHeader(), cell).withSizeKeepingCentre (size, size));
}

// Looked up once: a component's colour costs more than the cell it is for.
void CTableView::lookAndFeelChanged()
{
    look = { findColour (colours::tableRow), findColour (colours::tableLine), findColour (colours::tableSelectedRow),
             findColour (colours::tableRowOver), findColour (colours::tableHighlight) };
    const auto light = look.row.getPerceivedBrightness() > 0.5f;
    for (auto* bar : { &listBox->getVerticalScrollBar(), &listBox->getHorizontalScrollBar(), &columnScrollBar })
        bar->setColour (juce::ScrollBar::thumbColourId, juce::Colour (light ? 0xffcacaca : 0xff27292f));
    listBox->setColour (juce::ListBox::outlineColourId, findColour (colours::tableOutline));
    listBox->setRowsOpaque (look.row.isOpaque());
}

void CTableView::colourChanged()
{
    lookAndFeelChanged();
    listBox->repaintRows();
}

//==============================================================================
// Rows

int CTableView::getNumRows()
{
    return columns.empty() || model == nullptr ? 0 : model->getRowCount();
}

void CTableView::updateContent()
{
    listBox->updateContent();
}

void CTableView::selectRow (int row, bool dontScroll)
{
    listBox->selectRow (row, dontScroll, true);
}

void CTableView::setHeaderToggleState (bool state)
{
    listBox->setHeaderToggleState (state);
    toggleAllState = state;
    listBox->updateContent();
}

void CTableView::repaintRow (int row)
{
    if (row >= 0)
        if (auto* component = listBox->getComponentForRowNumber (row))
            component->repaint();
}

void CTableView::repaintCells (int row, const std::vector<int>& columnIndexes)
{
    auto* component = listBox->getComponentForRowNumber (row);
    if (component == nullptr)
        return;
    auto& header = getHeader();
    juce::Rectangle<int> area;                                      // neighbours are painted in one go
    for (const auto index : columnIndexes)
    {
        const auto id = index + 1;
        const auto shownIndex = header.getIndexOfColumnId (id, true);
        if (shownIndex < 0)
            continue;                                               // scrolled out of sight, or no column
        if (cellMakers[(size_t) index] != nullptr)
        {
            if (auto* cell = listBox->getCellComponent (id, row))
                refreshComponentForCell (row, id, listBox->isRowSelected (row), cell)->repaint();
            continue;
        }
        const auto place = header.getColumnPosition (shownIndex).withHeight (component->getHeight());
        if (place.getX() != area.getRight())
            component->repaint (std::exchange (area, {}));
        area = area.getUnion (place);
    }
    component->repaint (area);
}

void CTableView::paintRowBackground (juce::Graphics& g, int row, int width, int height, bool selected)
{
    if (row >= getNumRows())
        return;
    PixelFill pixels (g);
    pixels.all (look.row);
    pixels.fill ({ 0, height - 1, width - 1, 1 }, look.line);
    if (selected)
    {
        g.setColour (look.selected);
        g.fillRect (0, 0, width, height - 1);
    }
    if ((row == hoverRow && ! selected) || row == dropTargetRow)
    {
        g.setColour (look.over);
        g.fillRect (0, 0, width, height - 1);
    }
}

void CTableView::paintCell (juce::Graphics& g, int row, int columnId, int width, int height, bool selected)
{
    if (row >= getNumRows())
        return;
    if (! selected)
    {
        g.setColour (look.line);
        g.fillRect (width - 1, 0, 1, height);
    }

    const auto index = columnId - 1;
    const auto cell = model->getCell (row, index);
    if (cell == nullptr)
        return;

    if (cell->changed)
    {
        cell->changed = false;
        cell->flashOutline = cell->textColour;
        cell->flashFill = cell->textColour.withAlpha (0.1f);
        flashing.emplace (row, index);
        if (! isTimerRunning())
            startTimer (flashPeriod);
    }
    else if (flashing.count ({ row, index }) == 0)
    {
        cell->flashOutline = cell->flashFill = juce::Colour();
    }

    const auto hoveredAsLink = index == hoverColumn && row == hoverRow && isLinkColumn (index);
    cell->paint (g, 0, 0, width, height, getColumnJustification (index),
                 hoveredAsLink ? look.link : cell->textColour);
}

void CTableView::timerCallback()
{
    stopTimer();
    for (auto& [row, column] : std::exchange (flashing, {}))
        repaintCells (row, { column });
}

bool CTableView::isLinkColumn (int columnIndex) const
{
    return juce::isPositiveAndBelow (columnIndex, (int) columns.size())
           && linkColumns.contains (columns[(size_t) columnIndex].key);
}

juce::Component* CTableView::refreshComponentForCell (int row, int columnId, bool, juce::Component* existing)
{
    const auto index = columnId - 1;
    const auto* maker = juce::isPositiveAndBelow (index, (int) columns.size()) ? cellMakers[(size_t) index] : nullptr;
    if (maker == nullptr)
    {
        delete existing;
        return nullptr;
    }

    const auto& key = columns[(size_t) index].key;
    // The list keeps a component for one column only, so an existing one is of this column's type.
    auto* cell = dynamic_cast<BaseCellComponent*> (existing);
    if (cell == nullptr || cell->getComponentID() != key)
    {
        delete existing;
        cell = (*maker)().release();
        cell->setComponentID (key);
        cell->setWantsKeyboardFocus (false);
    }

    cell->onCellClicked = [this] (int r, int column) { clickCell (r, column, -1); };
    cell->onItemClicked = [this] (int r, int column, int item) { clickCell (r, column, item); };
    cell->onCellDoubleClicked = [this] (int r, int column)
    {
        if (listener != nullptr)
            listener->tableCellDoubleClicked (this, r, column + 1);
    };
    const auto data = model->getCell (row, index);
    cell->setCellData (data, row, index, cell->row != row || cell->cellData != data);    // a list that scrolls asks for each row again

    if (key == toggleColumn)
    {
        auto* toggle = static_cast<CToggleCell*> (cell);
        const auto record = model->findRow (row);
        const auto rowKey = record != nullptr ? record->key : std::string();
        toggle->setRowKey (rowKey);
        toggle->setToggleState (toggleAllState || (! rowKey.empty() && rowKey == toggledRowKey));
        toggle->setEnabled (true);
        toggle->onCellClicked = [this, toggle] (int, int) { switchToggle (toggle->getRowKey()); };
    }
    return cell;
}

void CTableView::clickCell (int row, int columnIndex, int item)
{
    const juce::Component::SafePointer<CTableView> alive (this);
    if (item < 0)
        selectRow (row, false);
    if (alive != nullptr && listener != nullptr)
        listener->tableCellClicked (this, row, columnIndex + 1, item);
}

void CTableView::switchToggle (const std::string& rowKey)
{
    if (! toggleAllState)
        toggledRowKey = rowKey;
    listBox->updateContent();
}

juce::String CTableView::getCellTooltip (int row, int columnId)
{
    const auto index = columnId - 1;
    if (! juce::isPositiveAndBelow (index, (int) columns.size()) || columns[(size_t) index].key != reportColumn)
        return {};
    const auto cell = model->getCell (row, index);
    const auto fits =
        cell == nullptr || textWidth (makeYaHeiFont (18.0f), cell->text) <= getHeader().getColumnWidth (columnId);
    return fits ? juce::String() : cell->text;
}

//==============================================================================
// Header

void CTableView::listColumnDraggingChanged (juce::TableHeaderComponent* header, int columnId)
{
    if (listener != nullptr)
        listener->tableColumnDragStateChanged (header, columnId);
}

void CTableView::listColumnsResized (juce::TableHeaderComponent*)
{
    updateHorizontalScrollBar();
    placeRestoreButton();
}

void CTableView::listHeaderImageClicked (const juce::String& key)
{
    if (listener != nullptr)
        listener->tableHeaderImageClicked (key);
}

void CTableView::listToggleAllChanged (bool state)
{
    if (state)
        toggledRowKey.clear();
    toggleAllState = state;
    listBox->updateContent();
}

void CTableView::listHeaderToggleChanged (const juce::String& type, bool state, const juce::String& extra)
{
    if (type == toggleColumn)
        listToggleAllChanged (state);
    if (listener != nullptr)
        listener->tableHeaderToggleChanged (type, state, extra);
}

void CTableView::listHeaderDragged (const juce::MouseEvent& e)
{
    if (listener != nullptr)
        listener->tableHeaderDragged (e);
}
