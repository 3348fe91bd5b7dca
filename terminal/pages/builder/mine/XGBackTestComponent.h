#pragma once

// The back-test that was made when the strategy was saved, in seven figures, and the way to the whole report. Message thread.

#include <memory>

#include "data/strategy/CStrategyBackTestData.h"
#include "pages/builder/mine/XGSrategyOverview.h"
#include "widgets/buttons/CHvButton.h"

class XGBackTestComponent final : public XGSrategyOverview
{
public:
    XGBackTestComponent (XGStrategyDetailData&, const juce::String& pageName);

    void refresh() override;
    void resized() override;

private:
    void showFigures();

    std::pair<juce::String, juce::String> shown;                // report and index
    std::unique_ptr<CStrategyBackTestData> report;              // knows what the index did meanwhile
    double excessReturn = XGStrategyDetailData::unknown;
    CHvButton link;
};
