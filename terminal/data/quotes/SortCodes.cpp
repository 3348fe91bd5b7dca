// The order of a list that the server does not rank.

#include <algorithm>

#include "data/quotes/CPinYinMgr.h"
#include "data/quotes/CQuotationData.h"
#include "data/quotes/GoodsInfo.h"
#include "data/quotes/RowFields.h"

namespace ns_quote {

namespace {

template <class Key, class KeyOf, class Before>
void sortByKey (std::vector<std::string>& codes, KeyOf keyOf, Before before)
{
    std::vector<std::pair<Key, size_t>> keys (codes.size());
    for (size_t i = 0; i < codes.size(); ++i)
        keys[i] = { keyOf (codes[i]), i };

    // Equal rows keep their order, so that a list stays quiet.
    std::stable_sort (keys.begin(), keys.end(), [&] (auto& a, auto& b) { return before (a.first, b.first); });

    std::vector<std::string> sorted;
    sorted.reserve (codes.size());
    for (auto& key : keys)
        sorted.push_back (std::move (codes[key.second]));
    codes = std::move (sorted);
}

}

void CQuotationData::sortCodes (Codes& codes, int field, bool largestFirst) const
{
    if (field == QuoteField::none || field == QuoteField::rowNumber)
        return;

    const auto textOrder = [=] (const std::string& a, const std::string& b) { return largestFirst ? a > b : a < b; };
    if (field == QuoteField::code)
        sortByKey<std::string> (
            codes, [] (auto& code) { return code.size() > 2 ? code.substr (2) : std::string(); }, textOrder);
    else if (field == QuoteField::name)
        sortByKey<std::string> (
            codes,
            [pinyin = CPinYinMgr::getInstance()] (auto& code) {
                return pinyin->getInitials (juce::String::fromUTF8 (goodsInfoOf (code).name.c_str()))
                    .toUpperCase()
                    .toStdString();
            },
            textOrder);
    else
        sortByKey<double> (codes, [=, this, isFlow = isFundFlow (field)] (auto& code)
        {
            const auto* dyna = isFlow ? nullptr : dynaOf (code);
            const auto* flow = isFlow ? fundFlowOf (code) : nullptr;
            return dyna != nullptr ? getDynaField (*dyna, field) : flow != nullptr ? getFundFlowField (*flow, field) : std::nan ("");
        }, RankOrder { largestFirst });
}

void CQuotationData::sortWindow (int field, bool largestFirst)
{
    sortField = field;
    descending = largestFirst;

    Codes visible;
    copyVisibleCodes (visible);
    sortCodes (visible, field, largestFirst);

    const auto writeBack = [&] (Codes& codes, int at)
    {
        if (at >= 0 && size_t (at) + visible.size() <= codes.size())
            std::copy (visible.begin(), visible.end(), codes.begin() + at);
    };
    writeBack (rowCodes, int (rowCodes.size()) > windowCount ? windowStart.load() : 0);
    writeBack (allCodes, windowStart);

    for (auto& code : visible)
        rowIndex.erase (code);
    for (size_t i = 0; i < visible.size(); ++i)
        rowIndex[visible[i]].push_back (windowStart + int (i));

    const auto self = shared_from_this();
    for (auto& code : visible)
        if (listener != nullptr)
            listener->quoteChanged (code);
}

}
