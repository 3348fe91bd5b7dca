/*
 * Arranges the catalogue of ranking figures, the chosen figure and the buying settings around one
 * shared CreateStrategyData. Its callbacks are set here once the three parts exist, and bring
 * changes in the data back to the views.
 */
#include "pages/builder/rules/BuyRuleComponent.h"

#include "pages/builder/BuilderStyle.h"

BuyRuleComponent::BuyRuleComponent (CreateStrategyData& data) : catalogue (data), selectArea (data), settings (data)
{
    catalogue.setKind (ConditionComponent::buyPriorities);
    for (auto* child : std::initializer_list<juce::Component*> { &catalogue, &selectArea, &settings })
        addAndMakeVisible (child);

    data.onBuyPrioritiesLoaded = [this] { catalogue.getConditionComponent().buildItems(); };
    data.onBuyPriorityChanged = [this] { showPriority(); };
    data.onBuyRulesChanged = [this] (const st_buyAll& rules)
    {
        showPriority();
        settings.showRules (rules);
    };
}

void BuyRuleComponent::showPriority()
{
    catalogue.getConditionComponent().syncSelection();
    selectArea.refresh();
}

void BuyRuleComponent::paint (juce::Graphics& g)  { g.fillAll (builder::line); }       // shows in the gaps

void BuyRuleComponent::resized()
{
    constexpr int gap = 2;
    auto area = getLocalBounds();
    // At 1000 by 500 the upper part is 275 high, with 650 for the catalogue and 348 for the select
    // area; the settings get a height of 223.
    auto top = area.removeFromTop (int (getHeight() * 0.55));
    settings.setBounds (area.withTrimmedTop (gap));
    catalogue.setBounds (top.removeFromLeft (int (getWidth() * 0.65)));
    selectArea.setBounds (top.withTrimmedLeft (gap));
}
