/*
 * Moves an inclusive range of rows over a list whose length the caller passes in each time. Until
 * follow first places the range, paging changes nothing. setRows and pageUp may leave the end
 * beyond a short list, and clamp cuts it back, so it belongs before the rows are used.
 */
#include "data/quotes/RowWindow.h"

#include <algorithm>

void RowWindow::goToEnd (int count)
{
    // With 10 rows and 50 in the list, 42 to 49 show, leaving two places free.
    end = count - 1;
    start = std::max (end - rows + (rows > 2 ? 3 : 1), 0);
}

bool RowWindow::follow (int count)
{
    if (count == 0 || (rows > 2 && start >= 0 && end - start == rows - 1))
        return false;
    goToEnd (count);
    return true;
}

bool RowWindow::setRows (int rowsOfAPage, int count)
{
    rows = std::max (0, rowsOfAPage);
    if (start < 0 || end < 0 || count == 0)
        return false;
    if (isAtEnd (count))
        goToEnd (count);
    else if (end < rows)
    {
        start = 0;
        end = rows - 1;
    }
    else
        start = end - rows + 1;
    return true;
}

bool RowWindow::pageUp (int count)
{
    if (count == 0 || start < 0)
        return false;
    if (start < rows)
    {
        start = 0;
        end = rows - 1;
    }
    else
    {
        end = start - 1;
        start -= rows;
    }
    return true;
}

bool RowWindow::pageDown (int count)
{
    if (count == 0 || start < 0)
        return false;
    if (end + rows <= count - 1)
    {
        start = end + 1;
        end += rows;
        return true;
    }
    // Already at the end in goToEnd's form; a full page there still shrinks to it.
    if (end >= count - 1 && (rows <= 2 || end - start == rows - 3))
        return false;
    goToEnd (count);
    return true;
}

bool RowWindow::clamp (int count)
{
    if (start < 0 || end < 0 || count == 0)
        return false;
    start = std::max (start, 0);
    end = std::min (end, count - 1);
    return start <= end;
}
