#include "data/quotes/CodeLists.h"

#include <map>
#include <unordered_set>

#include "mdlink/instruments.h"
#include "settings/Constants.h"

int getBlockStockCount (const std::string& blockId)
{
    static std::map<std::string, int> known;     // an empty block is asked for again: it may not have arrived yet
    if (blockId.empty())
        return 0;
    if (const auto found = known.find (blockId); found != known.end())
        return found->second;

    v1::stBlock block;
    v1::QNdata_GetBlockInfo (blockId, block);
    const auto count = int (block.stocks.size());
    if (count > 0)
        known[blockId] = count;
    return count;
}

juce::String valueOfMarketCode (const juce::String& code)
{
    const auto found = MARKET_BLOCK_MAP.find (code.toStdString());
    return found == MARKET_BLOCK_MAP.end() ? juce::String() : juce::String (found->second);
}

juce::String marketCodeOfValue (const juce::String& blockId)
{
    for (auto& [code, block] : MARKET_BLOCK_MAP)
        if (blockId == juce::String (block))
            return code;
    return {};
}

void removeDuplicateCodes (std::vector<std::string>& codes)
{
    std::unordered_set<std::string> seen;
    std::erase_if (codes, [&] (auto& code) { return ! seen.insert (code).second; });
}

bool hasDuplicateCodes (const std::vector<std::string>& codes)
{
    return std::unordered_set<std::string> (codes.begin(), codes.end()).size() < codes.size();
}
