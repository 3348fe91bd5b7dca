#include "widgets/table/CTableView.h"

// Mouse, keys, and rows dragged onto rows.

// The list itself counts on into its header and below its end.
int CTableView::getRowAt (juce::Point<int> at) const
{
    return listBox->getViewport()->getBounds().contains (at) ? listBox->getRowContainingPosition (at.x, at.y) : -1;
}

void CTableView::mouseMove (const juce::MouseEvent& e)
{
    const auto inList = e.getEventRelativeTo (listBox.get()).getPosition();
    const auto inHeader = e.getEventRelativeTo (&getHeader()).getPosition();
    const auto row = getRowAt (inList);
    const auto columnId = getHeader().getColumnIdAtX (inHeader.x);

    const auto before = std::exchange (hoverColumn, row >= 0 ? columnId - 1 : -1);
    if (row != hoverRow)
    {
        repaintRow (hoverRow);
        hoverRow = row;
        repaintRow (hoverRow);
    }
    else if (before != hoverColumn)
    {
        repaintCells (hoverRow, { before, hoverColumn });           // a link changes its colour
    }
    // those have their own
    if (e.eventComponent != nullptr && dynamic_cast<juce::Button*> (e.eventComponent) == nullptr)
        e.eventComponent->setMouseCursor (row >= 0 && isLinkColumn (columnId - 1)
                                              ? juce::MouseCursor::PointingHandCursor
                                              : juce::MouseCursor::ParentCursor);
    if (listener != nullptr)
        listener->tableCellHovered (this, row, columnId,
                                    listBox->localAreaToGlobal (listBox->getCellPosition (columnId, row, true)));
}

void CTableView::mouseExit (const juce::MouseEvent&)
{
    if (isMouseOver (true))
        return;                                                     // only from one cell to the next
    repaintRow (hoverRow);
    hoverRow = hoverColumn = -1;
}

void CTableView::mouseWheelMove (const juce::MouseEvent& e, const juce::MouseWheelDetails& wheel)
{
    if (e.eventComponent != this)
        // it arrives here again once the list has not used it
        return;
    if (wheel.deltaX != 0.0f && columnScrollBar.isVisible())
        columnScrollBar.mouseWheelMove (e, wheel);
    else if (! listBox->getVerticalScrollBar().isVisible())
        juce::Component::mouseWheelMove (e, wheel);
}

void CTableView::cellClicked (int row, int columnId, const juce::MouseEvent& e)
{
    if (listener == nullptr)
        return;
    if (e.mods.isLeftButtonDown())
        listener->tableCellClicked (this, row, columnId, -1);
    else if (e.mods.isRightButtonDown())
        listener->tableCellRightClicked (this, row, columnId);
}

void CTableView::cellDoubleClicked (int row, int columnId, const juce::MouseEvent& e)
{
    if (listener != nullptr && e.mods.isLeftButtonDown())
        listener->tableCellDoubleClicked (this, row, columnId);
}

void CTableView::backgroundClicked (const juce::MouseEvent& e)
{
    if (listener != nullptr)
        listener->tableBackgroundClicked (e);
}

void CTableView::sortOrderChanged (int columnId, bool forwards)
{
    if (listener != nullptr)
        listener->tableSortOrderChanged (this, columnId, forwards);
}

void CTableView::selectedRowsChanged (int lastRow)
{
    if (listener != nullptr)
        listener->tableSelectionChanged (lastRow, this);
}

void CTableView::listWasScrolled()
{
    if (listener == nullptr)
        return;
    const auto first = juce::jmax (0, listBox->getRowContainingPosition (0, listBox->getHeaderHeight() + 1));
    auto end = juce::jmin (first + listBox->getNumRowsOnScreen() + 2, getNumRows());
    const auto last = listBox->getRowContainingPosition (0, listBox->getHeight() - 1);
    if (last != -1)
        end = last + 1;
    listener->tableVisibleRowsChanged (this, first, end);
}

bool CTableView::keyPressed (const juce::KeyPress& key)
{
    const auto selected = listBox->getSelectedRow();
    const auto lastRow = getNumRows() - 1;

    if (key == juce::KeyPress::returnKey)
    {
        if (selected >= 0 && listener == nullptr)
            return false;
        if (selected >= 0)
            listener->tableReturnKeyPressed (this, selected);
        return true;
    }
    if (key == juce::KeyPress::upKey && selected == 0)
    {
        selectRow (lastRow, false);
        return true;
    }
    if (key == juce::KeyPress::downKey && selected >= 0 && selected == lastRow)
    {
        selectRow (0, false);
        return true;
    }
    for (int moving : { juce::KeyPress::upKey, juce::KeyPress::downKey })
        if (key.isKeyCode (moving))
            return listBox->useKey (key);
    for (int end : { juce::KeyPress::homeKey, juce::KeyPress::endKey })
        if (key.isKeyCode (end) && listBox->useKey (key))
        {
            listBox->scrollToEnsureRowIsOnscreen (end == juce::KeyPress::homeKey ? 0 : lastRow);       // also when it was selected
            return true;
        }
    if (key == juce::KeyPress::leftKey || key == juce::KeyPress::rightKey)
    {
        columnScrollBar.moveScrollbarInSteps (key == juce::KeyPress::leftKey ? -1 : 1, juce::sendNotificationAsync);
        return true;
    }
    if (key == juce::KeyPress::pageUpKey || key == juce::KeyPress::pageDownKey)
    {
        listBox->getVerticalScrollBar().moveScrollbarInPages (key == juce::KeyPress::pageUpKey ? -1 : 1);
        return true;
    }
    return false;
}

//==============================================================================
// Rows dragged onto rows

juce::var CTableView::getDragSourceDescription (const juce::SparseSet<int>& dragged)
{
    if (! rowDragEnabled)
        return {};
    juce::StringArray numbers;
    for (int i = 0; i < dragged.size(); ++i)
        numbers.add (juce::String (dragged[i] + 1));
    return numbers.joinIntoString (",");
}

bool CTableView::isInterestedInDragSource (const SourceDetails&)
{
    return rowDragEnabled;
}

void CTableView::setDropTarget (int row)
{
    if (row == dropTargetRow)
        return;
    repaintRow (dropTargetRow);
    dropTargetRow = row;
    repaintRow (dropTargetRow);
}

void CTableView::itemDragMove (const SourceDetails& details)
{
    const auto at = listBox->getLocalPoint (this, details.localPosition);
    setDropTarget (getRowAt (at));
}

void CTableView::itemDragExit (const SourceDetails&)
{
    setDropTarget (-1);
}

void CTableView::itemDropped (const SourceDetails& details)
{
    const auto target = dropTargetRow;
    setDropTarget (-1);
    auto numbers = juce::StringArray::fromTokens (details.description.toString(), ",", {});
    numbers.removeEmptyStrings();
    if (numbers.isEmpty() || target < 0 || listener == nullptr)
        return;
    const juce::Component::SafePointer<CTableView> alive (this);
    listener->tableRowDropped (this, numbers[0].getIntValue() - 1, target);
    if (alive != nullptr)
        selectRow (target, false);
}
