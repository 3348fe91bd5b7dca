/*
 * Shows the saved combinations in a table and lets the user apply, rename or delete them or give
 * them a digit. The owner sets isShown and then calls loadRows, which copies the list from
 * CustomFormulaMgr and finds the row now on the chart. Rename, delete and shortcut changes edit a
 * copy of rows and hand it to store, which saves it and loads the list again, so the table follows
 * what the manager holds. Applying a row saves nothing and just tells the owner. The shortcut
 * column holds a live CellComboBox per row, which reports its choice back to setShortcut.
 */
#include "pages/kchart/dialogs/CKFormulaSave.h"

#include "pages/kchart/dialogs/CNewKFormulaSave.h"
#include "sys/gui/Presses.h"
#include "widgets/buttons/KeyFocus.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

// chosen has an alpha of 0x33, 51 of 255 or 20 %, so the stripe of a selected row still shows
// through.
static const juce::Colour stripe (0xffededed), chosen (0x33169dff);
// Item id for "no digit", one past the ids 1 to 9 that stand for themselves. It can't be 0, which
// a juce::ComboBox keeps for "nothing selected".
static constexpr int noShortcut = 10;

struct CKFormulaSave::CHeaderLookAndFeel : LookAndFeelBase
{
    void drawTableHeaderBackground (juce::Graphics& g, juce::TableHeaderComponent&) override    { g.fillAll (stripe); }

    void drawTableHeaderColumn (juce::Graphics& g, juce::TableHeaderComponent& header, const juce::String& name, int id,
                                int width, int height, bool, bool, int) override
    {
        g.setColour (header.findColour (juce::TableHeaderComponent::textColourId));
        g.setFont (makeYaHeiFont (18.0f));
        // The 6 pixels match those in paintCell, so that title and names line up. The comparison
        // relies on the order of the Column enum: usedColumn and shortcutColumn come last and are
        // centred.
        g.drawText (name, juce::Rectangle<int> (width, height).withTrimmedLeft (id == nameColumn ? 6 : 0),
                    id >= usedColumn ? juce::Justification::centred : juce::Justification::centredLeft);
    }
};

CKFormulaSave::CKFormulaSave() : headerLook (std::make_unique<CHeaderLookAndFeel>())
{
    // The widths add up to 725, which is the dialog's 745 less the margin of 10 on both sides;
    // change them together with setSize and resized.
    static constexpr struct { int id, width; const wchar_t* title; } columns[] {
        { nameColumn, 130, L"组合名" }, { mainColumn, 100, L"主图指标" }, { belowColumn, 330, L"副图指标" }, { usedColumn, 70, L"当前使用" },
        { shortcutColumn, 95, L"快捷键" } };
    auto& header = table.getHeader();
    // The width is also passed as minimum and maximum, and the flags hold nothing but visible, so
    // the user can't resize, drag or sort the columns.
    for (const auto& column : columns)
        header.addColumn (column.title, column.id, column.width, column.width, column.width, juce::TableHeaderComponent::visible);
    header.setLookAndFeel (headerLook.get());
    header.setColour (juce::TableHeaderComponent::textColourId, juce::Colour (0xff999999));
    // The header's own menu would let the user hide columns.
    header.setPopupMenuActive (false);
    table.setHeaderHeight (30);
    table.setRowHeight (30);
    table.setColour (juce::ListBox::backgroundColourId, juce::Colours::white);
    addAndMakeVisible (table);
    CImageMgr::getInstance()->getImages (pictures::combinationFree, marks);

    for (auto* button : { &renameButton, &deleteButton })
    {
        button->setFont (makeYaHeiFont (16.0f));
        button->setMouseCursor (juce::MouseCursor::PointingHandCursor);
        addAndMakeVisible (button);
    }
    for (const auto& [id, colour] : { std::pair<int, juce::uint32> (colours::buttonBackground, 0xffcccccc), { colours::buttonBackgroundOver, 0xffcccccc },
                                      { colours::buttonText, 0xff333333 }, { colours::buttonTextOver, 0xff333333 } })
        deleteButton.setColour (id, juce::Colour (colour));
    renameButton.onClick = [this] { askForName(); };
    deleteButton.onClick = [this]
    {
        // deleteSelected returns false both without a selection and after a failed save, so the
        // selection is tested first and the message appears just for the save.
        sys::gui::endPress();
        if (table.getSelectedRow() >= 0 && ! deleteSelected())
            showErrorMessage (L"保存失败");
    };
    setTabOrder ({ &table, &renameButton });
    setSize (745, 440);
}

CKFormulaSave::~CKFormulaSave()
{
    table.getHeader().setLookAndFeel (nullptr);
}

// The first row that isShown accepts becomes used; without a callback or a match it stays -1.
// updateContent has to run before selectRow, since the table must know the new row count and drops
// a selection past the end. If row 2 of three is deleted, nothing is selected any more and row 0
// is taken; if row 1 is deleted, the row that moved up to 1 is selected.
void CKFormulaSave::loadRows()
{
    rows = CustomFormulaMgr::getInstance()->getCombinations();
    used = -1;
    for (int i = 0; i < int (rows.size()) && used < 0; ++i)
        if (isShown && isShown (rows[size_t (i)]))
            used = i;
    table.updateContent();
    if (! rows.empty() && table.getSelectedRow() < 0)
        table.selectRow (0);
    table.repaint();
}

// The old rows stay where the file could not be written.
bool CKFormulaSave::store (std::vector<FormulaCombination> changed)
{
    if (! CustomFormulaMgr::getInstance()->saveCombinations (changed))
        return false;
    // Loading again also finds used anew, because a deletion shifts the indexes: with used at 2,
    // deleting row 0 puts that combination at 1.
    loadRows();
    return true;
}

CKFormulaSave::Rename CKFormulaSave::renameSelected (const juce::String& name)
{
    const int row = table.getSelectedRow();
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return Rename::failed;
    // The selected row is compared too, so giving a combination the name it already has returns
    // nameExists. An empty name is not refused here; askForName keeps it out.
    if (std::any_of (rows.begin(), rows.end(), [&name] (const auto& one) { return one.name == name; }))
        return Rename::nameExists;
    auto changed = rows;
    changed[size_t (row)].name = name;
    return store (std::move (changed)) ? Rename::done : Rename::failed;
}

bool CKFormulaSave::deleteSelected()
{
    const int row = table.getSelectedRow();
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return false;
    auto changed = rows;
    changed.erase (changed.begin() + row);
    return store (std::move (changed));
}

// Doesn't check whether another row has the digit; CellComboBox disables the taken ones. Choosing
// the digit that is already stored ends here without a save.
void CKFormulaSave::setShortcut (int row, const juce::String& digit)
{
    if (! juce::isPositiveAndBelow (row, int (rows.size())) || rows[size_t (row)].shortcut == digit)
        return;
    auto changed = rows;
    changed[size_t (row)].shortcut = digit;
    // The combo box already displays the new choice at this point. After a failed save
    // updateContent leads through refreshComponentForCell to CellComboBox::show, which selects the
    // stored digit.
    if (! store (std::move (changed)))
    {
        table.updateContent();                                  // the old one is chosen again
        showErrorMessage (L"保存失败");
    }
}

void CKFormulaSave::apply (int row)
{
    // A click on the row in use does nothing, so the chart isn't told twice.
    if (row == used || ! juce::isPositiveAndBelow (row, int (rows.size())))
        return;
    used = row;
    table.repaint();
    if (onApplyCombination)
        onApplyCombination (rows[size_t (row)].mainFormulas, rows[size_t (row)].subFormulas);
}

void CKFormulaSave::askForName()
{
    const int row = table.getSelectedRow();
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return;
    CNewKFormulaSave panel (L"组合名称", rows[size_t (row)].name);
    // The handler refers to the local panel, so it must not be called after runModal has returned.
    // Both error cases leave the dialog open for another try.
    panel.onSave = [this, &panel] (const juce::String& text)
    {
        // Blanks inside the name go too: "my set" becomes "myset".
        const auto name = text.removeCharacters (" \t\r\n");
        if (name.isEmpty())
            return;
        switch (renameSelected (name))
        {
            case Rename::done:       return endDialog (panel, 1);
            case Rename::nameExists: return panel.showError (L"已存在！");
            case Rename::failed:     return panel.showError (L"保存失败");
        }
    };
    CQNCommonDialog (juce::String (L"重命名"), &panel).runModal();
}

//======================================================================================================================
void CKFormulaSave::paintRowBackground (juce::Graphics& g, int row, int, int, bool selected)
{
    // The row is not checked, as JUCE may ask for rows past the end of the list and its parity is
    // enough here.
    g.fillAll (row % 2 == 0 ? juce::Colours::white : stripe);
    if (selected)
        g.fillAll (chosen);
}

void CKFormulaSave::paintCell (juce::Graphics& g, int row, int column, int width, int height, bool)
{
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return;
    const auto& one = rows[size_t (row)];
    const juce::Rectangle<int> cell (width, height);
    if (column == usedColumn)
    {
        // Image 2 marks the row in use and image 0 the others. Where too few images were loaded
        // the cell stays empty.
        if (const size_t mark = row == used ? 2 : 0; mark < marks.size())
            g.drawImageWithin (marks[mark], 0, 0, width, height, juce::RectanglePlacement::centred | juce::RectanglePlacement::onlyReduceInSize);
        return;
    }
    const auto text = column == nameColumn ? one.name : column == mainColumn ? one.mainFormulas.joinIntoString (", ")
                    : column == belowColumn ? one.subFormulas.joinIntoString (", ") : juce::String();
    g.setColour (juce::Colours::black);
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (text, cell.withTrimmedLeft (column == nameColumn ? 6 : 0), juce::Justification::centredLeft, true);
}

juce::Component* CKFormulaSave::refreshComponentForCell (int row, int column, bool, juce::Component* existing)
{
    // JUCE hands over existing and forgets it: it must be returned or deleted here. The cast below
    // holds because no other column gets a component.
    if (column != shortcutColumn)
    {
        delete existing;
        return nullptr;
    }
    auto* cell = existing != nullptr ? static_cast<CellComboBox*> (existing) : new CellComboBox;
    // The table reuses cell components for other rows, so the row number is bound again at each
    // refresh.
    cell->onShortcutChanged = [this, row] (const juce::String& digit) { setShortcut (row, digit); };
    cell->show (rows, row);
    return cell;
}

void CKFormulaSave::cellClicked (int row, int column, const juce::MouseEvent&)
{
    if (column == usedColumn)
        apply (row);
}

void CKFormulaSave::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (stripe);
    g.fillRect (10, 360, getWidth() - 20, 1);
}

void CKFormulaSave::resized()
{
    // With a height of 440 the table spans 20 to 340, the line in paint lies at 360 and the
    // buttons begin at 380.
    table.setBounds (getLocalBounds().reduced (10, 20).withTrimmedBottom (80));
    renameButton.setBounds (getWidth() - 90, table.getBottom() + 40, 80, 25);
    deleteButton.setBounds (renameButton.getBounds().translated (-90, 0));
}

//======================================================================================================================
CellComboBox::CellComboBox()
{
    setWantsKeyboardFocus (false);
    box.setLookAndFeel (&look);
    box.setJustificationType (juce::Justification::centred);
    box.setTextWhenNothingSelected (L"无");
    for (int i = 1; i < noShortcut; ++i)
        box.addItem ("Alt + " + juce::String (i), i);
    box.addItem (L"无", noShortcut);
    // Id 3 is reported as "3" and id 10 as an empty string, the form in which setShortcut takes
    // "none".
    box.onChange = [this]
    {
        const int id = box.getSelectedId();
        if (id > 0 && onShortcutChanged)
            onShortcutChanged (id == noShortcut ? juce::String() : juce::String (id));
    };
    addAndMakeVisible (box);
}

CellComboBox::~CellComboBox()                                   { box.setLookAndFeel (nullptr); }

void CellComboBox::show (const std::vector<FormulaCombination>& rows, int row)
{
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return;
    // The row's own digit is disabled as well, but setSelectedId can still show it. With "2" and
    // "5" stored, items 2 and 5 are disabled in all boxes, while "none" stays open.
    for (int i = 1; i < noShortcut; ++i)
        box.setItemEnabled (i, std::none_of (rows.begin(), rows.end(), [i] (const auto& one) { return one.shortcut.getTrailingIntValue() == i; }));
    // A string without digits at its end gives 0 and so selects noShortcut. The selection is
    // silent, or showing a row would report a change and save.
    const int own = rows[size_t (row)].shortcut.getTrailingIntValue();
    box.setSelectedId (own > 0 ? own : noShortcut, juce::dontSendNotification);
}
