#include "pages/builder/choice/ChildConditionArea.h"

#include "pages/builder/BuilderStyle.h"

static const juce::String holdings ("2194");                    // the condition whose options have figures, and these values

template <class Entry> static const Entry* findSame (const std::vector<Entry>& list, const Entry& entry)
{
    for (auto& e : list)
        if (isSameEntry (e, entry))
            return &e;
    return nullptr;
}

ChildConditionArea::ChildConditionArea (const std::vector<st_xgFactor>& options, bool several) : multiChoice (several)
{
    for (auto& option : options)
    {
        if (option.isCustomRange())
        {
            customRow = std::make_unique<CanCustomComponent> (option, builder::dialog);
            customRow->onChanged = [this] (bool valid) { rangeChanged (valid); };
            addAndMakeVisible (*customRow);
            continue;
        }
        auto& item = addItem (std::make_unique<SignalItemChildCon> (option));
        item.onClick = [this, &item] { pressOption (item); };
        item.onMarkClicked = [this, &item]
        {
            removeEntry (chosen, item.getFactor());
            openChild (item);
            tellChosen();
        };
    }
    addChildComponent (valueGroup);
    addChildComponent (valueRows);
    valueGroup.onValueChosen = [this] (auto& value) { chooseValue (value); };
    valueGroup.onRangeInvalid = [this] { removeOpenRange(); };
    valueRows.onChosenChanged = [this] { chooseValues (valueRows.getChosenRows()); };
}

ChildConditionArea::ChildConditionArea (const std::vector<st_sellRule>& rules) : multiChoice (false)
{
    for (auto& rule : rules)
    {
        auto& item = addItem (std::make_unique<SignalItemChildCon> (rule));
        item.onClick = [this, rule] { pressRule (rule); };
        item.onMarkClicked = [this] { pressRule ({}); };
    }
}

SignalItemChildCon& ChildConditionArea::addItem (std::unique_ptr<SignalItemChildCon> item)
{
    addAndMakeVisible (*item);
    items.push_back (std::move (item));
    return *items.back();
}

void ChildConditionArea::tellChosen()
{
    showChoice();
    if (const auto changed = onChosenChanged)
        changed();
}

//==============================================================================
void ChildConditionArea::pressRule (const st_sellRule& rule)
{
    setChosenItem (rule);
    if (const auto changed = onChosenChanged)
        changed();
}

void ChildConditionArea::setChosenItem (const st_sellRule& rule)
{
    chosenRule = rule;
    for (auto& item : items)
    {
        const bool on = isSameEntry (item->getRule(), rule);
        item->setToggleState (on, juce::dontSendNotification);
        item->setShowMark (on);
    }
}

//==============================================================================
void ChildConditionArea::pressOption (SignalItemChildCon& item)
{
    const auto& option = item.getFactor();
    if (! option.children.empty())
        return openChild (item);

    if (! multiChoice)
    {
        chosen.clear();
        if (customRow != nullptr)
            customRow->resetRange();
    }
    putEntry (chosen, option);
    openChild (item);
    tellChosen();
}

ValuePanel& ChildConditionArea::panelOf (const SignalItemChildCon& item)
{
    if (item.getFactor().pid == holdings)
        return valueRows;
    return valueGroup;
}

void ChildConditionArea::openChild (SignalItemChildCon& item)
{
    const auto& option = item.getFactor();
    opened = &item;
    valueGroup.setValues (option.remarks, option.children);
    valueRows.setRows (option.children);
    auto& panel = panelOf (item);
    const bool hasContent = ! option.children.empty() || option.remarks.isNotEmpty();
    valueGroup.setVisible (hasContent && &panel == &valueGroup);
    valueRows.setVisible (hasContent && &panel == &valueRows);
    showChoice();
}

void ChildConditionArea::hidePanels()
{
    opened = nullptr;
    valueGroup.setVisible (false);
    valueRows.setVisible (false);
}

void ChildConditionArea::rangeChanged (bool valid)
{
    const auto range = customRow->getCondition();
    const bool wasChosen = findSame (chosen, range) != nullptr;
    if (! valid && ! wasChosen)                                 // only half of it has been typed
        return;
    if (! multiChoice)
        chosen.clear();
    if (valid)
        putEntry (chosen, range);
    else
        removeEntry (chosen, range);
    tellChosen();
}

// The chosen option of that id; chosen by this where it was not.
st_xgFactor& ChildConditionArea::chosenParentOf (const juce::String& id)
{
    for (auto& child : chosen)
        if (child.id == id)
            return child;
    st_xgFactor parent;
    for (auto& item : items)
        if (item->getFactor().id == id)
            parent = item->getFactor();
    parent.children.clear();
    return chosen.emplace_back (parent);
}

void ChildConditionArea::chooseValue (const st_xgFactor& value)
{
    chosenParentOf (value.pid).children = { value };
    tellChosen();
}

void ChildConditionArea::chooseValues (const std::vector<st_xgFactor>& rows)
{
    if (rows.empty())
        return;
    auto& parent = chosenParentOf (rows.front().pid);
    for (auto& row : rows)
        putEntry (parent.children, row);
    tellChosen();
}

void ChildConditionArea::removeOpenRange()
{
    const auto* current = opened != nullptr ? findSame (chosen, opened->getFactor()) : nullptr;
    if (current == nullptr || current->children.empty() || ! current->children.front().isCustomRange())
        return;
    removeEntry (chosen, opened->getFactor());
    tellChosen();
}

void ChildConditionArea::setChosenChildren (const std::vector<st_xgFactor>& list)
{
    chosen = list;
    for (auto& child : chosen)
        if (child.isCustomRange() && customRow != nullptr)
            customRow->setValues (child);
    showChoice();
}

void ChildConditionArea::removeChild (const st_xgFactor& child)
{
    if (child.isCustomRange() && customRow != nullptr)
        customRow->resetRange();
    removeEntry (chosen, child);
    hidePanels();
    showChoice();
}

// Brings the buttons and the open values in line with what is chosen.
void ChildConditionArea::showChoice()
{
    for (auto& item : items)
    {
        const bool on = findSame (chosen, item->getFactor()) != nullptr;
        item->setToggleState (on || (item.get() == opened && ! item->getFactor().children.empty()), juce::dontSendNotification);
        item->setShowMark (on);
    }
    if (opened != nullptr)
    {
        const auto* current = findSame (chosen, opened->getFactor());
        const auto values = current != nullptr ? current->children : std::vector<st_xgFactor>();
        valueGroup.setSelection (values.empty() ? st_xgFactor() : values.front());
        valueRows.setSelection (values);
    }
    resized();
}

//==============================================================================
int ChildConditionArea::layoutForWidth (int newWidth)
{
    width = newWidth;
    resized();
    return contentHeight;
}

void ChildConditionArea::resized()
{
    builder::Rows rows (0, width, 30);
    int bottom = 0, pushedDown = 0, openedRow = -1;
    for (auto& item : items)
    {
        auto box = rows.next (item->getWidthNeeded());
        if (openedRow >= 0 && box.getY() > openedRow)
            box.translate (0, pushedDown);
        item->setBounds (box);
        bottom = juce::jmax (bottom, box.getBottom());
        if (item.get() != opened)
            continue;
        openedRow = box.getY();
        if (auto& panel = panelOf (*item); panel.isVisible())
        {
            pushedDown = panel.layoutForWidth (width);
            panel.setBounds (0, box.getBottom(), width, pushedDown);
            panel.setArrowFrom (box);
            bottom = panel.getBottom();
        }
    }
    int height = items.empty() ? 0 : bottom + 10;
    if (customRow != nullptr)
    {
        customRow->setBounds (0, height, width, 30);
        height = customRow->getBottom();
    }
    if (std::exchange (contentHeight, height) != height && onHeightChanged)
        onHeightChanged();
}
