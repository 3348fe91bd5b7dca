#pragma once

// What the next back-test runs with: index, period, capital; and the buttons that run it or save the strategy. Message thread.

#include <functional>

#include "data/strategy/BacktestSettings.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/dates/CDoubleDateBar.h"
#include "widgets/inputs/MarkedField.h"
#include "widgets/looks/buyComboBoxLookAndFeel.h"

class BacktestSettingsBar final : public juce::Component
{
public:
    BacktestSettingsBar();
    ~BacktestSettingsBar() override;

    static constexpr int height = 126;

    BacktestSettings getSettings() const;
    void getPeriodTexts (juce::String& from, juce::String& to) const    { periodBar.getDateTexts (from, to); }
    void showBenchmark (const juce::String& code);              // an unknown one changes nothing
    void showPeriod (std::int64_t startTime, std::int64_t endTime);
    void showCapital (int yuan);

    std::function<void (int yuan)> onCapitalChanged;

    CHvButton runButton, saveButton;

    void resized() override;

private:
    void capitalTyped();

    juce::Label titleLabel, benchmarkLabel, periodLabel, capitalLabel, unitLabel, capitalWarning;
    buyComboBoxLookAndFeel benchmarkBoxLook;
    juce::ComboBox benchmarkBox;
    CDoubleDateBar periodBar;
    MarkedField capitalEditor;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (BacktestSettingsBar)
};
