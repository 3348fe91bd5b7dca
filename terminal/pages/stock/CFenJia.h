#pragma once

// "PriceDetailLite": how the day's volume of one stock is spread over its prices, one a row. Keys and wheel turn its pages; a
// double click opens the full page. Message thread.

#include "data/quotes/CTickGraph_Data.h"
#include "pages/stock/StockPanel.h"

class CFenJia : public StockPanel,
                private CTick_Data::Listener
{
public:
    explicit CFenJia (const juce::String& componentName);

    void paint (juce::Graphics&) override;
    void resized() override                         { fitRows (0, 21); }
    bool keyPressed (const juce::KeyPress&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

protected:
    void fitRows (int above, int height);
    juce::String priceOf (const PriceVolumeRow&) const;
    int priceColour (const PriceVolumeRow&) const;
    void paintBar (juce::Graphics&, juce::Rectangle<int>, const PriceVolumeRow&) const;    // as long as the busiest price allows

    CTickGraph_Data data;

private:
    void showStock (const std::string& code) override    { data.subscribe (code); }
    void onTickDataChanged() override               { repaint(); }
};
