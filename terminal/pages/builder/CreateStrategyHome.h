#pragma once

// The page on which a selection strategy is built: conditions, rules for buying and selling, a back-test, and saving it. A saved
// strategy is opened to be built on; it is saved as a new one. Message thread.

#include <memory>

#include "data/strategy/StrategyList.h"
#include "frame/BacktestView.h"
#include "frame/page/FormPage.h"
#include "pages/builder/chosen/FilterConComponent.h"
#include "pages/builder/rules/BuyRuleComponent.h"
#include "pages/builder/rules/SellRuleComponent.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/dialogs/emptyData_Component.h"

class CreateStrategyHome final : public FormPage
{
public:
    CreateStrategyHome (const juce::String& componentName, const juce::String& secondName, PageState);
    ~CreateStrategyHome() override;

    void setPageProperties (const juce::var& entry) override;
    juce::var getArchiveData() override;                        // the strategy as it is, for the way back
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    void resized() override;

private:
    void showSection();
    void switchSection (const juce::String& tab);
    void requestMissingCatalogues (const juce::String& tab);
    juce::String describe() const;
    void askForName();
    void save (const juce::String& name);
    void saveAnswered (bool isSaved);

    const std::shared_ptr<CreateStrategyData> data;             // before the panels that work on it
    FilterConComponent filter;
    BuyRuleComponent buyRules;
    SellRuleComponent sellRules;
    std::unique_ptr<BacktestView> backtest;
    juce::String strategyId;                                    // the saved strategy that is built on; empty: none
    Loading_Component loading { 0, StrategyList::answerLimit }; // in place of the panels, until that strategy is there
    Network_Error failure;
};
