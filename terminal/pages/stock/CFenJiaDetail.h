#pragma once

// "PriceDetail": how the day's volume of one stock is spread over its prices, with both sides of the trades, over the whole page.
// Message thread.

#include <array>

#include "pages/stock/CFenJia.h"

class CFenJiaDetail final : public CFenJia
{
public:
    explicit CFenJiaDetail (const juce::String& componentName) : CFenJia (componentName) {}

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override     {}

private:
    enum Column { number, price, total, buy, sell, bar, share, columnCount };
    using Cells = std::array<juce::Rectangle<int>, columnCount>;
    static Cells split (juce::Rectangle<int> row);
};
