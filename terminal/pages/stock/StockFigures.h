#pragma once

// The figures of a stock by their captions, as text and colour.

#include "data/quotes/CStockInfoData.h"

struct StockFigure
{
    juce::String text;
    int colour;
};

StockFigure stockFigure (const juce::String& caption, const CStockInfoData&);      // unknown caption: no text

// "1.23亿", "5.60万", "123.00"; never negative.
juce::String formatAmount (double);
