#include "data/quotes/BlockSortDataMgr.h"

#include <cmath>

#include "data/Answer.h"
#include "data/quotes/CQuotationTitleMgr.h"
#include "data/quotes/CodeLists.h"
#include "data/quotes/Numbers.h"

void BlockSortDataMgr::requestValues (const std::vector<std::string>& keys, Done whenDone, int patience)
{
    values.clear();
    pending.clear();
    done = std::move (whenDone);
    ++requestNumber;

    la::Sort request;
    request.code = allInstruments;
    for (auto& key : keys)
        if (const auto* column = CQuotationTitleMgr::getInstance()->columnOf (key))
        {
            request.sortField = column->fieldId;
            pending[key] = std::make_shared<ns_quote::SortStream> (
                request,
                [this, key, number = requestNumber, weak = weak_from_this()] (const auto& answer, auto indicator)
                {
                    callOwner (weak,
                               [this, key, number, answer, indicator]
                               {
                                   if (number == requestNumber)
                                       take (key, answer, indicator);
                               });
                });
        }

    if (pending.empty())
        finish (true);
    else
        startTimer (patience);
}

void BlockSortDataMgr::take (const std::string& key, const mdlink::UnionBlockSort::ReturnT& answer,
                             mdlink::getter_indicator indicator)
{
    if (pending.erase (key) == 0)
        return;                                  // a second push on its way while the first was read
    if (indicator != mdlink::indicatorDone)
        return finish (false);

    auto& column = values[key];
    for (auto& [code, value] : answer.rows)
        column[code] = value;
    if (pending.empty())
        finish (true);
}

void BlockSortDataMgr::finish (bool ok)
{
    stopTimer();
    pending.clear();
    ++requestNumber;
    if (const auto tell = std::exchange (done, {}))
        tell (ok);
}

double BlockSortDataMgr::getValue (const std::string& code, const std::string& key) const
{
    const auto column = values.find (key);
    if (column == values.end())
        return std::nan ("");
    const auto value = column->second.find (code);
    return value == column->second.end() || ! hasValue (value->second) ? std::nan ("") : value->second;
}
