#include "widgets/table/CTableListBox.h"

CTableListBox::CTableListBox (Listener& l, bool initialToggleState)
    : listener (l)
{
    auto newHeader = std::make_unique<CTableHeaderComponentEx> (initialToggleState);
    header = newHeader.get();
    setHeader (std::move (newHeader));
    header->onImageItemClicked = [this] (auto& key) { listener.listHeaderImageClicked (key); };
    header->onHeaderDrag = [this] (auto& event) { listener.listHeaderDragged (event); };
    header->onToggleItemChanged = [this] (auto& type, bool state, auto& extra) { listener.listHeaderToggleChanged (type, state, extra); };
}

bool CTableListBox::keyPressed (const juce::KeyPress& key)
{
    return listener.listKeyPressed (key);
}

void CTableListBox::tableColumnsResized (juce::TableHeaderComponent* changed)
{
    juce::TableListBox::tableColumnsResized (changed);
    listener.listColumnsResized (changed);
}

void CTableListBox::tableColumnDraggingChanged (juce::TableHeaderComponent* dragged, int columnId)
{
    listener.listColumnDraggingChanged (dragged, columnId);
}
