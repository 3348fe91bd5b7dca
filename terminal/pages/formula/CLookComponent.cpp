/*
 * Runs a text field with a button and, below it, either a list of matches or a message that
 * nothing was found. A changed text asks findMatches, sorts the names and shows the result; a
 * click on a row, Return or the button can lead to pick(), which clears the field and then tells
 * itemPicked. List and message are children of the owner, so attachTo() must run before they can
 * appear. Code that shows or hides them ends in openedOrClosed(), which keeps the field's handling
 * of Escape and Return in step.
 */
#include "pages/formula/CLookComponent.h"

#include "pages/formula/ScrollBarLooks.h"
#include "sys/gui/Presses.h"
#include "widgets/looks/Fonts.h"

static constexpr int fieldWidth = 145, longest = 16, rowHeight = 24, shownRows = 10;
static const juce::Colour blue (0xff1563a9), grey (169, 176, 196), rowInk (51, 51, 51);

void CLookComponent::CSearchSourceItemListboxContents::paintListBoxItem (int row, juce::Graphics& g, int w, int h, bool selected)
{
    // JUCE may ask for rows past the end of the list; they stay unpainted.
    if (! juce::isPositiveAndBelow (row, items.size()))
        return;
    g.fillAll (selected ? juce::Colour (0xffe5e5e5) : juce::Colours::white);
    const auto& text = items[row];
    // Splits the name around the first hit to colour it: "MACD" with the keyword "ac" gives at 1
    // and the parts "M", "AC" and "D". Without a hit the first two parts are empty and the last
    // one holds the whole name.
    const int at = keyword.isEmpty() ? -1 : text.indexOfIgnoreCase (keyword);
    const auto font = makeYaHeiFont (15.0f);
    juce::AttributedString line;
    line.append (text.substring (0, juce::jmax (0, at)), font, rowInk);
    line.append (at < 0 ? juce::String() : text.substring (at, at + keyword.length()), font, juce::Colour (0xff1f76c4));
    line.append (at < 0 ? text : text.substring (at + keyword.length()), font, rowInk);
    line.setJustification (juce::Justification::centredLeft);
    line.setWordWrap (juce::AttributedString::none);
    line.draw (g, juce::Rectangle<int> (3, 0, w - 3, h).toFloat());
}

//==============================================================================
CLookComponent::CLookComponent()
    : look (makeScrollBarLook()), button (L"查找", CFormulaDrawButton::ownColour, 50, height, blue), list ({}, &contents)
{
    field.setColour (juce::TextEditor::backgroundColourId, juce::Colours::white);
    field.setColour (juce::TextEditor::outlineColourId, grey);
    field.setColour (juce::TextEditor::focusedOutlineColourId, blue);
    field.setColour (juce::TextEditor::textColourId, rowInk);
    field.setFont (makeYaHeiFont (15.0f));
    field.setTextToShowWhenEmpty (L"请输入关键字", juce::Colour (0xffcccccc));
    field.setInputRestrictions (longest);
    field.setJustification (juce::Justification::centredLeft);
    field.setIndents (4, 0);
    field.setExplicitFocusOrder (1);                             // the dialog around it opens with the keys in it
    field.setListener (this);
    field.onTextChange = [this] { textChanged(); };
    button.onClick = [this] { find(); };
    button.setWantsKeyboardFocus (false);
    addAndMakeVisible (field);
    addAndMakeVisible (button);

    // The name refers to an element of contents.items, which pick() replaces by way of clear() and
    // textChanged(). The copy keeps it valid until itemPicked has run.
    contents.itemChosen = [this] (const juce::String& name) { pick (juce::String (name)); };
    list.setColour (juce::ListBox::backgroundColourId, juce::Colours::white);
    list.setColour (juce::ListBox::outlineColourId, blue);
    list.setOutlineThickness (1);
    list.setRowHeight (rowHeight);
    list.getViewport()->setScrollBarThickness (13);
    list.setLookAndFeel (look.get());
    list.setWantsKeyboardFocus (false);                          // the field keeps it: a click on a row is a choice

    message.setColour (juce::Label::backgroundColourId, juce::Colours::white);
    message.setColour (juce::Label::outlineColourId, rowInk);
    message.setColour (juce::Label::textColourId, rowInk);
    message.setFont (makeYaHeiFont (15.0f));
}

CLookComponent::~CLookComponent()
{
    // Cut first, so that the field cannot call back into a half destroyed object.
    field.setListener (nullptr);
    list.setLookAndFeel (nullptr);
}

void CLookComponent::attachTo (juce::Component& owner)
{
    owner.addAndMakeVisible (this);
    owner.addChildComponent (list);
    owner.addChildComponent (message);
}

void CLookComponent::clear()
{
    // Set without a notification, hence the direct call of textChanged(), which empties and hides
    // the list.
    field.setText ({}, false);
    textChanged();
}

void CLookComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
}

void CLookComponent::resized()
{
    field.setBounds (0, 0, fieldWidth, getHeight());
    button.setBounds (fieldWidth, 0, 50, getHeight());
}

juce::Rectangle<int> CLookComponent::below (int h) const
{
    // In the owner's coordinates, which fits because list and message share this component's
    // parent.
    return { getX(), getBottom(), fieldWidth, h };
}

//==============================================================================
void CLookComponent::textChanged()
{
    const auto text = field.getText();
    // An unchanged text must not open a list again that Escape has closed.
    if (text == lastText)
        return;
    lastText = text;
    contents.keyword = text;
    contents.items = findMatches ? findMatches (text) : juce::StringArray();
    // False sorts before true, so names that begin with the text come first, each half in
    // alphabetical order without regard to case: "ma" puts MA and MACD before EMA and SMA.
    const auto place = [&text] (const juce::String& name) { return std::pair (! name.startsWithIgnoreCase (text), name.toUpperCase()); };
    std::sort (contents.items.begin(), contents.items.end(), [&place] (const auto& a, const auto& b) { return place (a) < place (b); });
    list.updateContent();
    list.repaint();
    list.setVisible (! contents.items.isEmpty());
    message.setVisible (false);
    // An empty text without matches shows neither list nor message.
    if (contents.items.isEmpty())
    {
        if (text.isNotEmpty())
            showNotFound (text);
        return openedOrClosed();
    }
    // Three matches make it 74 high, ten or more 242; the extra 2 is the outline above and below.
    list.setBounds (below (juce::jmin (contents.items.size(), shownRows) * rowHeight + 2));
    // Return picks the selected row, so the best match is ready at once.
    list.selectRow (0);
    list.getViewport()->setViewPosition (0, 0);
    // False leaves the keyboard focus in the field, where typing goes on.
    list.toFront (false);
    openedOrClosed();
}

// Escape closes what hangs below the field, then the dialog.
void CLookComponent::openedOrClosed()
{
    field.setEscapeAndReturnKeysConsumed (list.isVisible() || message.isVisible());
}

void CLookComponent::showNotFound (const juce::String& text)
{
    // Five characters still fit on one line of 24; from six on the notice moves to a second line
    // and the height to 48.
    const bool isLong = text.length() > 5;                       // on one line the field's width would cut it
    message.setText ("\"" + text + "\"" + (isLong ? "\n" : "") + juce::String (L" 未找到匹配项"), juce::dontSendNotification);
    message.setBounds (below (isLong ? 48 : 24));
    message.setVisible (true);
    message.toFront (false);
    openedOrClosed();
}

// In an empty field Return is for the dialog.
bool CLookComponent::searchKeyPressed (const juce::KeyPress& key)
{
    // An open list has at least one row, so the modulo below never divides by zero. Both arrows
    // wrap: with three rows, down from 2 goes to 0 and up from 0 goes to 2.
    const int rows = contents.items.size(), row = list.getSelectedRow();
    const bool isOpen = list.isVisible();
    if (key == juce::KeyPress::escapeKey)
        searchFocusLost();
    else if (key == juce::KeyPress::downKey && isOpen)
        list.selectRow ((row + 1) % rows);
    else if (key == juce::KeyPress::upKey && isOpen)
        list.selectRow (row > 0 ? row - 1 : rows - 1);
    else if (key == juce::KeyPress::returnKey && isOpen)
        pick (juce::String (contents.items[row]));
    else if (key == juce::KeyPress::returnKey && ! field.isEmpty())
        find();
    else
        return false;
    return true;
}

void CLookComponent::searchFocusLost()
{
    // The text and lastText stay, so the list comes back only once the text changes.
    list.setVisible (false);
    message.setVisible (false);
    openedOrClosed();
}

void CLookComponent::find()
{
    const auto text = field.getText();
    if (text.isEmpty())
        return;
    // Only a whole name counts here, in upper or lower case: "macd" picks MACD, while a mere part
    // of a name ends in the message.
    for (const auto& name : findMatches ? findMatches (text) : juce::StringArray())
        if (name.equalsIgnoreCase (text))
            return pick (juce::String (name));
    list.setVisible (false);
    showNotFound (text);
}

void CLookComponent::pick (const juce::String& name)
{
    sys::gui::endPress();                                        // the next Return is for the dialog
    // Clears before the callback, so that itemPicked runs with the list closed and the field
    // empty.
    clear();
    if (itemPicked && name.isNotEmpty())
        itemPicked (name);
}
