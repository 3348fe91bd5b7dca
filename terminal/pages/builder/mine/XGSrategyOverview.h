#pragma once

// A card with a title and a strategy's figures; as it stands, what the strategy has earned by now. Placed by asking for its height
// at a width. The page owns the data. Message thread.

#include <functional>

#include "data/strategy/XGStrategyDetailData.h"
#include "widgets/cards/NameValueCards.h"

class XGSrategyOverview : public juce::Component
{
public:
    explicit XGSrategyOverview (XGStrategyDetailData&);

    std::function<void()> onHeightChanged;

    int getHeightForWidth (int width);
    virtual void refresh();                                     // from the data
    void resized() override;

protected:
    XGStrategyDetailData& data;
    juce::Label titleLabel, createdLabel;
    NameValueCards cards;

private:
    int layoutWidth = 0, contentHeight = 0;
};
