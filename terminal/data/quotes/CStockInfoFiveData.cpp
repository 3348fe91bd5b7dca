/*
 * Makes five-level records out of full quotes and keeps the latest for one listener. setStockCode
 * has the base stop and clear, then follows the code. Status and levels are both set before the
 * listener hears of a quote.
 */
#include "data/quotes/CStockInfoFiveData.h"

#include "mdlink/kline.h"

static constexpr std::uint8_t openingAuction = 23;

FiveLevelRecord fiveLevelsOf (const veltra::FullQuote& quote)
{
    auto record = mdlink::helper::to_fiveorder (quote);
    if (record.phaseCode == openingAuction)
    {
        for (int level = 0; level < 5; ++level)
        {
            record.buyPrices[level] = record.sellPrices[level] = 0;
            record.buyVolumes[level] = record.sellVolumes[level] = 0;
        }
        // Both sides show the same price at the first level, each with its own auction volume.
        record.buyPrices[0] = record.sellPrices[0] = mdlink::helper::to_dyna (quote).lastPrice;
        record.buyVolumes[0] = record.auctionBuyVolume;
        record.sellVolumes[0] = record.auctionSellVolume;
    }
    return record;
}

void CStockInfoFiveData::clearQuote()
{
    stock.stop();
    // When the base calls this on a change of stock, it fills objInfo again afterwards.
    objInfo = {};
    levels = {};
    status = -1;
}

void CStockInfoFiveData::setStockCode (const std::string& code, bool loadFinancial)
{
    if (code.empty()) return;
    CStockInfoDataBase::setStockCode (code, loadFinancial);
    stock.follow (code, [this, code] (const veltra::FullQuote& quote)
    {
        auto record = fiveLevelsOf (quote);
        if (record.code != code) return;            // its prices may go into an order
        timeToClear = mdlink::helper::is_time2clear (quote);
        status = mdlink::helper::to_status (quote);
        levels = std::move (record);
        if (listener != nullptr) listener->onQuoteChanged();
    });
}
