#pragma once

// K-lines of another instrument laid over a chart: for each visible bar of the main series the bar of the same time, in a
// range that starts where the main series starts. Owned by its overlay block; must end before the main series.

#include "data/kline/CK_Data.h"

class CShapeOverlay_Data final : public CK_Data
{
public:
    CShapeOverlay_Data (CCalc_MaxMinValue& sharedRange, CK_Data& main);
    ~CShapeOverlay_Data() override;

    bool load();                                                // the whole history and each new price

    bool isAtLatest() const override                            { return main.isAtLatest(); }
    bool isAtOldest() const override                            { return main.isAtOldest(); }
    int getVisibleCount() const override                        { return main.getVisibleCount(); }
    int getBarCount() const override                            { return int (aligned.size()); }
    bool getBar (int index, KBar& out) const override;          // time 0: this instrument was not traded then
    void getValueRange (double& max, double& min) const override;

private:
    void calcMaxMin() override;
    void barsChanged (bool) override;
    void align();

    CK_Data& main;
    std::vector<int> aligned;                                   // own bar for each of the main window; -1: none
    double base = noValue;                                      // close of the first of them
    int connection;
};
