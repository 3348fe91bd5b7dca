#pragma once

// One built-in indicator over the minutes of a chart, day by day: its lines, their range, their values at a moment.
// Part of the pane that shows it; message thread.

#include <functional>
#include <memory>
#include <vector>

#include "data/kline/QNFormula.h"
#include "data/minute/Min_Data.h"

struct FormulaValues
{
    struct Entry { juce::String name; std::uint32_t colour; double value; };

    std::int64_t moment = 0;                                     // 0: there are no values
    std::vector<Entry> entries;                                  // one for each line
};

class MinFormulaData
{
public:
    struct Day
    {
        int key = 0;
        std::vector<QNFormulaResult> outputs;
        std::vector<std::int64_t> times;                         // of the values of every output
        unsigned revision = 0;                                   // of the minutes behind them
    };

    MinFormulaData (const Min_Data& data, bool overPrices) : minutes (data), isMainChart (overPrices) {}

    bool setFormula (const juce::String&);                       // false: it is shown already, or there is none of that name
    const juce::String& getName() const                          { return name; }
    juce::String getTitle() const;                               // "MACD(12,26,9)"

    void compute();                                              // days that have not changed keep their results
    const std::vector<Day>& getDays() const                      { return days; }
    double getMax() const                                        { return maximum; }         // Min_Data::none: no range
    double getMin() const                                        { return minimum; }
    FormulaValues getValuesAt (std::int64_t moment) const;       // -1: the latest

private:
    void computeRange();
    double getInput (const std::string& key, int argument) const;

    const Min_Data& minutes;
    const bool isMainChart;
    juce::String name;
    std::shared_ptr<QNFormula> formula;
    std::vector<Day> days;
    bool withAuction = false;
    double maximum = Min_Data::none, minimum = -Min_Data::none;
};
