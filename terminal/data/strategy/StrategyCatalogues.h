#pragma once

// The catalogues of the strategy services, read from their answers, and what is looked up in them.

#include <string>

#include "data/strategy/StrategyFactors.h"

// An answer that cannot be read gives an empty catalogue.
std::vector<FactorGroup> parseFactorCatalogue (const std::string& answer);
std::vector<BuyPriGroup> parseBuyPriorityCatalogue (const std::string& answer);
std::vector<st_sellRule> parseSellRuleCatalogue (const std::string& answer);

// Nothing found: an empty entry.
st_xgFactor findFactor (const std::vector<FactorGroup>&, const juce::String& groupKey, const juce::String& factorTitle,
                        const juce::String& childTitle, const juce::String& grandchildTitle);
st_xgFactor findBlockFactor (const std::vector<FactorGroup>&, int blockType, const juce::String& code);
std::pair<juce::String, st_buyPri> findBuyPriorityFactor (const std::vector<BuyPriGroup>&, const juce::String& sortKey);
st_sellRule findSellSignalFactor (const std::vector<st_sellRule>&, const juce::String& abbr);      // cut down to the way to it
