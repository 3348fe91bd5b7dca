/*
 * Keeps one series of bars and the window over it in step with the market's answers. subscribe
 * starts the live flow into takeLive; requests for more history end in takeRequested, and a reload
 * after an ex-right event ends in takeAnew. A step that needs older bars is parked as a page and
 * carried out by finishPage once they are merged. Whoever moves the window recomputes the range
 * before tell informs the listeners. Answers carry the generation in which they were asked for, so
 * reset makes those still on their way worthless.
 */
#include "data/kline/CK_Data.h"

#include <algorithm>
#include <cmath>

#include "data/Answer.h"
#include "sys/Clock.h"
#include "sys/Log.h"

namespace {

constexpr int barsAhead = 360;                          // bars to the left of the window that are fetched ahead
constexpr int wholeHistory = 200000;                 // the most that may be asked for
constexpr int fewestBars = 10;                       // that a selection leaves on the screen
constexpr int moneyFlowInterval = 60;                // seconds after which the newest bar's money flow is asked for again
constexpr std::uint32_t patience = 10'000;           // milliseconds after which an answer counts as lost

}

// Zero means that nothing was asked. The unsigned difference stays right when the counter wraps:
// asked at 4294967290 and read at 4 gives 10 milliseconds.
static bool isWaiting (std::uint32_t since)          { return since != 0 && juce::Time::getMillisecondCounter() - since < patience; }

CK_Data::CK_Data (CCalc_MaxMinValue* range) : sharedRange (range) {}

CK_Data::~CK_Data()
{
    // Answers still to come hold a weak pointer to this token, which has to expire before the
    // members they would write to are gone.
    token.reset();
    if (source != nullptr)
        source->unsubscribe (subscription);
}

void CK_Data::setCode (const juce::String& newCode)
{
    if (newCode == code)
        return;
    reset();
    CGraphBasicData::setCode (newCode);
}

void CK_Data::setPeriod (int newPeriod)
{
    if (newPeriod == period)
        return;
    reset();
    period = newPeriod;
}

void CK_Data::setExRight (int mode)
{
    if (mode == exRight)
        return;
    reset();
    exRight = mode;
}

// Visible count, cross-hair, price levels and overlays are kept, so the next bars open in a window
// of the same width.
void CK_Data::reset()
{
    CGraphBasicData::reset();
    // The old subscription goes on delivering, but with the former number: nothing gets in until
    // subscribe is called again.
    ++generation;
    bars = {};
    page.reset();
    place.reset();
    zoom.markExplicitRange (false);
    highest = lowest = -1;
    lastRequest = { -1, -1 };
    lastExRight = moneyFlowAsked = backAskedFrom = 0;
    anewAsked = 0;
    olderExist = untold = false;
}

// Days and minutes come as traded and are adjusted here; longer bars come adjusted.
int CK_Data::adjustmentAsked() const                 { return instrument.isIndex() || period <= dayPeriod ? 0 : exRight; }

la::Candlestick CK_Data::head() const
{
    la::Candlestick wanted;
    wanted.code = code.toStdString();
    wanted.period = period;
    wanted.exRight = adjustmentAsked();
    return wanted;
}

// Head, adjustment and generation are copied when the question is put, because the members may be
// different by the time it is answered.
mdlink::KlineCallback CK_Data::answerFunction (Taker take)
{
    return [this, take, owner = std::weak_ptr<void> (token), wanted = head(), mode = exRight, asked = generation]
           (const veltra::CandleStick& answer, mdlink::getter_indicator status)
    {
        // The adjustment is compared for periods longer than a day only, since shorter ones are
        // requested without it.
        const auto given = mdlink::helper::to_khead (answer);
        const bool other = given.code != wanted.code || given.period != wanted.period
                           || (wanted.period > dayPeriod && given.exRight != wanted.exRight);
        if (other && ! given.code.empty())           // a failure has no head
            return;

        // A failure is passed on as an answer without bars, so that the taker can end its waiting.
        Answer converted { other ? KBars() : KBars (answer, mode), status, 0 };
        // Unadjusted bars keep 0 here, and takeLive therefore finds no later event that would make
        // it load them anew.
        if (mode != unadjusted)
            converted.lastExRight = wanted.period > dayPeriod ? newestExRight (wanted.code)
                                    : answer.exRights.empty() ? 0 : answer.exRights.back().time;
        callOwner (owner, [this, take, asked, converted = std::move (converted)]
        {
            // Checked when the answer is taken, not when it arrives: a reset may have come in
            // between.
            if (asked == generation)
                (this->*take) (converted);
        });
    };
}

bool CK_Data::subscribe (int count)
{
    if (code.isEmpty())
        return false;
    setVisibleCount (count);
    zoom.setLevelFor (count);
    // The subscription id belongs to the old source, so it is given back before source is
    // replaced.
    if (source != nullptr)
        source->unsubscribe (subscription);

    source = IQuoteStock<mdlink::FetchCandleStick>::get (head());
    if (source == nullptr)
    {
        sys::logError ("sp_kStock is null. IKStock::get()");
        return false;
    }
    subscription = source->subscribe (answerFunction (&CK_Data::takeLive), Title().set());
    return true;
}

CK_Data::Place CK_Data::getPlace() const
{
    // A place that still waits for its bars is returned as it was asked for; the window shown
    // meanwhile is a stopgap. Otherwise, with 1000 bars and the last visible one at 899, newer is
    // 100.
    return place ? *place : Place { isAtLatest() ? 0 : getTime (last), bars.size() - 1 - last, visibleCount };
}

void CK_Data::goTo (const Place& wanted)
{
    place = wanted;
    setVisibleCount (wanted.count);
    zoom.setLevelFor (wanted.count);
    // Passing true moves the window even if it was scrolled back. Without bars nothing happens
    // yet, and the place waits for the first answer.
    barsChanged (true);
}

// Older bars are fetched once: what is there then has to do.
bool CK_Data::openPlace (bool mayFetch)
{
    const auto columns = bars.share();
    const auto& times = columns->time;
    // The last bar that is not later than the wanted time, or -1 if the series starts after it.
    const int end = place->end == 0 ? bars.size() - 1 : int (std::upper_bound (times.begin(), times.end(), place->end) - times.begin()) - 1;
    // Takes the larger of two shortages. With 300 bars, 100 places, 400 newer bars and end at -1,
    // the first is 100 and the second 200, so 560 bars are requested. The second matters because
    // -1 doesn't tell how far back the place lies.
    const int missing = std::max (visibleCount - 1 - end, place->newer + visibleCount - bars.size());
    if (mayFetch && end < visibleCount - 1 && olderExist && requestPage ({ scrolledBack, 0, 0, visibleCount }, missing + barsAhead))
        return false;
    place.reset();
    // Moves the end to the right where too few bars lie before it: end 40 with 100 places and 300
    // bars gives the window 0 to 99.
    const int to = std::max (end, std::min (visibleCount, bars.size()) - 1);
    moveWindow (to - visibleCount + 1, to);
    return true;
}

bool CK_Data::requestAll()                           { return request (newest, wholeHistory); }

bool CK_Data::request (std::int64_t time, int count)
{
    // The same request twice in a row is refused; whoever needs to repeat one clears lastRequest
    // first. Without a source, subscribe has not succeeded yet.
    if (code.isEmpty() || time <= 0 || source == nullptr || lastRequest == std::pair (time, count))
        return false;
    lastRequest = { time, count };
    mdlink::GetKline ({ head(), std::clamp (count, 1, wholeHistory), std::int32_t (time) }, answerFunction (&CK_Data::takeRequested));
    return true;
}

bool CK_Data::loadBackTo (std::int64_t time)
{
    const auto start = getTime (0);
    if (! olderExist || time <= 0 || time >= start || std::exchange (backAskedFrom, start) == start)
        return false;                                // a failed answer is no reason to ask at once again
    // Asks for as many bars as there are, so long ways back take few calls: 800 bars ask for 800
    // more, 120 for 500. The default page leaves the window on its bars.
    return requestPage ({}, std::max (bars.size(), 500));
}

void CK_Data::requestMoneyFlow (std::int64_t time, int count)
{
    // Noted when asking, so a failed answer also has to wait for the interval before the newest
    // bar is asked for again.
    moneyFlowAsked = sys::now();
    mdlink::GetFundK ({ head(), count, std::int32_t (time) },
        [this, owner = std::weak_ptr<void> (token), wanted = head(), asked = generation]
        (const veltra::FundFlowCandleStickResponse& answer, mdlink::getter_indicator)
        {
            if (answer.head.code != wanted.code || answer.head.period != wanted.period)
                return;
            callOwner (owner, [this, asked, flows = mdlink::helper::to_fundflow (answer)]
            {
                if (asked != generation || ! bars.setMoneyFlow (flows))
                    return;
                // Flows may belong to bars anywhere in the series, so listeners must take all of
                // it as changed.
                firstChanged = 0;
                tell (barsLoaded);
            });
        });
}

void CK_Data::merge (const KBars& answer)
{
    const bool wasEmpty = bars.isEmpty();
    const auto merged = bars.merge (answer, period);
    // Older bars push the indexes up: after 50 of them a window of 0 to 99 becomes 50 to 149.
    // Newer bars leave it alone, and barsChanged decides whether to follow them.
    if (! wasEmpty && last >= 0)
    {
        first += merged.older;                       // the same bars stay in the window
        last += merged.older;
    }
    if (! withMoneyFlow)
        ;
    else if (merged.older > 0 || wasEmpty)
        requestMoneyFlow (answer.timeAt (answer.size() - 1), answer.size());
    else if (merged.newer > 0 || sys::now() - moneyFlowAsked >= moneyFlowInterval)
        requestMoneyFlow (newest, merged.newer + 1);
    // Starts at the bar that was newest before, as its price may have changed: 500 bars after 2
    // new ones give 497. Older bars shift all indexes, hence 0.
    const int changedFrom = merged.older > 0 || wasEmpty ? 0 : bars.size() - merged.newer - 1;
    // Changes that were not told yet add up, so the earliest of them counts.
    firstChanged = untold ? std::min (firstChanged, changedFrom) : changedFrom;
    untold = true;
}

// The cross-hair stays on its bar, or on the nearest that is left.
void CK_Data::moveWindow (int newFirst, int newLast)
{
    // Turns the offset into an index before first changes. From first 100 and offset 30 it is bar
    // 130, which has offset 20 in a window that starts at 110.
    const int marked = (last < 0 ? std::max (0, newFirst) : first) + markOffset;
    first = std::max (0, newFirst);
    last = newLast;
    if (markOffset >= 0)
        markOffset = std::clamp (marked - first, 0, last - first);
}

// The window follows the newest bar only if it showed it.
void CK_Data::barsChanged (bool wasAtLatest)
{
    // Bars are merged but nobody is told here; untold stays set, and the next tell makes up for
    // it.
    if (! wasAtLatest || bars.isEmpty())
        return;
    const int before = first;
    // While older bars for a place are on their way, the newest ones are shown.
    if (! place || ! openPlace (true))
        moveWindow (bars.size() - visibleCount, bars.size() - 1);
    // firstChanged promises an unmoved window, so a shifted start takes that promise back.
    if (first != before)
        firstChanged = 0;
    calcMaxMin();
    tell (barsLoaded);
}

void CK_Data::takeLive (const Answer& answer)
{
    if (isWaiting (anewAsked))
        return;                                      // the bars on their way hold this price, too
    if (answer.bars.isEmpty())
    {
        if (bars.isEmpty())
            tell (noData);
        return;
    }
    if (bars.isEmpty())
    {
        olderExist = answer.status == mdlink::indicatorDone;
        lastExRight = answer.lastExRight;
    }
    else if (answer.lastExRight > lastExRight)
    {
        // The answer itself is not merged: its prices are adjusted for an event that the bars here
        // don't know.
        loadAnew();
        return;
    }

    // Has to be read before merge, after which a newer bar would make the window look scrolled
    // back.
    const bool wasAtLatest = isAtLatest();
    merge (answer.bars);
    barsChanged (wasAtLatest);
}

void CK_Data::takeRequested (const Answer& answer)
{
    // Bars that fit reach up to the first one here or beyond it, so an answer without that bar, or
    // with an earlier last event, cannot be joined on.
    const bool isStale = ! bars.isEmpty() && ! answer.bars.isEmpty()
                         && (answer.bars.indexOfTime (getTime (0)) < 0 || answer.lastExRight < lastExRight);
    if (isStale)                                     // the bars that were there then have been loaded anew
    {
        // Clearing lastRequest lets the repetition through, and a page starts from what is the
        // first bar now.
        const int count = std::exchange (lastRequest, { -1, -1 }).second;
        request (page ? getTime (0) : newest, count);
        return;
    }
    if (answer.bars.isEmpty())
    {
        lastRequest = { -1, -1 };                    // asked again at the next step
        // The waiting step is still carried out, as far as the present bars allow.
        if (page)
            finishPage();
        else if (bars.isEmpty())
            tell (noData);
        return;
    }
    olderExist = answer.status == mdlink::indicatorDone;
    if (bars.isEmpty())                              // else the others don't know the event: the next price has them loaded anew
        lastExRight = answer.lastExRight;
    const bool wasAtLatest = isAtLatest();
    merge (answer.bars);
    if (page)
        finishPage();
    else
        barsChanged (wasAtLatest);
}

void CK_Data::finishPage()
{
    // Taken out before anything else runs, so that a listener called by tell can already ask for
    // the next page. The caller makes sure that there is one.
    const auto step = *std::exchange (page, {});
    // No further fetch here, or a place older than the whole history would go on asking.
    if (place)
        openPlace (false);
    auto w = window();
    if (step.change == zoomedOut)
    {
        CalcKRang::restoreAfterZoomHistory (w, bars.size(), step.count);
        zoom.setLevelFor (step.count);
    }
    else if (step.change == scrolledBack)
        CalcKRang::restoreAfterScrollHistory (w, bars.size(), step.step);
    else
        CalcKRang::restoreAfterWidenHistory (w, bars.size(), step.step, step.right);
    setWindow (w);
    calcMaxMin();
    firstChanged = 0;
    tell (step.change);
}

// An ex-right event changes the adjusted price of every bar before it.
void CK_Data::loadAnew()
{
    anewAsked = juce::Time::getMillisecondCounter();
    anewCount = bars.size();
    // Goes past request, whose taker would merge the bars; here the series has to be replaced as a
    // whole.
    mdlink::GetKline ({ head(), std::clamp (anewCount, 1, wholeHistory), std::int32_t (newest) }, answerFunction (&CK_Data::takeAnew));
}

void CK_Data::takeAnew (const Answer& answer)
{
    anewAsked = 0;
    if (answer.bars.isEmpty())
        return;                                      // the next price tries again
    // The answer covers the former count only and would cut those older bars off again, so it is
    // dropped and a larger one requested.
    if (bars.size() > anewCount)
        return loadAnew();                           // older ones have come since, and the user may look at them
    const bool wasAtLatest = isAtLatest();
    // The end is remembered by its time, since its index may be another in the new series.
    const auto end = getTime (last);
    const int shown = last - first;
    bars = answer.bars;
    firstChanged = 0;
    olderExist = answer.status == mdlink::indicatorDone;
    lastExRight = answer.lastExRight;
    if (! wasAtLatest)
    {
        // If that time is missing the index is negative, and the second value fills the window
        // from the start: 100 shown bars give 0 to 99.
        last = std::max (bars.indexOfTime (end), std::min (shown, bars.size() - 1));
        first = std::max (0, last - shown);
        calcMaxMin();
    }
    if (withMoneyFlow)
        requestMoneyFlow (newest, bars.size());
    if (wasAtLatest)
        barsChanged (true);
    else
        tell (barsLoaded);
}

void CK_Data::setWindow (const KWindow& w)
{
    first = w.first;
    last = w.last;
    markOffset = w.mark;
    setVisibleCount (w.count);
}

// Bars that changed outside of the window are told with its next move: whoever computes over them must do it again.
void CK_Data::tell (int change)
{
    if (change == windowMoved)
    {
        firstChanged = 0;
        // A price that came while the window was scrolled back is told here: the next scroll
        // reports barsLoaded instead of windowMoved.
        if (untold)
            change = barsLoaded;
    }
    // Cleared before the call, so that a listener which moves the window doesn't have the same
    // bars told again.
    untold = false;
    changed.call (change);
    firstChanged = 0;
}

bool CK_Data::requestPage (const Page& wanted, int moreBars)
{
    // One page at a time: two scrolls by 5 become one by 10. Other steps made meanwhile are
    // dropped, yet true is returned, because bars are coming. After the patience has run out a new
    // page takes its place.
    if (page && isWaiting (pageAsked))               // the user goes on scrolling
    {
        if (page->change == scrolledBack && wanted.change == scrolledBack)
            page->step += wanted.step;
        else if (page->change == barsLoaded && page->step == 0)      // of loadBackTo: it moves nothing
            page = wanted;
        return true;
    }
    // A page that failed or was lost may be the very same request, which request would otherwise
    // refuse.
    lastRequest = { -1, -1 };
    if (! request (getTime (0), moreBars))
        return false;
    page = wanted;
    pageAsked = juce::Time::getMillisecondCounter();
    return true;
}

bool CK_Data::scroll (bool left, int n)
{
    if (bars.isEmpty())
        return false;
    // Fetches before the start is reached. With first at 300 and n at 10 the shortage is 70, so
    // the least amount of 100 is requested; the window moves in finishPage.
    if (left && olderExist && first - n < barsAhead && requestPage ({ scrolledBack, n, 0, visibleCount }, std::max (n - first + barsAhead, 100)))
        return false;
    if (left)
    {
        const int step = std::min (n, first);
        first -= step;
        last = std::max (first, last - step);
    }
    else
    {
        // The end moves first and the start follows when the places are full. With 100 places, 0
        // to 79 moved by 10 becomes 0 to 89; with 1000 bars, 895 to 994 becomes 900 to 999.
        last = std::min (bars.size() - 1, last + n);
        first = std::max (first, last - visibleCount + 1);
    }
    calcMaxMin();
    tell (windowMoved);
    return true;
}

bool CK_Data::zoomOut (bool centred)
{
    if (bars.isEmpty())
        return false;
    const int count = zoom.countAfterCurrent (visibleCount);
    // Returns true although the window changes only in finishPage. 200 bars and a next level of
    // 300 request 460. If nothing can be requested, the zoom makes do with the present bars.
    if (olderExist && bars.size() < count && requestPage ({ zoomedOut, 0, 0, count }, count - bars.size() + barsAhead))
        return true;
    auto w = window();
    if (! zoom.zoomOut (w, bars.size(), maxVisibleCount, centred))
        return false;
    setWindow (w);
    calcMaxMin();
    tell (windowMoved);
    return true;
}

bool CK_Data::zoomIn (bool centred)
{
    auto w = window();
    if (bars.isEmpty() || ! zoom.zoomIn (w, bars.size(), centred))
        return false;
    setWindow (w);
    calcMaxMin();
    tell (windowMoved);
    return true;
}

void CK_Data::extendRange (int left, int right)
{
    if (bars.isEmpty() || visibleCount > last - first + 1)
        return;
    // The lower bound of 1 is for the edge: first 400 and left 40 leave a shortage of 0.
    if (olderExist && left > 0 && first - left <= barsAhead
        && requestPage ({ widened, left, right, left + visibleCount + right }, std::max (left - first + barsAhead, 1)))
        return;
    auto w = window();
    CalcKRang::restoreAfterWidenHistory (w, bars.size(), left, right);
    w.count = w.last - w.first + 1;
    setWindow (w);
    calcMaxMin();
    tell (windowMoved);
}

void CK_Data::setSubRange (int from, int to)
{
    const int shown = last - first + 1;
    if (bars.isEmpty() || shown <= fewestBars)
        return;
    if (from > to)
        std::swap (from, to);
    if (to - from + 1 < fewestBars)
    {
        // Too short a selection grows to the right, then to the left: 95 to 97 of 100 shown bars
        // becomes 90 to 99. More than ten shown bars keep from at zero or above.
        to = std::min (from + fewestBars, shown) - 1;
        from = to - fewestBars + 1;
    }
    zoom.markExplicitRange (true);
    moveWindow (first + from, std::min (bars.size() - 1, first + to));
    setVisibleCount (last - first + 1);
    calcMaxMin();
    tell (windowMoved);
}

void CK_Data::setMaxVisibleCount (int count)
{
    maxVisibleCount = count;
    zoom.insertLevel (count);
}

void CK_Data::updateRange()
{
    calcMaxMin();
    // Told as a move even if the window stands still, because the range may be another.
    tell (windowMoved);
}

void CK_Data::calcMaxMin()
{
    rangeMax = rangeMin = noValue;
    highest = lowest = -1;
    if (last < 0 || bars.isEmpty())
        return;
    for (int i = first; i <= last; ++i)
    {
        const double high = bars.at (FormulaBars::high, i), low = bars.at (FormulaBars::low, i);
        if (! isValue (high) || ! isValue (low))
            continue;
        if (highest < 0 || high > rangeMax)
        {
            rangeMax = high;
            highest = i;
        }
        if (lowest < 0 || low < rangeMin)
        {
            rangeMin = low;
            lowest = i;
        }
    }
    // Equal prices would leave a range without height: 10 becomes 8 to 12, and -5 becomes -6 to
    // -4.
    if (highest >= 0 && rangeMax == rangeMin)        // below zero, too, where adjusted prices may lie
    {
        const double room = std::abs (rangeMax) * 0.2;
        rangeMax += room;
        rangeMin -= room;
    }
    if (! priceLevels.empty())
    {
        rangeMax = std::max (rangeMax, priceLevels.back());
        // noValue is the lowest double and would win the minimum, so it is tested first; for the
        // maximum it loses by itself.
        rangeMin = isValue (rangeMin) ? std::min (rangeMin, priceLevels.front()) : priceLevels.front();
    }
    if (sharedRange != nullptr)
        sharedRange->setMainRange (rangeMax, rangeMin, bars.at (FormulaBars::close, first));
}

void CK_Data::setOverlays (const juce::StringArray& codes)
{
    // Makes updateRange tell barsLoaded, so that listeners don't take it for a mere move of the
    // window.
    untold = untold || codes != overlays;            // to formulas they are bars like its own
    overlays = codes;
    updateRange();
}

void CK_Data::setPriceLevels (std::vector<double> levels)
{
    priceLevels = std::move (levels);
    // calcMaxMin takes the first and last level as the extremes.
    std::sort (priceLevels.begin(), priceLevels.end());
    updateRange();
}

void CK_Data::getValueRange (double& max, double& min) const
{
    max = sharedRange != nullptr ? sharedRange->getMax() : rangeMax;
    min = sharedRange != nullptr ? sharedRange->getMin() : rangeMin;
}

bool CK_Data::getBar (int index, KBar& out) const
{
    if (index < 0 || index >= bars.size())
        return false;
    out = bars[index];
    return true;
}

std::int64_t CK_Data::getTime (int index) const      { return index >= 0 && index < bars.size() ? bars.timeAt (index) : 0; }

std::int64_t CK_Data::timeAfter (std::int64_t time, int n) const
{
    const int index = bars.indexOfTime (time);
    // Stops at the ends of the series: index 5 and n of -10 give the first bar. A time without a
    // bar comes back unchanged.
    return index < 0 ? time : bars.timeAt (std::clamp (index + n, 0, bars.size() - 1));
}

double CK_Data::getValue (int index, const juce::String& key) const
{
    using Read = double (*) (const KBar&);
    static const std::pair<const char*, Read> fields[] {
        { "ShiJian",        [] (const KBar& b) { return double (b.time); } },
        { "KaiPanJia",      [] (const KBar& b) { return b.open; } },
        { "ZuiGaoJia",      [] (const KBar& b) { return b.high; } },
        { "ZuiDiJia",       [] (const KBar& b) { return b.low; } },
        { "ShouPanJia",     [] (const KBar& b) { return b.close; } },
        { "ChengJiaoLiang", [] (const KBar& b) { return double (b.volume); } },
        { "ChengJiaoJinE",  [] (const KBar& b) { return b.amount; } },
        { "ZuoShouPanJia",  [] (const KBar& b) { return b.preClose; } },
        { "PanHouLiang",    [] (const KBar& b) { return double (b.afterHoursVolume); } },
        { "PanHouJinE",     [] (const KBar& b) { return b.afterHoursAmount; } } };

    if (index >= 0 && index < bars.size())
        for (const auto& [name, read] : fields)
            if (key == name)
                return read (bars[index]);
    return noValue;
}

int CK_Data::getLimitState (int index) const
{
    return index >= 0 && index < bars.size() ? limitStateOf (bars[index], instrument) : 0;
}

int limitStateOf (const KBar& bar, const v1::ObjInfo& info)
{
    static constexpr double units[] { 1, 10, 100, 1000, 10000, 100000 };
    const double limit = info.changeLimit(), p = units[std::clamp (info.getDecimal(), 0, 5)];
    // A bar that closed where it opened is judged by the previous close; if that is equal too, it
    // counts as risen.
    const bool fell = bar.open > bar.close || (bar.open == bar.close && bar.preClose > bar.open);
    // Prices are compared in whole smallest units. The small addition keeps a product such as
    // 1102.9999999 from dropping to 1102.
    const double close = std::floor ((bar.close + 0.000001) * p);
    // Rounds half up: a previous close of 10.05 with two decimals and a limit of 0.1 gives 1105.5,
    // hence 1106, so a close of 11.06 is limit-up.
    const auto limitPrice = [&] (double change) { return std::floor ((1 + change) * bar.preClose * p + 0.5 + 1e-6); };
    const bool atLimit = std::abs (limit) > std::numeric_limits<double>::epsilon() && bar.preClose > 0
                         && (fell ? close <= limitPrice (-limit) : close >= limitPrice (limit));
    return (fell ? -1 : 1) * (atLimit ? 2 : 1);
}
