#pragma once

// The phases of a trading day that a minute chart lays out, in their order.

#include <vector>

struct TradePeriod
{
    enum Kind { callAuction = 0, trading = 1, afterHours = 3 };

    int kind, start, end;                                        // hours x 100 + minutes, both belong to it

    bool contains (int clock) const                              { return start <= clock && clock <= end; }
};

using TradeInterval = std::vector<TradePeriod>;

const TradeInterval& tradePeriods (bool withAfterHours, bool withAuction);
