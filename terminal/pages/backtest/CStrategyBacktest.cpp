#include "pages/backtest/CStrategyBacktest.h"

#include "data/strategy/BacktestSettings.h"
#include "frame/CurveSeries.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Labels.h"
#include "widgets/looks/Palette.h"

static const juce::Colour caption (0xfff0f0f0), strategyColour (0xfff04848), benchmarkColour (palette::blue), excessColour (0xffff7700);

static std::vector<juce::String> overviewLabels()
{
    return { L"初始资金(元)", L"当前资金(元)", L"策略收益(元)", L"累计手续费(元)", L"累计收益率", L"基准收益率", L"超额收益率", L"年化收益率",
             L"基准年化收益率", L"最大回撤", L"年化波动率", "Alpha", "Beta", L"夏普比率", L"索提诺比率", L"卡玛比率", L"信息比率", L"特雷诺比率" };
}

static constexpr int retreatCycle = 26;                         // two dates: wider than the others

static std::vector<juce::String> tradeLabels()
{
    return { L"平仓次数", L"盈利次数", L"亏损次数", L"日胜率", L"胜率", L"交易天数", L"空仓天数", L"上涨天数", L"下跌天数", L"最大单次盈利(元)",
             L"平均单次盈利(元)", L"最大单次亏损(元)", L"平均单次亏损(元)", L"平均持仓天数", L"平均仓位", L"最大单只持仓占比", L"最大单日上涨",
             L"最大单日下跌", L"最大连续上涨天数", L"最大连续下跌天数", L"最大回撤持续天数", L"最大日回撤", L"最大周回撤", L"最大月回撤", L"重仓行业",
             L"最大单次盈利个股", L"最大回撤周期", L"打板次数", L"打板封板概率", L"打板次日平均涨幅" };
}

static juce::String benchmarkName (const juce::String& code)
{
    for (const auto& index : benchmarkIndices)
        if (code == index.code || code == juce::String (index.code).toLowerCase())
            return index.name;
    return {};
}

static SeriesStyle benchmarkStyle (const juce::String& code, const wchar_t* what)
{
    const auto name = benchmarkName (code);
    return { name.isEmpty() ? name : name + what, benchmarkColour };
}

static OverviewValue valueOf (const ReportCell& cell)  { return { cell.first, juce::Colour (cell.second) }; }

static std::vector<OverviewValue> valuesOf (const std::vector<ReportCell>& cells)
{
    std::vector<OverviewValue> values;
    for (const auto& cell : cells)
        values.push_back (valueOf (cell));
    return values;
}

//==============================================================================
CStrategyBacktest::CStrategyBacktest (const juce::String& reportId, const juce::String& benchmark)
    : overviewGrid (overviewLabels()), tradeStatsGrid (tradeLabels(), retreatCycle),
      curveGraph ({ L"策略收益", strategyColour }, benchmarkStyle (benchmark, L"收益"), { L"超额收益", excessColour }, false, false),
      dailyGraph ({ L"策略日收益", strategyColour }, benchmarkStyle (benchmark, L"日收益"), {}, false, true),
      reportData (reportId, benchmark)
{
    const std::pair<juce::Label*, const wchar_t*> captions[] {
        { &titleLabel, L"回测概况" }, { &tradeStatsLabel, L"交易统计" }, { &curveLabel, L"收益曲线" },
        { &dailyLabel, L"日收益分析" }, { &historyLabel, L"历史交易明细" } };
    for (const auto& [label, text] : captions)
        setUpLabel (*label, text, makeYaHeiFont (25.0f, juce::Font::bold), caption);
    setUpLabel (periodLabel, L"回测报告加载中...", makeYaHeiFont (20.0f), juce::Colour (0xff777777));
    setUpLabel (noteLabel, {}, makeYaHeiFont (20.0f), excessColour);
    noteLabel.setJustificationType (juce::Justification::centredRight);
    addAndMakeVisible (noteLabel);

    for (auto* child : std::initializer_list<juce::Component*> { &titleLabel, &periodLabel, &overviewGrid, &tradeStatsLabel, &tradeStatsGrid,
                                                                 &curveLabel, &curveGraph, &dailyLabel, &dailyGraph, &historyLabel, &historyTable })
        addAndMakeVisible (child);

    for (auto* grid : { &overviewGrid, &tradeStatsGrid })
    {
        grid->setColumnWidth (200);
        grid->onChanged = [this]
        {
            if (const auto tell = onLayoutChanged)
                tell();
        };
    }
    curveGraph.background = dailyGraph.background = juce::Colour (0xff121417);
    historyTable.onPageRequest = [this] (int page, const juce::String& sortKey, bool ascending)
    {
        juce::String from, to;
        if (periodTextsSource)
            periodTextsSource (from, to);
        reportData.requestHistoryPage (page, sortKey, ascending, from, to);
    };
    listenToData();
}

void CStrategyBacktest::listenToData()
{
    reportData.onAnalysisReady = [this] (const BacktestReport& report) { showReport (report); };
    reportData.onReportFailed = [this] { periodLabel.setText (L"回测报告加载失败，请稍后重试", juce::dontSendNotification); };
    reportData.onCurvesReady = [this] (const ComparedCurves& curves)
    {
        curveGraph.setData (seriesOf (curves.strategy), seriesOf (curves.benchmark), seriesOf (curves.excess));
        dailyGraph.setData (seriesOf (curves.strategyDaily), seriesOf (curves.benchmarkDaily));
    };
    reportData.onHistoryQuery = [this] (juce::String& from, juce::String& to)
    {
        if (periodTextsSource)
            periodTextsSource (from, to);
    };
    reportData.onHistoryPage = [this] (const CStrategyHistoryTrans::Rows& rows, int total, int page) { historyTable.setHistoryData (rows, total, page); };
    reportData.onHistoryFailed = [this] { historyTable.showFailure(); };
    reportData.onBenchmarkSummary = [this] (const ReportCell& benchmark, const ReportCell& excess, const ReportCell& annualised)
    {
        overviewGrid.updateValues ({ { BacktestReport::benchmarkReturn, valueOf (benchmark) }, { BacktestReport::excessReturn, valueOf (excess) },
                                     { BacktestReport::benchmarkAnnualised, valueOf (annualised) } });
    };
    reportData.onIndicatorUpdate = [this] (const std::vector<std::pair<int, ReportCell>>& cells)
    {
        std::vector<CStrategyOverviewPart::Change> changes;
        for (const auto& [index, cell] : cells)
            changes.emplace_back (index, valueOf (cell));
        overviewGrid.updateValues (changes);
    };
    reportData.onExcessReturn = [this] (double value)
    {
        if (excessReturnListener)
            excessReturnListener (value);
    };
}

void CStrategyBacktest::showReport (const BacktestReport& report)
{
    auto text = juce::String (L"回测周期 ") + report.dates;
    if (! report.hasDays)
        text = L"回测期间没有已收盘的交易日";
    else if (! report.hasTrades)
        text << juce::String (report.isShortOfMoney ? L"，单股仓位或可用资金不足，没有买入符合条件的股票" : L"，期间没有符合条件的交易");
    if (report.cutPurchases > 0)
        text << L"，" << report.cutPurchases << juce::String (L"笔买入因成交量不足，减少了买入数量");
    periodLabel.setText (text, juce::dontSendNotification);
    overviewGrid.setValues (valuesOf (report.overview));
    tradeStatsGrid.setValues (valuesOf (report.trades));
}

//==============================================================================
void CStrategyBacktest::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
}

void CStrategyBacktest::fitToWidth (int width)
{
    setSize (width, contentHeight + 20);
    resized();
    setSize (width, contentHeight + 20);
}

void CStrategyBacktest::resized()
{
    const auto width = juce::jmax (0, getWidth() - 40);
    titleLabel.setBounds (20, 26, 104, 24);
    periodLabel.setBounds (130, 30, juce::jmax (0, width - 110), 21);
    noteLabel.setBounds (periodLabel.getBounds());

    int y = titleLabel.getBottom();
    const auto place = [&] (juce::Component& section, int gap, int height)
    {
        section.setBounds (20, y + gap, width, height);
        y = section.getBottom();
    };
    place (overviewGrid, 15, overviewGrid.getHeightForWidth (width));
    place (tradeStatsLabel, 25, 24);
    place (tradeStatsGrid, 15, tradeStatsGrid.getHeightForWidth (width));
    place (curveLabel, 25, 24);
    place (curveGraph, 15, 290);
    place (dailyLabel, 25, 24);
    place (dailyGraph, 15, 320);
    place (historyLabel, 25, 24);
    place (historyTable, 15, 355);
    contentHeight = y;
}
