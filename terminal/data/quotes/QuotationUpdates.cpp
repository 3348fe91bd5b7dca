// What the streams bring, and when the list shows it: an order together with the values that it was made from.

#include <algorithm>
#include <cmath>

#include "data/quotes/CodeLists.h"
#include "data/quotes/Numbers.h"
#include "data/quotes/QuotationInbox.h"
#include "data/quotes/RowFields.h"

namespace ns_quote {

namespace {

constexpr double noticeInterval = 100;           // milliseconds: numbers that change faster cannot be read
constexpr double patience = 40;                  // for an order that belongs to new values
constexpr double patienceWithOrder = 100;        // for the values that belong to a new order: it would stand over old ones
constexpr double impatience = 200;               // after the user has sorted or scrolled, what comes shows at once

double now()                                     { return juce::Time::getMillisecondCounterHiRes(); }

// A ranked value that is missing matches anything. A change ratio may differ by half a hundredth,
// with a little room for rounding: 1.23 matches 1.2349 but not 1.2351. Other fields get a
// millionth of the value, at least 0.000001: 5,000,000 allows 5.
bool isSameValue (int field, double ranked, double shown)
{
    const auto rounding = field == QuoteField::changeRatio ? 0.00501 : 1e-6 * std::max (1.0, std::abs (ranked));
    return ! hasValue (ranked) || std::abs (ranked - shown) <= rounding;
}

}

// A one-shot timer: it stops itself before it calls the owner, which starts it again if it still
// has to wait. It also keeps the times that showWhenDue reckons with.
class CQuotationData::Pace : private juce::Timer
{
public:
    explicit Pace (CQuotationData& o) : owner (o) {}
    void wait (double milliseconds)              { startTimer (std::max (1, int (std::ceil (milliseconds)))); }
    void stop()                                  { stopTimer(); }

    // shownAt starts one interval below zero, so the first showing is not held back.
    double shownAt = -noticeInterval, urgentUntil = 0, orderSince = 0;

private:
    void timerCallback() override                { stopTimer(); owner.showWhenDue(); }

    CQuotationData& owner;
};

CQuotationData::CQuotationData()
    : inbox (std::make_shared<Inbox>()), updates (std::make_unique<Updates>()), pace (std::make_unique<Pace> (*this))
{
}

CQuotationData::~CQuotationData()
{
    // Without a listener, nothing that reset does can call back into one; without pace, no timer
    // can call showWhenDue on a list that is going away.
    listener = nullptr;
    pace = nullptr;
    reset();
}

void CQuotationData::userWaits()
{
    if (pace != nullptr)
        pace->urgentUntil = now() + impatience;
}

// Called by the inbox, the timer and offerOrder. It passes three gates: the interval since the
// last showing, something to show, and completeness, which is waited for only until a deadline.
void CQuotationData::showWhenDue()
{
    const auto time = now();
    const auto isUrgent = time < pace->urgentUntil && (rankingAwaited || ! awaited.empty());
    // Shown at 1000 and called at 1030, it waits 70 ms, unless the user has just acted and
    // something is still awaited.
    const auto earliest = isUrgent ? time : pace->shownAt + noticeInterval;
    if (time < earliest)
        return pace->wait (earliest - time);     // the inbox calls no more until it is emptied

    collectUpdates();
    const auto since = updates->since;
    if (since == 0)
        return;
    // Values that came at 500 wait for the rest until 540; with a new order first expected at 520,
    // until 620. After that they show even if incomplete.
    const auto latest = nextOrder ? pace->orderSince + patienceWithOrder : since + patience;
    if (time < latest && ! isComplete())
        return pace->wait (latest - time);
    pace->stop();
    pace->shownAt = time;
    showUpdates();
}

void CQuotationData::collectUpdates()
{
    auto came = inbox->take();
    if (came.since == 0)
        return;
    // The first arrival counts, so later batches cannot push the deadline away.
    if (updates->since == 0)
        updates->since = came.since;
    if (! came.quotes.records.empty())
        updates->clear = came.clear;
    updates->quotes.putAll (std::move (came.quotes));
    updates->fundFlows.putAll (std::move (came.fundFlows));
    // An answer to an earlier sort, or one that comes when there is no sort stream any more, is
    // dropped.
    if (came.ranking != nullptr && came.rankingNumber == sortNumber && sortStream != nullptr)
        takeRanking (*came.ranking);
}

// Makes as many places as the answer's total and fills them from the front; the rest keep an empty
// code and NaN. For a market, codes outside it are skipped without a gap: total 5, answered A, B,
// C with B outside, and a market of three give A, C and one empty place.
void CQuotationData::takeRanking (const mdlink::UnionBlockSort::ReturnT& answer)
{
    if (! isBlock (sourceCode))
        readMarket (answer.total);
    Order order;
    order.codes.assign (size_t (std::max (answer.total, 0)), {});
    order.values.assign (order.codes.size(), std::nan (""));
    size_t next = 0;
    for (auto& [code, value] : answer.rows)
        if (next < order.codes.size() && (isBlock (sourceCode) || isInMarket (code)))
        {
            order.codes[next] = code;
            order.values[next++] = value;
        }
    if (order.codes.empty())
        return;

    if (! isBlock (sourceCode))                  // the market's members, in their order among all instruments
    {
        order.codes.resize (marketCodes.size());
        order.values.resize (marketCodes.size(), std::nan (""));
    }
    expectOrder (std::move (order));
}

// Carries the shown values over to another sequence of codes, where a code may stand more than
// once. With A = 3 and B = 1 shown, the codes B, C, A get 1, NaN, 3.
std::vector<double> CQuotationData::rankedValuesOf (const Codes& codes) const
{
    std::unordered_multimap<std::string, size_t> places;
    for (size_t i = 0; i < codes.size(); ++i)
        places.emplace (codes[i], i);

    std::vector<double> values (codes.size(), std::nan (""));
    for (size_t row = 0; row < std::min (allCodes.size(), allValues.size()); ++row)
        for (auto [place, end] = places.equal_range (allCodes[row]); place != end; ++place)
            values[place->second] = allValues[row];
    return values;
}

void CQuotationData::offerOrder (Order order)
{
    expectOrder (std::move (order));
    // showWhenDue returns while since is 0, so an order without new values has to set it.
    if (updates->since == 0)
        updates->since = now();
    showWhenDue();
}

// Rows that a new order brings to the screen are asked for before it shows.
void CQuotationData::expectOrder (Order order)
{
    // A newer order that replaces a pending one keeps its start time, and so its deadline.
    if (! nextOrder)
        pace->orderSince = now();
    nextOrder = std::move (order);
    Codes coming;
    const auto& codes = nextOrder->codes;
    const auto end = std::min (codes.size(), size_t (windowStart + std::max (0, windowCount.load())));
    for (auto row = size_t (std::max (0, windowStart.load())); row < end; ++row)
        coming.push_back (codes[row]);
    if (dataKinds & fullQuotes)
        openQuoteStreams (coming);
    if (dataKinds & fundFlowData)
        openFundFlowStreams (coming);
}

// Every row on screen has the value that its place was given for.
bool CQuotationData::isComplete() const
{
    if ((dataKinds & fullQuotes) == 0)
        return true;

    const auto& codes = nextOrder ? nextOrder->codes : allCodes;
    const auto& values = nextOrder ? nextOrder->values : allValues;
    const auto end = std::min (codes.size(), size_t (windowStart + std::max (0, windowCount.load())));
    for (auto row = size_t (std::max (0, windowStart.load())); row < end; ++row)
    {
        const auto& code = codes[row];
        if (code.empty() || ! quoteStreams.contains (code))
            continue;
        const auto* came = updates->quotes.find (code);
        if (came == nullptr && awaited.contains (code))
            return false;
        const auto* quote = came != nullptr ? came->get() : rowOf (code);
        if (quote == nullptr)
            return false;
        if (row >= values.size())
            continue;
        if (! isFundFlow (sortField))
        {
            if (! isSameValue (sortField, values[row], getDynaField (quote->dyna, sortField)))
                return false;
            continue;
        }
        const auto* newFlow = updates->fundFlows.find (code);
        const auto* flow = newFlow != nullptr ? newFlow : fundFlowOf (code);
        if (flow == nullptr || ! isSameValue (sortField, values[row], getFundFlowField (*flow, sortField)))
            return false;
    }
    return true;
}

void CQuotationData::showUpdates()
{
    const auto self = shared_from_this();        // a listener may let go of its list
    auto came = std::exchange (*updates, {});

    // A code that has scrolled away meanwhile is of no interest any more.
    auto& newQuotes = came.quotes.records;
    // Erasing moves the records away from the places that Latest noted, so find must not be used
    // on came after this.
    std::erase_if (newQuotes, [this] (auto& row) { return ! quoteStreams.contains (row->dyna.code); });
    auto& newFlows = came.fundFlows.records;
    std::erase_if (newFlows, [this] (auto& flow) { return ! fundFlowStreams.contains (flow.code); });

    // Only the step from false to true starts a day, and a batch without quotes leaves timeToClear
    // as it was.
    const auto isNewDay = ! newQuotes.empty() && ! timeToClear.exchange (came.clear) && came.clear;
    for (auto& row : newQuotes)
    {
        const auto& code = row->dyna.code;
        // The first quote of an awaited code is marked in firstValues; its next one removes the
        // mark.
        awaited.erase (code) > 0 ? void (firstValues.insert (code)) : void (firstValues.erase (code));
        putQuote (row);
    }
    putFundFlows (newFlows);

    if (listener != nullptr)
        listener->updatesBegin();
    // The records are already stored here, so a listener that reads the list on notifyRows finds
    // the new order together with its values.
    if (nextOrder)
    {
        allCodes = std::move (nextOrder->codes);
        allValues = std::move (nextOrder->values);
        nextOrder.reset();
        rankingAwaited = false;
        loadedSource = sourceCode;
        if (windowStart <= int (allCodes.size()))
        {
            setWindow (windowStart, windowCount);
            notifyRows();
        }
    }
    if (isNewDay)
        beginDay();
    for (auto& row : newQuotes)
        if (listener != nullptr)
            listener->quoteChanged (row->dyna.code);
    for (auto& flow : newFlows)
        if (listener != nullptr)
            listener->fundFlowChanged (flow.code, this);
    if (listener != nullptr)
        listener->updatesEnd();
}

}
