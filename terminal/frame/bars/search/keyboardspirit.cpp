/*
 * Runs a search popup from keys that its host passes on together with the text of the box.
 * handleEditorKey decides whether a key searches, moves the selection, picks or closes. New rows,
 * from a search or the history, come back through contentsChanged, which refreshes the list and
 * its selection. Return and double click both pick through pickSelected, which records the item,
 * tells the listener and hides the popup.
 */
#include "frame/bars/search/keyboardspirit.h"

#include "data/quotes/SpiritRecordMgr.h"
#include "widgets/looks/Fonts.h"

namespace {

constexpr int titleHeight = 30, historyLabelHeight = 20;

// The list hides its popup when the user turns to something else.
struct spritListBox final : juce::ListBox
{
    using juce::ListBox::ListBox;

    void focusLost (FocusChangeType) override
    {
        // The popup is the list's parent. Focus that goes while the mouse is over the popup does
        // not close it, so its scroll bar and title can be clicked.
        if (auto* popup = getParentComponent();
            popup != nullptr && ! popup->getScreenBounds().contains (juce::Desktop::getMousePosition()))
            popup->setVisible (false);
    }
};

bool isPrintable (const juce::KeyPress& key)
{
    // Goes by key code alone. Space (32) is left out and takes the last branch of handleEditorKey.
    const auto code = key.getKeyCode();
    return (code >= 33 && code <= 126) || (code >= juce::KeyPress::numberPad0 && code <= juce::KeyPress::numberPad9);
}

}

// The list keeps a bare pointer to contents as its model. contents is declared before list in the
// class, so the list is destroyed first; keep that order.
keyboardspirit::keyboardspirit (int historyKind, bool categoryColumn, int mask, juce::Colour, juce::Colour,
                                bool clickable, int maxRows)
    : BaseComponent ("KEYBOARDSPIRIT", {}),
      contents (std::make_unique<SourceItemListboxContents> (categoryColumn, clickable, maxRows)),
      list (std::make_unique<spritListBox> ("stock list", contents.get())),
      helpText (L"1、支持输入代码、名称、简拼、功能快捷键关键字搜索\r\n2、支持搜索股票、指标、板块等"),
      kind (historyKind),
      searchMask (mask),
      clickableHistory (clickable)
{
    setMouseClickGrabsKeyboardFocus (false);
    contents->setListener (this);

    list->setRowHeight (24);
    list->getViewport()->setScrollBarThickness (8);
    list->setWantsKeyboardFocus (false);         // after a click the box goes on getting the keys
    // Mouse events over the rows go to child components of the list. Listening to the nested ones
    // brings them to mouseMove, mouseExit and mouseDoubleClick here.
    list->addMouseListener (this, true);
    addAndMakeVisible (*list);

    help.setMultiLine (true);
    help.setReadOnly (true);
    help.setScrollbarsShown (false);
    help.setMouseClickGrabsKeyboardFocus (false);
    help.setLineSpacing (1.5f);
    addChildComponent (help);

    historyLabel.setText (L"搜索记录：", juce::dontSendNotification);
    historyLabel.setMouseClickGrabsKeyboardFocus (false);
    addChildComponent (historyLabel);
    applyColours();

    // showHistory is virtual and would not reach an override from within this constructor, so the
    // call is posted. The pointer turns null if the popup is deleted before the message arrives.
    juce::MessageManager::callAsync ([popup = juce::Component::SafePointer<keyboardspirit> (this)]
    {
        if (popup != nullptr)
            popup->showHistory (SpiritRecordMgr::stocks);
    });
}

keyboardspirit::~keyboardspirit()
{
    contents->setListener (nullptr);
}

// Runs again on each change of look, because the scroll bar's colour is looked up here and then
// stored in the bar.
void keyboardspirit::applyColours()
{
    const juce::Colour text (0xffabaeb0);
    contents->setColour (SourceItemListboxContents::rowColour, juce::Colours::black);
    contents->setColour (SourceItemListboxContents::pickedRowColour, juce::Colour (0xff2a323d));
    contents->setColour (SourceItemListboxContents::textColour, text);
    contents->setColour (SourceItemListboxContents::pickedTextColour, juce::Colour (0xfff0f0f0));

    list->setColour (juce::ListBox::backgroundColourId, juce::Colours::black);
    list->getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, findColour (scrollBarColour));

    help.setColour (juce::TextEditor::backgroundColourId, juce::Colours::black);
    help.setColour (juce::TextEditor::textColourId, text);
    help.setColour (juce::TextEditor::highlightColourId, juce::Colours::black);
    help.setColour (juce::TextEditor::highlightedTextColourId, text);
    help.setColour (juce::TextEditor::outlineColourId, juce::Colours::transparentBlack);
    help.setFont (makeYaHeiFont (16));
    help.setText ({});                           // text that stands there already keeps its colour
    help.setText (helpText);
    historyLabel.setFont (makeYaHeiFont (16));
    historyLabel.setColour (juce::Label::textColourId, text);
}

void keyboardspirit::lookAndFeelChanged()
{
    applyColours();
}

void keyboardspirit::setTitleVisible (bool visible)
{
    titleVisible = visible;
    resized();
}

//==============================================================================
// keys

void keyboardspirit::appear()
{
    setVisible (true);
    // False leaves the keyboard focus where it is, so typing goes on in the search box.
    toFront (false);
}

// The text must already include the effect of the key. True means the popup used it; false lets
// the host go on with it, even though the popup may have searched and appeared.
bool keyboardspirit::handleEditorKey (const juce::KeyPress& key, juce::String text)
{
    using juce::KeyPress;
    // Stored before any branch, also for keys that are not used: the title strip draws it, shows()
    // compares with it and a pick reports it.
    lastText = text;
    repaint();
    if (key.getKeyCode() <= 0)
        return false;

    if (isPrintable (key))
    {
        appear();
        search (text);
        return true;
    }

    // These keys have a meaning of their own only while the popup is open. Return on a hidden
    // popup falls through to the end: with text in the box it searches, shows the popup and
    // answers false.
    if (isVisible())
    {
        if (key.isKeyCode (KeyPress::returnKey) || key.isKeyCode (KeyPress::escapeKey))
        {
            // With an empty box Return only closes the popup, even if a row of the history is
            // selected.
            if (key.isKeyCode (KeyPress::returnKey) && text.isNotEmpty())
                pickSelected (text);
            setVisible (false);
            return true;
        }
        if (key.isKeyCode (KeyPress::backspaceKey) || key.isKeyCode (KeyPress::deleteKey))
        {
            if (text.isEmpty())
                setVisible (false);
            else
                search (text);
            return true;
        }
        if (key.isKeyCode (KeyPress::upKey) || key.isKeyCode (KeyPress::downKey))
        {
            // Without a selection the row is -1, so Down leads to 0 and Up to -2, which is
            // ignored. The selection stops at both ends instead of wrapping, and the key still
            // counts as used.
            const auto row = list->getSelectedRow() + (key.isKeyCode (KeyPress::upKey) ? -1 : 1);
            if (row >= 0 && row < contents->getNumRows())
                list->selectRow (row);
            return true;
        }
    }

    if (text.isNotEmpty())
    {
        search (text);
        appear();
    }
    return false;
}

void keyboardspirit::returnKeyPressed()
{
    handleEditorKey (juce::KeyPress (juce::KeyPress::returnKey), {});
}

//==============================================================================
// rows

void keyboardspirit::search (const juce::String& text)
{
    // A visible label means the history was showing, perhaps with the hand cursor. This has to be
    // asked before the label is hidden.
    if (historyLabel.isVisible())
        contents->setRowCursor (juce::MouseCursor::NormalCursor);
    historyLabel.setVisible (false);
    help.setVisible (false);
    // Gives the label's strip back to the list before the new rows arrive.
    resized();
    contents->search (text, searchMask);
}

// The help text and the list exclude each other, and the history label goes with the list. The
// layout depends on the label, hence the resized().
void keyboardspirit::showHelp (bool show)
{
    help.setVisible (show);
    list->setVisible (! show);
    historyLabel.setVisible (! show);
    resized();
    repaint();
}

void keyboardspirit::showHistory (int typeMask)
{
    std::vector<v1::ObjInfo> records;
    SpiritRecordMgr::getInstance()->getRecords (records, typeMask, kind);
    // Without records the help text takes the place of the list and the rows in contents are not
    // replaced.
    showHelp (records.empty());
    if (! records.empty())
        contents->setHistoryItems (std::move (records));
}

void keyboardspirit::contentsChanged()
{
    // The list box must learn the new row count before a row is selected.
    list->updateContent();
    const auto rows = contents->getNumRows();
    // An empty list is hidden so that it does not cover the message paint() draws in its place.
    list->setVisible (rows > 0);
    if (rows > 0)
    {
        if (selectsFirstRow())
            list->selectRow (0);
        else
            list->deselectAllRows();
        list->setVerticalPosition (0);
    }
    list->repaint();
    repaint();
}

// The text matters only if no row is selected. A picked item is reported with lastText and a
// position from 1, so row 0 of 8 goes out as 1 and 8.
void keyboardspirit::pickSelected (const juce::String& text)
{
    const juce::Component::SafePointer<keyboardspirit> popup (this);
    const auto row = list->getSelectedRow();
    if (row >= 0)
    {
        // A copy, so it stays valid if the listener replaces the rows.
        const auto item = contents->getItem (row);
        SpiritRecordMgr::getInstance()->addRecord (item, kind);
        if (listener != nullptr)
            listener->spiritItemPicked (item, lastText, row + 1, contents->getNumRows());
    }
    else if (listener != nullptr)
        listener->spiritNothingPicked (text);

    if (popup != nullptr)                        // what was picked may have closed its host
        setVisible (false);
}

//==============================================================================
// mouse

void keyboardspirit::mouseDoubleClick (const juce::MouseEvent&)
{
    if (list->isVisible() && contents->getNumRows() > 0)
        pickSelected ({});
}

void keyboardspirit::hoverOver (int row)
{
    const auto before = contents->getHoverRow();
    // Only the row left and the row entered are repainted; -1 stands for no row and is skipped.
    if (contents->setHoverRow (row))
        for (int changed : { before, row })
            if (changed >= 0)
                list->repaintRow (changed);
}

void keyboardspirit::mouseMove (const juce::MouseEvent& event)
{
    // The event may come from the popup or from a row inside the list, so its position is
    // converted to the list's coordinates first.
    const auto at = event.getEventRelativeTo (list.get()).getPosition();
    hoverOver (list->getRowContainingPosition (at.x, at.y));
}

void keyboardspirit::mouseExit (const juce::MouseEvent&)
{
    hoverOver (-1);
}

//==============================================================================

void keyboardspirit::resized()
{
    // At height 300 with title and label the list starts at 50 and is 249 high; the edge pixels
    // are left for the frame.
    auto area = getLocalBounds();
    if (titleVisible)
        area.removeFromTop (titleHeight);
    if (historyLabel.isVisible())
        historyLabel.setBounds (area.removeFromTop (historyLabelHeight).withTrimmedLeft (5));
    area.removeFromBottom (1);
    list->setBounds (area.reduced (1, 0));
    help.setBounds (10, 80, getWidth() - 20, 80);
}

void keyboardspirit::paint (juce::Graphics& g)
{
    auto area = getLocalBounds();
    g.fillAll (juce::Colours::black);            // as dark as the list below
    g.setFont (makeYaHeiFont (16));

    if (titleVisible)
    {
        const auto title = area.removeFromTop (titleHeight);
        g.setColour (findColour (titleBackgroundColour));
        g.fillRect (title);
        g.setColour (findColour (titleTextColour));
        const juce::String name (L"键盘精灵");
        g.drawText (name, title.withTrimmedLeft (10), juce::Justification::centredLeft);
        // The box itself may be too low for it. A long text shows its end.
        const auto room = title.withTrimmedLeft (20 + textWidth (makeYaHeiFont (16), name)).withTrimmedRight (10);
        auto typed = lastText;
        // Drops characters from the front until the rest fits. One character is kept, however
        // narrow the room.
        while (typed.length() > 1 && textWidth (makeYaHeiFont (16), typed) > room.getWidth())
            typed = typed.substring (1);
        g.drawText (typed, room, juce::Justification::centredRight, false);
    }

    // The help text also stands over an empty list, so it must be ruled out before reporting that
    // nothing matched.
    if (contents->getNumRows() == 0 && ! help.isVisible())
    {
        auto message = area.removeFromTop (titleHeight);
        g.setColour (contents->findColour (SourceItemListboxContents::textColour));
        g.drawText (nothingFound (lastText), message.withTrimmedLeft (10), juce::Justification::centredLeft);
        g.setColour (juce::Colour (0xff999999));
        g.fillRect (message.removeFromBottom (1));
    }

    // Drawn last so that the title's fill does not cover the frame.
    g.setColour (findColour (frameColour));
    g.drawRect (getLocalBounds());
}
