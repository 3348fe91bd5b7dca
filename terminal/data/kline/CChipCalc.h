#pragma once

// The chips of the stock that the chart shows, up to the bar under its cross-hair. The chart window gives it the series and
// calls update when bars or cross-hair have changed; the chip panel listens. One for the program; message thread.

#include <functional>
#include <string>
#include <vector>

#include <juce_core/juce_core.h>

#include "data/kline/CK_Data.h"
#include "data/kline/ChipDistribution.h"

enum class ChipStatus : std::int16_t { available = 0, otherInstrument = 1, otherPeriod = 2, dataError = 4 };

class CChipCalc
{
public:
    static CChipCalc* getInstance();

    void setSource (const CK_Data*);                 // null: none
    void dropSource (const CK_Data*);                // before a series ends; nothing happens to another one
    void update();

    // The panel that shows the chips. Its owner id keeps a panel that ends from taking away the next one's callback.
    bool attach (const void* panel, std::function<void (ChipStatus)>);   // true: this instrument and period have chips
    void detach (const void* panel);

    bool isApplicable (ChipStatus* why = nullptr) const;
    const ChipDistribution& getChips() const         { return chips; }
    void getAxisRange (double& top, double& bottom) const;   // of the chart's price axis; without a series unchanged
    int targetIndex() const;                         // the bar that counts; -1: none
    double targetClose() const;                      // 0 without bars
    juce::String targetDateText() const;
    double profitPercentAt (double price) const;     // -1: at the close of that bar

private:
    void calculate();

    const CK_Data* source = nullptr;
    const void* listener = nullptr;
    std::function<void (ChipStatus)> callback;
    std::string code;                                // whose capital and ex-right days these are
    CapitalTable capital;
    std::vector<v1::ExRight_t> exRights;
    std::int64_t lastExRight = 0;
    ChipDistribution chips;
};
