#include "data/quotes/StockPoolData.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "data/Answer.h"
#include "data/quotes/Numbers.h"
#include "data/quotes/ServiceResults.h"
#include "mdlink/instruments.h"

namespace {

struct SortColumn { int fieldId, slot; bool isText = false; };
const SortColumn sortColumns[]
{
    { 294, 68 }, { 295, 16 }, { 296, 12 }, { 297, 13 }, { 298, 14, true }, { 299, 15, true }, { 300, 72 },
    { 301, 17 }, { 302, 18 },
    { 303, 20 }, { 304, 19 }, { 308, 21, true }
};

}

mdlink::ServiceCallback StockPoolData::bind (void (StockPoolData::*store) (const std::string&))
{
    return bindReplyToMessageThread (weak_from_this(), [this, store] (auto answer, auto, auto)
    {
        (this->*store) (answer);
        if (const auto tell = onDataReady)
            tell();
    });
}

void StockPoolData::requestResult (int resultId)
{
    if (resultId == 0)
        xldj::getResult (makeResultHandler());
    else
        xldj::getResultToBack (resultId, bind (&StockPoolData::storeText));
}

mdlink::ServiceCallback StockPoolData::makeResultHandler()
{
    return bind (&StockPoolData::storeRecords);
}

void StockPoolData::storeRecords (const std::string& answer)
{
    parseStockPoolResult (answer, records);
}

void StockPoolData::sortRecords (int fieldId, bool descending)
{
    for (auto& column : sortColumns)
        if (column.fieldId == fieldId)
            std::stable_sort (records.begin(), records.end(), [&] (auto& a, auto& b)
            {
                const auto first = a.second->extra.text (column.slot), second = b.second->extra.text (column.slot);
                if (column.isText)
                    return descending ? first > second : first < second;
                return RankOrder { descending } (readAmountText (first), readAmountText (second));
            });
}

void StockPoolData::reorderByCodes (const std::vector<std::string>& codes)
{
    std::unordered_map<std::string, std::deque<std::shared_ptr<quote_data::stFullQuote>>> left;
    for (auto& [code, row] : records)
        left[code].push_back (row);

    records.clear();
    for (auto& code : codes)
        if (auto found = left.find (code); found != left.end() && ! found->second.empty())
        {
            records.emplace_back (code, found->second.front());
            found->second.pop_front();
        }
}

std::vector<std::string> StockPoolData::getCodes() const
{
    std::vector<std::string> codes;
    for (auto& record : records)
        codes.push_back (record.first);
    return codes;
}

std::vector<std::shared_ptr<quote_data::stFullQuote>> StockPoolData::getRows() const
{
    std::vector<std::shared_ptr<quote_data::stFullQuote>> rows;
    for (auto& record : records)
        rows.push_back (record.second);
    return rows;
}
