/*
 * Hands a built-in function its arguments and takes its one result, while the machine that runs
 * the formula supplies buffers, limits and input data. A function reads its arguments as numbers,
 * texts or series, fills output() and then calls give() with the first valid bar, or uses one of
 * the other give methods instead. Errors leave by exception, so nothing after fail() runs.
 */
#include "data/formula/FormulaCall.h"

#include <algorithm>
#include <cmath>

#include "data/formula/FormulaLimits.h"
#include "data/formula/FormulaMachine.h"
#include "data/formula/InnerFunctions.h"

FormulaCall::FormulaCall (FormulaMachine& m, const InnerFuncEntry& function, FormulaValue* first, int number)
    : bars (m.bars), id (function.id), machine (m), arguments (first), count (number)
{
}

bool FormulaCall::areNumbers() const
{
    return std::all_of (arguments, arguments + count, [] (const FormulaValue& one) { return one.kind == FormulaValue::number; });
}

double FormulaCall::lastNumber (int i) const
{
    const auto& one = arguments[i];
    if (one.kind != FormulaValue::series)
        return one.kind == FormulaValue::number ? one.value : CDataArray::missing;
    // The last bar can be read only where the series is valid at all and the run has bars.
    return one.first >= 0 && bars > 0 ? one.data[bars - 1] : CDataArray::missing;
}

FormulaCall::Series FormulaCall::series (int i)
{
    const auto& one = arguments[i];
    if (one.kind == FormulaValue::series)
        return { one.data, one.first };
    if (one.kind != FormulaValue::number || bars == 0)
        return {};

    // Each call for a number takes another scratch buffer, so a function should ask once per
    // argument and keep the answer, not ask inside a loop.
    double* room = scratch();
    std::fill (room, room + bars, one.value);
    return { room, 0 };
}

int FormulaCall::period (int i) const
{
    return wholePeriod (arguments[i].value);
}

int FormulaCall::start (std::initializer_list<Series> all) const
{
    // Starts of 3 and 10 give 10; one invalid series makes the whole -1, and so does an empty
    // list.
    int latest = -1;
    for (const auto& one : all)
    {
        if (! one.isValid())
            return -1;
        latest = std::max (latest, one.first);
    }
    return latest;
}

double* FormulaCall::output()
{
    // Taken at first use; later calls give the same buffer.
    if (result.buffer == nullptr)
    {
        result.buffer = machine.pool.take();
        result.data = result.buffer->data.get();
    }
    return result.buffer->data.get();
}

void FormulaCall::give (int firstValid)
{
    result.kind = FormulaValue::series;
    // With 100 bars a start of 100 leaves no valid bar and becomes -1.
    result.first = firstValid < bars ? firstValid : -1;
}

void FormulaCall::giveShared (const double* column, int firstValid)
{
    machine.release (result);
    result.data = column;
    give (firstValid);
}

void FormulaCall::giveNumber (double value)
{
    // Only the value is set here, so release() has to leave the result as a number.
    machine.release (result);
    result.value = value;
}

void FormulaCall::giveText (std::string text)
{
    if (text.size() > formula_limits::textResultBytes)
        fail (formula_errors::broken);
    machine.release (result);
    result.kind = FormulaValue::text;
    result.string = std::move (text);
}

void FormulaCall::giveArgument (int i)
{
    machine.release (result);
    // The swap moves a buffer along with its value, so the result and the argument don't both hold
    // it.
    std::swap (result, arguments[i]);
}

void FormulaCall::work (long long steps)
{
    machine.spend (steps);
}

double* FormulaCall::scratch()
{
    auto* buffer = borrowed.at (size_t (borrowedCount)) = machine.pool.take();
    ++borrowedCount;
    return buffer->data.get();
}

void FormulaCall::fail (int error) const
{
    throw FormulaMachine::Failure { error };
}

//==============================================================================
const FormulaBars& FormulaCall::getBars() const                  { return machine.data.getBars(); }
CFormulaData& FormulaCall::getData() const                       { return machine.data; }
const FormulaSecurityInfo& FormulaCall::getSecurity() const      { return machine.security; }
CFormulaRunner::Listener* FormulaCall::getListener() const       { return machine.listener; }
Winner_Calc& FormulaCall::getChips() const                       { return machine.chips; }

FormulaSlot* FormulaCall::variable (int argument) const
{
    // The argument carries the index of a slot: 2 is the third one. A negative, too large or NaN
    // index gives null.
    const double index = arguments[argument].value;
    return arguments[argument].kind == FormulaValue::number && index >= 0 && index < double (machine.slots.size())
         ? &machine.slots[size_t (index)] : nullptr;
}

void FormulaCall::ownSeries (FormulaValue& value) const
{
    machine.makeOwn (value);
}

FormulaDraw& FormulaCall::newDrawing() const
{
    // Charged before the drawing is made, as four doubles a bar: 32000 bytes for 1000 bars,
    // besides the object itself.
    machine.charge (std::int64_t (sizeof (FormulaDraw)) + 4LL * bars * std::int64_t (sizeof (double)));
    return *machine.drawings.emplace_back (std::make_shared<FormulaDraw>());
}

FormulaCall::Series FormulaCall::otherColumn (const std::string& code, int which) const
{
    const auto& other = machine.otherBars (code);
    return other.first < 0 ? Series() : Series { other.values[size_t (which)].data(), other.first };
}

void FormulaCall::reference (const std::string& name, const std::string& line, const std::vector<double>& parameters,
                             const std::string& code, int period)
{
    machine.release (result);
    result = machine.runReference (name, line, parameters, code, period);
}
