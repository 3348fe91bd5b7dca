/*
 * Applies one operator to two values and leaves the result in the left one. apply picks the way by
 * the kinds of both: numbers at once, series bar by bar, texts by joining, removing or comparing.
 * A series whose first is below 0 has no valid bar; it makes the result invalid too, except under
 * either, where the other side is the result. Series results are written into pool buffers, reused
 * where the user count allows it, so right may have lost its buffer or its whole value to left
 * afterwards.
 */
#include "data/formula/Operators.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace formula_operators {
namespace {

constexpr double e = nearlyNothing;

// Calls `use` with the operator as a function of two numbers.
template <typename Use>
void withOperator (std::int32_t code, Use&& use)
{
    // The choice is made once, outside the loops: each case hands over a function of its own type,
    // and the caller's loop is built for it.
    switch (code)
    {
        case add:        use ([] (double l, double r) { return l + r; }); break;
        case subtract:   use ([] (double l, double r) { return l - r; }); break;
        case multiply:   use ([] (double l, double r) { return l * r; }); break;
        // A divisor within e of zero gives 0, not an infinity.
        case divide:     use ([] (double l, double r) { const double q = l / r; return std::abs (r) <= e ? 0.0 : q; }); break;
        // The six comparisons share the margin e. Apart from rounding, a left side half of e above
        // the right gives 1 for equal, notLess and notGreater, and 0 for the other three. A NaN on
        // either side gives 0 in all six, notEqual included.
        case equal:      use ([] (double l, double r) { return std::abs (l - r) < e ? 1.0 : 0.0; }); break;
        case notEqual:   use ([] (double l, double r) { return std::abs (l - r) >= e ? 1.0 : 0.0; }); break;
        case greater:    use ([] (double l, double r) { return l >= r + e ? 1.0 : 0.0; }); break;
        case notLess:    use ([] (double l, double r) { return l > r - e ? 1.0 : 0.0; }); break;
        case less:       use ([] (double l, double r) { return l <= r - e ? 1.0 : 0.0; }); break;
        case notGreater: use ([] (double l, double r) { return l < r + e ? 1.0 : 0.0; }); break;
        // Truth means greater than e, so -1 counts as false. The single & works on both tests
        // without a branch.
        case both:       use ([] (double l, double r) { return double ((l > e) & (r > e)); }); break;
        case either:     use ([] (double l, double r) { return double ((l > e) | (r > e)); }); break;
        default: break;
    }
}

// Where the result goes: into the storage of a value that nobody else reads, else into new room.
double* writable (FormulaValue& left, FormulaValue& right, SeriesPool& pool)
{
    // Writing over an operand works because the loops read place i before they write place i. A
    // series without a buffer is not the pool's to overwrite. In X + X both sides may share a
    // buffer with two users, and then new room is taken.
    for (auto* value : { &left, &right })
        if (value->kind == FormulaValue::series && value->buffer != nullptr && value->buffer->users == 1)
        {
            // The user counts stay right, since each buffer changes hands together with its count.
            if (value == &right)
                std::swap (left.buffer, right.buffer);
            return left.buffer->data.get();
        }

    // take may throw, so it comes before left is touched. The drop then gives up left's share of a
    // buffer that others still read.
    auto* made = pool.take();
    pool.drop (left.kind == FormulaValue::series ? left.buffer : nullptr);
    left.buffer = made;
    return made->data.get();
}

// writable has set the buffer by now; this makes kind, data and first agree with it.
void becomeSeries (FormulaValue& left, const double* data, int first)
{
    left.kind = FormulaValue::series;
    left.data = data;
    left.first = first;
}

std::string without (const std::string& text, const std::string& part)
{
    std::string kept;
    size_t from = 0;
    // Cuts out each occurrence from left to right without looking again at what the cuts join:
    // AABB without AB is AB. An empty part must be kept out of the loop, as it would be found at
    // the same place for ever.
    for (size_t at; ! part.empty() && (at = text.find (part, from)) != std::string::npos; from = at + part.size())
        kept.append (text, from, at - from);
    return kept.append (text, from);
}

// Multiply, divide, both and either leave the left text as it is. A comparison turns left into a
// number of 1 or 0.
void applyToTexts (std::int32_t code, FormulaValue& left, const FormulaValue& right)
{
    auto& l = left.string;
    const auto& r = right.string;
    const int order = l.compare (r);
    const auto answer = [&left] (bool truth)
    {
        left.kind = FormulaValue::number;
        left.value = truth ? 1.0 : 0.0;
    };

    switch (code)
    {
        case add:        l += r; break;
        case subtract:   l = without (l, r); break;
        case equal:      answer (order == 0); break;
        case notEqual:   answer (order != 0); break;
        case greater:    answer (order > 0); break;
        case notLess:    answer (order >= 0); break;
        case less:       answer (order < 0); break;
        case notGreater: answer (order <= 0); break;
        default: break;
    }
}

void applyToSeries (std::int32_t code, FormulaValue& left, FormulaValue& right, int bars, SeriesPool& pool)
{
    if (left.first < 0 || right.first < 0)
    {
        // Under either, the valid side becomes the result with its values unchanged.
        if (code != either)
            left.first = -1;
        else if (left.first < 0 && right.first >= 0)
            std::swap (left, right);
        return;
    }

    const double* l = left.data;
    const double* r = right.data;
    const int leftFirst = left.first, rightFirst = right.first, from = std::max (leftFirst, rightFirst);
    int first = from;
    double* out = writable (left, right, pool);
    // With one side valid from bar 5 and the other from bar 9, either starts at 5: bars 5 to 8
    // take the truth of the known side, and from 9 on both count. Other operators start at 9.
    if (code == either && leftFirst != rightFirst)
    {
        first = std::min (leftFirst, rightFirst);
        const double* known = leftFirst < rightFirst ? l : r;
        for (int i = first; i < from; ++i)
            out[i] = known[i] > e ? 1.0 : 0.0;
    }
    withOperator (code, [=] (auto function)
    {
        for (int i = from; i < bars; ++i)
            out[i] = function (l[i], r[i]);
    });
    becomeSeries (left, out, first);
}

}

void apply (std::int32_t code, FormulaValue& left, FormulaValue& right, int bars, SeriesPool& pool)
{
    // A text paired with a number or a series matches no branch, and left stays as it was.
    const auto is = [&] (int l, int r) { return left.kind == l && right.kind == r; };

    if (is (FormulaValue::number, FormulaValue::number))
    {
        withOperator (code, [&] (auto function) { left.value = function (left.value, right.value); });
    }
    else if (is (FormulaValue::series, FormulaValue::series))
    {
        applyToSeries (code, left, right, bars, pool);
    }
    else if (is (FormulaValue::series, FormulaValue::number))
    {
        if (left.first < 0)
        {
            if (code == either)
            {
                std::swap (left, right);
            }
            return;
        }
        const double* l = left.data;
        const double number = right.value;
        const int first = left.first;
        double* out = writable (left, right, pool);
        withOperator (code, [=] (auto function)
        {
            for (int i = first; i < bars; ++i)
                out[i] = function (l[i], number);
        });
        becomeSeries (left, out, first);
    }
    else if (is (FormulaValue::number, FormulaValue::series))
    {
        if (right.first < 0)
        {
            if (code != either)
                std::swap (left, right);
            return;
        }
        const double* r = right.data;
        const double number = left.value;
        const int first = right.first;
        // Left is a number here. Clearing its buffer means that a swap in writable leaves right
        // without one.
        left.buffer = nullptr;
        double* out = writable (left, right, pool);
        withOperator (code, [=] (auto function)
        {
            for (int i = first; i < bars; ++i)
                out[i] = function (number, r[i]);
        });
        becomeSeries (left, out, first);
    }
    else if (is (FormulaValue::text, FormulaValue::text))
    {
        applyToTexts (code, left, right);
    }
}

}
