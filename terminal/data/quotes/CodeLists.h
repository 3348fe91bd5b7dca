#pragma once

// Lists of codes and the blocks they come from. Message thread.

#include <string>
#include <vector>

#include <juce_core/juce_core.h>

inline constexpr const char* allInstruments = "qn_1_sec_19";                // a block: shares, indices and sectors

int getBlockStockCount (const std::string& blockId);                     // members of a block

juce::String valueOfMarketCode (const juce::String& code);               // "HS_A" = "qn_1_sec_8"; unknown: empty
juce::String marketCodeOfValue (const juce::String& blockId);

void removeDuplicateCodes (std::vector<std::string>& codes);             // the first of each stays, in order
bool hasDuplicateCodes (const std::vector<std::string>& codes);
