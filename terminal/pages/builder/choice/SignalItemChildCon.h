#pragma once

// One option of a condition, or one rule of a signal, as a button. The mark in its corner takes a chosen one back.
// Message thread.

#include "data/strategy/StrategyFactors.h"
#include "pages/builder/choice/CornerButton.h"

class SignalItemChildCon final : public CornerButton
{
public:
    explicit SignalItemChildCon (const st_xgFactor&);
    explicit SignalItemChildCon (const st_sellRule&);

    std::function<void()> onMarkClicked;

    const st_xgFactor& getFactor() const                        { return factor; }
    const st_sellRule& getRule() const                          { return rule; }
    int getWidthNeeded() const;
    void setShowMark (bool);
    void setLightStyle()                                        { background = juce::Colours::white; }

    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    bool isCornerShown() const override                         { return showMark && getToggleState(); }
    bool pressCorner() override;

    const st_xgFactor factor;
    const st_sellRule rule;
    juce::Colour background;
    bool showMark = false;
};
