#pragma once

// The figures of an option, each in a row of its own with its values, of which one a row can be chosen. Message thread.

#include <memory>
#include <vector>

#include "pages/builder/choice/SignalItemChildCon.h"
#include "pages/builder/choice/ValuePanel.h"

class ThreeSingalItem final : public juce::Component            // one row
{
public:
    explicit ThreeSingalItem (const st_xgFactor&);

    std::function<void (const st_xgFactor& chosen)> onValueChosen;      // the figure with the one value

    const st_xgFactor& getFactor() const                        { return factor; }
    void setSelection (const st_xgFactor& value);
    void resized() override;

private:
    const st_xgFactor factor;
    juce::Label caption;
    std::vector<std::unique_ptr<SignalItemChildCon>> options;
};

class ThreeConditionArea final : public ValuePanel
{
public:
    std::function<void()> onChosenChanged;

    void setRows (const std::vector<st_xgFactor>&);
    void setSelection (const std::vector<st_xgFactor>& chosen);
    const std::vector<st_xgFactor>& getChosenRows() const       { return chosenRows; }

    int layoutForWidth (int width) override;

private:
    std::vector<std::unique_ptr<ThreeSingalItem>> rows;
    std::vector<st_xgFactor> chosenRows;                        // in the order of their first choice
};
