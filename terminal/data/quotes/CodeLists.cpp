#include "data/quotes/CodeLists.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_set>

#include "mdlink/instruments.h"

namespace {

const std::map<std::string, std::string> marketBlocks
{
    { "HS_A", "qn_1_sec_8" }, { "SH_A", "SHind365" }, { "SZ_A", "SZI00051" }, { "SZ_ZX", "SZI00052" }, { "SZ_CY", "SZI00131" },
    { "SH_B", "SHind366" }, { "SZ_B", "SZI00132" }, { "quanbu", "qn_1_sec_1" }, { "diyu", "qn_1_sec_4" }, { "gainian", "qn_1_sec_3" },
    { "hangye", "qn_1_sec_5" }, { "ZS_ZH", "qn_1_sec_2" }, { "ZS_SH", "qn_1_sec_6" }, { "ZS_SZ", "qn_1_sec_7" },
    { "ZS_CY", "qn_1_sec_103" }, { "SZ_KC", "qn_1_sec_101" }, { "BX_GGJH", "qn_1_sec_10" }
};

}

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
    const auto found = marketBlocks.find (code.toStdString());
    return found == marketBlocks.end() ? juce::String() : juce::String (found->second);
}

juce::String marketCodeOfValue (const juce::String& blockId)
{
    for (auto& [code, block] : marketBlocks)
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
