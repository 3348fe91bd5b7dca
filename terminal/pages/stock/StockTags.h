#pragma once

// What a stock belongs to (margin trading, northbound trading, its board) as small blue labels. More than three do not fit beside
// the name: they move through their place. Message thread.

#include "pages/stock/Marquee.h"

class StockLogo final : public juce::Component
{
public:
    void setTags (const juce::StringArray&);
    int getContentWidth() const                     { return contentWidth; }
    void paint (juce::Graphics&) override;

private:
    juce::StringArray tags;
    int contentWidth = 0;
};

class StockTicker final : public Marquee
{
public:
    StockTicker();

    void setTags (const juce::StringArray&);
    void resized() override;

private:
    StockLogo logo;
    bool moves = false;
};
