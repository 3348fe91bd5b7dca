#include "pages/strategy/TradeLogs_Component.h"

#include "data/quotes/Global_QuoteDataMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/Commands.h"
#include "pages/strategy/TradeActions.h"
#include "sys/Files.h"
#include "sys/gui/FileChoice.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

namespace {

const juce::Colour grey (0xffabaeb0), blue (palette::blue), line (0xff363636), none (0x00000000);

const struct { const wchar_t* text; int level; juce::uint32 colour; } levelEntries[] {
    { L"全部", 7, 0xffabaeb0 }, { L"INFO", 1, 0xfffbcc6e }, { L"WARNING", 2, 0xffff7700 }, { L"ERROR", 4, 0xffff5000 } };

constexpr int linesOfPage = 50, refreshPeriod = 3000;

}

void TradeLogLookAndFeel::drawToggleButton (juce::Graphics& g, juce::ToggleButton& button, bool, bool)
{
    const int height = button.getHeight(), size = height - 6;

    if (size < 0)
        return;

    const juce::Rectangle<float> box (2.0f, 2.0f, float (size), float (size));
    const bool isEnabled = button.isEnabled();

    if (button.getToggleState())
    {
        juce::Path tick;
        tick.startNewSubPath (3.5f, 8.0f);
        tick.lineTo (6.5f, 12.0f);
        tick.lineTo (13.0f, 4.0f);
        g.setColour (juce::Colour (0xff169dff));
        g.fillRoundedRectangle (box, 1.0f);
        g.setColour (isEnabled ? juce::Colours::white : juce::Colour (0xff555555));
        g.strokePath (tick, juce::PathStrokeType (1.5f));
    }
    else
    {
        g.setColour (isEnabled ? none : juce::Colour (0xffd3d3d3).withAlpha (0.1f));
        g.fillRoundedRectangle (box, 1.0f);
        g.setColour (grey);
        g.drawRoundedRectangle (box, 1.0f, 0.8f);
    }

    const int x = juce::jmin (20, height - 4) + 5;
    g.setColour (button.findColour (juce::ToggleButton::textColourId).withMultipliedAlpha (isEnabled ? 1.0f : 0.5f));
    g.setFont (makeYaHeiFont (17.0f));

    if (const int width = button.getWidth() - x - 2; width > 0)
        g.drawFittedText (button.getButtonText(), x, 0, width, height, juce::Justification::centredLeft, 10);
}

//==============================================================================
TradeLogs_Component::TradeLogs_Component (const juce::String& name, const juce::String& second) : BaseComponent (name, second)
{
    setLookAndFeel (&look);

    for (auto [label, text] : { std::pair { &dateLabel, L"查询日期" }, std::pair { &levelLabel, L"级别" } })
    {
        label->setText (text, juce::dontSendNotification);
        label->setFont (makeYaHeiFont (18.0f));
        label->setColour (juce::Label::textColourId, grey);
        label->setBorderSize ({});
        addAndMakeVisible (label);
    }

    createDateBars();
    singleDayButton = createModeButton (L"单日", true);
    batchButton = createModeButton (L"批量", false);
    singleDayButton->setToggleState (true, juce::dontSendNotification);

    const std::pair<int, juce::Colour> exportColours[] {
        { colours::buttonText, grey }, { colours::buttonTextOver, blue }, { colours::buttonBackground, none }, { colours::buttonBackgroundOver, none },
        { colours::buttonOutline, line }, { colours::buttonOutlineOver, line } };

    for (auto& [id, colour] : exportColours)
        exportButton.setColour (id, colour);

    if (std::vector<juce::Image> images; CImageMgr::getInstance()->getImages (pictures::download, images) && images.size() > 1)
        exportButton.setImages (images[0], images[1], SubHvButton::imageRight);

    exportButton.setFont (makeYaHeiFont (16.0f));
    exportButton.onClick = [this] { startExport(); };
    addAndMakeVisible (exportButton);
    createLevelToggles();

    emptyState.backgroundColour = juce::Colours::black;
    emptyState.textColour = juce::Colour (0xff777777);
    emptyState.font = makeYaHeiFont (20.0f);
    addAndMakeVisible (logView);
    addChildComponent (emptyState);
    addChildComponent (loading);

    data.onLogsChanged = [this] { showLogs(); };
    changeListener = TradeStrategyListMgr::getInstance()->onChanged.add ([this] (eType_Operator operation, unsigned result, auto&)
    {
        updateDateRanges();

        if (operation == strategyStarted && result == StrategyList::done)       // its log has begun anew
            queryLogs();
    });
    updateDateRanges();
}

TradeLogs_Component::~TradeLogs_Component()
{
    TradeStrategyListMgr::getInstance()->onChanged.remove (changeListener);
    setLookAndFeel (nullptr);
}

void TradeLogs_Component::createDateBars()
{
    singleDayBar.setFontHeight (17.5f);
    singleDayBar.setCornerSize (4.0f);
    singleDayBar.setColours (line, none, grey);
    singleDayBar.onDateChanged = [this] { queryLogs(); };
    singleDayBar.onServerDate = [this]
    {
        const auto before = lastDay;
        updateDateRanges();

        if (before != lastDay)
            queryLogs();
    };
    rangeBar.setFont (makeYaHeiFont (16.0f));
    rangeBar.onRangeChanged = [this] { queryLogs(); };
    addAndMakeVisible (singleDayBar);
    addChildComponent (rangeBar);
}

std::unique_ptr<CHvButton> TradeLogs_Component::createModeButton (const wchar_t* text, bool single)
{
    std::unique_ptr<CHvButton> button (addBlueHvButton (this, text, makeYaHeiFont (16.0f), true));
    const std::pair<int, juce::Colour> buttonColours[] {
        { colours::buttonOutline, line }, { colours::buttonOutlineOver, line }, { colours::buttonBackground, none }, { colours::buttonBackgroundOver, none },
        { colours::buttonBackgroundOn, none }, { colours::buttonText, grey }, { colours::buttonTextOver, blue }, { colours::buttonTextOn, blue } };

    for (auto& [id, colour] : buttonColours)
        button->setColour (id, colour);

    button->setRadioGroupId (66);
    button->setCornerSize (0.0f);
    button->setClickingTogglesState (true);
    button->onClick = [this, single]
    {
        if (isBatch() == single)
            return;

        singleDayBar.setVisible (single);
        rangeBar.setVisible (! single);
        resized();
        queryLogs();
    };
    return button;
}

void TradeLogs_Component::createLevelToggles()
{
    for (size_t i = 0; i < std::size (levelToggles); ++i)
    {
        auto& toggle = levelToggles[i];
        toggle.setButtonText (levelEntries[i].text);
        toggle.setColour (juce::ToggleButton::textColourId, juce::Colour (levelEntries[i].colour));
        toggle.onClick = [this, &toggle, level = levelEntries[i].level]
        {
            toggleLevel (level, toggle.getToggleState());
            queryLogs();
        };
        addAndMakeVisible (toggle);
    }

    updateLevelToggles();
}

void TradeLogs_Component::toggleLevel (int changed, bool on)
{
    levels = on ? levels | changed : levels & ~changed;
    updateLevelToggles();
}

void TradeLogs_Component::updateLevelToggles()
{
    for (size_t i = 0; i < std::size (levelToggles); ++i)
        levelToggles[i].setToggleState ((levels & levelEntries[i].level) == levelEntries[i].level, juce::dontSendNotification);
}

//==============================================================================
void TradeLogs_Component::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;

    if (! getMessageData (command) || int (command["FunctionNo"]) != commands::stockChosen)
        return;

    planId = command["BlockPath"].toString();
    updateDateRanges();
    queryLogs();
}

void TradeLogs_Component::queryLogs()
{
    exportPages.clear();                                        // they belong to another question
    emptyState.setVisible (false);
    logView.setVisible (false);
    logView.getViewport().setViewPosition (0, 0);
    loading.startLoading();
    requestLogs();
}

void TradeLogs_Component::requestLogs()
{
    auto date = singleDayBar.getDisplayDateText();
    juce::String startDate;

    if (isBatch())
        rangeBar.getDateTexts (startDate, date);

    stopTimer();                                                // until the answer is here

    if (date.isNotEmpty())                                      // the bar tells as soon as the market has named its day
        data.requestLogs (planId, date, startDate, levels);
}

void TradeLogs_Component::showLogs()
{
    auto pages = lock.isLocked() ? std::vector<LogPage>() : makePages (data.getLogs());
    startTimer (refreshPeriod);                                 // a running trade buys and sells meanwhile

    if (isAnswered() && (! data.areLogsKnown() || (! pages.empty() && textOf (pages) == textOf (exportPages))))
        return;                                                 // whoever reads keeps his place

    loading.stopLoading();
    exportPages = std::move (pages);
    emptyState.setText (lock.isLocked() ? L"交易界面已锁定，解锁后显示" : data.areLogsKnown() ? L"暂无交易日志" : L"交易日志加载失败，请稍后重试");
    emptyState.setVisible (exportPages.empty());
    logView.setVisible (! exportPages.empty());
    logView.setPages (exportPages);
}

juce::Colour TradeLogs_Component::getLevelColour (const juce::String& level)
{
    for (auto& entry : levelEntries)
        if (level.equalsIgnoreCase (entry.text))
            return juce::Colour (entry.colour);

    return juce::Colours::white;
}

std::vector<LogPage> TradeLogs_Component::makePages (const std::deque<TradeLogRecord>& logs)
{
    const juce::Colour textColour (0xfff0f0f0);
    const auto plain = makeYaHeiFont (14.0f), bold = makeYaHeiFont (14.0f, juce::Font::bold);
    std::vector<LogPage> pages;
    int done = 0;

    for (auto record = logs.rbegin(); record != logs.rend(); ++record, ++done)
    {
        if (done == 0 || (done > 1 && done % linesOfPage == 1))         // the first page holds one more
        {
            pages.push_back (std::make_shared<juce::AttributedString>());
            pages.back()->setLineSpacing (1.0f);
        }

        auto& page = *pages.back();
        page.append (record->queryDate + " - ", plain, textColour);
        page.append (record->logLevel.toUpperCase(), bold, getLevelColour (record->logLevel));
        page.append (" - " + record->logMessage.removeCharacters ("\r\n") + "\n\n", plain, textColour);
    }

    return pages;
}

// From the day on which the trade was started to the market's last.
void TradeLogs_Component::updateDateRanges()
{
    const auto started = TradeStrategyListMgr::getInstance()->findStrategy (planId).runTime;
    const auto marketTime = Global_QuoteDataMgr::getInstance()->getMarketTime();
    const auto last = marketTime > 0 ? dateOfSeconds (marketTime) : today();
    const auto first = started != 0 ? std::min (last, dateOfSeconds (started / 1000)) : last;

    for (auto* bar : std::initializer_list<juce::Component*> { &singleDayBar, &rangeBar })
    {
        bar->setEnabled (started != 0);
        bar->repaint();
    }

    if (first == firstDay && last == lastDay)                   // the user's own range stays
        return;

    firstDay = first;
    lastDay = last;
    singleDayBar.setStyle ((last.year() - first.year()) * 12 + last.month() - first.month(), first, true);
    singleDayBar.setNavigationLimits (first, last);
    singleDayBar.setDateRange (first, last);
    rangeBar.setRange (std::max (first, Date (last.year(), last.month(), 1)), last);            // a file holds one month at most
    rangeBar.setDateRange (first, last);
}

//==============================================================================
void TradeLogs_Component::startExport()
{
    if (isRefusedByLock())
        return;

    if (! isAnswered() || ! data.areLogsKnown())                // an empty file would look like a day without trades
        return QNBubble::showTip (L"交易日志尚未加载，请稍后重试");

    if (isBatch())
    {
        Date first, last;
        rangeBar.getDates (first, last);

        if (! first.is_special() && ! last.is_special() && (first.year() != last.year() || first.month() != last.month()))
            return QNBubble::showTip (L"最多导出一个月！不能跨月！");
    }

    exportLogs (textOf (exportPages));
}

void TradeLogs_Component::exportLogs (const juce::String& text)
{
    const auto desktop = juce::File::getSpecialLocation (juce::File::userDesktopDirectory);
    const auto file = sys::gui::chooseFile (true, L"选择导出位置", desktop.getChildFile (isBatch() ? "BatchLog.txt" : "log.txt"), "*.txt");

    if (file == juce::File())
        return;

    file.getParentDirectory().createDirectory();
    QNBubble::showTip (sys::replaceFile (file.getFullPathName().toStdString(), text.toStdString()) ? L"导出成功" : L"导出失败");
}

//==============================================================================
void TradeLogs_Component::paint (juce::Graphics& g)
{
    BaseComponent::paint (g);
    g.setColour (juce::Colour (0xff282828));
    g.fillRect (20, 128, getWidth() - 40, 1);
    g.setColour (juce::Colours::white);
    g.setFont (makeYaHeiFont (19.0f, juce::Font::bold));
    g.drawText (juce::String (L"交易日志"), 20, 12, getWidth(), 24, juce::Justification::centredLeft);
}

void TradeLogs_Component::resized()
{
    auto area = getLocalBounds().reduced (20, 0).withTrimmedTop (57);
    auto row = area.removeFromTop (30);
    dateLabel.setBounds (row.removeFromLeft (80));

    const auto dates = row.removeFromLeft (200);                // of one width: the buttons stay under the mouse
    rangeBar.setBounds (dates);
    singleDayBar.setBounds (dates);

    row.removeFromLeft (8);
    singleDayButton->setBounds (row.removeFromLeft (42));
    batchButton->setBounds (row.removeFromLeft (42));
    row.removeFromLeft (8);
    exportButton.setBounds (row.removeFromLeft (96));

    row = area.removeFromTop (30);
    levelLabel.setBounds (row.removeFromLeft (78));

    for (auto& toggle : levelToggles)
        toggle.setBounds (row.removeFromLeft (textWidth (juce::Font (17.0f), toggle.getButtonText()) + 35).reduced (0, 5));

    area.removeFromTop (27);

    for (auto* child : std::initializer_list<juce::Component*> { &emptyState, &logView, &loading })
        child->setBounds (area);
}
