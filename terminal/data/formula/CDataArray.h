#pragma once

// A series of the formula engine: one number a bar. Owned by whoever holds it.

#include <limits>
#include <vector>

class CDataArray
{
public:
    static constexpr double missing = std::numeric_limits<double>::lowest();    // no value at this bar
    static constexpr double nothing = std::numeric_limits<double>::max();       // DRAWNULL: a value that is not drawn

    CDataArray() = default;
    explicit CDataArray (int bars);                  // every bar missing, valid from bar 0
    virtual ~CDataArray() = default;
    CDataArray (const CDataArray&) = default;
    CDataArray& operator= (const CDataArray&) = default;

    void copyFrom (const CDataArray* other);
    void resize (int bars, int first);               // storage only grows; a start past the end: entirely invalid
    void fill (double value);
    void fillRange (int from, int to, double value); // `to` excluded; below 0: to the end

    double at (int bar) const;                       // missing outside the valid bars
    double last() const;
    bool minMax (double& min, double& max, int from, int to) const;    // `to` included; false: not all of them valid

    const double* begin() const    { return values.data() + (firstValid > 0 ? firstValid : 0); }
    const double* end() const      { return values.data() + count; }

    std::vector<double> values;                      // may be longer than count
    int count = 0;
    int firstValid = -1;                             // -1: entirely invalid
};
