/*
 * Turns the full quotes of a stock and of its sector into figures and tells one listener.
 * setStockCode lets the base stop the old stream and clear, then takes the financial figures, and
 * follows the new code last. followIndustry looks up the sector of objInfo and ends in
 * setBlockCode.
 */
#include "data/quotes/CStockInfoData.h"

#include "mdlink/instruments.h"
#include "mdlink/kline.h"

void deriveTradeCounts (v1::Dyna& quote)
{
    const bool shanghai = quote.code.starts_with ("SH") || quote.code.starts_with ("sh");
    // No trades give 0 instead of a division by zero.
    quote.volumePerTrade = shanghai ? -1 : quote.tradeCount == 0 ? 0 : quote.volume / quote.tradeCount;
    if (shanghai) quote.tradeCount = -1;
}

void CStockInfoData::clearQuote()
{
    quote = {};
    financial = {};
}

void CStockInfoData::setStockCode (const std::string& code, bool loadFinancial)
{
    // The base returns on an empty code too, but that would not end this method.
    if (code.empty()) return;
    CStockInfoDataBase::setStockCode (code, loadFinancial);
    if (loadFinancial)
        if (const auto found = v1::QNdata_getFin ({ code }); ! found.empty() && found.front() != nullptr)
        {
            financial = *found.front();
            quote.totalShares = financial.totalShares;
            quote.floatShares = financial.floatShares;
        }

    stock.follow (code, [this, code] (const veltra::FullQuote& update)
    {
        auto next = mdlink::helper::to_dyna (update);
        // Dropped before it can touch timeToClear or reach the listener.
        if (next.code != code) return;
        timeToClear = mdlink::helper::is_time2clear (update) && ! objInfo.isIndex();
        next.totalShares = quote.totalShares;       // no quote brings these
        next.floatShares = quote.floatShares;
        next.carried = quote.carried;
        deriveTradeCounts (next);
        quote = std::move (next);
        if (listener != nullptr) listener->onQuoteChanged();
    });
}

void CStockInfoData::followIndustry()
{
    industry = {};
    v1::QNdata_industryWithstock (objInfo.code, industry, false);
    // An empty blockCode stops the old sector's stream and follows nothing new.
    setBlockCode (industry.blockCode);
}

void CStockInfoData::setBlockCode (const std::string& code)
{
    CStockInfoDataBase::setBlockCode (code);
    if (code.empty()) return;
    block.follow (code, [this] (const veltra::FullQuote& update)
    {
        blockQuote = mdlink::helper::to_dyna (update);
        if (listener != nullptr) listener->onBlockQuoteChanged();
    });
}
