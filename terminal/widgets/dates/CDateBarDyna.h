#pragma once

// A date bar that follows the market: its date, months and days move on with each new trading day. Message thread.

#include "widgets/dates/CDateBar.h"

class CDateBarDyna : public CDateBar
{
public:
    CDateBarDyna (const juce::String& placeholder, bool autoLoad);  // autoLoad: starts by itself

    // Midnight of the chosen day; 0 without one, and with zeroForLatest also for the market's own day.
    juce::int64 getSelectedSeconds (bool zeroForLatest) const;

    void marketTimeChanged (juce::int64 seconds, bool newTradingDay);

    std::function<void()> onServerDate;                             // date and limits have followed the market

    void handleCommandMessage (int id) override;
    void mouseUp (const juce::MouseEvent&) override;

private:
    Date lastServerDate;
    std::shared_ptr<void> marketTime;
};
