/*
 * Shows nine profit figures and, below them, a graph of three curves. refresh() takes both from
 * the shared data and names the index in the legend. resized() stacks title, cards and graph at
 * the width that the page has hinted, and reports a changed total height through callbackA.
 */
#include "pages/builder/mine/XGIncomeOveriew.h"

#include "data/quotes/GoodsInfo.h"
#include "frame/CurveSeries.h"
#include "pages/builder/mine/CardFigures.h"
#include "pages/builder/mine/CardStyle.h"
#include "widgets/looks/Palette.h"

using Profit = XGStrategyDetailData::ProfitSummary;
static constexpr mine::CardFigure<Profit> incomeFigures[] {
    { L"策略收益率", &Profit::yield, mine::percent | mine::bySign },
    { L"超额收益率", &Profit::excessYield, mine::percent | mine::bySign },
    { L"基准收益率", &Profit::benchmarkYield, mine::percent | mine::bySign },
    { L"胜率", &Profit::winningRate, mine::percent },
    { L"盈亏比", &Profit::profitLossRatio, mine::ratio },
    { L"最大回撤", &Profit::maxRetreat, mine::percent },
    { L"夏普比率", &Profit::sharpeRatio, mine::ratio },
    { L"索提诺比率", &Profit::sortinoRatio, mine::ratio },
    { L"卡玛比率", &Profit::kamaRatio, mine::ratio } };

// Used by the constructor and by refresh(), so that the index keeps its colour when its legend
// gets another name.
static const juce::Colour benchmarkColour (palette::blue);

XGIncomeOveriew::XGIncomeOveriew (XGStrategyDetailData& d)
    : BaseComponent ({}, {}), data (d),
      graph ({ L"策略收益", juce::Colour (0xfff04848) }, { L"沪深300收益", benchmarkColour }, { L"超额收益", juce::Colour (0xffff7700) }, true, false)
{
    mine::setUpTitle (titleLabel, L"收益概览");
    cards.setCardWidth (200);
    cards.onHeightChanged = [this] { resized(); };
    for (auto* child : std::initializer_list<juce::Component*> { &titleLabel, &cards, &graph })
        addAndMakeVisible (child);
}

void XGIncomeOveriew::refresh()
{
    cards.setItems (mine::cardItems (incomeFigures, data.getProfitSummary()));
    // The legend is set when the name differs from the last one. An index whose name is not known
    // yet leaves the legend as it is, and a later refresh tries again.
    if (const auto name = juce::String::fromUTF8 (goodsInfoOf (data.getBenchmarkCode().toStdString()).name.c_str()); name.isNotEmpty() && std::exchange (benchmarkName, name) != name)
        graph.setLegend2 ({ name, benchmarkColour }, true);
    const auto& curves = data.getCurves();
    graph.setData (seriesOf (curves.strategy), seriesOf (curves.benchmark), seriesOf (curves.excess));
}

void XGIncomeOveriew::resized()
{
    if (widthHint <= 0)
        return;
    titleLabel.setBounds (0, 0, 104, 24);
    cards.setBounds (0, titleLabel.getBottom() + 16, widthHint, cards.layoutForWidth (widthHint));
    graph.setBounds (0, cards.getBottom() + 10, widthHint, 310);
    // Cards 200 high end at 24 + 16 + 200 = 240, so the graph runs from 250 to 560, and 560 is the
    // height reported. It is stored before the callback, so a nested layout of the same height
    // does not report again.
    if (const auto height = graph.getBottom(); std::exchange (contentHeight, height) != height && callbackA)
        callbackA();
}
