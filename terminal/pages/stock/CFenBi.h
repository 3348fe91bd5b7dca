#pragma once

// "TimeDetailLite": the day's trades of one stock, one a row, the latest at the bottom. Keys and wheel turn its pages; a double
// click opens the full page. Message thread.

#include "data/quotes/CTick_Data.h"
#include "pages/stock/StockPanel.h"

class CFenBi : public StockPanel,
               private CTick_Data::Listener
{
public:
    explicit CFenBi (const juce::String& componentName);

    int getSpacing() override                       { return 188; }
    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

protected:
    static constexpr int rowHeight = 21;

    bool showsTradeCount() const;                   // Shanghai does not tell it
    juce::String priceOf (const v1::Tick&) const;
    juce::String volumeOf (const v1::Tick&) const;  // in hands, with its side
    void setVolumeColour (juce::Graphics&, const v1::Tick&) const;

    CTick_Data data;

private:
    void showStock (const std::string& code) override    { data.subscribe (code); }
    void onTickDataChanged() override               { repaint(); }
    void paintRow (juce::Graphics&, juce::Rectangle<int>, const v1::Tick&, const v1::Tick* before) const;
};

juce::String clockText (std::int64_t time);         // "09:25:00", in China
