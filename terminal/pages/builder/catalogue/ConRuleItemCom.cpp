/*
 * Shows one catalogue group as buttons and completes the entry behind a pressed one. The set
 * methods rebuild the buttons, and each click handler keeps its own copy of the entry. The choose
 * methods open a dialog where the entry has children, filled in from what the strategy holds, and
 * pass the result to the matching callback. The mark methods go the other way and show the
 * strategy's entries on the buttons. Only a click on the corner of a sell rule changes the
 * strategy directly.
 */
#include "pages/builder/catalogue/ConRuleItemCom.h"

#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/BuilderStyle.h"
#include "pages/builder/choice/BlockDialog.h"
#include "pages/builder/choice/ConditionCommonDialogView.h"

namespace {

// JUCE applies a radio group among the children of one parent, so lighting a priority puts out
// only others in this component.
constexpr int priorityRadioGroup = 200001;

// The entry as the strategy holds it, or nothing.
const st_xgFactor* findChosen (const CreateStrategyData& data, const juce::String& group, const st_xgFactor& factor)
{
    for (auto& chosen : data.getSelectedGroups())
        if (chosen.key == group)
            for (auto& item : chosen.items)
                if (isSameEntry (item, factor))
                    return &item;
    return nullptr;
}

juce::String dialogTitle (const st_xgFactor& factor)
{
    return factor.title + (factor.childHasMultipleChoices ? juce::String (L"(可多选)") : juce::String());
}

}

ConRuleItemCom::ConRuleItemCom (CreateStrategyData& strategy) : data (strategy)
{
    builder::setLabel (titleLabel, {}, builder::pageText, 22.0f);
    addAndMakeVisible (titleLabel);
}

void ConRuleItemCom::setTitle (const juce::String& text)
{
    title = text;
    titleLabel.setText (text, juce::dontSendNotification);
}

// The buttons are held by pointer, so the returned reference survives growth of the vector, until
// the next set method clears it.
SignelCom& ConRuleItemCom::addButton (const SignelCom::Entry& entry)
{
    buttons.push_back (std::make_unique<SignelCom> (entry));
    addAndMakeVisible (*buttons.back());
    return *buttons.back();
}

void ConRuleItemCom::setFactors (const std::vector<st_xgFactor>& factors)
{
    buttons.clear();
    // The entry is captured by value because the caller's list need not live until the click.
    // chooseFactor works on a further copy, so cutting down its children leaves the full entry for
    // the next click.
    for (auto& factor : factors)
        addButton (factor).onClick = [this, factor] { chooseFactor (factor); };
}

void ConRuleItemCom::setBuyPriorities (const std::vector<st_buyPri>& priorities)
{
    buttons.clear();
    for (auto& priority : priorities)
    {
        auto& button = addButton (priority);
        button.setRadioGroupId (priorityRadioGroup, juce::dontSendNotification);
        button.onClick = [this, priority]
        {
            if (onBuyPriorityClicked)
                onBuyPriorityClicked (priority);
        };
    }
}

void ConRuleItemCom::setSellRules (const std::vector<st_sellRule>& rules)
{
    buttons.clear();
    for (auto& rule : rules)
    {
        auto& button = addButton (rule);
        button.onClick = [this, rule] { chooseSellRule (rule); };
        button.onCornerClicked = [this] (const st_sellRule& removed) { data.removeSellRule (removed); };
    }
}

//==============================================================================
void ConRuleItemCom::chooseFactor (st_xgFactor factor)
{
    // An entry without children goes straight to the callback. With children, blockType 0 opens
    // the options and any other value the block picker; leaving either one ends here, and the
    // strategy hears nothing.
    if (factor.hasChild && ! (factor.blockType == 0 ? chooseOptions (factor) : chooseBlocks (factor)))
        return;
    if (onFactorClicked)
        onFactorClicked (factor);
}

// The page can close while a dialog is open: nothing of it is touched then.
bool ConRuleItemCom::chooseOptions (st_xgFactor& factor)
{
    const juce::Component::SafePointer<ConRuleItemCom> self (this);
    ConditionCommonDialogView view (factor);
    if (const auto* chosen = findChosen (data, title, factor))
    {
        view.getDialog().setSelectedFactors (chosen->children);
        // In defAndOr, 1 stands for "and"; any other value is shown as "or".
        view.setAndOr (chosen->defAndOr == 1);
    }
    // Only the result 1 accepts the dialog. The self check has to come before any member is
    // touched.
    if (runConditionDialog (dialogTitle (factor), view) != 1 || self == nullptr)
        return false;

    factor.children = view.getDialog().getSelectedFactors();
    if (factor.hasAndOrShow)
        factor.defAndOr = view.isAndChosen() ? 1 : 2;
    // Choosing no option at all still counts as a choice here, unlike in chooseBlocks.
    return true;
}

bool ConRuleItemCom::chooseBlocks (st_xgFactor& factor)
{
    const juce::Component::SafePointer<ConRuleItemCom> self (this);
    BlockDialog picker (factor.blockType, data);
    if (const auto* chosen = findChosen (data, title, factor))
    {
        juce::StringArray codes;
        // The strategy holds blocks by title while the picker works with sector codes, so each one
        // is looked up in the catalogue; an empty id means not found.
        for (auto& block : chosen->children)                    // a block that the catalogue has lost is left out
            if (const auto known = data.findFactor (title, factor.title, block.title); known.id.isNotEmpty())
                codes.add (known.sectorCode);
        picker.setSelection (codes);
        picker.setAndOr (chosen->defAndOr == 1);
    }
    if (BlockDialog::showModal (dialogTitle (factor), picker) != 1 || self == nullptr)
        return false;

    factor.children.clear();
    // Back from codes to full entries. A code without an entry is skipped.
    for (auto& code : picker.getSelectedCodes())
        if (const auto block = data.findBlockFactor (factor.blockType, code); block.id.isNotEmpty())
            factor.children.push_back (block);
    if (factor.hasAndOrShow)
        factor.defAndOr = picker.isAndChosen() ? 1 : 2;
    // Without any block the dialog counts as left, so the callback is not called.
    return ! factor.children.empty();
}

void ConRuleItemCom::chooseSellRule (st_sellRule rule)
{
    if (! rule.children.empty())                                // else there is nothing to ask
    {
        const juce::Component::SafePointer<ConRuleItemCom> self (this);
        ConditionCommonDialogView view (rule);
        // A sell rule is held with its one chosen child, so the first child is the earlier choice.
        for (auto& chosen : data.getSelectedSellRules())
            if (isSameEntry (chosen, rule) && ! chosen.children.empty())
                view.getDialog().setSellRuleChoice (chosen.children.front());
        if (runConditionDialog (rule.title, view) != 1 || self == nullptr)
            return;
        // The full list of children shrinks to the one chosen, in this copy only.
        rule.children = { view.getDialog().getSellRuleChoice() };
    }
    if (onSellRuleClicked)
        onSellRuleClicked (rule);
}

//==============================================================================
SignelCom* ConRuleItemCom::findButton (const juce::String& entryTitle) const
{
    for (auto& button : buttons)
        if (button->getTitle() == entryTitle)
            return button.get();
    return nullptr;
}

template <class Entry> void ConRuleItemCom::mark (const std::vector<Entry>& chosen)
{
    // All go out first, so entries that the strategy has dropped do not stay lit. Chosen entries
    // without a button here are passed over. No notification is sent, or marking would act like a
    // click.
    for (auto& button : buttons)
        button->setToggleState (false, juce::dontSendNotification);
    for (auto& entry : chosen)
        if (auto* button = findButton (entry.title))
            button->setToggleState (true, juce::dontSendNotification);
}

void ConRuleItemCom::markFactors (const std::vector<st_xgFactor>& chosen)       { mark (chosen); }
void ConRuleItemCom::markBuyPriorities (const std::vector<st_buyPri>& chosen)   { mark (chosen); }

void ConRuleItemCom::markSellRules (const std::vector<st_sellRule>& chosen)
{
    mark (chosen);
    // mark() only switches the buttons, so the chosen items of dropped rules are cleared
    // separately, before the current ones are set.
    for (auto& button : buttons)
        button->setChosenItem ({});
    for (auto& rule : chosen)
        if (auto* button = findButton (rule.title); button != nullptr && ! rule.children.empty())
            button->setChosenItem (rule.children.front());
}

//==============================================================================
int ConRuleItemCom::layoutForWidth (int newWidth)
{
    // resized() works with this width rather than the component's own, so the height can be learnt
    // before any bounds are set.
    width = newWidth;
    resized();
    return contentHeight;
}

void ConRuleItemCom::resized()
{
    const bool signals = title.isEmpty();
    titleLabel.setBounds (signals ? juce::Rectangle<int>() : juce::Rectangle<int> (textWidth (titleLabel.getFont(), title) + 10, 26));

    // With a title the rows start at 31 and are 24 high; without one they start at 5 and are 40
    // high. For a titled group of width 400 the limit is 360: of three buttons 150 wide, two stand
    // at 0 and 160, the third would reach 470 and moves to y = 65, which makes the content 89
    // high.
    builder::Rows rows (0, width - 40, signals ? 40 : 24, titleLabel.getBottom() + 5);
    for (auto& button : buttons)
    {
        button->setBounds (rows.next (button->getWidthNeeded()));
        contentHeight = button->getBottom();
    }
}

void ConRuleItemCom::paint (juce::Graphics& g)
{
    g.fillAll (builder::page);
}
