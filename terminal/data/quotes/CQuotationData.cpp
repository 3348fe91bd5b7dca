#include "data/quotes/CQuotationData.h"

#include <algorithm>
#include <mutex>

#include "data/quotes/CodeLists.h"
#include "data/quotes/Numbers.h"
#include "mdlink/instruments.h"
#include "mdlink/kline.h"
#include "settings/Constants.h"

namespace ns_quote {

namespace {

constexpr int noticeInterval = 100;              // milliseconds: numbers that change faster cannot be read
const char* const allInstruments = "qn_1_sec_19";

bool isBlock (const std::string& source)         // else a market or board, ranked among all instruments
{
    return source.find ("qn") != std::string::npos || source.find ("cy") != std::string::npos;
}

std::vector<std::string> membersOf (const std::string& source)
{
    v1::stBlock block;
    v1::QNdata_GetBlockInfo (source, block);
    return { std::make_move_iterator (block.stocks.begin()), std::make_move_iterator (block.stocks.end()) };
}

std::shared_ptr<quote_data::stFullQuote> makeRow (const veltra::FullQuote& update)
{
    auto row = std::make_shared<quote_data::stFullQuote>();
    auto& dyna = row->dyna = mdlink::helper::to_dyna (update);
    dyna.changeRatio = dyna.preClose > 0 ? roundToDecimals (dyna.change / dyna.preClose * 100, 2) : 0;
    return row;
}

const std::string& codeOf (const std::shared_ptr<quote_data::stFullQuote>& row) { return row->dyna.code; }
const std::string& codeOf (const v1::FundFlow& flow)                            { return flow.code; }

// The newest record of each code, in the order in which the codes came.
template <class Record> struct Latest
{
    std::vector<Record> records;
    std::unordered_map<std::string, size_t> places;

    void put (Record record)
    {
        const auto [place, isNew] = places.try_emplace (codeOf (record), records.size());
        if (isNew)
            records.push_back (std::move (record));
        else
            records[place->second] = std::move (record);
    }
};

}

struct CQuotationData::Inbox
{
    struct Content
    {
        Latest<std::shared_ptr<quote_data::stFullQuote>> quotes;
        Latest<v1::FundFlow> fundFlows;
        std::shared_ptr<mdlink::UnionBlockSort::ReturnT> ranking;
        std::uint64_t rankingNumber = 0;
        bool clear = false;
    };

    std::mutex lock;
    Content content;
    bool announced = false;

    // On a stream's thread: notes what came, and calls the owner once for all that comes until it looks.
    template <class Note> void add (const std::weak_ptr<CQuotationData>& owner, Note note)
    {
        {
            const std::lock_guard guard (lock);
            note (content);
            if (std::exchange (announced, true))
                return;
        }
        juce::MessageManager::callAsync ([owner] { if (const auto alive = owner.lock()) alive->updatesWait(); });
    }

    Content take()
    {
        const std::lock_guard guard (lock);
        announced = false;
        return std::exchange (content, {});
    }
};

class CQuotationData::Pace : private juce::Timer
{
public:
    explicit Pace (CQuotationData& o) : owner (o) {}

    void noticeWhenDue()
    {
        const auto waited = juce::Time::getMillisecondCounterHiRes() - last;
        if (waited >= noticeInterval)
            notice();
        else
            startTimer (std::max (1, noticeInterval - int (waited)));
    }

private:
    void timerCallback() override                { notice(); }

    void notice()
    {
        stopTimer();
        last = juce::Time::getMillisecondCounterHiRes();
        owner.takeUpdates();
    }

    CQuotationData& owner;
    double last = -noticeInterval;
};

CQuotationData::CQuotationData() : inbox (std::make_shared<Inbox>()), pace (std::make_unique<Pace> (*this)) {}

CQuotationData::~CQuotationData()
{
    listener = nullptr;
    pace = nullptr;
    reset();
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
    wanted.count = wholeList ? getBlockStockCount (code) : windowStart + windowCount;
    sortStream = nullptr;

    if (field < 1)
        return startLocalSource (wanted);

    if (! isBlock (code))
    {
        marketCodes = membersOf (code);
        std::sort (marketCodes.begin(), marketCodes.end());
        wanted.code = allInstruments;
        wanted.count = getBlockStockCount (allInstruments);
    }
    startSortStream (wanted);
}

void CQuotationData::sortBy (int field, bool largestFirst)
{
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
    rankedCodes.clear();

    auto take = [box = inbox, owner = weak_from_this(),
                 number = ++sortNumber] (const mdlink::UnionBlockSort::ReturnT& answer, auto)
    {
        auto copy = std::make_shared<mdlink::UnionBlockSort::ReturnT> (answer);
        box->add (owner, [&] (Inbox::Content& content)
        {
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
    if (wanted.sortField < -1 || loadedSource != wanted.code)
    {
        allCodes = membersOf (wanted.code);
        sortCodes (allCodes, wanted.sortField, wanted.descending);
        rowCodes = allCodes;
        loadedSource = wanted.code;
        indexRows (rowCodes, 0);
    }
    notifyRows();
}

void CQuotationData::setCodes (const Codes& codes, bool notify)
{
    reset();
    allCodes = rowCodes = codes;
    indexRows (rowCodes, 0);
    if (notify)
        notifyRows();
}

void CQuotationData::setAllCodes (const Codes& codes)
{
    allCodes = codes;
}

void CQuotationData::setOrder (const Codes& codes)
{
    allCodes = codes;
    setWindow (windowStart, windowCount);
}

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
}

void CQuotationData::removeCode (const std::string& code)
{
    if (rowCodes.empty() || allCodes.empty())
        return;

    for (auto* codes : { &rowCodes, &allCodes })
        if (const auto found = std::find (codes->begin(), codes->end(), code); found != codes->end())
            codes->erase (found);

    sortStream = nullptr;
    quoteStreams.erase (code);
    fundFlowStreams.erase (code);
    quotes.erase (code);
    indexRows (allCodes, 0);
    if (listener != nullptr)
        listener->codeRemoved();
}

//==============================================================================
// what the streams bring

void CQuotationData::updatesWait()
{
    pace->noticeWhenDue();
}

void CQuotationData::takeUpdates()
{
    const auto self = shared_from_this();        // a listener may let go of its list
    auto came = inbox->take();
    if (listener != nullptr)
        listener->updatesBegin();

    if (came.ranking != nullptr && came.rankingNumber == sortNumber && sortStream != nullptr)
        takeRanking (*came.ranking);

    // A code that has scrolled away meanwhile is of no interest any more.
    auto& newQuotes = came.quotes.records;
    std::erase_if (newQuotes, [this] (auto& row) { return ! quoteStreams.contains (row->dyna.code); });
    if (! newQuotes.empty())
        timeToClear = came.clear;
    for (auto& row : newQuotes)
        putQuote (row);
    for (auto& row : newQuotes)
        if (listener != nullptr)
            listener->quoteChanged (row->dyna.code);

    for (auto& flow : came.fundFlows.records)
        if (fundFlowStreams.contains (flow.code))
        {
            putFundFlow (flow);
            if (listener != nullptr)
                listener->fundFlowChanged (flow.code, this);
        }
    if (listener != nullptr)
        listener->updatesEnd();
}

void CQuotationData::takeRanking (const mdlink::UnionBlockSort::ReturnT& answer)
{
    rankedCodes.assign (size_t (std::max (answer.total, 0)), {});
    const auto delivered = std::min (answer.rows.size(), rankedCodes.size());
    for (size_t i = 0; i < delivered; ++i)
        rankedCodes[i] = answer.rows[i].first;
    if (rankedCodes.empty())
        return;

    if (isBlock (sourceCode))
        allCodes = rankedCodes;
    else
    {
        allCodes.assign (marketCodes.size(), {});
        size_t next = 0;
        for (auto& code : rankedCodes)
            if (next < allCodes.size() && std::binary_search (marketCodes.begin(), marketCodes.end(), code))
                allCodes[next++] = code;
    }
    loadedSource = sourceCode;

    if (windowStart > int (allCodes.size()))
        return;
    setWindow (windowStart, windowCount);
    notifyRows();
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
    if (start < 0 || start > int (allCodes.size()))
        return;

    const auto end = std::min (allCodes.size(), size_t (start) + size_t (std::max (count, 0)));
    rowCodes.assign (allCodes.begin() + start, allCodes.begin() + std::ptrdiff_t (end));
    indexRows (rowCodes, start);
}

void CQuotationData::indexRows (const Codes& codes, int firstRow)
{
    rowIndex.clear();
    for (auto& code : codes)
        rowIndex[code].push_back (firstRow++);
}

std::string CQuotationData::getCodeAt (int row) const
{
    const bool onlyWindow = int (rowCodes.size()) <= windowCount;
    const auto place = row < 0 ? -1 : onlyWindow ? row - windowStart : row;
    return place < 0 || place >= int (rowCodes.size()) ? std::string() : rowCodes[size_t (place)];
}

void CQuotationData::copyRowCodes (Codes& out) const
{
    if (! rowCodes.empty())
        out = rowCodes;
}

void CQuotationData::copyVisibleCodes (Codes& out)
{
    const auto size = int (rowCodes.size());
    if (windowCount >= size)
        return copyRowCodes (out);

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
    for (auto& [code, rows] : rowIndex)
        if (code.size() >= 2 && code.compare (2, std::string::npos, wanted) == 0)
            return rows;
    return {};
}

//==============================================================================
// subscriptions

void CQuotationData::subscribeCodes (const Codes& visible)
{
    if (dataKinds & fullQuotes)    subscribeQuotes (visible);
    if (dataKinds & financialData) fetchFinancials (visible);
    if (dataKinds & fundFlowData)  subscribeFundFlows (visible);
}

template <class Streams, class Open>
CQuotationData::Codes CQuotationData::follow (Streams& streams, const Codes& codes, Open open)
{
    const std::set<std::string> wanted (codes.begin(), codes.end());
    Codes kept;
    for (auto stream = streams.begin(); stream != streams.end();)
        if (wanted.contains (stream->first))
            kept.push_back ((stream++)->first);
        else
            stream = streams.erase (stream);

    for (auto& code : wanted)
        if (! code.empty() && ! streams.contains (code))
            streams[code] = open (code);
    return kept;
}

void CQuotationData::subscribeQuotes (const Codes& codes)
{
    if (codes.empty())
        return;

    auto take = [box = inbox, owner = weak_from_this()] (const veltra::FullQuote& update, auto)
    {
        auto row = makeRow (update);
        box->add (owner, [&, clear = mdlink::helper::is_time2clear (update)] (Inbox::Content& content)
        {
            content.quotes.put (std::move (row));
            content.clear = clear;
        });
    };
    const auto self = shared_from_this();
    for (auto& code : follow (quoteStreams, codes,
                              [&] (auto& c) { return std::make_shared<QuoteStream> (c, take, QuoteRequestMask); }))
        if (listener != nullptr)
            listener->quoteChanged (code);
}

void CQuotationData::subscribeFundFlows (const Codes& codes)
{
    auto take = [box = inbox, owner = weak_from_this()] (const veltra::BaseFundFlow& update, auto)
    {
        auto flow = mdlink::helper::to_fundflow (update);
        box->add (owner, [&] (Inbox::Content& content) { content.fundFlows.put (std::move (flow)); });
    };
    const auto self = shared_from_this();
    for (auto& code : follow (fundFlowStreams, codes,
                              [&] (auto& c) { return std::make_shared<FundFlowStream> (c, take, TitleMaskGroup2); }))
        if (listener != nullptr)
            listener->quoteChanged (code);
}

void CQuotationData::fetchFinancials (const Codes& codes)
{
    Codes came;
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
