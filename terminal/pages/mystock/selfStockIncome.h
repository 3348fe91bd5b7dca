#pragma once

// "历史涨跌统计": how a stock did after the signals of the maker's own indicator. Message thread.

#include "data/mystock/selfStockIncomeData.h"

#include <juce_gui_basics/juce_gui_basics.h>

class selfStockIncome final : public juce::Component
{
public:
    explicit selfStockIncome (const juce::String& code);

    const selfStockIncomeData& getData() const   { return data; }
    void paint (juce::Graphics&) override;

private:
    void paintTop (juce::Graphics&, juce::Rectangle<int>) const;
    void paintStage (juce::Graphics&, juce::Rectangle<int>, bool rising) const;
    bool isCounted() const;                      // neither for B shares nor for indices

    selfStockIncomeData data;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (selfStockIncome)
};

void showSelfStockIncomeDialog (const juce::String& code);
