#pragma once

// Loops over contiguous values that several functions share. `from` is the first valid value, `bars` the end.

#include <cmath>
#include <cstddef>
#include <vector>

namespace formula_windows {

// out[i] = a * x[i] + b * out[i - 1]
void recur (const double* x, double* out, int from, int bars, double a, double b, double before);

// Equal averages differ in their last digits, by where they began.
inline bool isAbove (double a, double b)     { return a > b && ! (a - b <= 1e-10 * std::abs (b)); }

// Sum of the last n values times a factor, from bar from + n - 1 on.
void slidingSum (const double* x, double* out, int from, int bars, int n, double factor);

// Sum of squared distances from the mean of the last n values, from bar from + n - 1 on.
void squaredDeviations (const double* x, double* out, int from, int bars, int n);

// Greatest (smallest) of the last n values, of fewer at the start. `other` is room of the same size.
void highest (const double* x, double* out, double* other, int from, int bars, int n);
void lowest (const double* x, double* out, double* other, int from, int bars, int n);

// Sums of any window, where its length changes from bar to bar: a few steps each, however long it is.
class Sums
{
public:
    Sums (const double* x, int from, int bars);
    double between (int from, int to) const;         // `to` excluded

private:
    static constexpr int share = 16;                 // values that one of the next level stands for
    const double* x;
    std::vector<std::vector<double>> levels;
};

// The best value of any window that ends at the newest bar given so far; the oldest of equal ones.
template <typename Better>
class Extremes
{
public:
    Extremes (const double* values, Better order) : x (values), better (order) {}

    void add (int bar)
    {
        if (x[bar] != x[bar])
            return;
        while (! candidates.empty() && better (x[bar], x[candidates.back()]))
            candidates.pop_back();
        candidates.push_back (bar);
    }

    int since (int from, int bar) const              // its place
    {
        size_t low = 0, high = candidates.size();
        while (low < high)
        {
            const size_t middle = (low + high) / 2;
            if (candidates[middle] < from)
                low = middle + 1;
            else
                high = middle;
        }
        return low < candidates.size() ? candidates[low] : bar;
    }

private:
    const double* x;
    Better better;
    std::vector<int> candidates;                     // each better than all after it, or equal
};

}
