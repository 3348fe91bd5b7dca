#pragma once

// Over a list of the session: why it may not be what the broker has now. Takes no room while there is nothing to say.
// Message thread.

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeStyle.h"

class ListNote : public juce::Component
{
public:
    ListNote (CTradeData::Lists, std::function<void()> changed);    // the page shows the list anew, and lays itself out
    ~ListNote() override;

    juce::String getText() const;
    juce::Rectangle<int> takeRoom (juce::Rectangle<int> ofPage);     // the rest is the list's

    void paint (juce::Graphics&) override;

private:
    const CTradeData::Lists lists;
    int stateCallback = -1;
};
