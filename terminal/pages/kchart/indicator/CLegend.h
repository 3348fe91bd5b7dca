#pragma once

// The line over an indicator: its name with its parameters, and each line's value at the bar under the cross-hair, in the line's
// own colour. Owned by the formula block; message thread.

#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/kline/CFormula_Data.h"
#include "widgets/looks/Fonts.h"

class CLegend : public juce::Component, private juce::AsyncUpdater
{
public:
    CLegend();
    ~CLegend() override                                         { cancelPendingUpdate(); }

    void update (const CFormula_Data*);                         // another formula, or other parameters
    void refresh();                                             // another bar, or new values

    void resized() override;
    void lookAndFeelChanged() override;

private:
    void handleAsyncUpdate() override                           { refresh(); }
    void ensureLabels (size_t);
    juce::String valueText (int line, int bar, const juce::String& name) const;

    const CFormula_Data* source = nullptr;
    juce::Label indicatorTitle, traderTitle, selectorTitle;
    std::vector<std::unique_ptr<juce::Label>> lineLabels;       // grows, never shrinks
    const juce::Font font { makeYaHeiFont (15.0f) };
};
