#pragma once

// Below a list of the session, whose rows stay where they are: why it may not be what the broker has now. Takes no room while there is
// nothing to say. Message thread.

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeStyle.h"

class ListNote : public juce::Component
{
public:
    // changed: the page shows the list anew, and lays itself out. In the terminal that is told of new rows already; a page that
    // stands elsewhere hears of them from here.
    ListNote (CTradeData::Lists, std::function<void()> changed, bool isElsewhere = false);
    ~ListNote() override;

    juce::String getText() const;
    juce::Rectangle<int> takeRoom (juce::Rectangle<int> ofPage);     // the rest is the list's

    void paint (juce::Graphics&) override;

private:
    bool shows (std::initializer_list<qntd::ErrorSourceType>) const;            // one of them

    const CTradeData::Lists lists;
    const bool isElsewhere;                                     // without the terminal's buttons
    int stateCallback = -1, accountCallback = -1;
};
