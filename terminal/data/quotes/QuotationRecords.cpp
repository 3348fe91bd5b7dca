// What a list knows of each of its codes.

#include "data/quotes/CQuotationData.h"
#include "mdlink/instruments.h"

namespace ns_quote {

namespace {

// Looks a code up without inserting it, as operator[] would. The pointer is borrowed from the map
// and null for an unknown code, so the finders below test it before they copy.
template <class Map> const typename Map::mapped_type* entryOf (const Map& map, const std::string& code)
{
    const auto found = map.find (code);
    return found == map.end() ? nullptr : &found->second;
}

// Answers from the blocks already known and asks only for a code that is not among them. An answer
// without a blockId is not stored, so the next call asks again; out then keeps what the caller had
// in it, as it does for an empty code.
template <class Ask>
void copyBlock (std::map<std::string, v1::stBlock>& known, const std::string& code, v1::stBlock& out, Ask ask)
{
    if (code.empty())
        return;
    if (auto* block = entryOf (known, code))
    {
        out = *block;
        return;
    }
    v1::stBlock block;
    ask (code, block);
    if (! block.blockId.empty())
        out = known[code] = block;
}

}

// The row is held by the map's shared pointer. putQuote puts another row in its place, so do not
// keep this pointer, or the one that dynaOf takes from it, across an update.
const quote_data::stFullQuote* CQuotationData::rowOf (const std::string& code) const
{
    auto* row = entryOf (quotes, code);
    return row == nullptr ? nullptr : row->get();
}

const v1::Dyna* CQuotationData::dynaOf (const std::string& code) const
{
    auto* row = rowOf (code);
    return row == nullptr ? nullptr : &row->dyna;
}

const v1::FundFlow* CQuotationData::fundFlowOf (const std::string& code) const
{
    return entryOf (fundFlows, code);
}

const v1::Financial* CQuotationData::financialOf (const std::string& code) const
{
    auto* record = entryOf (financials, code);
    return record == nullptr ? nullptr : record->get();
}

bool CQuotationData::findDyna (const juce::String& code, v1::Dyna& out) const
{
    auto* dyna = dynaOf (code.toStdString());
    if (dyna != nullptr)
        out = *dyna;
    return dyna != nullptr;
}

bool CQuotationData::findFundFlow (const juce::String& code, v1::FundFlow& out) const
{
    auto* flow = fundFlowOf (code.toStdString());
    if (flow != nullptr)
        out = *flow;
    return flow != nullptr;
}

bool CQuotationData::findFinancial (const std::string& code, std::shared_ptr<v1::Financial>& out) const
{
    auto* record = entryOf (financials, code);
    if (record != nullptr)
        out = *record;
    return record != nullptr;
}

std::shared_ptr<quote_data::stUserDefineOfTitleData> CQuotationData::findTitleData (const std::string& code,
                                                                                    int index) const
{
    // The index counts a code's records in the order in which putTitleData appended them: with two
    // records, 0 and 1 are answered, while -1 and 2 give null.
    auto* records = entryOf (titleData, code);
    return records == nullptr || index < 0 || index >= int (records->size()) ? nullptr : (*records)[size_t (index)];
}

void CQuotationData::getMarketBlock (const juce::String& code, v1::stBlock& out)
{
    copyBlock (marketBlocks, code.toStdString(), out, v1::QNdata_marketWithstock);
}

void CQuotationData::getIndustryBlock (const juce::String& code, v1::stBlock& out)
{
    copyBlock (industryBlocks, code.toStdString(), out,
               [] (auto& c, auto& block) { v1::QNdata_industryWithstock (c, block, false); });
}

void CQuotationData::putQuote (std::shared_ptr<quote_data::stFullQuote> row)
{
    // A row without a code is dropped, since the code is its key.
    if (row != nullptr && ! row->dyna.code.empty())
        quotes[row->dyna.code] = row;
}

void CQuotationData::putFundFlow (const v1::FundFlow& flow)
{
    if (! flow.code.empty())
        fundFlows[flow.code] = flow;
}

void CQuotationData::putFundFlows (const std::vector<v1::FundFlow>& flows)
{
    for (auto& flow : flows)
        putFundFlow (flow);
}

void CQuotationData::putFinancials (const std::vector<v1::Financial>& records)
{
    // The first record of a code stays; a later one, even in the same batch, is passed over.
    for (auto& record : records)
        if (! financials.contains (record.code))
            financials[record.code] = std::make_shared<v1::Financial> (record);
}

void CQuotationData::putTitleData (const std::vector<quote_data::stUserDefineOfTitleData>& records)
{
    // Appends without looking for duplicates, so the same batch put twice doubles the indexes that
    // findTitleData accepts.
    for (auto& record : records)
        titleData[record.code].push_back (std::make_shared<quote_data::stUserDefineOfTitleData> (record));
}

void CQuotationData::callTitleDataProvider (const juce::String& code, const juce::String& key, TitleCell& out) const
{
    if (titleDataProvider)
        titleDataProvider (code.toStdString(), key, out);
}

}
