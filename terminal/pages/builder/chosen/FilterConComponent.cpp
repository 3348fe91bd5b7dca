/*
 * Joins three views that work on the same CreateStrategyData. The views change or query the data,
 * and its callbacks, set here, bring the views up to date. Setting them replaces earlier handlers,
 * and they hold this component, so the data may call them only while it lives.
 */
#include "pages/builder/chosen/FilterConComponent.h"

#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/BuilderStyle.h"
#include "widgets/dialogs/QNBubble.h"

FilterConComponent::FilterConComponent (CreateStrategyData& data) : catalogue (data), selection (data), results (data)
{
    catalogue.setKind (ConditionComponent::factors);
    addAndMakeVisible (catalogue);
    addAndMakeVisible (selection);
    addAndMakeVisible (results);

    // Adding, removing and clearing all lead here, so the marks in the catalogue and the list of
    // chosen conditions change together.
    const auto choiceChanged = [this]
    {
        catalogue.getConditionComponent().syncSelection();
        selection.refresh();
    };
    data.onFactorsLoaded = [this] { catalogue.getConditionComponent().buildItems(); };
    data.onSelectionChanged = choiceChanged;
    data.onConditionsCleared = choiceChanged;
    data.onConditionLimitReached = [this] { QNBubble::showTipOver (this, L"最多可选20个条件"); };
    data.onAllResultsCheckedChanged = [this] { results.refreshChecks(); };
    data.onResultCheckToggled = [this] { results.repaintTable(); };
    data.onResultQueryStarted = [this] { results.queryStarted(); };
    data.onResultQueryFailed = [this] (auto& message) { results.queryFailed (message); };
    results.onDateChosen = [&data] (juce::int64 day)
    {
        if (! data.getSelectedGroups().empty())                 // the date also comes by itself, with the market's
            data.queryStockResult (day);
    };
}

// At 800 by 600 the catalogue ends at 400 and the selection starts at 402, with the upright line
// from paint() between them at 401. The results start at 336, below the level line at 320; a
// change here needs the same change there.
void FilterConComponent::resized()
{
    auto area = getLocalBounds();
    auto top = area.removeFromTop (getHeight() / 2);
    catalogue.setBounds (top.removeFromLeft (getWidth() / 2));
    selection.setBounds (top.withTrimmedLeft (2));
    results.setBounds (area.withTrimmedTop (36));
}

void FilterConComponent::paint (juce::Graphics& g)
{
    g.fillAll (builder::page);
    g.setColour (builder::line);
    const int y = getHeight() / 2 + 20;
    g.fillRect (catalogue.getRight() + 1, 0, 1, y);
    g.fillRect (0, y, getWidth(), 1);
}
