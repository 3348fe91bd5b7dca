#include "data/formula/functions/Windows.h"

#include <algorithm>
#include <cmath>

namespace formula_windows {
namespace {

constexpr double wild = 1e100;                       // missing values, infinities and their like

double windowSum (const double* x, int from, int to)
{
    double sum = 0;
    for (int i = from; i < to; ++i)
        sum += x[i];
    return sum;
}

// A sum that a missing value went through has forgotten everything else, so it starts again behind each of them.
void carefulSum (const double* x, double* out, int from, int bars, int n, double factor)
{
    double sum = 0;
    int clean = 0;                                   // tame values in a row up to this bar
    for (int i = from; i < bars; ++i)
    {
        const bool tame = std::abs (x[i]) < wild;
        clean = tame ? clean + 1 : 0;
        if (i < from + n - 1)
            continue;
        sum = clean <= n ? windowSum (x, i - n + 1, i + 1) : sum + (x[i] - x[i - n]);
        out[i] = sum * factor;
    }
}

double exactDeviations (const double* window, int n)
{
    const double mean = windowSum (window, 0, n) / n;
    double sum = 0;
    for (int i = 0; i < n; ++i)
        sum += (window[i] - mean) * (window[i] - mean);
    return sum;
}

// Each pass doubles the window that a value stands for; two overlapping ones make up the rest.
template <typename Better>
void extreme (const double* x, double* out, double* other, int from, int bars, int n, Better better)
{
    const double* source = x;
    int covered = 1;
    bool toOut = false;
    const auto widen = [&] (int step)
    {
        double* target = toOut ? out : other;
        const int split = std::min (from + step, bars);
        std::copy (source + from, source + split, target + from);
        for (int i = split; i < bars; ++i)
            target[i] = better (source[i], source[i - step]);
        source = target;
        toOut = ! toOut;
    };

    int passes = 0;
    for (int size = 1; size < n; size = std::min (size * 2, n))
        ++passes;
    toOut = passes % 2 == 1;                         // so that the last one ends there
    while (covered < n)
    {
        const int step = std::min (covered, n - covered);
        widen (step);
        covered += step;
    }
    if (source == x)
        std::copy (x + from, x + bars, out + from);
}

}

// Four values at a time: only one of them waits for the four before.
void recur (const double* x, double* out, int from, int bars, double a, double b, double before)
{
    const double b2 = b * b, b3 = b2 * b, b4 = b2 * b2;
    double y = before;
    int i = from;
    for (; i + 4 <= bars; i += 4)
    {
        const double c0 = a * x[i], c1 = a * x[i + 1] + b * c0, c2 = a * x[i + 2] + b * c1, c3 = a * x[i + 3] + b * c2;
        out[i] = c0 + b * y;
        out[i + 1] = c1 + b2 * y;
        out[i + 2] = c2 + b3 * y;
        y = c3 + b4 * y;
        out[i + 3] = y;
    }
    for (; i < bars; ++i)
        out[i] = y = a * x[i] + b * y;
}

void slidingSum (const double* x, double* out, int from, int bars, int n, double factor)
{
    int i = from + n - 1;
    if (n < 4)                                       // a missing value could hide between two looks at the sum
    {
        for (; i < bars; ++i)
            out[i] = windowSum (x, i - n + 1, i + 1) * factor;
        return;
    }
    if (i >= bars)
        return;
    double sum = windowSum (x, from, from + n), peak = std::abs (sum);
    out[i++] = sum * factor;

    for (; i + 4 <= bars; i += 4)
    {
        const double* leaving = x + i - n;
        const double d0 = x[i] - leaving[0], d1 = d0 + (x[i + 1] - leaving[1]);
        const double d2 = x[i + 2] - leaving[2], d3 = d2 + (x[i + 3] - leaving[3]);
        const double half = sum + d1;
        out[i] = (sum + d0) * factor;
        out[i + 1] = half * factor;
        out[i + 2] = (half + d2) * factor;
        sum += d1 + d3;
        out[i + 3] = sum * factor;
        peak = std::max (peak, std::abs (sum));
    }
    for (; i < bars; ++i)
    {
        sum += x[i] - x[i - n];
        out[i] = sum * factor;
        peak = std::max (peak, std::abs (sum));
    }

    if (! (peak < wild && std::abs (sum) < wild))
        carefulSum (x, out, from, bars, n, factor);
}

void squaredDeviations (const double* x, double* out, int from, int bars, int n)
{
    // Sums of distances from a value nearby lose nothing that matters. They start afresh now and then, and a window whose
    // own spread is tiny beside what they have carried is summed by itself.
    constexpr double least = 1e-6;
    const int stretch = std::max (n, 64);
    const double share = 1.0 / n;
    for (int start = from + n - 1; start < bars; start += stretch)
    {
        const int end = std::min (start + stretch, bars);
        const double reference = x[start];
        double sum = 0, squares = 0;
        for (int i = start - n + 1; i <= start; ++i)
        {
            const double d = x[i] - reference;
            sum += d;
            squares += d * d;
        }

        double peak = squares, smallest = squares - sum * sum * share;
        out[start] = smallest;
        for (int i = start + 1; i < end; ++i)
        {
            const double change = x[i] - x[i - n];
            sum += change;
            squares += change * (x[i] + x[i - n] - 2.0 * reference);
            const double spread = squares - sum * sum * share;
            peak = std::max (peak, squares);
            smallest = std::min (smallest, spread);
            out[i] = spread;
        }

        if (smallest > least * peak && peak < wild && std::abs (squares) < wild)
            continue;
        for (int i = start; i < end; ++i)
            if (! (out[i] > least * peak && peak < wild))
                out[i] = exactDeviations (x + i - n + 1, n);
    }
}

Sums::Sums (const double* values, int from, int bars)
    : x (values)
{
    const double* below = values;
    for (int first = from, end = bars; end - first >= 2 * share;)
    {
        first = (first + share - 1) / share;         // whole ones only
        end /= share;
        auto& level = levels.emplace_back (size_t (end), 0.0);
        for (int i = first; i < end; ++i)
            level[size_t (i)] = windowSum (below, i * share, (i + 1) * share);
        below = level.data();
    }
}

double Sums::between (int from, int to) const
{
    double sum = 0;
    const double* values = x;
    for (const auto& above : levels)
    {
        if (to - from < 2 * share)
            break;
        for (; from % share != 0; ++from)
            sum += values[from];
        while (to % share != 0)
            sum += values[--to];
        from /= share;
        to /= share;
        values = above.data();
    }
    return sum + windowSum (values, from, to);
}

void highest (const double* x, double* out, double* other, int from, int bars, int n)
{
    extreme (x, out, other, from, bars, n, [] (double a, double b) { return a > b ? a : b; });
}

void lowest (const double* x, double* out, double* other, int from, int bars, int n)
{
    extreme (x, out, other, from, bars, n, [] (double a, double b) { return a < b ? a : b; });
}

}
