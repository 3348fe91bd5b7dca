#pragma once

// The ladder of bar counts through which a chart zooms, and where its window goes at each step. Owned by the K-line series.

#include <vector>

// What a chart shows: first and last bar, the places it has for bars, the cross-hair's bar counted from the first (-1: none).
struct KWindow { int first = 0, last = -1, count = 0, mark = -1; };

class CalcKRang
{
public:
    void insertLevel (int count);
    void setLevelFor (int count);                    // the level of a window that was set otherwise
    void markExplicitRange (bool is)                 { explicitRange = is; }     // chosen by hand: the next step looks for its level
    int countAfterCurrent (int shownCount);          // places for bars after one step out

    // One step. Centred: around the middle or the cross-hair; else the newest end stays. False: nothing more to show.
    bool zoomIn (KWindow&, int bars, bool centred);
    bool zoomOut (KWindow&, int bars, int maxCount, bool centred);

    // Older bars have come; the window still shows the same ones. Now it takes the step that they were wanted for.
    static void restoreAfterZoomHistory (KWindow&, int bars, int count);
    static bool restoreAfterScrollHistory (KWindow&, int bars, int shift);       // false: none are older
    static void restoreAfterWidenHistory (KWindow&, int bars, int left, int right);

private:
    void findLevel (int shownCount);

    std::vector<int> ladder { 10, 20, 30, 50, 80, 130, 210, 340, 550, 890, 1440, 2330, 3770, 6100, 9870, 15970, 25840, 41810 };
    int level = 0;
    bool explicitRange = false;
};
