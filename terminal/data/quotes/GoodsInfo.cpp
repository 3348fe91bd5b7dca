/*
 * Looks instruments up by code through a map that lives as long as the program.
 */
#include "data/quotes/GoodsInfo.h"

#include <unordered_map>

#include "mdlink/instruments.h"

const v1::ObjInfo& goodsInfoOf (const std::string& code)
{
    static std::unordered_map<std::string, v1::ObjInfo> known;
    static const v1::ObjInfo nothing;

    if (code.empty())
        return nothing;
    if (const auto found = known.find (code); found != known.end())
        return found->second;

    v1::ObjInfo info;
    v1::QNdata_GetGoodsinfo (info, code, 0);
    // Failed lookups are not stored, so the next call asks again. Map growth does not move
    // entries, which keeps returned references valid.
    return info.shortCode.empty() ? nothing : known.emplace (code, std::move (info)).first->second;
}

void getCachedGoodsInfo (const juce::String& code, v1::ObjInfo& out)
{
    if (const auto& info = goodsInfoOf (code.toStdString()); ! info.shortCode.empty())
        out = info;
}
