#pragma once

// How the day's volume of one stock is spread over its prices, the lowest price first. Owned by its panel; message thread.

#include <map>

#include "data/quotes/CTick_Data.h"

struct PriceVolumeRow
{
    double price = 0, share = 0;                    // percent of the day's volume
    std::int64_t total = 0, buy = 0, sell = 0;      // shares
};

class CTickGraph_Data final : public CTick_Data
{
public:
    int count() const override                      { return int (levels.size()); }
    std::vector<PriceVolumeRow> getVisibleRows();
    std::int64_t getMaxVolume() const               { return maxVolume; }

    void mergePriceVolume (const std::vector<v1::stPriVol>&);      // a known price gets the new volumes

private:
    void openStream (const std::string& code) override;
    void clear() override;

    std::map<std::int64_t, PriceVolumeRow> levels;  // by price in its smallest unit
    std::int64_t maxVolume = 0;
    StockStream<mdlink::FetchPriVol> priceStream;
};
