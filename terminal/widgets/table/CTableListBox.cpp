#include "widgets/table/CTableListBox.h"

#include "widgets/table/CTableRow.h"

CTableListBox::CTableListBox (Listener& l, bool initialToggleState)
    : listener (l)
{
    auto newHeader = std::make_unique<CTableHeaderComponentEx> (initialToggleState);
    header = newHeader.get();
    setHeader (std::move (newHeader));
    header->onImageItemClicked = [this] (auto& key) { listener.listHeaderImageClicked (key); };
    header->onHeaderDrag = [this] (auto& event) { listener.listHeaderDragged (event); };
    header->onToggleItemChanged = [this] (auto& type, bool state, auto& extra)
    { listener.listHeaderToggleChanged (type, state, extra); };
}

// The rows go last, and a focused cell then asks the framework's list for its model: that is this list, half gone.
CTableListBox::~CTableListBox()
{
    juce::ListBox::setModel (nullptr);
}

bool CTableListBox::keyPressed (const juce::KeyPress& key)
{
    return listener.listKeyPressed (key);
}

juce::Component* CTableListBox::refreshComponentForRow (int row, bool selected, juce::Component* existing)
{
    auto* component = existing != nullptr ? static_cast<CTableRow*> (existing) : new CTableRow (*this);
    component->update (row, selected);
    return component;
}

juce::Component* CTableListBox::getCellComponent (int columnId, int row) const
{
    const auto* component = dynamic_cast<CTableRow*> (getComponentForRowNumber (row));
    return component != nullptr ? component->findCell (columnId) : nullptr;
}

void CTableListBox::setRowsOpaque (bool nowOpaque)
{
    if (std::exchange (rowsOpaque, nowOpaque) != nowOpaque)
        updateContent();
}

// Side by side: the framework draws an outline through a mask as large as the table.
void CTableListBox::paintOverChildren (juce::Graphics& g)
{
    auto inside = getLocalBounds();
    const int thickness = getOutlineThickness();
    g.setColour (findColour (outlineColourId));
    for (const auto& side : { inside.removeFromTop (thickness), inside.removeFromBottom (thickness), inside.removeFromLeft (thickness), inside.removeFromRight (thickness) })
        g.fillRect (side);
}

void CTableListBox::repaintRows()
{
    repaint();
    for (auto* row : getViewport()->getViewedComponent()->getChildren())
        for (auto* shown : row->getChildren())
            shown->repaint();
}

void CTableListBox::tableColumnsChanged (juce::TableHeaderComponent* changed)
{
    juce::TableListBox::tableColumnsChanged (changed);
    repaintRows();
}

void CTableListBox::tableColumnsResized (juce::TableHeaderComponent* changed)
{
    juce::TableListBox::tableColumnsResized (changed);
    repaintRows();
    listener.listColumnsResized (changed);
}

void CTableListBox::tableColumnDraggingChanged (juce::TableHeaderComponent* dragged, int columnId)
{
    listener.listColumnDraggingChanged (dragged, columnId);
}
