#pragma once

// One index in the status bar: short name, price, change. A double click opens it. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/quotes/Global_QuoteDataMgr.h"

class Quote_Label final : public juce::Component
{
public:
    explicit Quote_Label (const std::string& indexCode);

    void setQuote (const IndexQuote&);                          // of another index: nothing happens
    enum Column { name = 1, price, change, changePercent, amount };
    juce::String getColumnText (int column) const;
    int getIdealWidth() const;                                  // with every figure in full
    void setTextGap (int pixels);                               // between its figures: 20, less in a narrow window
    static juce::String getShortName (const juce::String& indexName);

    void paint (juce::Graphics&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

private:
    const std::string code;
    IndexQuote quote;
    int textGap = 20;
};
