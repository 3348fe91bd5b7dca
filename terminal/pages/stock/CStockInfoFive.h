#pragma once

// "PanKouList": the five best levels of one stock on both sides, with the imbalance of its orders. Message thread.

#include "data/quotes/CStockInfoFiveData.h"
#include "pages/stock/StockPanel.h"

class CStockInfoFive final : public StockPanel,
                             private CStockInfoDataBase::Listener
{
public:
    explicit CStockInfoFive (const juce::String& componentName);

    int getSpacing() override                       { return 265; }
    void paint (juce::Graphics&) override;

private:
    void showStock (const std::string& code) override    { data.setStockCode (code, false); }
    void onQuoteChanged() override                  { repaint(); }
    void paintImbalance (juce::Graphics&, juce::Rectangle<int>) const;
    void paintSides (juce::Graphics&, juce::Rectangle<int>) const;
    void paintLevel (juce::Graphics&, juce::Rectangle<int>, const juce::String& caption, double price, std::int64_t volume) const;
    void paintStrength (juce::Graphics&, int y) const;

    CStockInfoFiveData data;
};
