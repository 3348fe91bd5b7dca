#pragma once

// The range of prices that everything in a minute chart's price pane shares: the stock, the lines over it and overlaid
// instruments, each measured by its change from its own previous close. Owned by the percent axis; message thread.

#include <limits>
#include <string>
#include <vector>

class CalcMaxMinValue
{
public:
    static constexpr double none = std::numeric_limits<double>::lowest();

    void clear()                                                 { entries.clear(); }

    // The stock itself has the empty key. A range without values or without a previous close changes nothing.
    void update (const std::string& key, double high, double low, double base);
    void remove (const std::string& key);

    struct Range { double max = none, min = none; };             // in prices of the stock; none until it has a range
    Range getRange() const;
    double getMainBase() const;                                  // its previous close; none: it has no range yet

private:
    struct Entry { std::string key; double high, low, base; };

    std::vector<Entry> entries;
};
