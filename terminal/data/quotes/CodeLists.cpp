/*
 * Counts the stocks of a block, translates between market codes and block ids, and finds repeated
 * codes by means of a set.
 */
#include "data/quotes/CodeLists.h"

#include <unordered_set>

#include "mdlink/instruments.h"
#include "settings/Constants.h"

int getBlockStockCount (const std::string& blockId)
{
    v1::stBlock block;                           // not kept: new stocks are listed while the program runs
    if (! blockId.empty())
        v1::QNdata_GetBlockInfo (blockId, block);
    return int (block.stocks.size());
}

juce::String valueOfMarketCode (const juce::String& code)
{
    const auto found = MARKET_BLOCK_MAP.find (code.toStdString());
    return found == MARKET_BLOCK_MAP.end() ? juce::String() : juce::String (found->second);
}

juce::String marketCodeOfValue (const juce::String& blockId)
{
    // Searches by value, so it walks the map; if two codes had one block, the first in the map's
    // order would be returned.
    for (auto& [code, block] : MARKET_BLOCK_MAP)
        if (blockId == juce::String (block))
            return code;
    return {};
}

void removeDuplicateCodes (std::vector<std::string>& codes)
{
    std::unordered_set<std::string> seen;
    // insert reports false for a code that is already in seen, so just the repeats are erased.
    std::erase_if (codes, [&] (auto& code) { return ! seen.insert (code).second; });
}

bool hasDuplicateCodes (const std::vector<std::string>& codes)
{
    return std::unordered_set<std::string> (codes.begin(), codes.end()).size() < codes.size();
}
