#pragma once

// The back-test area of the page that builds a strategy. The page runs the test; the view waits for the report and shows it, or
// says why there is none. Settings and report stay with the strategy while the user looks at another page. Message thread.

#include <memory>

#include "data/strategy/BacktestWait.h"
#include "frame/BacktestView.h"
#include "pages/backtest/BacktestSettingsBar.h"
#include "widgets/dialogs/Loading_Component.h"

class CStrategyBacktest;
class CreateStrategyData;

class CStrategyBacktestView final : public BacktestView
{
public:
    explicit CStrategyBacktestView (CreateStrategyData*);       // outlives the view
    ~CStrategyBacktestView() override;

    BacktestSettings getBacktestSettings() const override       { return settings.getSettings(); }
    void showSavedSettings() override;
    void showSaving (bool) override;
    void startReportWait (const juce::String& reportId) override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::String whatIsMissing() const;
    void showReadiness (bool canBackTest);
    void run();
    void showWait();
    void giveUp();
    void showFailure (const juce::String& text);                // the run was refused, or nothing came of it: ends the wait
    void showReport (const juce::String& reportId);
    void comeBack();
    void markReport();
    void endWait (const juce::String& outcome);                 // empty: the report shows it

    CreateStrategyData* const holder;
    BacktestSettingsBar settings;
    juce::Viewport reportViewport;
    std::unique_ptr<CStrategyBacktest> reportPage;
    juce::Label outcomeLabel;                                   // in place of a report
    Loading_Component loadingPanel;                             // as long as the run has no outcome: the user may stop it
    CHvButton giveUpButton;
    BacktestWait wait;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CStrategyBacktestView)
};
