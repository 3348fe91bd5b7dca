/*
 * Follows one back-test by two routes: notices from StrategySseMgr, and a timer that asks for the
 * report. Whichever settles it first goes through finish, which clears reportId, so that what the
 * other brings later is ignored. With the default times it asks 6, 9 and 12 seconds after start
 * and gives up at 15.
 */
#include "data/strategy/BacktestWait.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "data/strategy/BacktestReport.h"
#include "data/strategy/StrategyAnswer.h"
#include "data/strategy/StrategySseMgr.h"
#include "mdlink/strategy.h"
#include "settings/ReadJson.h"
#include "sys/Log.h"

BacktestWait::BacktestWait()
    : listenerId (StrategySseMgr::getInstance()->addListener ([this] (const std::string& notice) { takeNotice (notice); }))
{
}

BacktestWait::~BacktestWait()
{
    StrategySseMgr::getInstance()->removeListener (listenerId);
}

void BacktestWait::start (const juce::String& id)
{
    sys::logInfo ("Starting hybrid polling for report: " + id.toStdString());
    reportId = id;
    polls = 0;
    startTimer (noticeTime);
}

void BacktestWait::stop()
{
    stopTimer();
    reportId.clear();
}

void BacktestWait::finish (bool ready)
{
    // Copied first because stop clears it. The wait is over before the callback runs, so the
    // callback may call start again.
    const auto id = reportId;
    stop();
    if (ready && onReady)
        onReady (id);
    else if (! ready && onFailed)
        onFailed (L"回测失败，请稍后重试");
}

//==============================================================================
void BacktestWait::timerCallback()
{
    if (polls < maxPolls)
    {
        startTimer (pollPause);
        return askForReport();
    }
    // Only the timer stops. reportId stays, so a notice or an answer on its way can still lead to
    // onReady.
    stopTimer();
    if (onFailed)
        onFailed (L"请稍后重新点击回测功能");
}

void BacktestWait::askForReport()
{
    sys::logInfo ("Polling report status, count: " + std::to_string (++polls) + ", ReportID: " + reportId.toStdString());
    if (const auto user = strategyUser())
        xgcl::getBackTest (user->name, user->token, reportId.toStdString(), bindReplyToMessageThread (alive, [this, id = reportId] (auto answer, auto, auto)
        {
            // An answer for an earlier id is dropped; one that is no report changes nothing, and
            // the timer goes on.
            if (id == reportId && BacktestReport::isReport (parseJson (juce::String::fromUTF8 (answer.c_str()))))
                finish (true);
        }));
}

// {"type":"huice","dk":"...","content":"{\"reportId\":\"b17\",\"status\":1}"}; "dk" is the computer that asked.
void BacktestWait::takeNotice (const std::string& text)
{
    const auto notice = parseJson (juce::String::fromUTF8 (text.c_str()));
    if (reportId.isEmpty() || notice["type"].toString() != "huice"
        || notice["dk"].toString().toStdString() != CUserMgr::getInstance()->getMacAddress())
        return;

    const auto content = parseJson (notice["content"].toString());
    // Status 1 and 3 count as ready; any other ends the wait as failed, without further polls.
    if (content["reportId"].toString() == reportId)
        finish (int (content["status"]) == 1 || int (content["status"]) == 3);
}
