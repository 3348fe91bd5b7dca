/*
 * Keeps the codes of a quotation list and the streams for its visible rows. A source is either
 * ranked by the server, through a sort stream, or read and sorted here; allCodes is the full list,
 * rowCodes the part or whole that is shown, and rowIndex leads from a code back to its rows.
 * Stream callbacks do not touch these members: they put their updates into the shared inbox. The
 * window has to be set before a source is started, as it decides how many rows are asked for.
 */
#include <algorithm>

#include "data/quotes/CodeLists.h"
#include "data/quotes/Numbers.h"
#include "data/quotes/QuotationInbox.h"
#include "mdlink/instruments.h"
#include "mdlink/kline.h"
#include "settings/Constants.h"

namespace ns_quote {

namespace {

std::vector<std::string> membersOf (const std::string& source)
{
    v1::stBlock block;
    v1::QNdata_GetBlockInfo (source, block);
    // The block is local, so its codes are moved out instead of copied.
    return { std::make_move_iterator (block.stocks.begin()), std::make_move_iterator (block.stocks.end()) };
}

std::shared_ptr<quote_data::stFullQuote> makeRow (const veltra::FullQuote& update)
{
    auto row = std::make_shared<quote_data::stFullQuote>();
    auto& dyna = row->dyna = mdlink::helper::to_dyna (update);
    // The ratio is computed here from the change: 0.5 on a previous close of 10 gives 5. Without a
    // previous close it is 0, which avoids the division.
    dyna.changeRatio = dyna.preClose > 0 ? roundToDecimals (dyna.change / dyna.preClose * 100, 2) : 0;
    return row;
}

}

bool CQuotationData::isBlock (const std::string& source)
{
    // Either text may stand anywhere in the source's code. setSource asks the server for such a
    // source by its own code.
    return source.find ("qn") != std::string::npos || source.find ("cy") != std::string::npos;
}

bool CQuotationData::isInMarket (const std::string& code) const
{
    // Needs marketCodes sorted, which readMarket sees to.
    return std::binary_search (marketCodes.begin(), marketCodes.end(), code);
}

// Its members change with the instruments.
void CQuotationData::readMarket (int instruments)
{
    // The members are read again only when the number of instruments differs from last time.
    // setSource puts the number to 0, so a new market is read at its first ranking.
    if (std::exchange (rankedInstruments, instruments) == instruments)
        return;
    marketCodes = membersOf (sourceCode);
    std::sort (marketCodes.begin(), marketCodes.end());
}

// A new day may have brought new members. The server tells of those that it ranks.
void CQuotationData::beginDay()
{
    // Clearing loadedSource forces startLocalSource to read the members again. It is empty after
    // setCodes, so a list given by hand is left alone.
    if (sortStream == nullptr && ! std::exchange (loadedSource, {}).empty())
        startLocalSource (request);
}

//==============================================================================
// sources

void CQuotationData::setSource (std::string code, int field, bool largestFirst, bool wholeList)
{
    if (code.empty())
        return;

    la::Sort wanted;
    wanted.code = sourceCode = code;
    wanted.sortField = sortField = field;
    wanted.descending = descending = largestFirst;
    // With the window at row 20 and 30 rows long, 50 are asked for: from the top to the end of the
    // window.
    wanted.count = wholeList ? 0 : windowStart + windowCount;            // 0: all, also those that are listed later on
    // The old ranking is closed even if a local source follows; beginDay takes a missing stream as
    // the sign for one.
    sortStream = nullptr;

    // Fields below 1 are no ranking of the server's, so the list is made here.
    if (field < 1)
        return startLocalSource (wanted);

    // A market is ranked as part of all instruments, in full, and isInMarket tells which of them
    // belong to it. A limited count could be used up by instruments of other markets.
    if (! isBlock (code))
    {
        rankedInstruments = 0;
        wanted.code = allInstruments;
        wanted.count = 0;
    }
    startSortStream (wanted);
}

void CQuotationData::sortBy (int field, bool largestFirst)
{
    // The rows known so far do not hold in the new order.
    rowIndex.clear();
    la::Sort wanted;
    wanted.code = sourceCode;
    wanted.sortField = field;
    wanted.descending = largestFirst;
    wanted.start = windowStart;
    wanted.count = windowCount;
    applyRequest (wanted, true);
}

void CQuotationData::requestRows (int start, int count, bool wholeList)
{
    la::Sort wanted;
    wanted.code = sourceCode;
    wanted.sortField = sortField;
    wanted.descending = descending;
    wanted.start = start;
    wanted.count = count;
    applyRequest (wanted, wholeList);
}

// The window's length is stored even when there is no source yet; its start only with one. Both
// are set before setSource, which works out the count from them.
void CQuotationData::applyRequest (const la::Sort& wanted, bool wholeList)
{
    windowCount = wanted.count;
    if (wanted.code.empty())
        return;

    windowStart = wanted.start;
    setSource (wanted.code, wanted.sortField, wanted.descending, wholeList);
}

void CQuotationData::startSortStream (const la::Sort& wanted)
{
    request = wanted;
    rowCodes.clear();
    nextOrder.reset();
    allValues.clear();
    rankingAwaited = true;
    userWaits();

    // Captures the inbox and a weak owner instead of `this`, so a late answer cannot reach an
    // object that is gone. The number tells the streams apart.
    auto take = [box = inbox, owner = weak_from_this(),
                 number = ++sortNumber] (const mdlink::UnionBlockSort::ReturnT& answer, auto)
    {
        auto copy = std::make_shared<mdlink::UnionBlockSort::ReturnT> (answer);
        box->add (owner, [&] (Updates& content)
        {
            // An answer of stream 4 that arrives after one of stream 5 is dropped; a further push
            // of stream 5 replaces the earlier one.
            if (number >= content.rankingNumber)
            {
                content.ranking = std::move (copy);
                content.rankingNumber = number;
            }
        });
    };
    sortStream = std::make_shared<SortStream> (wanted, take);
}

void CQuotationData::startLocalSource (const la::Sort& wanted)
{
    request = wanted;
    // Reads and sorts anew for another source or a field below -1. With field -1 or 0 and the same
    // source only the notice goes out.
    if (wanted.sortField < -1 || loadedSource != wanted.code)
    {
        allCodes = membersOf (wanted.code);
        sortCodes (allCodes, wanted.sortField, wanted.descending);
        rowCodes = allCodes;
        allValues.clear();
        loadedSource = wanted.code;
        indexRows (rowCodes, 0);
    }
    notifyRows();
}

void CQuotationData::setCodes (const Codes& codes, bool notify)
{
    // Closes the streams and forgets the source first, so that no ranking replaces the given
    // codes.
    reset();
    allCodes = rowCodes = codes;
    indexRows (rowCodes, 0);
    if (notify)
        notifyRows();
}

void CQuotationData::setAllCodes (const Codes& codes)
{
    // Changes the full list alone; the rows follow at the next setWindow.
    allValues.clear();
    allCodes = codes;
}

void CQuotationData::setOrder (const Codes& codes)
{
    allValues.clear();
    nextOrder.reset();
    allCodes = codes;
    // Cuts the rows anew at the same place, so the view stays where it is while the codes in it
    // change.
    setWindow (windowStart, windowCount);
}

// Empties lists, streams and values; the window, the sort field and the listener stay as they are.
void CQuotationData::reset()
{
    sortStream = nullptr;
    rowCodes.clear();
    quoteStreams.clear();
    rowIndex.clear();
    quotes.clear();
    fundFlowStreams.clear();
    financials.clear();
    titleData.clear();
    sourceCode.clear();
    loadedSource.clear();
    nextOrder.reset();
    allValues.clear();
    awaited.clear();
    firstValues.clear();
    rankingAwaited = false;
}

void CQuotationData::removeCode (const std::string& code)
{
    // Does nothing unless both lists are filled.
    if (rowCodes.empty() || allCodes.empty())
        return;

    for (auto* codes : { &rowCodes, &allCodes })
        if (const auto found = std::find (codes->begin(), codes->end(), code); found != codes->end())
            codes->erase (found);

    // A further ranking or a waiting order could bring the code back.
    sortStream = nullptr;
    nextOrder.reset();
    allValues.clear();
    quoteStreams.erase (code);
    fundFlowStreams.erase (code);
    quotes.erase (code);
    // Numbered over the full list from 0, since the places behind the removed code have moved up.
    indexRows (allCodes, 0);
    if (listener != nullptr)
        listener->codeRemoved();
}

void CQuotationData::notifyRows()
{
    if (listener != nullptr)
        listener->rowsChanged();
}

//==============================================================================
// rows

void CQuotationData::setWindow (int start, int count)
{
    windowStart = start;
    windowCount = count;
    // The window is stored even when it lies outside the list; the rows then stay as they were.
    if (start < 0 || start > int (allCodes.size()))
        return;

    // With 100 codes, start 90 and count 30 the end is 100: ten rows, numbered 90 to 99. A
    // negative count gives no rows.
    const auto end = std::min (allCodes.size(), size_t (start) + size_t (std::max (count, 0)));
    rowCodes.assign (allCodes.begin() + start, allCodes.begin() + std::ptrdiff_t (end));
    indexRows (rowCodes, start);
}

void CQuotationData::indexRows (const Codes& codes, int firstRow)
{
    rowIndex.clear();
    // A code that stands in the list twice gets both row numbers.
    for (auto& code : codes)
        rowIndex[code].push_back (firstRow++);
}

std::string CQuotationData::getCodeAt (int row) const
{
    // rowCodes holds either just the window or a longer list, and its size tells which. With start
    // 40 and count 20, row 45 is place 5 among 20 codes, but place 45 among 300.
    const bool onlyWindow = int (rowCodes.size()) <= windowCount;
    const auto place = row < 0 ? -1 : onlyWindow ? row - windowStart : row;
    return place < 0 || place >= int (rowCodes.size()) ? std::string() : rowCodes[size_t (place)];
}

void CQuotationData::copyRowCodes (Codes& out) const
{
    // With no rows `out` keeps what it had, so callers must not take it for the current rows.
    if (! rowCodes.empty())
        out = rowCodes;
}

void CQuotationData::copyVisibleCodes (Codes& out)
{
    const auto size = int (rowCodes.size());
    if (windowCount >= size)
        return copyRowCodes (out);

    // Pulls back a window that reaches past the end and stores that: with 100 codes, count 20 and
    // start 95 it becomes 80. The size is larger than the count here, so the upper limit is not
    // negative.
    windowStart = std::clamp (windowStart.load(), 0, size - windowCount);
    out.assign (rowCodes.begin() + windowStart, rowCodes.begin() + windowStart + windowCount);
}

void CQuotationData::copyAllCodesTo (juce::StringArray& out) const
{
    out.clear();
    for (auto& code : allCodes)
        out.add (code);
}

std::vector<int> CQuotationData::findRows (const std::string& code) const
{
    const auto found = rowIndex.find (code);
    return found == rowIndex.end() ? std::vector<int>() : found->second;
}

int CQuotationData::findRowInList (const std::string& code) const
{
    // The index is quicker but may cover the window alone; the full list is searched for the rest.
    // Both give places in the full list, or -1.
    if (const auto rows = findRows (code); ! rows.empty())
        return rows.front();
    const auto found = code.empty() ? allCodes.end() : std::find (allCodes.begin(), allCodes.end(), code);
    return found == allCodes.end() ? -1 : int (found - allCodes.begin());
}

std::string CQuotationData::codeInList (int row) const
{
    return row >= 0 && row < int (allCodes.size()) ? allCodes[size_t (row)] : std::string();
}

std::vector<int> CQuotationData::findRowsByNumber (const juce::String& number) const
{
    const auto wanted = number.toStdString();
    // Compares what follows the first two characters of a code. The size is tested first because
    // compare throws for a start beyond the end. If several codes share the number, the first one
    // met wins.
    for (auto& [code, rows] : rowIndex)
        if (code.size() >= 2 && code.compare (2, std::string::npos, wanted) == 0)
            return rows;
    return {};
}

//==============================================================================
// subscriptions

void CQuotationData::subscribeCodes (const Codes& visible)
{
    // dataKinds is a set of bits, so one list can have several kinds of data.
    if (dataKinds & fullQuotes)    subscribeQuotes (visible);
    if (dataKinds & financialData) fetchFinancials (visible);
    if (dataKinds & fundFlowData)  subscribeFundFlows (visible);
}

// Closes the streams of all other codes, and gives those that were open before.
template <class Streams> static std::vector<std::string> keepOnly (Streams& streams, const std::vector<std::string>& codes)
{
    const std::set<std::string> wanted (codes.begin(), codes.end());
    std::vector<std::string> kept;
    for (auto stream = streams.begin(); stream != streams.end();)
        if (wanted.contains (stream->first))
            kept.push_back ((stream++)->first);
        else
            stream = streams.erase (stream);
    return kept;
}

void CQuotationData::subscribeQuotes (const Codes& codes)
{
    // An empty list leaves the open streams as they are; subscribeFundFlows closes them all in
    // that case.
    if (codes.empty())
        return;

    // Keeps this object alive while the listener is called, which may let go of it.
    const auto self = shared_from_this();
    const auto kept = keepOnly (quoteStreams, codes);
    // Codes whose stream was just closed are no longer waited for, as no value will come.
    for (auto* notes : { &awaited, &firstValues })
        std::erase_if (*notes, [this] (auto& code) { return ! quoteStreams.contains (code); });
    openQuoteStreams (codes);
    // Codes whose stream stayed open may get no new push soon, so the listener is told to show
    // what is stored. The new ones report through their own streams.
    for (auto& code : kept)
        if (listener != nullptr)
            listener->quoteChanged (code);
}

void CQuotationData::openQuoteStreams (const Codes& codes)
{
    auto take = [box = inbox, owner = weak_from_this()] (const veltra::FullQuote& update, auto)
    {
        auto row = makeRow (update);
        // The row and the clear sign are worked out before add, so the function given to it only
        // stores them.
        box->add (owner, [&, clear = mdlink::helper::is_time2clear (update)] (Updates& content)
        {
            content.quotes.put (std::move (row));
            content.clear = clear;
        });
    };
    // Skips empty codes and opens one stream for a code that is listed twice.
    for (auto& code : codes)
        if (! code.empty() && ! quoteStreams.contains (code))
        {
            userWaits();
            // Noted before the stream opens, so that its first value finds the code waiting.
            awaited.insert (code);
            quoteStreams[code] = std::make_shared<QuoteStream> (code, take, QuoteRequestMask);
        }
}

void CQuotationData::subscribeFundFlows (const Codes& codes)
{
    // The same precaution as in subscribeQuotes; fund flows have no notes of awaited codes to
    // clean up.
    const auto self = shared_from_this();
    const auto kept = keepOnly (fundFlowStreams, codes);
    openFundFlowStreams (codes);
    for (auto& code : kept)
        if (listener != nullptr)
            listener->quoteChanged (code);
}

void CQuotationData::openFundFlowStreams (const Codes& codes)
{
    auto take = [box = inbox, owner = weak_from_this()] (const veltra::BaseFundFlow& update, auto)
    {
        auto flow = mdlink::helper::to_fundflow (update);
        box->add (owner, [&] (Updates& content) { content.fundFlows.put (std::move (flow)); });
    };
    for (auto& code : codes)
        if (! code.empty() && ! fundFlowStreams.contains (code))
            fundFlowStreams[code] = std::make_shared<FundFlowStream> (code, take, TitleMaskGroup2);
}

void CQuotationData::fetchFinancials (const Codes& codes)
{
    Codes came;
    // Only codes with a record are stored and reported; the others keep the record they had, and
    // without any record the listener hears nothing.
    if (! codes.empty())
        for (auto& record : v1::QNdata_getFin (codes))
        {
            financials[record->code] = record;
            came.push_back (record->code);
        }
    if (! came.empty() && listener != nullptr)
        listener->financialsChanged (came);
}

}
