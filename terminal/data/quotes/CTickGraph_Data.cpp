/*
 * Collects volume by price in a sorted map and hands out the visible page of it. The base's
 * subscribe calls openStream and clear of this class. An update of the right code clears first if
 * its head asks for it, is merged, and moves the window before the listener is told.
 */
#include "data/quotes/CTickGraph_Data.h"

#include <cmath>

#include "mdlink/kline.h"

void CTickGraph_Data::openStream (const std::string& code)
{
    priceStream.follow (code, [this, code] (const veltra::PriceVolume& update)
    {
        const auto head = mdlink::helper::to_pvhead (update);
        if (head.code != code)
            return;                                 // the levels themselves carry no code
        preClose = head.preClose;
        known = true;
        if (head.clear)
            clear();
        mergePriceVolume (mdlink::helper::to_privol (update));
        window.follow (count());
        tell (true);
    });
}

void CTickGraph_Data::clear()
{
    CTick_Data::clear();
    levels.clear();
    maxVolume = 0;
}

void CTickGraph_Data::mergePriceVolume (const std::vector<v1::stPriVol>& update)
{
    const auto scale = std::pow (10.0, info.getDecimal() < 0 ? 2 : info.getDecimal());
    for (const auto& level : update)
    {
        // At 2 decimals 12.34 becomes 1234, so prices that differ only by rounding noise meet in
        // one row.
        auto& row = levels[std::llround (level.price * scale)];
        row.price = level.price;
        row.buy = level.buyVolume;
        row.sell = level.buyVolume == 0 && level.sellVolume == 0 ? level.otherVolume : level.sellVolume;
        row.total = level.buyVolume + level.sellVolume + level.otherVolume;
    }

    std::int64_t sum = 0;
    for (const auto& [key, row] : levels)
        sum += row.total;
    // A second pass, since a share needs the finished sum.
    for (auto& [key, row] : levels)
    {
        row.share = sum == 0 ? 0 : double (row.total) / double (sum) * 100;
        maxVolume = std::max (maxVolume, row.total);
    }
}

std::vector<PriceVolumeRow> CTickGraph_Data::getVisibleRows()
{
    std::vector<PriceVolumeRow> rows;
    if (! window.clamp (count()))
        return rows;
    // getEnd is inclusive: 5 to 9 gives five rows.
    for (auto row = std::next (levels.begin(), window.getStart()); int (rows.size()) <= window.getEnd() - window.getStart(); ++row)
        rows.push_back (row->second);
    return rows;
}
