#pragma once

// "交易日志": what the strategy service noted down for one trade, of a day or a range of days, by level; can be exported.
// Follows the list of trades, and grows while the trade runs. Message thread.

#include "data/strategy/TradeZongLanData.h"
#include "frame/page/BaseComponent.h"
#include "pages/strategy/LogViewport.h"
#include "widgets/buttons/SubHvButton.h"
#include "widgets/dates/CDateBarDyna.h"
#include "widgets/dates/CDoubleDateBar.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/dialogs/emptyData_Component.h"
#include "widgets/looks/LookAndFeel_S1.h"

struct TradeLogLookAndFeel final : LookAndFeel_S1
{
    void drawToggleButton (juce::Graphics&, juce::ToggleButton&, bool over, bool down) override;
};

class TradeLogs_Component final : public BaseComponent, private juce::Timer
{
public:
    TradeLogs_Component (const juce::String& componentName, const juce::String& secondName);
    ~TradeLogs_Component() override;

    void handleMessage (const juce::Message&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

    static std::vector<LogPage> makePages (const std::deque<TradeLogRecord>&);      // newest first, 50 lines a page
    static juce::Colour getLevelColour (const juce::String& level);

private:
    enum Level { info = 1, warning = 2, error = 4, allLevels = 7 };

    void createDateBars();
    std::unique_ptr<CHvButton> createModeButton (const wchar_t* text, bool single);
    void createLevelToggles();
    void queryLogs();
    void requestLogs();
    void timerCallback() override               { requestLogs(); }
    void showLogs();
    void updateDateRanges();
    void toggleLevel (int levels, bool on);
    void updateLevelToggles();
    void startExport();
    void exportLogs (const juce::String& text);
    bool isBatch() const                        { return batchButton->getToggleState(); }
    bool isAnswered() const                     { return logView.isVisible() || emptyState.isVisible(); }

    TradeLogLookAndFeel look;
    TradeZongLanData data;
    const TradeLock lock { [this] { queryLogs(); } };
    juce::Label dateLabel, levelLabel;
    CDateBarDyna singleDayBar { {}, true };
    CDoubleDateBar rangeBar { false };
    std::unique_ptr<CHvButton> singleDayButton, batchButton;
    SubHvButton exportButton { L"导出数据", SubHvButton::rectangle };
    juce::ToggleButton levelToggles[4];
    LogViewport logView;
    emptyData_Component emptyState { false };
    Loading_Component loading { 0, -1 };

    int levels = allLevels, changeListener = -1;
    juce::String planId;
    Date firstDay, lastDay;                     // that can be asked for
    std::vector<LogPage> exportPages;
};
