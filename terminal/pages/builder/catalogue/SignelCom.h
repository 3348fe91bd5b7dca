#pragma once

// One entry of a catalogue as a button: a condition, a figure to rank by, or a signal to sell, which also shows the rule
// chosen for it. Its corner removes a signal. Owned by its group; message thread.

#include <variant>

#include "data/strategy/StrategyFactors.h"
#include "pages/builder/choice/CornerButton.h"

class SignelCom final : public CornerButton
{
public:
    using Entry = std::variant<st_xgFactor, st_buyPri, st_sellRule>;

    explicit SignelCom (const Entry&, bool framed = true);

    std::function<void (st_sellRule)> onCornerClicked;

    const juce::String& getTitle() const                        { return title; }
    void setChosenItem (const st_sellRule&);
    int getWidthNeeded() const;

    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    bool isCornerShown() const override                         { return framed && getToggleState(); }
    bool pressCorner() override;

    const Entry entry;
    const juce::String title;
    const bool framed;
    juce::String chosenTitle;                                   // of the signal's chosen rule
};
