/*
 * Holds the four possible layouts in a static table, indexed by the two flags with false as 0 and
 * true as 1, so the returned reference stays valid between calls.
 */
#include "data/minute/TradePeriods.h"

const TradeInterval& tradePeriods (bool withAfterHours, bool withAuction)
{
    static constexpr TradePeriod auction { TradePeriod::callAuction, 915, 925 }, morning { TradePeriod::trading, 930, 1130 },
                                 afternoon { TradePeriod::trading, 1300, 1500 }, late { TradePeriod::afterHours, 1505, 1530 };
    static const TradeInterval layouts[2][2] { { { morning, afternoon }, { auction, morning, afternoon } },
                                               { { morning, afternoon, late }, { auction, morning, afternoon, late } } };
    return layouts[withAfterHours][withAuction];
}
