#include "data/formula/CDataArray.h"

#include <algorithm>
#include <cmath>

CDataArray::CDataArray (int bars)
    : values (size_t (std::max (bars, 0)), missing), count (std::max (bars, 0)), firstValid (0)
{
}

void CDataArray::copyFrom (const CDataArray* other)
{
    if (other != nullptr && other != this)
        *this = *other;
}

void CDataArray::resize (int bars, int first)
{
    count = std::max (bars, 0);
    if (values.size() < size_t (count))
        values.resize (size_t (count), missing);
    firstValid = first < count ? std::max (first, -1) : -1;
}

void CDataArray::fill (double value)
{
    std::fill (values.begin(), values.end(), value);
    firstValid = 0;
}

void CDataArray::fillRange (int from, int to, double value)
{
    const int size = int (values.size());
    const int end = to < 0 ? size : std::min (to, size);
    for (int i = std::max (from, 0); i < end; ++i)
        values[size_t (i)] = value;
}

double CDataArray::at (int bar) const
{
    return bar < 0 || bar < firstValid || bar >= count ? missing : values[size_t (bar)];
}

double CDataArray::last() const
{
    return at (count - 1);
}

bool CDataArray::minMax (double& min, double& max, int from, int to) const
{
    min = missing;
    max = nothing;
    if (count <= 0 || to < from || from < 0 || from < firstValid || to >= count)
        return false;

    bool found = false;
    for (int i = from; i <= to; ++i)
    {
        const double value = values[size_t (i)];
        if (! (value > missing && value < nothing))          // also leaves out what is not a number
            continue;
        min = found ? std::min (min, value) : value;
        max = found ? std::max (max, value) : value;
        found = true;
    }
    return true;
}
