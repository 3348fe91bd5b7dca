/*
 * Collects columns of values by opening one ranking stream per column, and the leading shares by
 * following each sector's quote. What is still awaited stands in the two pending maps; each first
 * answer removes its entry, and the last one ends the request. A failed stream or the timer ends
 * it early with false. Results stay readable until the next request, which clears them.
 */
#include "data/quotes/BlockSortDataMgr.h"

#include <cmath>

#include "data/Answer.h"
#include "data/quotes/CQuotationTitleMgr.h"
#include "data/quotes/CodeLists.h"
#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"
#include "mdlink/kline.h"

void BlockSortDataMgr::requestValues (const std::vector<std::string>& keys, const std::vector<std::string>& codes, Done whenDone, int patience)
{
    values.clear();
    leaders.clear();
    pending.clear();
    pendingLeaders.clear();
    done = std::move (whenDone);
    // Answers already posted for the earlier request carry the old number and are dropped.
    ++requestNumber;

    la::Sort request;
    request.code = allInstruments;
    for (auto& key : keys)
        if (key == "LingZhangGu")
            requestLeaders (codes);
        else if (const auto* column = CQuotationTitleMgr::getInstance()->columnOf (key))
        {
            request.sortField = column->fieldId;
            // The callback captures a weak owner and the number by value, because the answer is
            // handed to callOwner and may run after this object is gone or has begun another
            // request.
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

    // Started before the check below, since that may end the request at once, for instance when no
    // key is known, and finish() then stops the timer.
    startTimer (patience);
    finishWhenComplete();
}

void BlockSortDataMgr::requestLeaders (const std::vector<std::string>& codes)
{
    // Codes that are not sectors are skipped and not waited for, so getLeader gives an empty text
    // for them.
    for (auto& code : codes)
        if (goodsInfoOf (code).type == v1::objSector)
            pendingLeaders[code].follow (code, [this, code] (const veltra::FullQuote& quote)
            {
                leaders[code] = mdlink::helper::to_dyna (quote).leadingCode;
                pendingLeaders.erase (code);
                finishWhenComplete();
            });
}

void BlockSortDataMgr::take (const std::string& key, const mdlink::UnionBlockSort::ReturnT& answer,
                             mdlink::getter_indicator indicator)
{
    if (pending.erase (key) == 0)
        return;                                  // a second push on its way while the first was read
    // One failed column ends the whole request; columns that arrived earlier keep their values.
    if (indicator != mdlink::indicatorDone)
        return finish (false);

    auto& column = values[key];
    // Rows are stored by code, so the order of the ranking is lost here and does not matter.
    for (auto& [code, value] : answer.rows)
        column[code] = value;
    finishWhenComplete();
}

void BlockSortDataMgr::finishWhenComplete()
{
    if (pending.empty() && pendingLeaders.empty())
        finish (true);
}

void BlockSortDataMgr::finish (bool ok)
{
    stopTimer();
    pending.clear();
    pendingLeaders.clear();
    // Raised here too, so that answers still on their way after a timeout change nothing.
    ++requestNumber;
    // `done` is emptied before the call, because the callback may start a new request, which sets
    // it again.
    if (const auto tell = std::exchange (done, {}))
        tell (ok);
}

double BlockSortDataMgr::getValue (const std::string& code, const std::string& key) const
{
    const auto column = values.find (key);
    if (column == values.end())
        return std::nan ("");
    const auto value = column->second.find (code);
    // A stored number that hasValue rejects is given as NaN, like a missing one, so callers have
    // one case to test.
    return value == column->second.end() || ! hasValue (value->second) ? std::nan ("") : value->second;
}

std::string BlockSortDataMgr::getLeader (const std::string& sector) const
{
    const auto found = leaders.find (sector);
    return found == leaders.end() ? std::string() : found->second;
}
