#pragma once

// The buy and sell rules as documents: one for the strategy services and for a saved strategy, read back when it is edited, and a
// summary for people.

#include "data/strategy/BacktestSettings.h"
#include "data/strategy/StrategyFactors.h"

juce::String buildRulesJson (const st_buyAll&, const st_sellAll&, const BacktestSettings&, bool forSave);
juce::String buildTradeModelJson (const st_buyAll&, const st_sellAll&);

// What the document or the catalogue lacks keeps its default.
void readBuyRules (const juce::var& document, const std::vector<BuyPriGroup>& catalogue, st_buyAll&);
void readSellRules (const juce::var& document, const std::vector<st_sellRule>& catalogue, st_sellAll&);
void readBacktestPeriod (const juce::var& document, BacktestSettings&);               // and the capital
