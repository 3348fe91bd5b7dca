#include "pages/builder/catalogue/ConditionComponent.h"

#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/BuilderStyle.h"

ConditionComponent::ConditionComponent (CreateStrategyData& strategy) : data (strategy)
{
    addAndMakeVisible (loading);
    loading.startLoading();
    addChildComponent (failure);
}

ConRuleItemCom& ConditionComponent::addItem (const juce::String& title)
{
    items.push_back (std::make_unique<ConRuleItemCom> (data));
    auto& item = *items.back();
    item.setTitle (title);
    addAndMakeVisible (item);
    return item;
}

void ConditionComponent::buildItems()
{
    loading.stopLoading();
    loading.setVisible (false);
    items.clear();

    if (kind == factors)
        for (auto& group : data.getFactorCatalogue())
        {
            auto& item = addItem (group.key);
            item.setFactors (group.items);
            item.onFactorClicked = [this, key = group.key] (auto& factor) { data.addSelectedCondition (key, factor); };
        }
    else if (kind == buyPriorities)
        for (auto& group : data.getBuyPriorityCatalogue())
        {
            auto& item = addItem (group.key);
            item.setBuyPriorities (group.items);
            item.onBuyPriorityClicked = [this, key = group.key] (auto& priority) { data.setBuyPriority (key, priority); };
        }
    else if (! data.getSellRuleCatalogue().empty())
    {
        auto& item = addItem ({});
        item.setSellRules (data.getSellRuleCatalogue());
        item.onSellRuleClicked = [this] (auto& rule) { data.setSellRule (rule); };
    }
    failure.setVisible (items.empty());
    syncSelection();
}

template <class Entry> static std::vector<Entry> chosenOf (const std::vector<CatalogueGroup<Entry>>& groups, const juce::String& key)
{
    for (auto& group : groups)
        if (group.key == key)
            return group.items;
    return {};
}

void ConditionComponent::syncSelection()
{
    for (auto& item : items)
        if (kind == factors)
            item->markFactors (chosenOf (data.getSelectedGroups(), item->getGroupTitle()));
        else if (kind == buyPriorities)
            item->markBuyPriorities (chosenOf (data.getSelectedBuyPriorities(), item->getGroupTitle()));
        else
            item->markSellRules (data.getSelectedSellRules());
    resized();
}

int ConditionComponent::layoutForWidth (int newWidth)
{
    width = newWidth;
    resized();
    return contentHeight;
}

void ConditionComponent::resized()
{
    loading.setBounds (getLocalBounds());
    failure.setBounds (getLocalBounds());
    const int gap = items.size() > 1 ? 20 : 0;
    int y = 0;
    for (auto& item : items)
    {
        const int height = item->layoutForWidth (width);
        item->setBounds (0, y, width, height);
        y += height + gap;
    }
    if (std::exchange (contentHeight, y) != y && onHeightChanged)
        onHeightChanged();
}

void ConditionComponent::paint (juce::Graphics& g)
{
    g.fillAll (builder::page);
}
