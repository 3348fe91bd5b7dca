/*
 * Keeps a series as parallel columns, builds them from quotes or from a raw answer, and joins
 * later answers to them. Everything rests on times that rise and on columns that are either empty
 * or as long as the time column. Reads go straight to the columns, while merge and setMoneyFlow
 * write through own(), which first parts them from whoever holds a share. merge decides by time
 * what to take, and fit then applies that one decision to column after column, so that they stay
 * aligned.
 */
#include "data/kline/KBars.h"

#include <algorithm>

#include "data/formula/BarTimes.h"
#include "mdlink/kline.h"

namespace {

constexpr size_t pieceSize = 512;                    // records at a time
constexpr size_t spare = 64;                         // bars that come one by one find room; doubling would waste half of it

// What of an answer goes where: `older` bars to the front, those from `tail` on to the end, the first of them in the place
// of the newest bar if `replaces`.
struct Fit { size_t older, tail, end; bool replaces; };

// A column that one side does not have holds `missing`; where neither has it, it stays empty.
template <class T>
void fit (std::vector<T>& mine, size_t mineSize, const std::vector<T>& theirs, const Fit& f, T missing)
{
    if (mine.empty() && theirs.empty())
        return;
    // A column that only the answer has is first filled for the bars already here, or its new
    // values would land at the wrong index.
    if (mine.empty())
        mine.assign (mineSize, missing);
    const auto take = [&] (size_t i) { return theirs.empty() ? missing : theirs[i]; };

    // Bars in front need a new vector, while bars at the end need one only when room runs out.
    // With 240 bars at capacity 240 and one more to come, room is reserved for 0 + 240 + 1 + 64 =
    // 305.
    if (f.older > 0 || mine.size() + (f.end - f.tail) > mine.capacity())
    {
        std::vector<T> wider;
        wider.reserve (f.older + mine.size() + (f.end - f.tail) + spare);
        if (theirs.empty())
            wider.assign (f.older, missing);
        else
            wider.assign (theirs.begin(), theirs.begin() + std::ptrdiff_t (f.older));
        wider.insert (wider.end(), mine.begin(), mine.end());
        mine.swap (wider);
    }
    size_t next = f.tail;
    // If the answer lacks this column, the newest bar keeps the value it has.
    if (f.replaces && ! theirs.empty())
        mine.back() = theirs[next];
    // The replacing bar is skipped even where its column is absent, so that all columns grow
    // alike: tail 10 and end 13 append two bars, not three.
    for (next += f.replaces ? 1 : 0; next < f.end; ++next)
        mine.push_back (take (next));
}

}

// An empty set of columns instead of null, because size() and isEmpty() dereference it unchecked.
KBars::KBars() : columns (std::make_shared<FormulaBars>()) {}

KBars::KBars (const std::vector<v1::HisQuote>& bars) : columns (std::make_shared<FormulaBars> (bars))
{
    const auto tradesLater = [] (const v1::HisQuote& bar) { return bar.afterHoursVolume != 0 || bar.afterHoursAmount != 0; };
    // The two after-hours columns stay empty together; a single bar with such trades fills both
    // for all bars.
    if (std::none_of (bars.begin(), bars.end(), tradesLater))
        return;
    for (const auto& bar : bars)
    {
        afterHoursVolume.push_back (double (bar.afterHoursVolume));
        afterHoursAmount.push_back (bar.afterHoursAmount);
    }
}

// Days and minutes come as traded; longer bars come as the request wanted them.
static std::vector<v1::HisQuote> convert (const veltra::CandleStick& answer, int exRight)
{
    if (exRight == 0 || mdlink::helper::to_khead (answer).period > dayPeriod)
        return mdlink::helper::to_kline (answer);
    return exRight == 1 ? mdlink::helper::to_former_kline (answer) : mdlink::helper::to_latter_kline (answer);
}

// A record is three times as large as what is kept of it, and a history may have hundreds of thousands: converted all at
// once, most of the time went into memory that was written for the first time. A piece stays in the processor's cache.
KBars::KBars (const veltra::CandleStick& answer, int exRight) : KBars()
{
    const size_t count = answer.bars.size();
    columns->time.reserve (count);
    for (auto& column : columns->values)
        column.reserve (count);

    const auto append = [] (auto& mine, const auto& more) { mine.insert (mine.end(), more.begin(), more.end()); };
    // The head and the ex-right events go along with each piece, for convert learns the period
    // from nothing else.
    veltra::CandleStick records { answer.head, {}, answer.exRights };
    // 1200 bars go through as 512, 512 and 176.
    for (size_t begin = 0; begin < count; begin += pieceSize)
    {
        const auto from = answer.bars.begin() + std::ptrdiff_t (begin);
        records.bars.assign (from, from + std::ptrdiff_t (std::min (pieceSize, count - begin)));
        const KBars piece (convert (records, exRight));
        append (columns->time, piece.columns->time);
        for (size_t i = 0; i < columns->values.size(); ++i)
            append (columns->values[i], piece.columns->values[i]);
        // If the first such trades are in the third piece, 1024 zeros go before them. The same
        // resize closes the gap left by pieces without any in between.
        if (! piece.afterHoursVolume.empty())
        {
            afterHoursVolume.resize (begin);         // nobody traded later until now
            afterHoursAmount.resize (begin);
            append (afterHoursVolume, piece.afterHoursVolume);
            append (afterHoursAmount, piece.afterHoursAmount);
        }
    }
    // Pieces without such trades at the end leave these columns short; zeros bring them up to the
    // number of bars.
    if (! afterHoursVolume.empty())
    {
        afterHoursVolume.resize (count);
        afterHoursAmount.resize (count);
    }
}

double KBars::at (FormulaBars::Column column, int index) const  { return columns->values[column][size_t (index)]; }

// Puts one bar together by value. The index is not checked and must lie from 0 to size() - 1.
KBar KBars::operator[] (int index) const
{
    const auto i = size_t (index);
    const auto& v = columns->values;
    KBar bar { columns->time[i], v[FormulaBars::open][i], v[FormulaBars::high][i], v[FormulaBars::low][i], v[FormulaBars::close][i],
               std::int64_t (v[FormulaBars::volume][i]), v[FormulaBars::amount][i] };
    bar.preClose = i > 0 ? v[FormulaBars::close][i - 1] : bar.open;
    if (! afterHoursVolume.empty())
    {
        bar.afterHoursVolume = std::int64_t (afterHoursVolume[i]);
        bar.afterHoursAmount = afterHoursAmount[i];
    }
    return bar;
}

int KBars::indexOfTime (std::int64_t time) const
{
    const auto& times = columns->time;
    const auto found = std::lower_bound (times.begin(), times.end(), time);
    return found != times.end() && *found == time ? int (found - times.begin()) : -1;
}

// Copies the columns if anyone else holds them, be it through share() or as a copied KBars, and
// they keep the old state. A reference into the columns taken before this call may therefore show
// the old ones afterwards.
FormulaBars& KBars::own()
{
    if (columns.use_count() > 1)
        columns = std::make_shared<FormulaBars> (*columns);
    return *columns;
}

// Takes only what lies before the first bar and from the newest one on; bars in between stay, even
// where the answer differs. Minute bars with times 10 to 14 and an answer from 8 to 16 give older
// = 2, tail = 6 and end = 9. The answer's 14 replaces ours, and the result is { 2, 2 }.
KBars::Merged KBars::merge (const KBars& answer, int period)
{
    if (answer.isEmpty())
        return {};
    // Shares the answer's columns for now; own() parts the two at the next change.
    if (isEmpty())
    {
        *this = answer;
        return { 0, size() };
    }

    const auto& theirs = answer.columns->time;
    const auto first = columns->time.front(), last = columns->time.back();
    const auto same = [period] (std::int64_t a, std::int64_t b)
    { return bar_times::bucket (period, a) == bar_times::bucket (period, b); };

    Fit f {};
    f.end = theirs.size();
    f.older = size_t (std::lower_bound (theirs.begin(), theirs.end(), first) - theirs.begin());
    // The oldest bar may have an earlier time in the answer though it is the same day or week.
    // Counted as older, it would stand twice.
    if (f.older > 0 && period >= dayPeriod && same (theirs[f.older - 1], first))
        --f.older;
    f.tail = size_t (std::lower_bound (theirs.begin(), theirs.end(), last) - theirs.begin());
    // A week still running may be dated Monday here and Wednesday in the answer: the same bar, so
    // it is replaced and not appended. Days and minutes need the exact time.
    f.replaces = f.tail < f.end && (theirs[f.tail] == last || (period >= weekPeriod && same (theirs[f.tail], last)));
    // Leaving before own() spares shared columns a copy when there is nothing to take.
    if (f.older == 0 && f.tail == f.end)
        return {};

    // Taken now because size() follows the time column, which grows first, while the other columns
    // still need the old length.
    const auto before = size_t (size());
    auto& mine = own();
    fit (mine.time, before, theirs, f, std::int64_t());
    for (size_t i = 0; i < mine.values.size(); ++i)
        fit (mine.values[i], before, answer.columns->values[i], f, 0.0);
    // New bars get no flow yet, and a replaced newest bar keeps the one it had.
    for (auto& column : mine.moneyFlow)              // comes by itself
        fit (column, before, {}, f, CDataArray::missing);
    fit (afterHoursVolume, before, answer.afterHoursVolume, f, 0.0);
    fit (afterHoursAmount, before, answer.afterHoursAmount, f, 0.0);
    // A replaced bar does not count as newer: an answer that only updates the newest bar gives {
    // 0, 0 }, just like one that changes nothing.
    return { int (f.older), int (f.end - f.tail) - (f.replaces ? 1 : 0) };
}

bool KBars::setMoneyFlow (const std::vector<v1::FundFlow>& flows)
{
    const auto& times = columns->time;
    // Compares the ends of both ranges before own(), so that flows from another time cause no
    // copy.
    if (flows.empty() || isEmpty() || flows.back().time < times.front() || flows.front().time > times.back())
        return false;

    auto& mine = own();
    for (auto& column : mine.moneyFlow)
        if (column.empty())
            column.assign (mine.time.size(), CDataArray::missing);
    // Bars and flows are walked side by side, which needs both in rising order; a flow without a
    // bar at its time is passed over.
    auto bar = std::lower_bound (mine.time.begin(), mine.time.end(), flows.front().time);
    for (const auto& flow : flows)
    {
        while (bar != mine.time.end() && *bar < flow.time)
            ++bar;
        if (bar == mine.time.end())
            break;
        if (*bar != flow.time)
            continue;
        // Must stand in the order of the moneyFlow columns, which are filled by index.
        const std::int64_t figures[] = { flow.superLarge.in, flow.superLarge.out, flow.large.in, flow.large.out,
                                         flow.middle.in, flow.middle.out, flow.small.in, flow.small.out };
        for (size_t i = 0; i < FormulaBars::flows; ++i)
            mine.moneyFlow[i][size_t (bar - mine.time.begin())] = double (figures[i]);
    }
    return true;
}

std::int64_t newestExRight (const std::string& code)
{
    std::vector<v1::ExRight_t> events;
    mdlink::helper::get_exright_stock (code, events);
    // Takes the last event for the newest, so it relies on their coming oldest first.
    return events.empty() ? 0 : events.back().time;
}
