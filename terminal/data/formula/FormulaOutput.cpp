/*
 * Turns the variables and drawings left by a run into the results handed to the caller. collect
 * walks the program's variables in order, takes entries already in the result list before adding
 * new ones, and joins the style of an output's description with the values of its slot. Drawings
 * are shared with the caller's list, so names and styles are written into those same objects,
 * whereas line values are copied. For the trader kind the copied values are filtered last.
 */
#include "data/formula/FormulaOutput.h"

#include <algorithm>

namespace formula_output {
namespace {

template <typename T>
T& unshared (std::shared_ptr<T>& pointer)            // whoever kept the last run's results keeps them
{
    // A count of one means that the result list alone holds the object, so it can be overwritten
    // in place.
    if (pointer == nullptr || pointer.use_count() != 1)
        pointer = std::make_shared<T>();
    return *pointer;
}

template <typename Output>
void describe (const FormulaLine& description, Output& output)
{
    output.name = description.name;
    output.style = description.style;
    output.thickness = description.thickness;
    output.colour = description.colour;
    output.attributes = description.attributes;
}

// A series is copied from its first valid bar, a number is spread over all bars, and anything
// else, an array included, gives a line of missing values. With 5 bars and a series whose first is
// 2, places 0 and 1 are missing and 2 to 4 are copied.
void fill (const FormulaSlot& slot, int bars, CDataArray& out)
{
    const auto& value = slot.value;
    const bool isSeries = value.kind == FormulaValue::series && ! slot.isArray;
    const bool isNumber = value.kind == FormulaValue::number && ! slot.isArray && value.value != CDataArray::missing;
    const int first = isSeries ? value.first : isNumber ? 0 : -1;

    out.resize (bars, first);
    double* to = out.values.data();
    std::fill (to, to + (out.firstValid < 0 ? bars : out.firstValid), CDataArray::missing);
    if (out.firstValid >= 0 && isSeries)
        std::copy (value.data + first, value.data + bars, to + first);
    else if (out.firstValid >= 0)
        std::fill (to, to + bars, value.value);
}

// A repeated signal says nothing new: it goes, unless its counterpart came in between.
void filterSignals (CResults& results, int bars)
{
    constexpr double truth = 1e-6;
    // The signal number travels in the line's thickness; a drawing gives 0, which has no partner.
    const auto signalOf = [] (const FormulaResult& result) { return result.kind == FormulaResult::isLine ? int (result.line->thickness) : 0; };
    const auto partnerOf = [] (int signal) { return signal == 2 ? 4 : signal == 4 ? 2 : signal == 8 ? 16 : signal == 16 ? 8 : 0; };

    for (auto& one : results)
    {
        const int partner = partnerOf (signalOf (one));
        const auto other = std::find_if (results.begin(), results.end(), [&] (const FormulaResult& result)
                                         { return partner != 0 && signalOf (result) == partner; });
        if (other == results.end())
            continue;

        auto& signals = *one.line->values;
        const auto& answers = *other->line->values;
        if (signals.firstValid < 0 || answers.firstValid < 0)
            continue;
        // With signals at bars 1, 2 and 5 and the counterpart at 3, bar 2 is zeroed and the others
        // stay. A counterpart on the signal's own bar leaves nothing open, so the next signal
        // stays too.
        bool open = false;                           // a signal stands and its counterpart has not come
        for (int bar = signals.firstValid; bar < bars; ++bar)
        {
            const bool answered = answers.at (bar) > truth;
            open = open && ! answered;
            if (! (signals.values[size_t (bar)] > truth))
                continue;
            if (open)
                signals.values[size_t (bar)] = 0;
            else
                open = ! answered;
        }
    }
}

}

void collect (const FormulaProgram& program, const std::vector<FormulaSlot>& slots, const std::vector<std::shared_ptr<FormulaDraw>>& drawings,
              int bars, CResults& results)
{
    size_t count = 0;
    // Use the reference before calling this again: growing the list may move its entries.
    const auto next = [&] (int kind) -> FormulaResult&
    {
        if (count == results.size())
            results.emplace_back();
        auto& result = results[count++];
        result.kind = kind;
        return result;
    };
    const auto addDrawing = [&] (const FormulaSlot& slot, const FormulaLine* description)
    {
        auto& result = next (FormulaResult::isDrawing);
        // A reused entry may still hold the line of an earlier run.
        result.line.reset();
        result.drawing = drawings[size_t (slot.drawing)];
        if (description == nullptr)
            return;
        describe (*description, *result.drawing);
        if (result.drawing->kind == FormulaDraw::icon && result.drawing->style > 0)
            result.drawing->style = 0;               // without ALIGN an icon has no place of its own; a line's style means nothing
    };

    const int outputs = int (program.outputs.size());
    const auto* variables = slots.data() + program.parameters.size();
    for (size_t i = 0; i < program.variables.size(); ++i)
    {
        const int output = program.variables[i];
        if (output < 0 || output >= outputs)
            continue;
        const auto& description = *program.outputs[size_t (output)].line;
        if (variables[i].drawing >= 0)
        {
            addDrawing (variables[i], &description);
            continue;
        }
        auto& result = next (FormulaResult::isLine);
        result.drawing.reset();
        auto& line = unshared (result.line);
        describe (description, line);
        fill (variables[i], bars, unshared (line.values));
    }

    // Drawings that were only assigned come last.
    for (size_t i = 0; i < program.variables.size(); ++i)
        if (program.variables[i] >= outputs && variables[i].drawing >= 0)
            addDrawing (variables[i], nullptr);

    // Cuts off entries left by an earlier run with more results. The filter has to wait until
    // here, since each line looks for its counterpart in the finished list.
    results.resize (count);
    if (program.kind == CFormula::trader)
        filterSignals (results, bars);
}

}
