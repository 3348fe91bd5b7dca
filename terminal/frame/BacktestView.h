#pragma once

// The back-test area of the page that builds a strategy: settings, the wait for the report, the report. The strategy outlives
// it. Message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/strategy/BacktestSettings.h"

struct BacktestView : juce::Component
{
    std::function<void()> onBackTest;                           // the user wants a run with the settings as they are
    std::function<void()> onSave;                               // the user wants to save the strategy

    virtual BacktestSettings getBacktestSettings() const = 0;
    virtual void showSavedSettings() = 0;                       // as the strategy has them
    virtual void showSaving (bool) = 0;                         // the service has not answered yet
    virtual void startReportWait (const juce::String& reportId) = 0;
};
