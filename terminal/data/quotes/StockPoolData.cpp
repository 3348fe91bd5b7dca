#include "data/quotes/StockPoolData.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "data/Answer.h"
#include "data/quotes/QuoteValue.h"
#include "data/quotes/RowFields.h"
#include "data/quotes/ServiceResults.h"
#include "mdlink/instruments.h"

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
    const auto* value = valueOfField (fieldId);
    if (value == nullptr || value->source.slot == ResultSlot::none)
        return;

    const auto slot = value->source.slot;
    const auto isDay = slot == ResultSlot::openedAt || slot == ResultSlot::closedAt || slot == ResultSlot::matchedAt;
    std::stable_sort (records.begin(), records.end(), [&] (auto& first, auto& second)
    {
        const auto &a = first.second->extra, &b = second.second->extra;
        if (isDay)
            return descending ? a.text (slot) > b.text (slot) : a.text (slot) < b.text (slot);
        return RankOrder { descending } (getExtraFieldValue (a, fieldId), getExtraFieldValue (b, fieldId));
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
