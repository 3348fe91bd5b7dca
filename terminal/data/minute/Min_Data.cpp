/*
 * Collects the minutes of one instrument by day, from a live stream or from one history request,
 * and tells the listener from which moment on they changed. setCode and requestHistory both go
 * through prepare, which ends the old subscription, raises the request number and empties the
 * data. Each answer passes through receive, which merges it into allDays, selects shownDays and
 * works out a price range around the previous close. shownDays points into allDays, so selectDays
 * has to follow when days are added or dropped.
 */
#include "data/minute/Min_Data.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "data/Answer.h"
#include "data/minute/MinuteTime.h"
#include "data/quotes/GoodsInfo.h"
#include "mdlink/instruments.h"
#include "mdlink/kline.h"

static constexpr int unknownStatus = 4, auctionStatus = 2, beforeAuction = 1, minuteColumn = 16;
static constexpr double indexReach = 0.01;           // of an axis without prices, where no limit holds them
// The greatest value there is, so that std::min with the time of any accepted record replaces it.
static constexpr std::int64_t nothingNew = std::numeric_limits<std::int64_t>::max();

Min_Data::Min_Data (Listener& l) : listener (l)     {}
Min_Data::~Min_Data()                               { unsubscribe(); }

//======================================================================================================================
void Min_Data::setCode (const juce::String& wanted)
{
    auto next = wanted.toStdString();
    if (indexInstead && ! next.empty())
        next = v1::QNdata_getIndexStockWithCode (next);
    // The same code goes through again when a past day is shown, because that is the way back to
    // live data.
    if (next.empty() || (next == code && historyDate == 0))
        return;

    // This has to come before makeCallback, which copies the request number that prepare raises,
    // and before the stream is looked up by the new code.
    prepare (next);
    historyDate = 0;
    stream = IQuoteStock<mdlink::FetchMinData>::get (code);
    if (stream != nullptr)
        subscription = stream->subscribe (makeCallback(), Title().set (minuteColumn));
}

void Min_Data::requestHistory (const juce::String& wanted, std::int64_t day)
{
    if (wanted.isEmpty() || day <= 0)
        return;
    // A past day stands alone, and setDays refuses other counts while historyDate is set. The
    // count stays 1 after a return to live data.
    dayCount = 1;
    historyDate = midnightOf (day);
    prepare (wanted.toStdString());
    mdlink::getHisMin (code, historyDate, makeCallback());
}

void Min_Data::prepare (const std::string& newCode)
{
    unsubscribe();
    ++request;
    code = newCode;
    // reset asks info whether this is an index when it decides about the auction, so info must
    // belong to the new code by then.
    info = goodsInfoOf (code);
    reset();
}

void Min_Data::unsubscribe()
{
    if (stream != nullptr && ! subscription.empty())
        stream->unsubscribe (subscription);
    subscription.clear();
    stream.reset();
}

void Min_Data::reset()
{
    // These pointers lead into allDays and must not outlive its entries.
    shownDays.clear();
    allDays.clear();
    auction.clear();
    preClose = maximum = none;
    minimum = -none;
    status = unknownStatus;
    updateAuctionShown();
}

std::function<void (const veltra::MinChart&, mdlink::getter_indicator)> Min_Data::makeCallback()
{
    // The request number is copied when the callback is made and compared when the answer is
    // handled, so an answer that was under way during a change of code is dropped. The inner
    // function holds its own copy of the chart, as the reference need not last until it runs.
    return [this, owner = std::weak_ptr<void> (token), mine = request] (const veltra::MinChart& chart, mdlink::getter_indicator indicator)
    {
        callOwner (owner, [this, mine, chart, indicator]
        {
            if (mine == request)
                receive (chart, indicator);
        });
    };
}

//======================================================================================================================
void Min_Data::receive (const veltra::MinChart& chart, mdlink::getter_indicator indicator)
{
    if (indicator != mdlink::indicatorDone)
    {
        reset();
        listener.minDataChanged (0);
        return;
    }

    const auto head = mdlink::helper::to_minhead (chart);
    const auto minutes = mdlink::helper::to_min (chart), before = mdlink::helper::to_minCallAuction (chart);
    if (head.code.empty() && minutes.empty() && before.empty())
    {
        listener.noMinData();
        return;
    }

    // "10.01,10.2,SH600000": the previous closes of the days, then the code.
    auto closes = juce::StringArray::fromTokens (juce::String (head.code), ",", {});
    // The last part is the code and the rest are closes. An answer for another code ends here
    // before it has touched any data.
    const auto answered = closes[closes.size() - 1].toStdString();
    closes.remove (closes.size() - 1);
    if (answered != code)
        return;

    // The old state is noted before anything is merged, because the comparison further down
    // decides whether the listener has to start again from 0.
    const bool wasAuctionShown = auctionShown;
    const double oldMax = maximum, oldMin = minimum, oldClose = preClose;
    const auto oldStatus = status;
    const int today = dayKeyOf (head.date);
    // This must be asked before allDays[today] is used, since that creates the entry.
    const bool isNewDay = allDays.count (today) == 0;
    if (head.preClose > 0)
        preClose = head.preClose;
    status = head.status;

    // A day seen for the first time starts empty, as does one that has no minutes in an answer
    // with the status before the auction. The auction goes with it, for there is one auction list
    // and it belongs to the latest day.
    if (isNewDay || (status == beforeAuction && minutes.empty()))
        clearDay (today);
    allDays[today].preClose = preClose;
    mergeAuction (before, today);
    // The minutes come in before the closes, because setPreCloses counts the days that have
    // minutes.
    auto since = merge (minutes);
    setPreCloses (closes);
    // The map is ordered by day key, so the first entry is the oldest day. Its pointer in
    // shownDays is stale from here until selectDays rebuilds the list.
    while (allDays.size() > size_t (mostDays))
        allDays.erase (allDays.begin());

    updateAuctionShown();
    selectDays();
    // A change of scale, status, close or auction affects more than the new minutes, so the
    // listener is told that everything may differ.
    if (isNewDay || wasAuctionShown != auctionShown || preClose != oldClose || maximum != oldMax || minimum != oldMin
        || status != oldStatus || ! before.empty())
        since = 0;
    if (since != nothingNew)
        listener.minDataChanged (since);
}

void Min_Data::clearDay (int key)
{
    auction.clear();
    auto& day = allDays[key];
    day.key = key;
    day.minutes.clear();
    // Even an emptied day takes a new number, so that results computed from its former minutes are
    // not taken for current.
    day.revision = ++revisions;
}

// They are told for the days that have minutes; another number of them belongs to other days.
void Min_Data::setPreCloses (const juce::StringArray& closes)
{
    if (closes.size() != std::ranges::count_if (allDays, [] (const auto& day) { return ! day.second.minutes.empty(); }))
        return;
    int i = 0;
    // Closes and days both run from the oldest to the newest: "10.01,10.2" with minutes on
    // 20240104 and 20240105 gives 10.01 to the first and 10.2 to the second.
    for (auto& [key, day] : allDays)
        if (! day.minutes.empty())
            day.preClose = closes[i++].getDoubleValue();
}

// One record of a minute that grows replaces it; what is older than the last one is late and dropped.
static bool add (std::vector<v1::HisQuote>& to, const v1::HisQuote& record)
{
    if (! to.empty() && record.time < to.back().time)
        return false;
    if (! to.empty() && record.time == to.back().time)
        to.back() = record;
    else
        to.push_back (record);
    return true;
}

std::int64_t Min_Data::merge (const std::vector<v1::HisQuote>& minutes)
{
    std::int64_t since = nothingNew;
    std::int64_t dayEnd = 0;
    MinDayData* day = nullptr;
    for (auto record : minutes)
    {
        // The day is looked up again only when a record lies outside the current one. The pointer
        // stays good while other days are added, since a map does not move its entries.
        if (record.time >= dayEnd || day == nullptr || record.time < dayEnd - 86'400)
        {
            const int key = dayKeyOf (record.time);
            dayEnd = midnightOf (record.time) + 86'400;
            day = &allDays[key];
            day->key = key;
        }
        // The loop works on a copy of the record, so the after-hours part is added once per
        // answer. Negative figures count as zero.
        record.volume += std::max<std::int64_t> (0, record.afterHoursVolume);
        record.amount += std::max (0.0, record.afterHoursAmount);
        if (day->minutes.empty())
            since = 0;
        if (add (day->minutes, record))
        {
            // The earliest accepted time wins: if 9:31 is late and dropped, 9:32 replaces the last
            // record and 9:33 is appended, the result is 9:32.
            since = std::min (since, record.time);
            day->revision = ++revisions;
        }
    }
    return since;
}

void Min_Data::mergeAuction (const std::vector<v1::HisQuote>& records, int day)
{
    for (const auto& record : records)
        if (dayKeyOf (record.time) == day && clockOf (record.time) >= 915)
            add (auction, record);
}

//======================================================================================================================
void Min_Data::setDays (int count)
{
    if (count < 1 || count > mostDays || count == dayCount || historyDate != 0)
        return;
    dayCount = count;
    // The auction is shown with a single day only, and the price range depends on whether it is,
    // so this comes before selectDays.
    updateAuctionShown();
    selectDays();
    listener.minDataChanged (0);
}

void Min_Data::setAuctionMode (int mode)
{
    if (mode < auctionOn || mode > auctionAuto || mode == auctionMode)
        return;
    auctionMode = mode;
    updateAuctionShown();
    computePriceRange();
    listener.minDataChanged (0);
}

void Min_Data::updateAuctionShown()
{
    // In automatic mode the auction appears while the status is auctionStatus and goes again with
    // the next status. An index or a view of several days has none in any mode.
    auctionShown = dayCount == 1 && ! info.isIndex()
                   && (auctionMode == auctionOn || (auctionMode == auctionAuto && status == auctionStatus));
}

void Min_Data::selectDays()
{
    shownDays.clear();
    for (const auto& [key, day] : allDays)
        shownDays.push_back (&day);
    // The newest days are at the end: with five days and a count of two, the first three go.
    if (shownDays.size() > size_t (dayCount))
        shownDays.erase (shownDays.begin(), shownDays.end() - dayCount);
    computePriceRange();
}

// As far up as down, so that the previous close lies in the middle.
void Min_Data::computePriceRange()
{
    maximum = none;
    minimum = -none;
    // Without a previous close there is no middle, and the range stays at none.
    if (! (preClose > 0))
        return;
    const auto widen = [this] (const std::vector<v1::HisQuote>& records)
    {
        for (const auto& r : records)
            if (r.price > 0)
            {
                maximum = std::max (maximum, r.price);
                minimum = std::min (minimum, r.price);
            }
    };
    if (auctionShown)
        widen (auction);
    for (const auto* day : shownDays)
        widen (day->minutes);

    // With a close of 10 and prices from 9.7 to 10.4 the reach is 0.4, giving 9.6 to 10.4. Without
    // prices a limit of 0.1 gives 9 to 11, and indexReach gives 9.9 to 10.1.
    const double limit = info.changeLimit() > 0 ? info.changeLimit() : indexReach;
    const double reach = maximum == none ? preClose * limit
                                         : std::max (std::abs (preClose - maximum), std::abs (preClose - minimum));
    maximum = preClose + reach;
    minimum = preClose - reach;
}

//======================================================================================================================
bool Min_Data::isMainIndex() const
{
    static const std::array<std::string, 4> codes { "SH000001", "SZ399001", "SZ399006", "SH000688" };
    return std::ranges::find (codes, code) != codes.end();
}

bool Min_Data::isInCallAuction (int clock) const
{
    // The auction heads the layout only while it is shown, so a hidden one fails the test of the
    // kind.
    const auto& first = getTradeIntervals().front();
    return first.kind == TradePeriod::callAuction && first.contains (clock);
}

bool Min_Data::isAfterHours (int clock) const        { return hasAfterHours() && getTradeIntervals().back().contains (clock); }

double Min_Data::getPreCloseOf (int day) const
{
    const auto found = std::ranges::find (shownDays, day, &MinDayData::key);
    // A day that is not shown gets the close of the latest day.
    return found == shownDays.end() ? preClose : (*found)->preClose;
}

v1::HisQuote Min_Data::findRecordAt (std::int64_t moment) const
{
    v1::HisQuote nothing;
    // An answer without a record still carries the moment that was asked for, or 0 for a negative
    // one.
    nothing.time = std::max<std::int64_t> (0, moment);
    const auto lastUntil = [] (const std::vector<v1::HisQuote>& records, std::int64_t time)
    {
        // Takes the last record at or before the time, or the first one if all are later. The list
        // must not be empty.
        const auto after = std::ranges::upper_bound (records, time, {}, &v1::HisQuote::time);
        return after == records.begin() ? *after : *(after - 1);
    };

    if (moment >= 0 && isInCallAuction (clockOf (moment)))
    {
        nothing.markerKind = 2;
        return auction.empty() ? nothing : lastUntil (auction, moment);
    }
    if (moment < 0)
    {
        // The newest day may have no minutes yet, so the search goes back to one that has.
        for (auto day = shownDays.rbegin(); day != shownDays.rend(); ++day)
            if (! (*day)->minutes.empty())
                return (*day)->minutes.back();
        return nothing;
    }
    // A gap within a day is bridged, so 12:00 finds the 11:30 record once the afternoon has begun.
    // A moment outside every day's minutes finds nothing.
    for (const auto* day : shownDays)
        if (! day->minutes.empty() && day->minutes.front().time <= moment && moment <= day->minutes.back().time)
            return lastUntil (day->minutes, moment);
    return nothing;
}
