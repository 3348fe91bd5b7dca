#pragma once

// Which rows of a growing list its page shows. At the end it goes along with new rows, two short of a page; a full page that the
// user went to stays where it is. Every verb says whether something changed.

class RowWindow
{
public:
    int getStart() const                            { return start; }           // -1: nothing is shown yet
    int getEnd() const                              { return end; }             // the last row, included
    bool isAtTop() const                            { return start == 0; }
    bool isAtEnd (int count) const                  { return count == end + 1; }

    void clear()                                    { start = end = -1; }
    bool follow (int count);                        // new rows have come
    bool setRows (int rowsOfAPage, int count);
    bool pageUp (int count);
    bool pageDown (int count);
    bool clamp (int count);                         // false: no row is shown

private:
    void goToEnd (int count);

    int rows = 0, start = -1, end = -1;
};
