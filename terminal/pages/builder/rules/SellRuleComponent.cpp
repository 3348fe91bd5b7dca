/*
 * Edits when to sell: days held, chosen signals and how they are joined, and the limits for profit
 * and loss. The member sellAll is the working copy; every edit changes it and goes through
 * commitSellAll() to the strategy data. The data's callback leads to applySellAll(), which takes
 * over the record and brings the widgets, the errors and the layout in line with it. Showing a
 * record therefore must not commit, or the two would call each other in turn.
 */
#include "pages/builder/rules/SellRuleComponent.h"

#include "pages/builder/rules/RuleFields.h"
#include "widgets/inputs/NumberText.h"

using juce::String;

static constexpr int joinGroup = 1000;

// addLabel() already runs in this list, so labels has to be declared before the label references
// that are filled from it.
SellRuleComponent::SellRuleComponent (CreateStrategyData& d)
    : data (d), sellAll (d.getSellRules()),
      titleLabel (addLabel (L"卖出设置", true)), holdDaysLabel (addLabel (L"持有天数", true)),
      signalLabel (addLabel (L"信号卖出(选填)", true)), stopProfitLossLabel (addLabel (L"止盈止损(选填)", true)),
      signalView (d), joinAll (joinGroup, true, String (L"且")), joinAny (joinGroup, false, String (L"或"))
{
    // The rows have to stand in the order of FieldId, since fields is filled by index here and
    // read by FieldId elsewhere.
    static const struct { String st_sellAll::* value; int longest, decimals, most; const wchar_t* error; } table[fieldCount] = {
        { &st_sellAll::holdingPeriod, 5, 0, 10000, L"请输入1到10000之间的数值" },
        { &st_sellAll::takeProfit,    7, 2, 10000, L"止盈收益率必须大于0" },
        { &st_sellAll::fallBack,      5, 2, 100,   L"止盈回落值必须大于0" },
        { &st_sellAll::stopLoss,      5, 2, 100,   L"止损收益率填写必须大于0" },
        { &st_sellAll::fallBackPoint, 5, 2, 100,   L"回落值必须大于0" } };

    titleLabel.setFont (makeYaHeiFont (24.0f, juce::Font::bold));
    holdDaysLabel.setFont (makeYaHeiFont (20.0f));
    daysUnit = &addLabel (L"天", false);

    for (size_t i = 0; i < fieldCount; ++i)
    {
        const auto& row = table[i];
        auto& field = fields[i];
        field.value = row.value;
        field.decimals = row.decimals;
        field.most = row.most;
        // The stored value goes in before the listener is added, so opening the page commits
        // nothing.
        builder::setField (field.editor, sellAll.*row.value, row.longest, 8);
        builder::setLabel (field.error, String (row.error), builder::warning, 16.0f);
        field.editor.addListener (this);
        addAndMakeVisible (field.editor);
        addChildComponent (field.error);
    }

    const auto text = [this] (const wchar_t* t) { return &addLabel (t, false); };
    const auto caption = [this] (const wchar_t* t) { return &addLabel (t, true); };
    const auto field = [this] (FieldId id) { return &fields[id].editor; };
    // Each row lists its parts from left to right. The second one has to be the text before the
    // first field, because resized() aligns the rows by it.
    rows = { { caption (L"止盈"), text (L"收益率>="), field (takeProfit), text (L"% 时,继续持有,直到最高收益回落"), field (takeProfitFallBack), text (L"% 卖出") },
             { caption (L"止损"), text (L"收益率<= -"), field (stopLoss), text (L"% 卖出") },
             { caption (L"回落"), text (L"高点回落"), field (fallBackPoint), text (L"% 卖出") } };

    for (auto* join : { &joinAll, &joinAny })
    {
        join->setFont (makeYaHeiFont (18.0f));
        join->setTextColour (builder::pageText);
        join->setItemsEnabled (false);
        join->setTextGap (10);
        join->addToParent (&joins);
        join->onSelected = [this, join]
        {
            // 1 stands for "且", where the signals are joined by and; 0 stands for "或".
            sellAll.sellSignalJoin = join == &joinAll ? 1 : 0;
            commitSellAll();
        };
    }

    addChildComponent (joins);
    signalView.setKind (ConditionComponent::sellRules);
    addAndMakeVisible (signalView);
    addAndMakeVisible (stopProfitLossSwitch);
    stopProfitLossSwitch.onToggled = [this] (bool isOn)
    {
        sellAll.stopProfitLossSales = isOn;
        commitSellAll();
    };

    data.onSellRulesLoaded = [this] { signalView.getConditionComponent().buildItems(); };
    data.onSelectedSellRulesChanged = [this]
    {
        // The chosen signals are kept by the data as well; they are copied into sellAll first, so
        // that the record sent carries the new choice.
        sellAll.sellSignals = data.getSelectedSellRules();
        commitSellAll();
    };
    data.onSellRulesChanged = [this] (const st_sellAll& rules) { applySellAll (rules); };
    // The first display skips the commit, as these values came from the data. The argument is
    // sellAll itself here, so the assignment inside is a self-assignment.
    applySellAll (sellAll);
}

juce::Label& SellRuleComponent::addLabel (const wchar_t* text, bool isTitle)
{
    // The label lives on the heap, so the reference returned stays valid while labels grows.
    auto* label = labels.add (new juce::Label);
    builder::setLabel (*label, String (text), isTitle ? juce::Colours::white : builder::pageSubText, 20.0f, isTitle ? juce::Font::bold : juce::Font::plain);
    addAndMakeVisible (label);
    return *label;
}

//==============================================================================
SellRuleComponent::Field& SellRuleComponent::fieldOf (juce::TextEditor& editor)
{
    // The editor has to belong to fields, as a miss isn't checked. This holds because the listener
    // is added to those editors alone.
    return *std::find_if (fields.begin(), fields.end(), [&] (auto& f) { return &f.editor == &editor; });
}

void SellRuleComponent::textEditorTextChanged (juce::TextEditor& editor)
{
    auto& field = fieldOf (editor);
    const auto typed = editor.getText();
    const double value = typed.getDoubleValue();
    // The percentages have to stay below 100, while 10000 itself is allowed for the other fields.
    const bool isTooMuch = field.most == 100 ? value >= field.most : value > field.most;
    // A percentage that is too large keeps its first two digits, so "100" becomes "10" and "250"
    // becomes "25". In the other fields 10001 becomes 10000.
    replaceTyped (editor, ! isTooMuch          ? cleanNumber (typed, field.decimals)
                          : field.most == 100  ? String (int (value)).substring (0, 2)
                                               : String (field.most));
    // Read after the correction, so the record holds what the field shows.
    sellAll.*field.value = numberIn (editor);
    commitSellAll();
}

void SellRuleComponent::commitSellAll()  { data.setSellRules (sellAll); }

void SellRuleComponent::applySellAll (const st_sellAll& rules)
{
    sellAll = rules;
    signalView.getConditionComponent().syncSelection();
    (sellAll.sellSignalJoin == 1 ? joinAll : joinAny).setToggleState (true, juce::dontSendNotification);
    stopProfitLossSwitch.setOn (sellAll.stopProfitLossSales);
    for (auto& field : fields)
        showNumber (field.editor, sellAll.*field.value);
    for (const auto& row : rows)
        for (auto* component : row)
            component->setVisible (sellAll.stopProfitLossSales);
    // The errors come before the layout, because resized() makes room for those that are visible.
    showErrors();
    resized();
}

void SellRuleComponent::showErrors()
{
    const double profit = sellAll.takeProfit.getDoubleValue(), fallBack = sellAll.fallBack.getDoubleValue();
    // The holding period is required in any case; the other values count just while the switch is
    // on.
    for (auto& field : fields)
        field.error.setVisible ((sellAll.*field.value).getDoubleValue() <= 0 && (sellAll.stopProfitLossSales || &field == &fields[holdDays]));

    // This field has a second rule, which replaces the result of the loop: the fall back must be
    // smaller than the profit. With a profit of 5, a fall back of 5 shows the second text, 0 shows
    // the first, and 3 shows none.
    auto& error = fields[takeProfitFallBack].error;
    error.setText (String (fallBack <= 0 ? L"止盈回落值必须大于0" : L"止盈回落值必须小于止盈收益率"), juce::dontSendNotification);
    error.setVisible (sellAll.stopProfitLossSales && (fallBack <= 0 || fallBack >= profit));
}

//==============================================================================
void SellRuleComponent::paint (juce::Graphics& g)  { g.fillAll (builder::page); }

void SellRuleComponent::resized()
{
    constexpr int left = 10, fieldHeight = 32, errorHeight = 18, gap = 5;
    const auto widthOf = [] (const juce::Label& label) { return textWidth (label.getFont(), label.getText()) + 10; };
    const auto place = [&] (juce::Label& label, int x, int y, int height)
    {
        label.setBounds (x, y, widthOf (label), height);
        return label.getBounds();
    };
    const auto placeError = [&] (Field& field) { return place (field.error, field.editor.getX(), field.editor.getBottom() + 4, errorHeight).getBottom(); };

    int y = place (titleLabel, left, 16, 26).getBottom() + 10;
    y = place (holdDaysLabel, left, y, 22).getBottom() + 10;
    auto& days = fields[holdDays];
    days.editor.setBounds (15, y, 160, fieldHeight);
    place (*daysUnit, days.editor.getRight() + gap, y, fieldHeight);
    // Room for this error is kept even while it is hidden, so the sections below don't move.
    y = placeError (days) + 10;

    const auto signals = place (signalLabel, left, y, 22);
    // How signals are joined matters from two signals on, so the choice is hidden before that.
    joins.setVisible (sellAll.sellSignals.size() > 1);
    joins.setBounds (signals.getRight() + 20, y, 120, 22);
    joinAll.setItemBounds ({ 0, 0, 50, 22 });
    joinAny.setItemBounds ({ 70, 0, 50, 22 });
    signalView.setBounds (15, signals.getBottom() + 10, getWidth() - 15, 80);

    const auto section = place (stopProfitLossLabel, left, signalView.getBottom(), 24);
    stopProfitLossSwitch.setBounds (section.getRight() + 20, section.getY() + 4, 32, 24);
    y = section.getBottom() + 10;
    constexpr size_t lead = 1;                                  // the text before the first field: one column, so that the fields stand below each other
    int leadWidth = 0;
    const auto widthIn = [&] (juce::Component* component)
    {
        auto* label = dynamic_cast<juce::Label*> (component);
        // Labels are as wide as their text; whatever isn't a label is a field and gets 120.
        return label != nullptr ? widthOf (*label) : 120;
    };
    for (const auto& row : rows)
        leadWidth = juce::jmax (leadWidth, widthIn (row[lead]));
    for (const auto& row : rows)
    {
        int x = left;
        for (auto* component : row)
        {
            // The lead text gets the widest lead of all rows, the rest their own width.
            component->setBounds (x, y, component == row[lead] ? leadWidth : widthIn (component), fieldHeight);
            x = component->getRight() + gap;
        }
        y += fieldHeight + 10;
        for (auto& field : fields)
            if (field.error.isVisible() && std::find (row.begin(), row.end(), &field.editor) != row.end())
                y = placeError (field) + 10;
    }
}
