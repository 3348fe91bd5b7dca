#pragma once

// When to buy, how many stocks, and how much of each. Every change goes to the strategy at once. Message thread.

#include <array>

#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/rules/BuyTimeComboBox.h"
#include "widgets/inputs/MarkedField.h"

class BuySet final : public juce::Component, private juce::TextEditor::Listener, private juce::ComboBox::Listener
{
public:
    explicit BuySet (CreateStrategyData&);
    ~BuySet() override;

    void showRules (const st_buyAll&);                          // tells nobody
    void showBuyTime (const juce::String&);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct Number
    {
        juce::Label caption, unit, hint;
        MarkedField field;
        juce::String st_buyAll::* value = nullptr;
    };

    void textEditorTextChanged (juce::TextEditor&) override;
    void comboBoxChanged (juce::ComboBox*) override;
    void fillMinutes (int hour);
    void showMinutes (bool);
    void sendRules();

    CreateStrategyData& data;
    st_buyAll rules;
    buyComboBoxLookAndFeel hourLook;
    BuyMinuteComboboxLAF minuteLook;

    juce::Label title, timeCaption, colon;
    juce::ComboBox hourBox;
    BuyTimeComboBox minuteBox;
    juce::Component popupHost;                                  // the minutes open in it
    std::array<Number, 3> numbers;
};
