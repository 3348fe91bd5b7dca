#include "widgets/table/CTableRow.h"

#include "widgets/curve/KeptPicture.h"
#include "widgets/table/CTableListBox.h"

void CTableRow::update (int newRow, bool nowSelected)
{
    if (newRow != row || nowSelected != selected)
        repaint();
    row = newRow;
    selected = nowSelected;

    auto before = std::exchange (cells, {});
    auto* model = owner.getModel();
    const auto isFilled = model != nullptr && row < model->getNumRows();
    keepPicture (isFilled && owner.areRowsOpaque());
    if (! isFilled)
        return;
    auto& header = owner.getHeader();
    for (int i = 0, count = header.getNumColumns (true); i < count; ++i)
    {
        const auto id = header.getColumnIdOfIndex (i, true);
        std::unique_ptr<juce::Component> existing;
        for (auto& cell : before)
            if (cell.columnId == id)
                existing = std::move (cell.component);
        if (auto* component = model->refreshComponentForCell (row, id, selected, existing.release()))
        {
            cells.push_back ({ id, std::unique_ptr<juce::Component> (component) });
            addAndMakeVisible (component);
        }
    }
    resized();
}

void CTableRow::keepPicture (bool keep)
{
    if (keep == isOpaque())
        return;
    setOpaque (keep);
    setCachedComponentImage (keep ? new KeptPicture (*this) : nullptr);
}

juce::Component* CTableRow::findCell (int columnId) const
{
    for (auto& cell : cells)
        if (cell.columnId == columnId)
            return cell.component.get();
    return nullptr;
}

void CTableRow::resized()
{
    const auto& header = owner.getHeader();
    for (auto& cell : cells)
        cell.component->setBounds (
            header.getColumnPosition (header.getIndexOfColumnId (cell.columnId, true)).withHeight (getHeight()));
}

void CTableRow::paint (juce::Graphics& g)
{
    auto* model = owner.getModel();
    if (model == nullptr)
        return;
    model->paintRowBackground (g, row, getWidth(), getHeight(), selected);

    const auto& header = owner.getHeader();
    const auto clip = g.getClipBounds();
    juce::Rectangle<int> area (0, 0, 0, getHeight());
    for (int i = 0, count = header.getNumColumns (true); i < count && area.getRight() < clip.getRight(); ++i)
    {
        const auto id = header.getColumnIdOfIndex (i, true);
        area = { area.getRight(), 0, header.getColumnWidth (id), getHeight() };
        if (! g.clipRegionIntersects (area) || findCell (id) != nullptr)
            continue;
        const juce::Graphics::ScopedSaveState state (g);
        g.reduceClipRegion (area);
        g.setOrigin (area.getPosition());
        model->paintCell (g, row, id, area.getWidth(), area.getHeight(), selected);
    }
}

void CTableRow::tell (int clicked, const juce::MouseEvent& e)
{
    if (const auto id = owner.getHeader().getColumnIdAtX (e.x); id != 0 && clicked >= 0 && owner.getModel() != nullptr)
        owner.getModel()->cellClicked (clicked, id, e);
}

void CTableRow::click (const juce::MouseEvent& e, bool released)
{
    const juce::Component::SafePointer<CTableRow> alive (this);     // a listener may close the page
    const auto clicked = row;
    owner.selectRowsBasedOnModifierKeys (clicked, e.mods, released);
    if (alive != nullptr && ! e.mods.isPopupMenu())
        tell (clicked, e);
}

void CTableRow::mouseDown (const juce::MouseEvent& e)
{
    dragging = false;
    selectOnRelease = selected;
    if (isEnabled() && ! selected)
        click (e, false);
}

void CTableRow::mouseUp (const juce::MouseEvent& e)
{
    const bool isMenu = e.mods.isPopupMenu();
    if (isEnabled() && isMenu && contains (e.getPosition()))
        tell (owner.isRowSelected (row) ? row : owner.getSelectedRow(), e);         // a live list may have moved what was pressed
    else if (isEnabled() && ! isMenu && selectOnRelease && e.mouseWasClicked())
        click (e, true);
}

void CTableRow::mouseDrag (const juce::MouseEvent& e)
{
    if (! isEnabled() || dragging || e.mods.isPopupMenu() || owner.getModel() == nullptr || ! e.mouseWasDraggedSinceMouseDown())
        return;
    const auto rows = owner.getSelectedRows();
    const auto description = owner.getModel()->getDragSourceDescription (rows);
    auto* container = juce::DragAndDropContainer::findParentDragContainerFor (&owner);
    if (rows.isEmpty() || description.isVoid() || container == nullptr)
        return;
    dragging = true;
    int x = 0, y = 0;
    const auto image = owner.createSnapshotOfRows (rows, x, y);
    const auto offset = juce::Point<int> (x, y) - e.getEventRelativeTo (&owner).getPosition();
    container->startDragging (description, &owner, image, true, &offset, &e.source);
}

void CTableRow::mouseDoubleClick (const juce::MouseEvent& e)
{
    if (const auto id = owner.getHeader().getColumnIdAtX (e.x); id != 0 && owner.getModel() != nullptr)
        owner.getModel()->cellDoubleClicked (row, id, e);
}

juce::String CTableRow::getTooltip()
{
    const auto id = owner.getHeader().getColumnIdAtX (getMouseXYRelative().x);
    return id != 0 && owner.getModel() != nullptr ? owner.getModel()->getCellTooltip (row, id) : juce::String();
}
