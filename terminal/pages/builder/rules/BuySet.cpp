/*
 * Edits the buy time and three numeric limits of a strategy. The member rules is the working copy:
 * a typed number or a chosen time goes into it, and sendRules() passes the whole record to the
 * data. In the other direction showRules() takes over a record and fills the widgets from it. The
 * minute box is visible just when a time of day is set, and resized() reads that visibility to lay
 * out the row.
 */
#include "pages/builder/rules/BuySet.h"

#include "pages/builder/rules/RuleFields.h"
#include "widgets/inputs/NumberText.h"

using juce::String;

static const String atOpen { L"开盘买入" };

BuySet::BuySet (CreateStrategyData& d) : data (d)
{
    // Each row names its st_buyAll member by pointer, so one loop and one listener serve all three
    // fields. The rows match numbers by index, and their count has to stay equal to its size.
    static const struct { const wchar_t* caption; const wchar_t* unit; const wchar_t* hint; String st_buyAll::* value; const char* start; } table[] = {
        { L"单次最大买入", L"只", L"请输入1到100之间的数值", &st_buyAll::singleDayBuyLimit, "2" },
        { L"持仓上限",     L"只", L"请输入1到100之间的数值", &st_buyAll::holdingLimit,      "2" },
        { L"单股最大仓位", L"%",  L"仓位值必须大于0",         &st_buyAll::maximumPosition,   "10" } };

    builder::setLabel (title, String (L"买入设置"), builder::pageText, 26.0f, juce::Font::bold);
    builder::setLabel (timeCaption, String (L"买入时机"), builder::pageSubText, 22.0f);
    builder::setLabel (colon, ":", builder::pageSubText, 22.0f);
    for (auto* child : std::initializer_list<juce::Component*> { &title, &timeCaption, &hourBox })
        addAndMakeVisible (child);
    for (auto* child : std::initializer_list<juce::Component*> { &colon, &minuteBox, &popupHost })
        addChildComponent (child);

    for (auto* box : std::initializer_list<juce::ComboBox*> { &hourBox, &minuteBox })
        builder::setBox (*box);
    hourBox.setLookAndFeel (&hourLook);
    hourBox.setTextWhenNothingSelected (atOpen);
    hourBox.addItemList ({ "09", "10", "11", "13", "14" }, 1);
    hourBox.addListener (this);
    minuteBox.setLookAndFeel (&minuteLook);
    minuteBox.setTextWhenNothingSelected ("00");
    minuteBox.addListener (this);
    minuteLook.popupParent = [this] { return &popupHost; };
    // The host has to be visible, in front and placed under the box before the menu opens inside
    // it; it is hidden again on closing, so that it doesn't cover what lies below.
    minuteBox.onPopupOpening = [this]
    {
        popupHost.setVisible (true);
        popupHost.toFront (false);
        resized();
    };
    minuteBox.onPopupClosed = [this] { popupHost.setVisible (false); };

    // An empty buy time marks a strategy without buy rules yet: the defaults set below are then
    // sent to it. Otherwise they are replaced by the stored rules, and nothing is sent. This is
    // read before sendRules() fills in the time.
    const bool isNew = data.getBuyRules().buyTime.isEmpty();    // else the user comes back to it
    rules.buyTime = atOpen;
    for (size_t i = 0; i < numbers.size(); ++i)
    {
        auto& number = numbers[i];
        const auto& row = table[i];
        number.value = row.value;
        rules.*row.value = row.start;
        builder::setLabel (number.caption, String (row.caption), builder::pageSubText, 22.0f);
        builder::setLabel (number.unit, String (row.unit), builder::pageSubText, 22.0f);
        builder::setLabel (number.hint, String (row.hint), builder::warning, 16.0f);
        // The start text is set before the listener is added, so building the fields doesn't send
        // half-filled rules.
        builder::setField (number.field, row.start, 3, 4);
        number.field.addListener (this);
        for (auto* child : std::initializer_list<juce::Component*> { &number.caption, &number.unit, &number.field })
            addAndMakeVisible (child);
        addChildComponent (number.hint);
    }
    if (isNew)
        sendRules();
    else
        showRules (data.getBuyRules());
}

BuySet::~BuySet()
{
    hourBox.setLookAndFeel (nullptr);
    minuteBox.setLookAndFeel (nullptr);
}

void BuySet::sendRules()
{
    // The record carries the chosen priorities too. They are fetched anew each time, since the
    // copy in rules may be older than the selection and would overwrite it.
    rules.sortItems = data.getSelectedBuyPriorities();
    // The mark is "0" for buying at the open and "1" for a time of day such as "10:05".
    rules.buyTimeMark = rules.buyTime == atOpen ? "0" : "1";
    data.setBuyRules (rules);
}

void BuySet::textEditorTextChanged (juce::TextEditor& editor)
{
    for (auto& number : numbers)
        if (&number.field == &editor)
        {
            const int value = editor.getText().getIntValue();
            // Numbers above 100 are cut to it, so "250" becomes "100". The rule is then read from
            // the corrected field, not from what was typed.
            replaceTyped (editor, value > 100 ? String ("100") : cleanNumber (editor.getText(), 0));
            rules.*number.value = numberIn (editor);
        }
    sendRules();
}

void BuySet::comboBoxChanged (juce::ComboBox* box)
{
    if (box == &hourBox)
    {
        fillMinutes (hourBox.getText().getIntValue());
        // A new hour begins at its first trading minute: 9 gives "09:30", 13 gives "13:00". The
        // minute is chosen silently, so that the change of hour sends the rules once.
        minuteBox.setSelectedItemIndex (0, juce::dontSendNotification);
        showMinutes (true);
    }
    rules.buyTime = hourBox.getText() + ":" + minuteBox.getText();
    sendRules();
}

// The minutes of this hour in which there is trading.
void BuySet::fillMinutes (int hour)
{
    minuteBox.clear (juce::dontSendNotification);
    // Hour 9 offers 30 to 59, hour 11 offers 0 to 30, the others all 60 minutes. Ids count from 1
    // because a ComboBox keeps 0 for no selection: at hour 9, minute 45 has id 16.
    const int first = hour == 9 ? 30 : 0, last = hour == 11 ? 30 : 59;
    for (int minute = first; minute <= last; ++minute)
        minuteBox.addItem (String (minute).paddedLeft ('0', 2), minute - first + 1);
}

void BuySet::showMinutes (bool shown)
{
    colon.setVisible (shown);
    minuteBox.setVisible (shown);
    resized();
}

void BuySet::showRules (const st_buyAll& newRules)
{
    rules = newRules;
    for (auto& number : numbers)
    {
        showNumber (number.field, rules.*number.value);
        number.hint.setVisible (number.field.getText().getIntValue() <= 0);
    }
    showBuyTime (rules.buyTime);
}

void BuySet::showBuyTime (const String& time)
{
    const auto parts = juce::StringArray::fromTokens (time, ":", "");
    if (time == atOpen)
    {
        // Id 0 selects nothing, and the box then shows atOpen as its placeholder.
        hourBox.setSelectedId (0, juce::dontSendNotification);
        showMinutes (false);
    }
    else if (parts.size() == 2)
    {
        // The list is rebuilt before the minute is set, but just for another hour or an empty
        // list. A time that is neither atOpen nor two parts around ":" leaves the boxes as they
        // are.
        if (hourBox.getText() != parts[0] || minuteBox.getNumItems() == 0)
            fillMinutes (parts[0].getIntValue());
        hourBox.setText (parts[0], juce::dontSendNotification);
        minuteBox.setText (parts[1], juce::dontSendNotification);
        showMinutes (true);
    }
}

void BuySet::paint (juce::Graphics& g)  { g.fillAll (builder::page); }

// One row; where the window is too narrow for it, what does not fit goes on below.
void BuySet::resized()
{
    constexpr int lineHeight = 32, labelHeight = 24, left = 10;
    const bool isWide = getWidth() >= 1340;
    const int fieldWidth = isWide ? 160 : 100;
    const auto place = [] (juce::Label& label, int x, int y)
    {
        label.setBounds (x, y + (lineHeight - labelHeight) / 2, textWidth (label.getFont(), label.getText()) + 10, labelHeight);
        return label.getRight();
    };

    title.setBounds (left, 16, getWidth(), 28);
    int y = title.getBottom() + 20;
    int x = place (timeCaption, left, y) + 12;
    const bool isTimeOfDay = minuteBox.isVisible();
    hourBox.setBounds (x, y, isTimeOfDay ? 80 : isWide ? 240 : 160, lineHeight);
    x = hourBox.getRight();
    if (isTimeOfDay)
    {
        colon.setBounds (x + 3, y, 12, lineHeight);
        minuteBox.setBounds (x + 12, y, 80, lineHeight);
        x = minuteBox.getRight();
        const int below = minuteBox.getBottom();
        // The list gets at most 300, or what is left below the minute box: with 180 left it is 180
        // high and scrolls.
        popupHost.setBounds (minuteBox.getX(), below, 100, juce::jmin (300, getHeight() - below));
    }

    for (auto& number : numbers)
    {
        constexpr int unitWidth = 30;
        const int width = textWidth (number.caption.getFont(), number.caption.getText()) + 10 + 12 + fieldWidth + 5 + unitWidth;
        x += 20;
        // A caption, its field and its unit move to the next line together. That line leaves 18
        // for the hint plus gaps, whether or not the hint is visible, so the rows don't jump while
        // the user types.
        if (x + width > getWidth())
        {
            x = left;
            y += lineHeight + 4 + 18 + 10;
        }
        x = place (number.caption, x, y) + 12;
        number.field.setBounds (x, y, fieldWidth, lineHeight);
        number.hint.setBounds (x, number.field.getBottom() + 4, textWidth (number.hint.getFont(), number.hint.getText()) + 10, 18);
        x = place (number.unit, number.field.getRight() + 5, y);
    }
}
