#include "data/kline/CalcKRang.h"

#include <algorithm>

void CalcKRang::insertLevel (int count)
{
    const auto place = std::lower_bound (ladder.begin(), ladder.end(), count);
    if (count > 0 && (place == ladder.end() || *place != count))
    {
        const int index = int (place - ladder.begin());
        ladder.insert (place, count);
        level += index <= level ? 1 : 0;
    }
}

void CalcKRang::setLevelFor (int count)
{
    level = int (std::lower_bound (ladder.begin(), ladder.end(), count) - ladder.begin());
}

void CalcKRang::findLevel (int shownCount)
{
    if (explicitRange)
        setLevelFor (shownCount);
    explicitRange = false;
}

int CalcKRang::countAfterCurrent (int shownCount)
{
    findLevel (shownCount);
    return ladder[size_t (std::min (level + 1, int (ladder.size()) - 1))];
}

static void showAll (KWindow& w, int bars)
{
    w.first = 0;
    w.last = bars - 1;
}

// The middle stays, as far as there are bars on both sides.
static void widenAroundMiddle (KWindow& w, int bars, int count)
{
    const int more = count - (w.last - w.first + 1), right = more / 2, left = more - right;
    if (w.last + right > bars - 1)
    {
        w.last = bars - 1;
        w.first = std::max (0, bars - count);
    }
    else if (w.first - left < 0)
    {
        w.first = 0;
        w.last = std::min (count, bars) - 1;
    }
    else
    {
        w.first -= left;
        w.last += right;
    }
}

bool CalcKRang::zoomOut (KWindow& w, int bars, int maxCount, bool centred)
{
    if (w.count >= maxCount && bars < w.count)
        return false;
    findLevel (w.count);
    level = std::min (level + 1, int (ladder.size()) - 1);
    const int count = ladder[size_t (level)], marked = w.first + w.mark;

    if (count >= bars)
        showAll (w, bars);
    else if (centred)
        widenAroundMiddle (w, bars, count);
    else
    {
        w.first = std::max (0, w.last - count + 1);
        w.last = std::max (w.last, count - 1);
    }
    if (w.mark >= 0)
        w.mark = marked - w.first;
    w.count = count;
    return true;
}

bool CalcKRang::zoomIn (KWindow& w, int bars, bool centred)
{
    findLevel (w.count);
    level = std::max (0, std::min (level, int (ladder.size())) - 1);
    const int count = ladder[size_t (level)], marked = w.first + w.mark;

    if (count >= bars)
        showAll (w, bars);
    else if (w.mark < 0)
    {
        const int less = w.last - w.first + 1 - count;
        if (w.last == bars - 1)
            w.first = std::max (0, bars - count);
        else if (centred)
        {
            w.first += less - less / 2;
            w.last -= less / 2;
        }
        else
            w.first += less;
    }
    else
    {
        // The longer side of the cross-hair gives up its surplus first, then both give alike.
        const int less = w.last - w.first + 1 - count, left = w.mark, right = w.last - marked;
        const int surplus = std::min (less, std::abs (left - right)), rest = less - surplus;
        w.first += left > right ? surplus : 0;
        w.last -= left > right ? 0 : surplus;
        w.first += centred ? rest - rest / 2 : rest;
        w.last -= centred ? rest / 2 : 0;
    }
    w.first = std::max (0, w.first);
    if (w.mark >= 0)
        w.mark = marked - w.first;
    w.count = count;
    return true;
}

void CalcKRang::restoreAfterZoomHistory (KWindow& w, int bars, int count)
{
    const int marked = w.first + w.mark;
    if (count >= bars)
        showAll (w, bars);
    else
        widenAroundMiddle (w, bars, count);
    if (w.mark >= 0)
        w.mark = marked - w.first;
    w.count = count;
}

bool CalcKRang::restoreAfterScrollHistory (KWindow& w, int bars, int shift)
{
    if (w.first == 0)
        return false;
    if (w.first < shift)
    {
        w.first = 0;
        w.last = std::min (w.count, bars) - 1;
    }
    else
    {
        w.first -= shift;
        w.last -= shift;
    }
    return true;
}

void CalcKRang::restoreAfterWidenHistory (KWindow& w, int bars, int left, int right)
{
    const int shown = w.last - w.first, marked = w.first + w.mark;
    w.first = std::max (0, w.first - left);
    w.last = std::min (bars - 1, w.last + right);
    w.count += w.last - w.first - shown;
    if (w.mark >= 0)
        w.mark = marked - w.first;
}
