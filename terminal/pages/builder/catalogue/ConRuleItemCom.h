#pragma once

// One group of a catalogue: its title and its entries as buttons. A press asks for what the entry still needs, in a dialog,
// and hands the choice on. Owned by its list; message thread.

#include "pages/builder/catalogue/SignelCom.h"

class CreateStrategyData;

class ConRuleItemCom final : public juce::Component
{
public:
    explicit ConRuleItemCom (CreateStrategyData&);

    // The user's choice: the entry, its children cut down to the chosen ones.
    std::function<void (const st_xgFactor&)> onFactorClicked;
    std::function<void (const st_buyPri&)> onBuyPriorityClicked;
    std::function<void (const st_sellRule&)> onSellRuleClicked;

    void setTitle (const juce::String&);
    const juce::String& getGroupTitle() const                   { return title; }
    void setFactors (const std::vector<st_xgFactor>&);
    void setBuyPriorities (const std::vector<st_buyPri>&);
    void setSellRules (const std::vector<st_sellRule>&);

    // What of it the strategy holds.
    void markFactors (const std::vector<st_xgFactor>&);
    void markBuyPriorities (const std::vector<st_buyPri>&);
    void markSellRules (const std::vector<st_sellRule>&);

    int layoutForWidth (int);
    void resized() override;
    void paint (juce::Graphics&) override;

private:
    SignelCom& addButton (const SignelCom::Entry&);
    SignelCom* findButton (const juce::String& entryTitle) const;
    template <class Entry> void mark (const std::vector<Entry>&);

    void chooseFactor (st_xgFactor);
    bool chooseOptions (st_xgFactor&);                          // false: the user left it
    bool chooseBlocks (st_xgFactor&);
    void chooseSellRule (st_sellRule);

    CreateStrategyData& data;
    juce::String title;
    juce::Label titleLabel;
    std::vector<std::unique_ptr<SignelCom>> buttons;
    int width = 0, contentHeight = 0;
};
