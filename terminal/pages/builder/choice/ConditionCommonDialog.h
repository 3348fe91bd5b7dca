#pragma once

// What can be chosen of one condition, or of one signal to sell, and what is chosen of it so far. Scrolled by its dialog;
// message thread.

#include "pages/builder/choice/ChildConditionArea.h"
#include "pages/builder/choice/ChildSelectArea.h"

class ConditionCommonDialog final : public juce::Component
{
public:
    explicit ConditionCommonDialog (const st_xgFactor&);
    explicit ConditionCommonDialog (const st_sellRule&);

    std::function<void()> onSelectionChanged, onHeightChanged;

    void setSelectedFactors (const std::vector<st_xgFactor>&);
    const std::vector<st_xgFactor>& getSelectedFactors() const  { return options.getChosenChildren(); }
    void setSellRuleChoice (const st_sellRule&);
    const st_sellRule& getSellRuleChoice() const                { return options.getChosenItem(); }

    int layoutForWidth (int);
    void resized() override;
    void paint (juce::Graphics& g) override                     { g.fillAll (builder::dialog); }

private:
    void init();
    void refreshSelection();

    RangeTextComponent remarks;
    ChildConditionArea options;
    ChildSelectArea chosen;                                     // hidden while nothing is
    int width = 0, contentHeight = 0;
};
