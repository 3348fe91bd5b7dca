#pragma once

// "CommodityInfo": the figures of one stock in two columns. Which ones, and in which order, says the layout file, for indices,
// stocks and STAR stocks. Message thread.

#include "data/quotes/CStockInfoData.h"
#include "data/quotes/Global_QuoteDataMgr.h"
#include "pages/stock/StockPanel.h"

class CStockInfoDetail final : public StockPanel,
                               private CStockInfoDataBase::Listener,
                               private Global_QuoteDataMgr::Listener
{
public:
    explicit CStockInfoDetail (const juce::String& componentName);
    ~CStockInfoDetail() override;

    int getSpacing() override                       { return 175; }
    void paint (juce::Graphics&) override;

private:
    void showStock (const std::string& code) override    { data.setStockCode (code, true); }
    void onQuoteChanged() override                  { repaint(); }
    void onIndexQuote (const std::string& code) override;

    CStockInfoData data;
    juce::var layout;                               // captions by kind
};
