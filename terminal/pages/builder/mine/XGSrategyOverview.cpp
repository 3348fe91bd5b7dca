/*
 * Shows nine profit figures and the creation time, and works out its own height. The owner first
 * calls getHeightForWidth(), which lays the card out for that width, and then sets the bounds.
 * refresh() reads the shared data; when the cards inside change their height, the card lays itself
 * out again and tells the owner through onHeightChanged.
 */
#include "pages/builder/mine/XGSrategyOverview.h"

#include "pages/builder/mine/CardFigures.h"
#include "pages/builder/mine/CardStyle.h"

using Profit = XGStrategyDetailData::ProfitSummary;
static constexpr mine::CardFigure<Profit> overviewFigures[] {
    { L"今日收益率", &Profit::todayYield, mine::percent | mine::bySign },
    { L"累计收益率", &Profit::yield, mine::percent | mine::bySign },
    { L"今日盈亏", &Profit::todayEarnings, mine::money | mine::bySign },
    { L"总盈亏", &Profit::totalProfit, mine::money | mine::bySign },
    { L"年化收益率", &Profit::annualizedReturn, mine::percent | mine::bySign },
    { L"总资产(元)", &Profit::totalAssets, mine::money | mine::bright },
    { L"总市值(元)", &Profit::totalMarketValue, mine::money | mine::bright },
    { L"可用资金(元)", &Profit::availableFunds, mine::money | mine::bright },
    { L"当前仓位", &Profit::positionRatio, mine::percent | mine::bright } };

XGSrategyOverview::XGSrategyOverview (XGStrategyDetailData& d) : data (d)
{
    mine::setUpTitle (titleLabel, L"策略概况");
    setUpLabel (createdLabel, {}, makeYaHeiFont (21.0f), mine::faint);
    addAndMakeVisible (titleLabel);
    addAndMakeVisible (createdLabel);
    addAndMakeVisible (cards);
    cards.onHeightChanged = [this] { resized(); };
}

int XGSrategyOverview::getHeightForWidth (int width)
{
    // Kept, because the component's own width may still be the old one when its height is asked
    // for; later layouts use this width too.
    layoutWidth = width;
    resized();
    return contentHeight;
}

void XGSrategyOverview::refresh()
{
    const auto& summary = data.getProfitSummary();
    createdLabel.setText (summary.createTime, juce::dontSendNotification);
    cards.setItems (mine::cardItems (overviewFigures, summary));
}

void XGSrategyOverview::resized()
{
    titleLabel.setBounds (0, 0, 104, 24);
    createdLabel.setBounds (titleLabel.getRight(), 4, 130, 20);
    cards.setBounds (0, titleLabel.getBottom() + 16, layoutWidth, cards.layoutForWidth (layoutWidth));
    // Cards 160 high end at 24 + 16 + 160 = 200, which is the height reported. Storing it before
    // the call keeps an unchanged height from being reported again.
    if (const auto height = cards.getBottom(); std::exchange (contentHeight, height) != height && onHeightChanged)
        onHeightChanged();
}
