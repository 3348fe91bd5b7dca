#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <iterator>

#include "data/formula/InnerFunctions.h"

// Drawing functions calculate nothing: each fills one record that the charts draw from.

namespace formula_functions {

namespace {

// Where each argument goes: 1 to 4 series, a to c numbers, t text, i a number or a text, e the same for an icon of 1 to 4.
struct Row { int id; const char* places; };
constexpr Row rows[] = {
    { 331, "12i" },      { 332, "1234a" },    { 333, "12" },       { 334, "1234a" },    { 335, "12t" },      { 336, "1abct" },
    { 53121, "123a" },   { 53122, "1" },      { 53123, "12" },     { 53124, "123" },    { 53125, "1t" },     { 53126, "1t2ab" },
    { 53127, "1e" },     { 53128, "1234a" },  { 53129, "1abc" },   { 53130, "1t" },     { 53131, "1234a" },  { 53134, "1234a" },
    { 53135, "1234a" },  { 53136, "123a" },   { 53137, "123" },    { 53138, "123" }
};

void fillSeries (FormulaCall& call, int argument, CDataArray& out)
{
    const auto x = call.series (argument);
    out.resize (call.bars, x.first);
    std::fill (out.values.begin(), out.values.begin() + (x.isValid() ? x.first : call.bars), CDataArray::missing);
    if (x.isValid())
        std::copy (x.values + x.first, x.values + call.bars, out.values.begin() + x.first);
}

}

void draw (FormulaCall& call)
{
    const auto row = std::find_if (std::begin (rows), std::end (rows), [&] (const Row& one) { return one.id == call.id; });
    auto& drawing = call.newDrawing();
    drawing.kind = call.id <= 340 ? call.id - 330 : call.id - 53109;
    for (int i = 0; row->places[i] != 0; ++i)
    {
        const char place = row->places[i];
        const bool text = call.isText (i);
        if (place >= '1' && place <= '4')
            fillSeries (call, i, drawing.series[size_t (place - '1')]);
        else if (place >= 'a' && place <= 'c')
            drawing.numbers[size_t (place - 'a')] = call.number (i);
        else if (text)
        {
            drawing.text = call.text (i);
            drawing.numbers[0] = place == 'i' ? -1.0 : place == 'e' ? 0.0 : drawing.numbers[0];
        }
        else if (place == 'i')
            drawing.numbers[0] = call.number (i);
        else if (place == 'e')
            drawing.numbers[0] = std::clamp (call.number (i), 1.0, 4.0);
    }
    call.giveArgument (0);
}

void mixColour (FormulaCall& call)
{
    const auto part = [&call] (int i)
    {
        return call.isSeries (i) && ! call.series (i).isValid() ? 0 : wholeNumber (call.lastNumber (i));
    };
    call.giveNumber (double ((std::int64_t (part (0)) * 65536) | (std::int64_t (part (1)) * 256) | part (2)));
}

}
