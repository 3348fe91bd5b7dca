#include "data/strategy/StrategyCatalogues.h"

#include "settings/ReadJson.h"

using juce::String;
using juce::var;

namespace {

template <class Entry> std::vector<Entry> readList (const var& list, Entry (*read) (const var&))
{
    std::vector<Entry> entries;
    if (const auto* array = list.getArray())
        for (const auto& element : *array)
            entries.push_back (read (element));
    return entries;
}

var dataOf (const std::string& answer)  { return parseJson (String::fromUTF8 (answer.c_str()))["data"]; }

st_xgFactor parseFactor (const var& v)
{
    st_xgFactor f;
    f.id = v["id"].toString();
    f.pid = v["pid"].toString();
    f.title = v["title"].toString();
    f.abbr = v["abbr"].toString();
    f.blockType = v["blockType"].toString().getIntValue();
    f.hasChild = v["hasChild"];
    f.canCustom = v["canCustom"];
    f.mustSelectChild = v["mustSelectChild"];
    f.canCustomUnit = v["canCustomUnit"].toString();
    f.canCustomPointLength = v["canCustomPointLength"].toString().getIntValue();
    f.childHasMultipleChoices = v["childHasMultipleChoices"];
    f.hasAndOrShow = v["hasAndOrShow"];
    f.remarks = v["remarks"].toString();
    f.sectorCode = v["sectorCode"].toString();
    f.defAndOr = v["defAndOr"].toString().getIntValue();
    f.children = readList (v["child"], parseFactor);
    return f;
}

st_buyPri parsePriority (const var& v)
{
    st_buyPri p;
    p.id = v["id"].toString();
    p.pid = v["pid"].toString();
    p.title = v["title"].toString();
    p.abbr = v["abbr"].toString();
    p.titleType = v["titleType"];
    p.hasChild = v["hasChild"];
    p.arrangeInOrder = v["arrangeInOrder"];
    return p;
}

st_sellRule parseSellItem (const var& v)
{
    return { v["title"].toString(), v["id"].toString(), v["pid"].toString(), v["abbr"].toString(), v["arrangeInOrder"].toString(),
             v["type"].toString(), v["remarks"].toString(), {} };
}

st_sellRule parseSellRule (const var& v)
{
    auto rule = parseSellItem (v);
    if (int (v["hasChild"]) != 0)
        rule.children = readList (v["child"], parseSellItem);
    return rule;
}

template <class Entry> const Entry* findTitle (const std::vector<Entry>& list, const String& title)
{
    const auto found = std::find_if (list.begin(), list.end(), [&] (auto& e) { return e.title == title; });
    return found != list.end() ? &*found : nullptr;
}

const st_xgFactor* findTopFactor (const std::vector<FactorGroup>& catalogue, const String& groupKey, const String& title)
{
    for (const auto& group : catalogue)
        if (group.key == groupKey)
            return findTitle (group.items, title);
    return nullptr;
}

}

//==============================================================================
std::vector<FactorGroup> parseFactorCatalogue (const std::string& answer)
{
    auto groups = readList<FactorGroup> (dataOf (answer), [] (const var& v) -> FactorGroup { return { v["title"].toString(), readList (v["list"], parseFactor) }; });
    std::erase_if (groups, [] (auto& g) { return g.items.empty(); });
    return groups;
}

std::vector<BuyPriGroup> parseBuyPriorityCatalogue (const std::string& answer)
{
    return readList<BuyPriGroup> (dataOf (answer), [] (const var& v) -> BuyPriGroup { return { v["title"].toString(), readList (v["list"], parsePriority) }; });
}

std::vector<st_sellRule> parseSellRuleCatalogue (const std::string& answer)  { return readList (dataOf (answer), parseSellRule); }

//==============================================================================
st_xgFactor findFactor (const std::vector<FactorGroup>& catalogue, const String& groupKey, const String& factorTitle,
                        const String& childTitle, const String& grandchildTitle)
{
    const auto* found = findTopFactor (catalogue, groupKey, factorTitle);
    if (found != nullptr)
        found = findTitle (found->children, childTitle);
    if (found != nullptr && grandchildTitle.isNotEmpty())
        found = findTitle (found->children, grandchildTitle);
    return found != nullptr ? *found : st_xgFactor();
}

st_xgFactor findBlockFactor (const std::vector<FactorGroup>& catalogue, int blockType, const String& code)
{
    static const String names[] { L"行业板块", L"概念板块", L"地域板块" };
    if (blockType >= 1 && blockType <= 3)
        if (const auto* blocks = findTopFactor (catalogue, L"选股范围", names[blockType - 1]))
            for (const auto& block : blocks->children)
                if (block.sectorCode == code)
                    return block;
    return {};
}

std::pair<String, st_buyPri> findBuyPriorityFactor (const std::vector<BuyPriGroup>& catalogue, const String& sortKey)
{
    std::pair<String, st_buyPri> found;
    for (const auto& group : catalogue)
        for (const auto& entry : group.items)
            if (entry.abbr == sortKey)
                found = { group.key, entry };
    return found;
}

st_sellRule findSellSignalFactor (const std::vector<st_sellRule>& rules, const String& abbr)
{
    return findBranch (rules, &st_sellRule::abbr, abbr);
}
