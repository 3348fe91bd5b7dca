#pragma once

// Base of every series that a chart draws: instrument, period, the window of bars that is shown, the bar under the
// cross-hair, the range of values. Owned by the panel or pane that made it; message thread.

#include <limits>
#include <string>

#include <juce_core/juce_core.h>

#include "data/CallbackList.h"
#include "data/formula/BarTimes.h"
#include "mdlink/records.h"

class CGraphBasicData
{
public:
    static constexpr double noValue = std::numeric_limits<double>::lowest();
    static bool isValue (double v)                              { return v > noValue && v < std::numeric_limits<double>::max(); }

    // What the series tells when it has changed. After `windowMoved` the bars are the same as before; after any other, not.
    enum Change { windowMoved = 1, barsLoaded = 2, zoomedOut = 3, scrolledBack = 4, widened = 5, noData = 6 };
    CallbackList<int> changed;

    CGraphBasicData() = default;
    virtual ~CGraphBasicData() = default;

    virtual void setCode (const juce::String&);                 // an empty one changes nothing
    virtual void setPeriod (int newPeriod)                      { period = newPeriod; }
    virtual void setMarkOffset (int offset)                     { markOffset = offset; }
    virtual int getMarkOffset() const                           { return markOffset; }      // from the first visible bar; -1: none
    virtual int getFirstIndex() const                           { return first; }
    virtual int getLastIndex() const                            { return last; }            // -1: nothing is visible
    virtual void reset();                                       // empties window and range
    virtual bool isAtLatest() const                             { return true; }            // the window ends at the newest bar
    virtual bool isAtOldest() const                             { return false; }
    virtual bool isBlocked() const                              { return false; }
    virtual void setVisibleCount (int count)                    { visibleCount = count; }
    virtual int getVisibleCount() const                         { return visibleCount; }    // places for bars, filled or not
    virtual int getBarCount() const                             { return last + 1; }
    virtual void getValueRange (double& max, double& min) const { max = min = noValue; }
    virtual int getDecimals() const                             { return instrument.getDecimal(); }
    virtual double getValue (int /*index*/, const juce::String& /*key*/) const { return noValue; }

    virtual bool countsVolume() const                           { return false; }           // its axis starts and ends at round numbers
    virtual int getUnit() const                                 { return 1; }               // of its values as they are told: 100 for hands

    const juce::String& getCode() const                         { return code; }
    juce::String getName() const                                { return juce::String::fromUTF8 (instrument.name.c_str()); }
    int getPeriod() const                                       { return period; }          // 0 one minute … 5 day … 10 year
    const v1::ObjInfo& getObjInfo() const                       { return instrument; }
    int getVisibleBarCount() const                              { return getLastIndex() - getFirstIndex() + 1; }

protected:
    juce::String code;
    int period = dayPeriod;
    int first = 0, last = -1;
    int markOffset = -1, visibleCount = 0;
    v1::ObjInfo instrument;
    double rangeMax = noValue, rangeMin = noValue;

    JUCE_DECLARE_NON_COPYABLE (CGraphBasicData)
};
