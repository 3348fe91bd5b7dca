#pragma once

// The range of values that all series of a price block share: the main series and its formulas in price, overlaid
// instruments in percent of their own first bar. Owned by the price block; message thread.

#include <limits>
#include <string>
#include <vector>

#include <juce_events/juce_events.h>

class CCalc_MaxMinValue : private juce::AsyncUpdater
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void rangeChanged (CCalc_MaxMinValue&) = 0;     // once for all changes of a pass of the message loop
    };

    enum Kind { inPrice = 1, inPercent = 2 };

    explicit CCalc_MaxMinValue (Listener* l = nullptr) : listener (l) {}
    ~CCalc_MaxMinValue() override                               { cancelPendingUpdate(); }

    void setMainRange (double max, double min, double base);    // every other series enters its own anew after it
    void updateSeries (const std::string& name, double max, double min, int kind, double base);
    void removeSeries (const std::string& name);

    double getMax() const                                       { return maximum; }     // lowest double: no range
    double getMin() const                                       { return minimum; }
    double mainBase() const;                                    // lowest double: none

private:
    struct Entry { std::string name; double max, min, base; int kind; };

    void recompute();
    void handleAsyncUpdate() override;

    Listener* const listener;
    std::vector<Entry> entries;                                 // the main series has the empty name
    double maximum = std::numeric_limits<double>::lowest(), minimum = maximum;
    bool dirty = false;                                         // the main series has changed, the listener does not know yet
};
