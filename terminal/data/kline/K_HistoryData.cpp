/*
 * Keeps one asker's bars up to date with as little traffic as it can. request decides whether to
 * ask for nothing, for the few bars since the newest one, or for all; ask sends the question, and
 * take replaces or merges and reports a change. count, loaded and lastExRight carry that decision
 * from one call to the next.
 */
#include "data/kline/K_HistoryData.h"

#include <algorithm>

#include "data/Answer.h"
#include "data/formula/BarTimes.h"
#include "mdlink/kline.h"
#include "sys/Clock.h"

static constexpr std::int32_t newest = 2147483647;
static constexpr std::uint32_t freshFor = 3000;      // milliseconds, as often as prices change
static constexpr std::uint32_t answerPatience = 10'000;    // after which an answer counts as lost

K_HistoryData::K_HistoryData (const juce::String& k, const juce::String& c, int p, int e)
    : key (k), code (c), period (p), exRight (e) {}

bool K_HistoryData::is (const juce::String& k, const juce::String& c, int p, int e) const
{
    return period == p && exRight == e && code == c && key == k;
}

bool K_HistoryData::request (int wanted)
{
    // Measured by what was asked for, not by what came: a stock with 30 bars that was asked for
    // 500 has enough for 500.
    const bool enough = ! bars.isEmpty() && wanted <= loaded;
    // Unsigned, so the difference stays right when the millisecond counter wraps around.
    const auto age = juce::Time::getMillisecondCounter() - asked;
    if (waiting && wanted <= count && age < answerPatience)
        return ! enough;
    if (enough && age < freshFor)
        return false;

    count = std::max (count, wanted);
    // An ex-right event changes adjusted prices far back, so new bars must not be merged with old
    // ones; all are asked for again.
    if (! enough || lastExRight != newestExRight (code.toStdString()))
        ask (count);
    else
    {
        static constexpr int seconds[] = { 60, 300, 900, 1800, 3600 };
        const auto length = period < dayPeriod ? seconds[std::max (period, 0)] : bar_times::daySeconds;
        // A newest five-minute bar 1500 seconds old gives 1500 / 300 + 2 = 7 bars. Nights and
        // holidays count too, which asks for too many rather than too few, and merge passes over
        // the surplus.
        const auto missing = (sys::now() - bars.timeAt (bars.size() - 1)) / length + 2;
        ask (int (std::clamp<std::int64_t> (missing, 1, count)));
    }
    return ! enough;
}

void K_HistoryData::ask (int newestBars)
{
    asked = juce::Time::getMillisecondCounter();
    waiting = true;
    la::OnceCandlestick question;
    question.head.code = code.toStdString();
    question.head.period = period;
    question.head.exRight = period > dayPeriod ? exRight : 0;        // shorter bars are adjusted here
    question.count = newestBars;
    question.time = newest;
    // Read before the question leaves: an event that becomes known meanwhile then differs from
    // lastExRight and leads to a full question.
    const auto known = newestExRight (question.head.code);
    mdlink::GetKline (question, [this, owner = std::weak_ptr<void> (token), head = question.head, mode = exRight, newestBars, known]
        (const veltra::CandleStick& answer, mdlink::getter_indicator)
        {
            const auto given = mdlink::helper::to_khead (answer);
            const bool other = given.code != head.code || given.period != head.period || given.exRight != head.exRight;
            // An answer to some other question goes on as empty bars, so that take still ends the
            // waiting.
            callOwner (owner, [this, newestBars, known, bars = other ? KBars() : KBars (answer, mode)] { take (bars, newestBars, known); });
        });
}

void K_HistoryData::take (const KBars& answer, int newestBars, std::int64_t known)
{
    waiting = false;
    const bool first = ! std::exchange (answered, true);
    if (answer.isEmpty())
    {
        if (first && onUpdated)                      // once, so that a formula stops waiting; they would ask again, without end
            onUpdated();
        return;
    }

    const auto state = [this] { return bars.isEmpty() ? KBar() : bars[bars.size() - 1]; };
    const auto before = state();
    // If count has grown since the question, the answer is merged and loaded stays, so the next
    // request still finds too little.
    if (newestBars >= count || bars.isEmpty())
    {
        bars = answer;
        loaded = newestBars;                         // a young stock has fewer
        lastExRight = known;
    }
    else
        bars.merge (answer, period);
    const auto after = state();
    // A full answer is always reported, a short one only if the newest bar has moved.
    if (onUpdated && (newestBars >= count || before.time != after.time || before.volume != after.volume || before.close != after.close))
        onUpdated();
}
