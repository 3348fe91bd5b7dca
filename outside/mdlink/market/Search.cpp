// The search of the status bar, the stock picker and the order form: instruments, function keys, formulas.

#include <algorithm>
#include <mutex>

#include "mdlink/instruments.h"
#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/Records.h"

namespace v1 {

namespace {

std::mutex listsMutex;                                       // guards the two lists, which the program replaces as a whole
std::vector<ObjInfo> functionKeys, formulas;

enum Mask { maskShares = 1, maskKeys = 2, maskFormulas = 4, maskIndices = 16, maskSectors = 32 };

std::string lower (std::string text)
{
    for (char& c : text)
        if (c >= 'A' && c <= 'Z')
            c = char (c - 'A' + 'a');
    return text;
}

struct Candidate { std::string shortCode, code, initials, name; };

// 1 equal, 2 code begins with it, 3 initials begin with it, 4 name contains it; 0 no hit
int rank (const std::string& text, const Candidate& c)
{
    const auto shortCode = lower (c.shortCode), code = lower (c.code), initials = lower (c.initials),
        name = lower (c.name);
    if (text == shortCode || text == code || text == initials || text == name)
        return 1;
    if (shortCode.starts_with (text) || code.starts_with (text))
        return 2;
    if (initials.starts_with (text))
        return 3;
    return name.find (text) != std::string::npos ? 4 : 0;
}

void replace (std::vector<ObjInfo>& list, std::vector<ObjInfo> with)
{
    std::lock_guard lock (listsMutex);
    list.swap (with);
}

ObjInfo candidate (int category, const std::string& code, const std::string& shortCode, const std::string& name)
{
    ObjInfo info;
    info.code = code;
    info.shortCode = shortCode;
    info.name = info.label = name;
    info.category = info.type = category;
    return info;
}

}

void QNdata_updateFunctionKeyInfo (const std::vector<std::string>& keys, const std::vector<std::string>& captions,
                                   int category)
{
    std::vector<ObjInfo> list;
    for (std::size_t i = 0; i < std::min (keys.size(), captions.size()); ++i)
        list.push_back (candidate (category, keys[i], keys[i], captions[i]));
    replace (functionKeys, std::move (list));
}

void QNdata_updateFormulaInfo (const std::vector<std::string>& initials, const std::vector<std::string>& names,
                               int category)
{
    std::vector<ObjInfo> list;
    for (std::size_t i = 0; i < std::min (initials.size(), names.size()); ++i)
        list.push_back (candidate (category, names[i], initials[i], names[i]));
    replace (formulas, std::move (list));
}

// A pasted code often brings some, from a web page also those of other kinds.
static std::string withoutBlanks (std::string text)
{
    for (std::size_t before = 0; before != text.size();)
    {
        before = text.size();
        for (const std::string blank : { " ", "\t", "\r", "\n", "\u00a0", "\u3000" })
        {
            if (text.starts_with (blank))
                text.erase (0, blank.size());
            if (text.ends_with (blank))
                text.erase (text.size() - blank.size());
        }
    }
    return text;
}

std::vector<ObjInfo> QNdata_SpiritChange (const std::string& typed, int limit, int mask)
{
    const auto text = lower (withoutBlanks (typed));
    if (text.empty() || limit <= 0)
        return {};

    // Indices and instruments are only copied into records once they are among the hits.
    struct Hit { int rank, order; const std::string* code; int index; const ObjInfo* info; };
    std::vector<Hit> hits;
    const auto order = [] (int category) { return category == objStock ? 0 : category == objIndex ? 1 : category; };
    const auto world = mdlink::market::BuiltInMarket::get().moment().world;
    for (int i = 0; i < int (world->instruments().size()); ++i)
    {
        const auto& one = world->at (i);
        const int category = one.type == objSector ? objSector : one.isIndex() ? objIndex : objStock;
        if ((mask & (category == objStock ? maskShares : category == objIndex ? maskIndices : maskSectors)) != 0)
            if (const int r = rank (text, { one.code.substr (2), one.code, one.initials, one.name }); r > 0)
                hits.push_back ({ r, order (category), &one.code, i, nullptr });
    }
    std::lock_guard lock (listsMutex);
    for (auto [bit, list] : { std::pair { maskKeys, &functionKeys }, { maskFormulas, &formulas } })
        if ((mask & bit) != 0)
            for (const auto& info : *list)
                if (const int r = rank (text, { info.shortCode, info.code, info.shortCode, info.name }); r > 0)
                    hits.push_back ({ r, order (info.category), &info.code, -1, &info });

    const auto count = std::min (hits.size(), std::size_t (limit));
    std::partial_sort (hits.begin(), hits.begin() + std::ptrdiff_t (count), hits.end(), [] (const Hit& a, const Hit& b)
    {
        return std::tuple (a.rank, a.order, *a.code) < std::tuple (b.rank, b.order, *b.code);
    });
    std::vector<ObjInfo> found;
    for (std::size_t i = 0; i < count; ++i)
        found.push_back (hits[i].info != nullptr ? *hits[i].info : mdlink::market::infoOf (*world, hits[i].index));
    return found;
}

}
