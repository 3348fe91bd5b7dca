#pragma once

// "历史委托" and "历史成交": what the broker keeps of earlier days, asked for by a range of dates. Message thread.

#include "pages/trade/CPositionTable.h"
#include "pages/trade/CTradeRefresh.h"
#include "pages/trade/TradeRows.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/dates/CDateBar.h"
#include "widgets/dialogs/Loading_Component.h"

// What both share; the classes below say what is asked and how a record looks.
class HistoryPage : public juce::Component,
                    public TradeReload
{
public:
    HistoryPage();
    ~HistoryPage() override;

    void reload() override                                      { query(); }    // the dates of the last query
    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::black); }
    void resized() override;

protected:
    virtual void send (const qntd::HisOrderReq&) = 0;

    template <class Record>
    CTradeData::ListResult<Record> makeReply (std::function<void (const std::vector<Record>&)> show)
    {
        return [alive = SafePointer<HistoryPage> (this), number = queryNumber, show] (bool success, const std::string& message, const std::vector<Record>& list)
        {
            if (alive == nullptr || number != alive->queryNumber) return;       // other dates were asked for meanwhile
            alive->loading.stopLoading();
            if (success) show (list);
            else         alive->tellFailure (message);
        };
    }
    void query();

    CPositionTable table;

private:
    void queryClicked();
    bool followCalendar();                                      // true: to other dates
    void tellFailure (const std::string& message);

    juce::Label datesLabel, toLabel, problem;
    CDateBar startBar { juce::String() }, endBar { juce::String() };
    CHvButton queryButton { juce::String (L"查询") };
    Loading_Component loading;
    juce::String startDate, endDate;                            // "20240105"
    Date lastDay;                                               // that is over
    int queryNumber = 0, calendarCallback = -1;
};

class CHisCommissPage : public HistoryPage
{
public:
    CHisCommissPage();

private:
    void send (const qntd::HisOrderReq&) override;
    void show (const std::vector<HisOrderInfo>&);

    std::vector<HisOrderInfo> shown;
};

class COperateHisMatchSearch : public HistoryPage
{
public:
    COperateHisMatchSearch();

private:
    void send (const qntd::HisOrderReq&) override;
    void show (const std::vector<HisMatchInfo>&);

    std::vector<HisMatchInfo> shown;
};
