#pragma once

// The trading days of the exchanges. One instance; message thread.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/CallbackList.h"
#include "settings/SingleInstance.h"

class TradeCalendar_Mgr final : public SingleInstance<TradeCalendar_Mgr>
{
public:
    void start (int mode);                       // the service tells of changes; other than 0: asked anew every hour, too
    void onMinutes (int periods);                // every 300 seconds, with the number of periods so far

    std::int64_t getLatestTradeDay() const;      // 00:00 of the day in seconds since 1970; 0 while nothing is known
    std::vector<std::int64_t> getTradeDays (std::int64_t from, std::int64_t to) const;   // both days included

    CallbackList<> onDaysChanged;

private:
    friend class SingleInstance<TradeCalendar_Mgr>;
    TradeCalendar_Mgr() = default;
    void requestCalendar();
    void parse (const std::string& answer);

    int mode = 0;
    std::vector<std::int64_t> tradeDays;
    std::shared_ptr<void> aliveToken = std::make_shared<char>();
};
