#include "pages/trade/HistoryPages.h"

#include "data/quotes/TradeCalendar_Mgr.h"
#include "pages/trade/TradePrompt.h"
#include "pages/trade/TradeRows.h"
#include "pages/trade/TradeStyle.h"

using Days = boost::gregorian::days;
using Months = boost::gregorian::months;

static constexpr int usualDays = 20, mostDays = 30, monthsBack = 12;

HistoryPage::HistoryPage()
{
    table.setEmptyText (L"暂无数据:");
    trade::setUpLabel (datesLabel, L"起止日期:", juce::Colours::white, 19.0f);
    trade::setUpLabel (toLabel, L"至", juce::Colours::white, 19.0f);
    trade::setUpLabel (problem, {}, trade::warning, 16.0f);

    for (auto* bar : { &startBar, &endBar })
    {
        bar->setStyle (monthsBack, Date(), true);
        bar->setFontHeight (17.5f);
        bar->setCornerSize (4.0f);
        bar->setColours (trade::outline, juce::Colours::transparentBlack, trade::caption);
    }
    followCalendar();
    calendarCallback = TradeCalendar_Mgr::getInstance()->onDaysChanged.add ([this] { if (followCalendar()) query(); });

    trade::setUpBlueButton (queryButton, 16.0f);
    queryButton.onClick = [this] { queryClicked(); };

    for (auto* child : std::initializer_list<juce::Component*> { &datesLabel, &toLabel, &startBar, &endBar, &queryButton, &problem, &table })
        addAndMakeVisible (child);
    addChildComponent (loading);
}

HistoryPage::~HistoryPage()
{
    if (auto* calendar = TradeCalendar_Mgr::getInstanceWithoutCreating()) calendar->onDaysChanged.remove (calendarCallback);
}

// Each trading day, the one before can be chosen. The page moves on to it unless the user has chosen other dates.
bool HistoryPage::followCalendar()
{
    const auto latest = TradeCalendar_Mgr::getInstance()->getLatestTradeDay();
    const Date end = (latest > 0 ? dateOfSeconds (latest) : today()) - Days (1), before = std::exchange (lastDay, end);
    for (auto* bar : { &startBar, &endBar }) bar->setDateRange (end - Months (monthsBack), end);
    if (end == before || endBar.getDate() != before || startBar.getDate() != before - Days (usualDays)) return false;
    startBar.setDate (end - Days (usualDays));
    endBar.setDate (end);
    startDate = startBar.getDateText();
    endDate = endBar.getDateText();
    return true;
}

void HistoryPage::queryClicked()
{
    const auto from = startBar.getDate(), to = endBar.getDate();
    if (from.is_special() || to.is_special()) return;
    const auto* refusal = from > to ? L"起始日期必须小于结束日期" : (to - from).days() >= mostDays ? L"查询间隔不能大于30天" : nullptr;
    if (refusal != nullptr)
    {
        showTradePrompt (refusal);
        return;
    }
    startDate = startBar.getDateText();
    endDate = endBar.getDateText();
    query();
}

void HistoryPage::query()
{
    qntd::HisOrderReq request;
    request.operatorInfo = CTradeData::getInstance()->getOperatorInfo();
    request.startDate = startDate.toStdString();
    request.endDate = endDate.toStdString();
    ++queryNumber;
    problem.setText ({}, juce::dontSendNotification);
    loading.setVisible (true);
    loading.startLoading();
    send (request);
}

// What stands there stays: a failed query says nothing about those days.
void HistoryPage::tellFailure (const std::string& message)
{
    problem.setText (L"查询失败：" + trade::queryProblem (message), juce::dontSendNotification);
}

void HistoryPage::resized()
{
    const auto area = getLocalBounds().reduced (10);
    const auto widthOf = [] (const juce::Label& label) { return textWidth (label.getFont(), label.getText()) + 2; };
    datesLabel.setBounds (area.getX(), area.getY() + 4, widthOf (datesLabel), 20);
    startBar.setBounds (datesLabel.getRight() + 8, area.getY(), 130, 28);
    toLabel.setBounds (startBar.getRight() + 8, area.getY() + 4, widthOf (toLabel), 20);
    endBar.setBounds (toLabel.getRight() + 8, area.getY(), 130, 28);
    queryButton.setBounds (endBar.getRight() + 20, area.getY(), 64, 28);
    problem.setBounds (area.withHeight (28).withLeft (queryButton.getRight() + 20));
    table.setBounds (area.withTrimmedTop (40));
    loading.setBounds (table.getBounds());
}

//==============================================================================
template <class Record>
static void openRecordAt (const std::vector<Record>& records, int place)
{
    if (juce::isPositiveAndBelow (place, int (records.size())))
        trade::openStockOf (records[std::size_t (place)].exchCode, records[std::size_t (place)].secuCode);
}

template <class Record>
static trade::Rows rowsOf (const std::vector<Record>& records)
{
    trade::Rows rows;
    for (const auto& record : records) rows.push_back (trade::rowOf (record));
    return rows;
}

CHisCommissPage::CHisCommissPage()
{
    table.setColumns (trade::orderColumns (400));
    table.onCellDoubleClicked = [this] (const juce::String&, int place) { openRecordAt (shown, place); };
    query();
}

void CHisCommissPage::send (const qntd::HisOrderReq& request)
{
    CTradeData::getInstance()->queryHisOrder (request, makeReply<HisOrderInfo> ([this] (auto& list) { show (list); }));
}

void CHisCommissPage::show (const std::vector<HisOrderInfo>& list)
{
    shown = list;
    std::vector<juce::String> remarks;
    for (const auto& order : shown) remarks.push_back (juce::String (order.cancelInfo));
    table.setColumns (trade::orderColumns (trade::remarkWidthFor (remarks, table.getCellFont())));
    table.setRows (rowsOf (shown));
}

COperateHisMatchSearch::COperateHisMatchSearch()
{
    table.setColumns (trade::matchColumns());
    table.onCellDoubleClicked = [this] (const juce::String&, int place) { openRecordAt (shown, place); };
    query();
}

void COperateHisMatchSearch::send (const qntd::HisOrderReq& request)
{
    CTradeData::getInstance()->queryHisMatch (request, makeReply<HisMatchInfo> ([this] (auto& list) { show (list); }));
}

void COperateHisMatchSearch::show (const std::vector<HisMatchInfo>& list)
{
    shown = list;
    table.setRows (rowsOf (shown));
}
