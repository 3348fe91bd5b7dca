#pragma once

// How one stock did after the signals of the maker's own indicator. Asks once, when it is made; message thread.

#include <functional>
#include <memory>
#include <string>

#include <juce_core/juce_core.h>

#include "mdlink/records.h"

class selfStockIncomeData
{
public:
    selfStockIncomeData (const juce::String& code, std::function<void()> onChange);

    v1::ObjInfo stock;
    juce::String firstDate, latestDate;
    int days = 0;
    double totalEarning = 0;                                        // all ratios in percent

    struct Stage { int times = 0; juce::String successRate; double largest = 0, average = 0; };
    Stage rising, falling;

private:
    void take (const std::string& answer);

    const std::function<void()> onChange;
    const std::shared_ptr<int> alive = std::make_shared<int> (0);
};
