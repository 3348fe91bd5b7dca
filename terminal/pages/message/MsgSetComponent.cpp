/*
 * Lets the user choose, for each kind of message, whether it is received, whether it pops up and
 * how long it stays. The table's cells are filled from options; a change in a cell is written back
 * there, and store() then passes on the whole set at once, so there is no button to confirm. If
 * storing fails, reload() takes up the held options again and refreshes the cells.
 */
#include "pages/message/MsgSetComponent.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/inputs/NumberText.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"
#include "widgets/table/CRecordCell.h"

using juce::Colour;

// In seconds. The shortest is 1; finish() turns anything below it into usualStay.
static constexpr int longestStay = 10;
static const juce::String usualStay ("5");

SelectIcon::SelectIcon()
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::cancelChecked, images);
    // Missing pictures become null images, so the three accesses below stay within the vector.
    images.resize (3);
    toggle = makeCToggleButton (images[0], images[1], images[2], {});
    // Reads row at the time of the click, since the cell may have been given another row by then.
    // The copy lives on even if the call replaces onChanged or deletes the cell.
    toggle->onClick = [this] { if (const auto tell = onChanged) tell (row, toggle->getToggleState()); };
    addAndMakeVisible (*toggle);
}

void SelectIcon::show (int newRow, bool on)
{
    row = newRow;
    // Silent: filling a cell is not a change by the user and must not store anything.
    toggle->setToggleState (on, juce::dontSendNotification);
}

void SelectIcon::resized()
{
    toggle->setBounds (getLocalBounds().withSizeKeepingCentre (16, getHeight()));
}

//==============================================================================

InputEditor::InputEditor()
{
    using Editor = juce::TextEditor;
    // The pair types are written out because the caret's colour id comes from another enum, and a
    // braced list needs one element type.
    for (const auto& [id, colour] : { std::pair<int, Colour> (Editor::outlineColourId, Colour (0xffdddddd)), std::pair<int, Colour> (Editor::backgroundColourId, juce::Colours::white),
                                      std::pair<int, Colour> (Editor::focusedOutlineColourId, Colour (palette::blue)), std::pair<int, Colour> (Editor::highlightColourId, Colour (0xff169dff)),
                                      std::pair<int, Colour> (Editor::highlightedTextColourId, Colour (0xffcccccc)), std::pair<int, Colour> (Editor::textColourId, Colour (0xff333333)),
                                      std::pair<int, Colour> (Editor::shadowColourId, juce::Colours::white), std::pair<int, Colour> (juce::CaretComponent::caretColourId, juce::Colours::black) })
        editor.setColour (id, colour);
    editor.setFont (makeYaHeiFont (20.0f));
    editor.setIndents (10, 3);
    takeNumbers (editor, 2);
    // Only the upper limit is applied while typing: 12 becomes 10 at once. An empty field or a 0
    // must be allowed until finish(), else nobody could delete the old number to type a new one.
    editor.onTextChange = [this] { if (editor.getText().getIntValue() > longestStay) replaceTyped (editor, juce::String (longestStay)); };
    editor.onReturnKey = [this] { finish(); };
    addAndMakeVisible (editor);
}

void InputEditor::show (int newRow, const juce::String& text)
{
    row = newRow;
    // A refresh of the table must not wipe out a number half typed: with "5" accepted and "7"
    // typed, another "5" changes nothing. A different value from the options does replace the
    // text.
    if (editor.hasKeyboardFocus (true) && text == accepted)
        return;                                                 // somebody is typing
    accepted = text;
    editor.setText (text, false);
}

// At once: when the dialog closes, the editor's own news of it comes too late.
void InputEditor::focusOfChildComponentChanged (FocusChangeType)
{
    // Counts the children too, so this acts only when the focus has left the cell altogether.
    if (! hasKeyboardFocus (true))
        finish();
}

// Puts the text in order and reports it if it is new. An empty field or "0" becomes "5", "07"
// becomes "7", and 10 is the most.
void InputEditor::finish()
{
    const int seconds = editor.getText().getIntValue();
    const auto text = seconds < 1 ? usualStay : juce::String (juce::jmin (longestStay, seconds));
    replaceTyped (editor, text);
    // Stored before the report, so the Return key and the loss of focus after it report a new
    // number only once.
    if (std::exchange (accepted, text) == text)
        return;
    if (const auto tell = onChanged)
        tell (row, text);
}

//==============================================================================

MsgSetComponent::MsgSetComponent() : restoreButton (juce::String (L"恢复默认"))
{
    table.setLookAndFeel (&headLookAndFeel);
    setUpMessageTable (table, 8);
    // A vertical bar appears when it is needed, a horizontal one never.
    table.getViewport()->setScrollBarsShown (true, false, true, false);
    const int flags = juce::TableHeaderComponent::visible | juce::TableHeaderComponent::resizable | juce::TableHeaderComponent::appearsOnColumnMenu;
    struct Entry { const wchar_t* name; Column id; int width; };
    // Smallest and largest width equal the width itself, so the columns keep their size despite
    // the resizable flag.
    for (const auto& one : { Entry { L"序号", number, 60 }, Entry { L"消息类型", type, 80 }, Entry { L"是否接收", receive, 70 }, Entry { L"弹框提示", popup, 70 }, Entry { L"停留时间(s)", seconds, 80 } })
        table.getHeader().addColumn (one.name, one.id, one.width, one.width, one.width, flags);
    addAndMakeVisible (table);

    restoreButton.setFont (makeYaHeiFont (18.0f));
    restoreButton.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn, colours::buttonOutline, colours::buttonOutlineOver })
        restoreButton.setColour (id, juce::Colours::white);
    for (const auto id : { colours::buttonText, colours::buttonTextOver, colours::buttonTextOn })
        restoreButton.setColour (id, Colour (palette::blue));
    restoreButton.onClick = [this] { restoreDefaults(); };
    addAndMakeVisible (restoreButton);
    // At the end, because it calls resized(), which measures the button's text in its final font.
    setSize (400, 270);
}

MsgSetComponent::~MsgSetComponent()
{
    // From here on the table can no longer call into this object while it is being destroyed.
    table.setModel (nullptr);
    table.setLookAndFeel (nullptr);
}

void MsgSetComponent::resized()
{
    // At 400 by 270 the table reaches from 20 to 213 and the button from 228 to 250.
    auto area = getLocalBounds().withTrimmedBottom (15).reduced (16, 20).withTrimmedBottom (22);
    restoreButton.setBounds (area.getX(), getHeight() - 42, textWidth (restoreButton.getFont(), restoreButton.getButtonText()) + 10, 22);
    table.setBounds (area);
    table.updateContent();
}

void MsgSetComponent::paintRowBackground (juce::Graphics& g, int row, int width, int height, bool)
{
    drawMessageRow (g, table.getHeader(), width, height);
    if (row != hoverRow)
        return;
    // Drawn over the grey line of drawMessageRow(), hence after it.
    g.setColour (Colour (0xff169dff));
    g.fillRect (0, height - 1, width, 1);
}

// The table hands its cells on from row to row: each is given all that it shows.
juce::Component* MsgSetComponent::refreshComponentForCell (int row, int column, bool, juce::Component* existing)
{
    const bool isPopupColumn = column == popup || column == seconds;
    // The row is checked before it is used as an index, as JUCE may ask for rows that no longer
    // exist. Kinds that may not come up have empty popup and seconds cells.
    if (! juce::isPositiveAndBelow (row, getNumRows()) || (isPopupColumn && ! mayComeUp (options[size_t (row)].id)))
    {
        // JUCE hands over the old cell with the call: it must be either returned or deleted.
        delete existing;
        return nullptr;
    }
    switch (column)
    {
        case receive: return updateTickCell (row, &MessageOption::receive, existing);
        case popup:   return updateTickCell (row, &MessageOption::popup, existing);
        case seconds: return updateSecondsCell (row, existing);
        default:      return updateTextCell (row, column, existing);
    }
}

// Returns the old cell if it is of the wanted type, else deletes it and makes a new one. A null
// pointer takes the second way too, where the delete does nothing. The table owns what is
// returned.
template <class Cell>
static Cell* reuse (juce::Component* existing)
{
    if (auto* cell = dynamic_cast<Cell*> (existing))
        return cell;
    delete existing;
    return new Cell;
}

juce::Component* MsgSetComponent::updateTextCell (int row, int column, juce::Component* existing)
{
    auto* cell = reuse<CRecordCell> (existing);
    cell->setFont (makeYaHeiFont (18.0f));
    cell->setText (juce::Justification::centred, 0, column == number ? juce::String (row + 1) : options[size_t (row)].typeName, 0);
    // Set anew at each refresh, so the captured row is always the one the cell now shows.
    cell->onMouse = [this, row] (auto&, CRecordCell::EMouseEvent event)
    {
        if (event != CRecordCell::entered && event != CRecordCell::left)
            return;
        // -1 matches no row, so paintRowBackground() then draws no blue line.
        hoverRow = event == CRecordCell::entered ? row : -1;
        table.repaintRow (row);
    };
    cell->repaint();
    return cell;
}

// The pointer to member lets one method serve both tick columns.
juce::Component* MsgSetComponent::updateTickCell (int row, bool MessageOption::* field, juce::Component* existing)
{
    auto* cell = reuse<SelectIcon> (existing);
    cell->show (row, options[size_t (row)].*field);
    // The cell passes its present row as place, so only the field needs to be captured.
    cell->onChanged = [this, field] (int place, bool on)
    {
        options[size_t (place)].*field = on;
        store();
    };
    return cell;
}

juce::Component* MsgSetComponent::updateSecondsCell (int row, juce::Component* existing)
{
    auto* cell = reuse<InputEditor> (existing);
    // May leave the text alone if somebody is typing in this cell.
    cell->show (row, options[size_t (row)].stayTime);
    cell->onChanged = [this] (int place, const juce::String& text)
    {
        options[size_t (place)].stayTime = text;
        store();
    };
    return cell;
}

void MsgSetComponent::restoreDefaults()
{
    // Covers kinds with empty popup cells as well. Everything is changed first and stored with one
    // call.
    for (auto& option : options)
    {
        option.receive = option.popup = true;
        option.stayTime = usualStay;
    }
    table.updateContent();
    store();
}

void MsgSetComponent::store()
{
    // The callback runs on failure. By then the dialog may be closed, so the tip is shown in any
    // case but the table is reloaded only if it still exists.
    setMessageOptions (options, [alive = SafePointer<MsgSetComponent> (this)]
    {
        QNBubble::showTip (L"修改失败，请稍后重试", QNBubble::bad);
        if (alive != nullptr)
            alive->reload();
    });
}

void MsgSetComponent::reload()
{
    options = getMessageOptions();
    table.updateContent();
}

void showMessageSettingsDialog()
{
    // Declared before the dialog, which holds a pointer to it, and so destroyed after it. Both
    // live until runModal() returns.
    MsgSetComponent content;
    CQNCommonDialog dialog (L"消息设置", &content);
    dialog.centreWithSize (402, 302);
    dialog.runModal();
}
