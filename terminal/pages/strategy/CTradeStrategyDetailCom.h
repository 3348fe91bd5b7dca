#pragma once

// Everything about one trade: its figures, the curve of its returns, today's orders and matches, and what the account holds.
// Its page scrolls it. Message thread.

#include "data/strategy/CTradeStrategyDetailData.h"
#include "frame/TradeLists.h"
#include "pages/strategy/CTrustMatch.h"
#include "widgets/buttons/CHvButtonVariants.h"
#include "widgets/cards/CStrategyOverview.h"
#include "widgets/curve/CProfitCurve.h"
#include "widgets/tips/ImageWithTipComponent.h"

class CTradeStrategyDetailCom final : public juce::Component
{
public:
    CTradeStrategyDetailCom();
    ~CTradeStrategyDetailCom() override;

    std::function<void()> onLayoutChanged;

    void setStrategy (const juce::String& tradeId, const juce::String& tradeName);
    int getContentHeight (int width) const;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void buildHeader();
    void showTitle();
    void followPlan();
    void rename();
    void clearFigures();

    std::unique_ptr<CImageHvBtn> backButton, renameButton;
    juce::Label breadcrumbLabel, separatorLabel, titleLabel, sectionLabel;
    CStrategyDetailOverview overview;
    CProfitCurveEx curve;
    CTrustMatch orders;
    std::unique_ptr<TradePositionsPage> positions;
    ImageWithTipComponent infoIcon;

    std::unique_ptr<CTradeStrategyDetailData> data;
    juce::String tradeId, tradeName, planId;
    int changeListener = -1, planListener = -1;
};
