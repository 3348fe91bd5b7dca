/*
 * Lists the user's groups and reports which one is selected. reload() copies names and counts from
 * the store into rows, and the list box then has refreshComponentForRow() make or refill a Row for
 * a line. A press on a Row's texts selects it in the list, which leads to selectedRowsChanged(),
 * where selectedName is set and onSelection called. The icons and keys just pass on the wish to
 * rename or delete; nothing here changes the store, so the result shows after the next reload().
 */
#include "pages/mystock/BlockListCom.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static constexpr int iconWidth = 25, countWidth = 60;

// One group: its texts choose it, its icons act on it.
class BlockListCom::Row final : public juce::Component
{
public:
    explicit Row (BlockListCom& l) : owner (l)
    {
        for (auto* cell : { &name, &count })
        {
            cell->setFont (makeYaHeiFont (20.0f));
            // Reads `row` when the event comes, so a Row refilled for another group acts on that
            // one. Events other than a press, a double-click or entering clear the hover mark.
            cell->onMouse = [this] (const juce::MouseEvent&, CRecordCell::EMouseEvent event)
            {
                if (event == CRecordCell::pressed || event == CRecordCell::doubleClicked)
                    owner.list.selectRow (row);
                else
                    owner.hover (event == CRecordCell::entered ? row : -1);
            };
            addAndMakeVisible (cell);
        }
        ImageSetMgr::setButtonImages (&rename, pictures::change);
        ImageSetMgr::setButtonImages (&remove, pictures::deleteItem);
        rename.setTooltip (L"改名");
        remove.setTooltip (L"删除");
        rename.onClick = [this] { later (owner.onRename); };
        remove.onClick = [this] { later (owner.onDelete); };
        for (auto* button : { &rename, &remove })
        {
            // A click on an icon does not take the keyboard focus from the list, which handles
            // return and delete.
            button->setWantsKeyboardFocus (false);
            addChildComponent (button);
        }
    }

    void show (int newRow, const Group& group)
    {
        row = newRow;
        groupName = group.name;
        name.setText (juce::Justification::centredLeft, 10, group.name, 0);
        count.setText (juce::Justification::centredRight, 0, "(" + juce::String (group.stocks) + ")", 10);
        rename.setVisible (row > 0);             // the first group is always there
        remove.setVisible (row > 0);
    }

    void resized() override
    {
        auto area = getLocalBounds();
        // From the right: 25 for delete, 25 for rename, 60 for the count, so a width of 300 leaves
        // 190 for the name. The first group keeps the empty icon places, and the counts stay in
        // line.
        remove.setBounds (area.removeFromRight (iconWidth).withSizeKeepingCentre (15, 15));
        rename.setBounds (area.removeFromRight (iconWidth).withSizeKeepingCentre (15, 15));
        count.setBounds (area.removeFromRight (countWidth));
        name.setBounds (area);
    }

private:
    // The change rebuilds the list, and this row with it. The group is marked: the question speaks of the selected one.
    void later (std::function<void (const juce::String&)> act)
    {
        // Callback and name are copied and the list is held by a SafePointer, so the call does not
        // need this row and notices when the list is gone.
        juce::MessageManager::callAsync ([act, group = groupName, list = SafePointer<BlockListCom> (&owner)]
        {
            if (list == nullptr || ! act)
                return;
            list->select (group);
            act (group);
        });
    }

    BlockListCom& owner;
    int row = 0;
    juce::String groupName;
    CRecordCell name, count;
    juce::ImageButton rename, remove;
};

BlockListCom::BlockListCom()
{
    list.setRowHeight (32);
    list.setOutlineThickness (1);
    list.setColour (juce::ListBox::backgroundColourId, juce::Colours::white);
    list.setColour (juce::ListBox::outlineColourId, juce::Colour (0xffdddddd));
    list.getViewport()->setScrollBarThickness (8);
    list.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xffd8dfe6));
    addAndMakeVisible (list);
    reload ({});
}

void BlockListCom::reload (const juce::String& toSelect)
{
    rows.clear();
    for (auto& group : my_stock_interface_mgr::getInstance()->getGroups())
        rows.push_back ({ group.name, int (group.codes.size()) });
    list.updateContent();
    if (rows.empty())
        return;

    const auto found = std::find_if (rows.begin(), rows.end(), [&] (auto& group) { return group.name == toSelect; });
    const auto row = found == rows.end() ? 0 : int (found - rows.begin());
    // selectRow() reports nothing for a row that is already selected, so the report is made by
    // hand.
    if (list.getSelectedRow() == row)            // the same place, perhaps another group
        selectedRowsChanged (row);
    else
        list.selectRow (row);
    list.repaint();
}

void BlockListCom::select (const juce::String& group)
{
    const auto found = std::find_if (rows.begin(), rows.end(), [&] (auto& row) { return row.name == group; });
    if (found != rows.end())
        list.selectRow (int (found - rows.begin()));
}

void BlockListCom::selectedRowsChanged (int row)
{
    // The list box passes -1 when the selection is lost; selectedName then keeps its last value.
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return;
    const auto& name = rows[size_t (row)].name;
    // The new name is stored before the callback runs, which can thus read it through
    // getSelectedName().
    if (std::exchange (selectedName, name) != name && onSelection)
        onSelection();
}

void BlockListCom::hover (int row)
{
    const auto before = std::exchange (hovered, row);
    list.repaintRow (before);
    list.repaintRow (row);
}

void BlockListCom::paintListBoxItem (int row, juce::Graphics& g, int, int height, bool selected)
{
    g.fillAll (juce::Colours::white);
    if (! selected && row != hovered)
        return;
    // Hovering wins over selection. The lowest pixel stays white as a line between the rows.
    g.setColour (juce::Colour (row == hovered ? 0xffedf2f7 : 0xffdeefff));
    g.fillRect (g.getClipBounds().withBottom (height - 1));
}

juce::Component* BlockListCom::refreshComponentForRow (int row, bool, juce::Component* existing)
{
    // The list box hands over the old component, which has to be returned or deleted; the
    // unique_ptr deletes it where there is no such row any more.
    std::unique_ptr<juce::Component> old (existing);
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return nullptr;
    if (old == nullptr)
        old = std::make_unique<Row> (*this);
    static_cast<Row&> (*old).show (row, rows[size_t (row)]);
    return old.release();
}
