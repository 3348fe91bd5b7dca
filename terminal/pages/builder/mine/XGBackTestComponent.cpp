/*
 * Builds on the overview card with its own title, figures and a link to the full report. Six of
 * the figures come from the shared data, while the excess return arrives later from a report
 * object that belongs to this card. refresh() decides whether that object has to be replaced, and
 * both refresh() and the late answer end in showFigures().
 */
#include "pages/builder/mine/XGBackTestComponent.h"

#include "frame/Messages.h"
#include "pages/builder/mine/CardFigures.h"
#include "pages/builder/mine/CardStyle.h"

using BackTest = XGStrategyDetailData::BackTestAnalysis;
static constexpr mine::CardFigure<BackTest> figures[] {
    { L"累计收益率", &BackTest::totalRevenue, mine::percent | mine::bySign },
    { L"年化收益率", &BackTest::annualizedReturn, mine::percent | mine::bySign },
    { L"超额收益率", &BackTest::excessRevenue, mine::percent | mine::bySign },
    { L"胜率", &BackTest::winningRate, mine::percent },
    { L"最大回撤", &BackTest::maxRetreat, mine::percent },
    { L"夏普比率", &BackTest::sharpeRatio, mine::ratio },
    { L"盈亏比", &BackTest::profitLossRatio, mine::ratio } };

XGBackTestComponent::XGBackTestComponent (XGStrategyDetailData& d, const juce::String& pageName)
    : XGSrategyOverview (d), link (L"查看完整回测 >")
{
    titleLabel.setText (L"回测表现", juce::dontSendNotification);
    mine::setUpLink (link, 17.0f);
    link.onClick = [this, pageName]
    {
        postOpenStockPage (pageName, "StrategyBacktestDetail.json", data.getBackTestAnalysis().reportId, 0, data.getBenchmarkCode(), {}, {}, {});
    };
    addAndMakeVisible (link);
}

void XGBackTestComponent::refresh()
{
    const std::pair wanted { data.getBackTestAnalysis().reportId, data.getBenchmarkCode() };
    // exchange() stores the new pair and returns the old one, so a repeated refresh for the same
    // report and index keeps the running object and its excess return.
    if (std::exchange (shown, wanted) != wanted)                // else more of the same has come
    {
        // Reset first, or the excess return of the former report would stand among the new figures
        // until the answer comes.
        excessReturn = XGStrategyDetailData::unknown;
        report = std::make_unique<CStrategyBackTestData> (wanted.first, wanted.second);
        report->onExcessReturn = [this] (double value)
        {
            excessReturn = value;
            showFigures();
        };
    }
    showFigures();
}

void XGBackTestComponent::showFigures()
{
    // A copy, so that the excess return can be filled in without changing the shared data.
    auto analysis = data.getBackTestAnalysis();
    analysis.excessRevenue = excessReturn;
    cards.setItems (mine::cardItems (figures, analysis));
}

void XGBackTestComponent::resized()
{
    XGSrategyOverview::resized();
    link.setBounds (getWidth() - 124, 4, 124, 20);
}
