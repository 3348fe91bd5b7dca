/*
 * Shows stocks with a tick each and works on the ticked ones. Buttons, clicks, space and return
 * change the ticks through setTicks(), which ends in showChange(), where table, buttons and window
 * title catch up with the rows. Removing takes the ticked codes out of the group at once and
 * leaves the panel open. Adding just ends the dialog with 1, and runModal() then hands the ticked
 * codes to its caller.
 */
#include "pages/mystock/BatchOperationPanel.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/GoodsInfo.h"
#include "pages/mystock/DialogButtons.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour ink (0xff333333);

BatchOperationPanel::BatchOperationPanel (const juce::StringArray& codes, const juce::Array<int>& ticked, const juce::String& group, bool canRemove)
    : groupName (group)
{
    // `ticked` holds positions in `codes`, so the rows have to keep the same order.
    for (int i = 0; i < codes.size(); ++i)
        rows.push_back ({ codes[i], juce::String::fromUTF8 (goodsInfoOf (codes[i].toStdString()).name.c_str()), ticked.contains (i) });

    // The texts stand in the order of Command, since a button's index is its command: the first
    // becomes remove (0), the second addToGroup (1). updateButtons() and resized() rely on that,
    // too.
    int command = 0;
    for (auto* text : { L"从板块中删除", L"加入板块", L"选中本屏", L"全选中", L"全不选", L"反 选" })
    {
        auto* button = buttons.add (new CHvButton (text));
        makeBlueButton (*button, 16.0f);
        button->onClick = [this, which = Command (command++)] { run (which); };
        addAndMakeVisible (button);
    }
    buttons[remove]->setVisible (canRemove);

    table.setModel (this);
    // paint() writes the headings itself; the hidden header still sets the column widths.
    table.setHeaderHeight (0);
    table.setColour (juce::ListBox::backgroundColourId, juce::Colours::white);
    table.getHeader().addColumn (L"代码", 1, 100);
    table.getHeader().addColumn (L"名称", 2, 120);
    table.getViewport()->setScrollBarThickness (13);
    table.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff9c9fa9));
    addAndMakeVisible (table);
    updateButtons();
    // Comes last, since it calls resized(), which places the table and the buttons.
    setSize (360, 370);
}

juce::StringArray BatchOperationPanel::runModal (const juce::StringArray& codes, const juce::Array<int>& ticked, const juce::String& groupName,
                                                 bool canRemove)
{
    BatchOperationPanel panel (codes, ticked, groupName, canRemove);
    // Any result but 1 gives an empty list, yet stocks already removed from the group stay
    // removed.
    return showComponentDialog (panel, panel.getTitle()) == 1 ? panel.getTickedCodes() : juce::StringArray();
}

juce::StringArray BatchOperationPanel::getTickedCodes() const
{
    juce::StringArray codes;
    for (auto& row : rows)
        if (row.ticked)
            codes.add (row.code);
    return codes;
}

juce::String BatchOperationPanel::getTitle() const
{
    return juce::String (L"代码批量操作[") + juce::String (getTickedCodes().size()) + "/" + juce::String (int (rows.size())) + "]";
}

void BatchOperationPanel::showChange()
{
    table.updateContent();
    table.repaint();
    updateButtons();
    if (auto* window = findParentComponentOfClass<juce::DocumentWindow>())
        window->setName (getTitle());
}

void BatchOperationPanel::updateButtons()
{
    for (auto command : { remove, addToGroup })
        buttons[command]->setEnabled (! getTickedCodes().isEmpty());
}

// The callback gets a row's index and its old tick; the display is refreshed once after the loop,
// not for each row.
void BatchOperationPanel::setTicks (std::function<bool (int, bool)> shouldBe)
{
    for (int i = 0; i < int (rows.size()); ++i)
        rows[size_t (i)].ticked = shouldBe (i, rows[size_t (i)].ticked);
    showChange();
}

void BatchOperationPanel::run (Command command)
{
    switch (command)
    {
        case remove:     return removeTicked();
        case addToGroup: return endDialog (*this, 1);
        case tickScreen:
        {
            // The table has no header, so y = 1 lies in the topmost visible row. The + 1 counts a
            // row that is cut off below: 320 high with rows of 22 gives 320 / 22 + 1 = 15. Rows
            // outside this range lose their ticks.
            const auto first = table.getRowContainingPosition (5, 1), shown = table.getHeight() / table.getRowHeight() + 1;
            return setTicks ([=] (int row, bool) { return row >= first && row < first + shown; });
        }
        case tickAll:    return setTicks ([] (int, bool) { return true; });
        case tickNone:   return setTicks ([] (int, bool) { return false; });
        case invert:     return setTicks ([] (int, bool ticked) { return ! ticked; });
    }
}

void BatchOperationPanel::removeTicked()
{
    const auto codes = getTickedCodes();
    // If the store does not report done, rows and ticks stay as they are.
    if (my_stock_interface_mgr::getInstance()->removeStocks ({ codes.begin(), codes.end() }, groupName, -1) != MyStockInterFaceBase::done)
        return;
    std::erase_if (rows, [] (auto& row) { return row.ticked; });
    showChange();
}

void BatchOperationPanel::toggle (int row)
{
    // A row that does not exist, such as -1 without a selection, matches none and changes no tick.
    setTicks ([row] (int i, bool ticked) { return i == row ? ! ticked : ticked; });
}

void BatchOperationPanel::cellClicked (int row, int, const juce::MouseEvent& event)
{
    if (event.getNumberOfClicks() == 1)          // a double-click ticks it, too
        toggle (row);
}

bool BatchOperationPanel::keyPressed (const juce::KeyPress& key)
{
    if (key != juce::KeyPress::spaceKey || ! table.hasKeyboardFocus (true))
        return false;
    toggle (table.getSelectedRow());
    return true;
}

void BatchOperationPanel::paintRowBackground (juce::Graphics& g, int, int, int, bool selected)
{
    g.fillAll (selected ? juce::Colour (0xffdeefff) : juce::Colours::white);
}

//==============================================================================
void BatchOperationPanel::paintCell (juce::Graphics& g, int row, int column, int width, int height, bool)
{
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return;
    const auto& shown = rows[size_t (row)];
    int x = 0;
    if (column == 1)
    {
        const auto box = juce::Rectangle<int> (5, (height - 15) / 2, 15, 15).toFloat();
        if (shown.ticked)
        {
            g.setColour (juce::Colour (0xff2289e7));
            g.fillRoundedRectangle (box, 3.0f);
            juce::Path tick;
            tick.startNewSubPath (box.getX() + 3.0f, box.getY() + 7.0f);
            tick.lineTo (box.getX() + 6.0f, box.getY() + 11.0f);
            tick.lineTo (box.getX() + 12.0f, box.getY() + 4.0f);
            g.setColour (juce::Colour (250, 250, 250));
            g.strokePath (tick, juce::PathStrokeType (1.5f));
        }
        else
        {
            g.setColour (juce::Colour (0xffa0a7b9));
            // Half a pixel in, so that the line, 1 wide, stays inside the box's 15 pixels.
            g.drawRoundedRectangle (box.reduced (0.5f), 3.0f, 1.0f);
        }
        x = 25;
    }
    g.setColour (ink);
    g.setFont (makeYaHeiFont (16.0f));
    // The first two characters of the code are not shown: "SH600000" would appear as "600000".
    g.drawText (column == 1 ? shown.code.substring (2) : shown.name, x, 0, width - x, height, juce::Justification::centredLeft, true);
}

void BatchOperationPanel::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (ink);
    g.setFont (makeYaHeiFont (16.0f));
    // The headings follow the cells: 5 for the table's left edge plus 25 for the tick box makes
    // 30, and 5 plus the first column's 100 makes 105.
    g.drawText (juce::String (L"代码"), 30, 0, 75, 30, juce::Justification::centredLeft);
    g.drawText (juce::String (L"名称"), 105, 0, 140, 30, juce::Justification::centredLeft);
    g.setColour (juce::Colours::grey);
    g.fillRect (table.getRight(), 0, 1, getHeight());
}

void BatchOperationPanel::resized()
{
    // One y for each command, in the order of Command; a new button needs an entry here.
    static constexpr int places[] = { 30, 70, 200, 240, 280, 320 };
    table.setBounds (5, 30, getWidth() - 125, getHeight() - 50);
    for (int i = 0; i < buttons.size(); ++i)
        buttons[i]->setBounds (getWidth() - 110, places[i], 100, 30);
}
