#pragma once

// The K-lines of one instrument at one period and adjustment. Loads them, keeps the newest one live, fetches older ones when
// the user scrolls or zooms past the start, and holds the window that the chart shows. Owned by the price block, read by all
// panes. Message thread: answers of the market are converted where they arrive and merged here.

#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "data/kline/CCalc_MaxMinValue.h"
#include "data/kline/CGraphBasicData.h"
#include "data/kline/CalcKRang.h"
#include "data/kline/KBars.h"
#include "mdlink/kline.h"

class CK_Data : public CGraphBasicData
{
public:
    enum ExRight { unadjusted, forwardAdjusted, backwardAdjusted };

    explicit CK_Data (CCalc_MaxMinValue* sharedRange = nullptr);
    ~CK_Data() override;

    // What is shown. Another code, period or adjustment empties the series; subscribe fills it again.
    void setCode (const juce::String&) override;
    void setPeriod (int) override;
    void setExRight (int mode);
    int getExRight() const                                      { return exRight; }
    void reset() override;

    // Loading. `changed` tells when bars have come; false: nothing was asked for.
    virtual bool subscribe (int count);                         // the newest bars, then each new price
    virtual bool requestAll();                                  // the whole history
    bool request (std::int64_t time, int count);                // up to this time; `newest`: up to the newest bar
    bool loadBackTo (std::int64_t time);                        // some of the bars that lead there; false: none are needed, or there are none
    static constexpr std::int64_t newest = 2147483647;

    // The window
    bool scroll (bool left, int n);                             // false also while older bars are still coming
    bool zoomIn (bool centred);
    bool zoomOut (bool centred);
    void extendRange (int left, int right);
    void setSubRange (int from, int to);                        // counted from the first visible bar; at least ten bars
    void setMaxVisibleCount (int count);                        // the chart's own level of zoom, and what it opens with
    int getMaxVisibleCount() const                              { return maxVisibleCount; }
    bool isAtLatest() const override                            { return bars.isEmpty() || last == bars.size() - 1; }
    bool isAtOldest() const override                            { return bars.isEmpty() || first < 1; }
    struct Place { std::int64_t end = 0; int newer = 0, count = 0; };    // time of the last bar, 0: the newest; bars after it; places for bars
    Place getPlace() const;
    void goTo (const Place&);                                   // as soon as its bars have come
    void updateRange();                                         // after the owner has changed what takes part in it

    // The bars
    const KBars& getBars() const                                { return bars; }
    int getFirstChanged() const                                 { return firstChanged; }    // while `changed` is told: the bars before it
                                                                                            // and the window are as they were; else 0
    int getBarCount() const override                            { return bars.size(); }
    virtual bool getBar (int index, KBar& out) const;           // as drawn in the window; false: no such bar
    std::int64_t getTime (int index) const;                     // 0: no such bar
    int findIndexByTime (std::int64_t time) const               { return bars.indexOfTime (time); }
    std::int64_t timeAfter (std::int64_t time, int n) const;    // of the bar n places on, within the series
    double getValue (int index, const juce::String& key) const override;      // "ShiJian", "KaiPanJia" …
    void getValueRange (double& max, double& min) const override;
    std::pair<int, int> getHighLowIndexes() const               { return { highest, lowest }; }     // in the window; -1: none
    int getLimitState (int index) const;                        // 2 limit-up, 1 rose, -1 fell, -2 limit-down, 0 no bar

    void setOverlays (const juce::StringArray& codes);          // stocks laid over this one, in their order, for formulas
    const juce::StringArray& getOverlays() const                { return overlays; }

    void setPriceLevels (std::vector<double>);                  // prices that the range always includes
    const std::vector<double>& getPriceLevels() const           { return priceLevels; }    // ascending

protected:
    virtual void calcMaxMin();                                  // of the window
    virtual void barsChanged (bool wasAtLatest);
    void tell (int change);

    KBars bars;
    CCalc_MaxMinValue* const sharedRange;
    int highest = -1, lowest = -1;
    bool withMoneyFlow = true;

private:
    struct Answer { KBars bars; mdlink::getter_indicator status; std::int64_t lastExRight; };
    struct Page { int change = barsLoaded, step = 0, right = 0, count = 0; };     // the step that waits for older bars
    using Taker = void (CK_Data::*) (const Answer&);

    int adjustmentAsked() const;
    la::Candlestick head() const;
    mdlink::KlineCallback answerFunction (Taker);
    void takeLive (const Answer&);
    void takeRequested (const Answer&);
    void takeAnew (const Answer&);
    void merge (const KBars&);
    void finishPage();
    void loadAnew();
    bool openPlace (bool mayFetch);                             // false: older bars are on their way
    void moveWindow (int newFirst, int newLast);
    bool requestPage (const Page&, int moreBars);
    void requestMoneyFlow (std::int64_t time, int count);
    KWindow window() const                                      { return { first, last, visibleCount, markOffset }; }
    void setWindow (const KWindow&);

    int exRight = forwardAdjusted, maxVisibleCount = 0;
    CalcKRang zoom;
    std::vector<double> priceLevels;
    juce::StringArray overlays;
    std::shared_ptr<IQuoteStock<mdlink::FetchCandleStick>> source;
    std::string subscription;
    std::optional<Page> page;
    std::optional<Place> place;                                 // that waits for its bars
    std::pair<std::int64_t, int> lastRequest { -1, -1 };
    std::int64_t lastExRight = 0, moneyFlowAsked = 0, backAskedFrom = 0;
    std::uint32_t pageAsked = 0, anewAsked = 0;                 // milliseconds; 0: nothing is on its way
    int anewCount = 0;                                          // bars that there were when they were last loaded anew
    bool olderExist = false;
    bool untold = false;                                        // bars have changed outside of the window
    int firstChanged = 0;
    int generation = 0;                                         // answers to what was shown before are dropped
    std::shared_ptr<int> token = std::make_shared<int>();
};

int limitStateOf (const KBar&, const v1::ObjInfo&);             // as getLimitState
