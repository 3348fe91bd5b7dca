#pragma once

// Head of the column of one stock: its name, price and change, what it belongs to, and its industry, which opens with a click.
// Message thread.

#include "data/quotes/CStockInfoData.h"
#include "pages/stock/StockPanel.h"
#include "pages/stock/StockTags.h"

class CStockInfoTitle final : public StockPanel,
                              private CStockInfoDataBase::Listener
{
public:
    explicit CStockInfoTitle (const juce::String& componentName);

    int getSpacing() override;                      // lower for an index
    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseMove (const juce::MouseEvent&) override;

private:
    void showStock (const std::string& code) override;
    void onQuoteChanged() override                  { repaint(); }
    void onBlockQuoteChanged() override             { repaint(); }
    void paintStock (juce::Graphics&) const;
    void paintTwoLines (juce::Graphics&) const;
    void paintFigures (juce::Graphics&, const juce::Rectangle<int> (&places)[3], float height) const;
    void paintIndustry (juce::Graphics&) const;
    juce::Rectangle<int> industryArea() const;
    bool isLow() const                              { return getHeight() < 85; }     // an index, or beside chips

    CStockInfoData data;
    StockTicker tags;
};
