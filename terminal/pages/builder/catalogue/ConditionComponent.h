#pragma once

// The groups of one catalogue below each other, and what of them the strategy holds. Message thread.

#include <vector>

#include "pages/builder/catalogue/ConRuleItemCom.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/dialogs/emptyData_Component.h"

class ConditionComponent final : public juce::Component
{
public:
    enum Kind { factors, buyPriorities, sellRules };

    explicit ConditionComponent (CreateStrategyData&);

    std::function<void()> onHeightChanged;

    void setKind (int newKind)                                  { kind = newKind; }
    void buildItems();                                          // when the catalogue has come
    void syncSelection();                                       // when the user's choice has changed

    int layoutForWidth (int);
    void resized() override;
    void paint (juce::Graphics&) override;

private:
    ConRuleItemCom& addItem (const juce::String& title);

    CreateStrategyData& data;
    int kind = factors;
    Loading_Component loading;
    Network_Error failure;                                      // the catalogue came without anything in it
    std::vector<std::unique_ptr<ConRuleItemCom>> items;
    int width = 0, contentHeight = 0;
};
