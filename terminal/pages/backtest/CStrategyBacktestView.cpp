#include "pages/backtest/CStrategyBacktestView.h"

#include "data/strategy/CreateStrategyData.h"
#include "pages/backtest/CStrategyBacktest.h"
#include "sys/Log.h"
#include "sys/gui/Presses.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Labels.h"
#include "widgets/looks/ScrollBars.h"

static constexpr auto defaultBenchmark = "SH000300";

CStrategyBacktestView::CStrategyBacktestView (CreateStrategyData* strategy) : holder (strategy), giveUpButton (L"停止回测")
{
    addAndMakeVisible (settings);
    settings.runButton.onClick = [this] { run(); };
    settings.saveButton.onClick = [this]
    {
        if (const auto tell = onSave)
            tell();
    };
    settings.showBenchmark (defaultBenchmark);
    settings.onCapitalChanged = [this] (int capital) { holder->setInitialCapital (capital); };

    holder->onCanBackTestChanged = [this] (bool can) { showReadiness (can); };
    holder->onBackTestRefused = [this] (const juce::String& text) { showFailure (text.isNotEmpty() ? text : juce::String (L"回测请求失败，请稍后重试")); };

    setUpDarkScrollBar (reportViewport, 10);
    addAndMakeVisible (reportViewport);

    setUpLabel (outcomeLabel, {}, makeYaHeiFont (20.0f), juce::Colour (0xffabaeb0));
    outcomeLabel.setJustificationType (juce::Justification::centred);
    addAndMakeVisible (outcomeLabel);
    addChildComponent (loadingPanel);
    showReadiness (holder->canBackTest());

    giveUpButton.setFont (makeYaHeiFont (16.0f));
    giveUpButton.setCornerSize (3.0f);
    giveUpButton.setColour (colours::buttonBackground, juce::Colour (0xff242424));
    giveUpButton.onClick = [this] { giveUp(); };
    addChildComponent (giveUpButton);

    wait.onReady = [this] (const juce::String& id) { showReport (id); };
    wait.onFailed = [this] (const juce::String& text) { showFailure (text); };
    comeBack();
}

CStrategyBacktestView::~CStrategyBacktestView()
{
    holder->onCanBackTestChanged = nullptr;
    holder->onBackTestRefused = nullptr;
    holder->setBacktestSettings (settings.getSettings());
}

void CStrategyBacktestView::comeBack()
{
    showSavedSettings();
    const auto run = holder->latestRun;
    if (run.isReady)
        showReport (run.reportId);
    else if (run.reportId.isNotEmpty())
        startReportWait (run.reportId);
    else if (run.strategy.isNotEmpty())
        showWait();
}

juce::String CStrategyBacktestView::whatIsMissing() const
{
    const auto parts = holder->getMissingParts();
    return parts.isEmpty() ? juce::String() : juce::String (L"请先完成：") + parts;
}

// Two grey buttons alone would not say what is missing.
void CStrategyBacktestView::showReadiness (bool can)
{
    settings.runButton.setEnabled (can);
    settings.saveButton.setEnabled (can);
    if (reportPage == nullptr && ! loadingPanel.isVisible())
        outcomeLabel.setText (whatIsMissing(), juce::dontSendNotification);
    markReport();
}

// Nobody should save new rules on the strength of the old ones' figures.
void CStrategyBacktestView::markReport()
{
    if (reportPage == nullptr)
        return;
    const auto missing = whatIsMissing();
    reportPage->setNote (missing.isNotEmpty() ? missing : holder->describe() != holder->latestRun.strategy ? juce::String (L"策略已修改，请重新回测") : juce::String());
}

void CStrategyBacktestView::showSavedSettings()
{
    const auto [benchmark, from, to, capital] = holder->getBacktestSettings();
    settings.showBenchmark (benchmark);
    if (from > 0)
        settings.showPeriod (from, to);
    if (capital >= 1)
        settings.showCapital (capital);
}

void CStrategyBacktestView::showSaving (bool isSaving)
{
    settings.saveButton.setButtonText (isSaving ? L"保存中" : L"保存");
}

//==============================================================================
void CStrategyBacktestView::run()
{
    sys::gui::endPress();
    wait.stop();
    reportPage.reset();
    outcomeLabel.setText ({}, juce::dontSendNotification);
    showWait();
    holder->latestRun = {};
    settings.getPeriodTexts (holder->latestRun.from, holder->latestRun.to);
    holder->latestRun.strategy = holder->describe();
    if (const auto tell = onBackTest)
        tell();
}

void CStrategyBacktestView::startReportWait (const juce::String& reportId)
{
    showWait();
    wait.start (reportId);
}

void CStrategyBacktestView::showWait()
{
    loadingPanel.startLoading();
    giveUpButton.setVisible (true);
}

void CStrategyBacktestView::giveUp()
{
    wait.stop();
    holder->giveUpBackTest();
    endWait (L"回测已停止");
}

void CStrategyBacktestView::showFailure (const juce::String& text)
{
    endWait (text);
    QNBubble::showTipOver (this, text);
    sys::logError ("Report failed: " + text.toStdString());
}

void CStrategyBacktestView::showReport (const juce::String& reportId)
{
    endWait ({});
    holder->latestRun.isReady = true;
    reportPage = std::make_unique<CStrategyBacktest> (reportId, holder->latestRun.benchmarkCode);
    reportPage->periodTextsSource = [run = holder->latestRun] (juce::String& from, juce::String& to)     // the bar may show the next run's
    {
        from = run.from;
        to = run.to;
    };
    reportPage->onLayoutChanged = [this] { resized(); };
    reportViewport.setViewedComponent (reportPage.get(), false);
    resized();
    markReport();
    sys::logInfo ("Report ready, view created for report: " + reportId.toStdString());
}

void CStrategyBacktestView::endWait (const juce::String& outcome)
{
    loadingPanel.stopLoading();
    giveUpButton.setVisible (false);
    outcomeLabel.setText (outcome, juce::dontSendNotification);
}

//==============================================================================
void CStrategyBacktestView::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (juce::Colour (0xff282828));
    g.fillRect (0, reportViewport.getY() - 1, getWidth(), 1);
}

void CStrategyBacktestView::resized()
{
    auto area = getLocalBounds();
    settings.setBounds (area.removeFromTop (BacktestSettingsBar::height));
    for (auto* part : std::initializer_list<juce::Component*> { &reportViewport, &outcomeLabel, &loadingPanel })
        part->setBounds (area);
    giveUpButton.setBounds (area.getCentreX() - 44, area.getCentreY() + 60, 88, 32);

    if (reportPage != nullptr)
        reportPage->fitToWidth (area.getWidth() - reportViewport.getScrollBarThickness());
}
