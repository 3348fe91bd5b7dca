#pragma once

// What the user can do with his trades. Each function asks first where money is at stake; the trade is named by its id, for the
// list, the page and even the user may be others when the answer comes. Message thread.

#include <vector>

#include <juce_core/juce_core.h>

void runTrade (const juce::String& id);
void stopTrade (const juce::String& id);
void viewTrade (const juce::String& senderName, const juce::String& id);
void deleteTrade (const juce::String& id);
void deleteTrades (const std::vector<juce::String>& ids);
void stopAllTrades();

void tellTradeOutcomes();                   // from now on, whatever page is open
bool isRefusedByLock();                     // what concerns the account while it is locked; the user is told
