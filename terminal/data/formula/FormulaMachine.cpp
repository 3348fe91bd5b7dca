/*
 * Runs a compiled formula over a set of bars as a stack machine: steps push values, operators and
 * functions replace them with results, and stores move them into slots. Input is set first by
 * setInput or setBars; runFor then resets the state, executes the steps and has the results
 * collected from slots and drawings. Series share counted buffers from the pool, so a writer has
 * to go through makeOwn first. A formula that refers to another runs it on a nested machine, under
 * the deadline of the outermost run. A failure is thrown as Failure and comes back as an error
 * number with the results emptied.
 */
#include "data/formula/FormulaMachine.h"

#include <algorithm>
#include <cmath>
#include <new>

#include "data/formula/BarTimes.h"
#include "data/formula/CFormulaMgr.h"
#include "data/formula/FormulaOutput.h"
#include "data/formula/InnerFunctions.h"
#include "data/formula/Instructions.h"
#include "data/formula/Operators.h"

namespace {

constexpr long long stepsBetweenLooks = 200'000;     // about a tenth of a millisecond

// Subscripts count from 1; 0 means the first one too.
long long position (double subscript)
{
    // Adding 0.5 rounds and subtracting 1 makes the index count from 0: 1 gives 0, 2.4 gives 1.9
    // and so 1, and 0 gives -0.5, which the cast cuts to 0. NaN and huge numbers fail the
    // comparisons and give -1, which callers reject, so the cast cannot overflow.
    return subscript > -1e9 && subscript < 1e9 ? (long long) (subscript + 0.5 - 1.0) : -1;
}

}

FormulaMachine::FormulaMachine (long long most)
    : byteLimit (most), pool (most), stack (32)
{
    // The listener is looked up at the time of the request, so it may be set or changed after
    // construction. The lambda is bound to this machine, so a copy of data needs a new one, as
    // runReferred gives it.
    data.financeSource = [this] (const std::string& code, stFinance_t& out)
    {
        if (listener != nullptr)
            listener->getFinance (code, out);
    };
}

FormulaMachine::~FormulaMachine() = default;

// Without a listener only the request and the code are taken over; bars and extra series stay as
// they were. With one, the bars have to be set before the extra series, because those are fitted
// to their number.
void FormulaMachine::setInput (const std::string& code, int period, int mode)
{
    data.setRequest (code, period, mode);
    security = {};
    security.code = code;
    if (listener == nullptr)
        return;

    listener->getSecurityInfo (code, security);
    // The first two characters are the market, so SH600000 becomes 600000; a code of two
    // characters or fewer gives an empty text.
    security.shortCode = code.size() > 2 ? code.substr (2) : std::string();
    setBars (listener->getBars (code, period, mode));

    const auto fitted = [this] (std::vector<double> values)
    {
        // Series are aligned at the newest bar. With 5 bars, 7 values lose the oldest two and 3
        // values get two missing ones in front; an empty series stays empty.
        const size_t wanted = size_t (bars);
        if (values.size() > wanted)
            values.erase (values.begin(), values.end() - std::ptrdiff_t (wanted));
        else if (! values.empty())
            values.insert (values.begin(), wanted - values.size(), CDataArray::missing);
        return values;
    };
    std::vector<double> first, second;
    const bool extra = listener->getExtraSeries (code, first, second) >= 0;
    data.setExtraSeries (extra ? fitted (std::move (first)) : std::vector<double>(),
                         extra ? fitted (std::move (second)) : std::vector<double>());
    // Both vectors may have been moved from or hold leftovers of a refused request, so they are
    // emptied before the listener fills them again.
    first.clear();
    second.clear();
    const bool levels = listener->getLevelSeries (code, first, second) >= 0;
    data.setLevels (levels ? fitted (std::move (first)) : std::vector<double>(),
                    levels ? fitted (std::move (second)) : std::vector<double>());
}

void FormulaMachine::setBars (std::shared_ptr<const FormulaBars> newBars)
{
    if (newBars == nullptr)                          // whoever lent others may want them back for himself
    {
        others.clear();
        referred.clear();
        if (inner != nullptr)
            inner->setBars (nullptr);
    }
    // The number of bars is held a second time in bars, which sizes the loops and buffers here.
    // The two must change together.
    data.setBars (std::move (newBars));
    bars = data.getBars().size();
}

//==============================================================================
int FormulaMachine::run (const std::shared_ptr<const FormulaProgram>& newProgram)
{
    return runFor (nullptr, newProgram);
}

// The caller is null for the outermost formula, else the entry of the formula that refers to this
// one. The error is both kept and returned, 0 meaning success; missing names what could not be
// found, where that applies.
int FormulaMachine::runFor (const Running* caller, const std::shared_ptr<const FormulaProgram>& newProgram)
{
    missing.clear();
    if (newProgram == nullptr || newProgram->code.empty())
        error = formula_errors::broken;
    else
        error = newProgram->dailyOnly && data.getPeriod() != dayPeriod ? int (formula_errors::dailyOnly)
              : data.getBars().coming ? int (formula_errors::barsComing) : 0;
    // These cases end before anything is reset, but the results of an earlier run must not pass
    // for those of this one.
    if (error != 0)
    {
        results.clear();
        return error;
    }

    if (program != newProgram)                       // many threads share it: even counting its users would hold them up
        program = newProgram;
    // A referred formula inherits the end of its caller, so the time limit covers the whole tree
    // of formulas and does not start anew at each level. A timeLimit of 2.0 is 2,000,000
    // microseconds.
    const auto end = caller != nullptr ? caller->end
                   : std::chrono::steady_clock::now() + std::chrono::microseconds ((long long) (timeLimit * 1e6));
    // The entry lives on this call's own stack and links to the caller's, which forms the chain
    // that runReferred walks. That is why running is set back to null before returning.
    const Running own { program->name, end, caller };
    running = &own;
    try
    {
        reset();
        execute();
        formula_output::collect (*program, slots, drawings, bars, results);
    }
    catch (const Failure& failure)    { error = failure.error; }
    catch (const std::exception&)     { error = formula_errors::broken; }     // no memory is the usual one
    drawings.clear();                                // the results have theirs
    if (error != 0)
    {
        results.clear();
        slots.clear();                               // nothing stays: it may have taken much, and be the last run for long
        drawings.shrink_to_fit();
        // The stack may still hold pointers to buffers after a failure; reset() clears them before
        // the next run uses it.
        pool.start (bars);
    }
    running = nullptr;
    return error;
}

void FormulaMachine::reset()
{
    // Nothing refers to the pool's buffers any more once stack and slots are empty.
    for (auto& value : stack)
    {
        // The pointers are cleared without dropping their buffers one by one, since the pool as a
        // whole is started again right after the loop.
        value.buffer = nullptr;
        value.kind = FormulaValue::number;
    }
    pool.start (bars);
    top = 0;
    patience = stepsBetweenLooks;
    bytes = 0;
    others.clear();
    // Foreign bars and referred results are remembered for one run only, so the next run sees
    // fresh ones.
    referred.clear();

    kept.assign (size_t (program->kept), {});
    const size_t parameters = program->parameters.size();
    // Parameters and variables share one numbering, parameters first: with 2 parameters and 3
    // variables, slots 0 and 1 are parameters and 2 to 4 variables. A parameter starts as its
    // number, a variable as a series without a value on any bar, which first = -1 says.
    slots.resize (parameters + program->variables.size());
    for (size_t i = 0; i < slots.size(); ++i)
    {
        auto& slot = slots[i];
        slot.drawing = -1;
        slot.isArray = false;
        slot.numbers.clear();
        slot.texts.clear();
        slot.value.buffer = nullptr;
        slot.value.first = -1;
        slot.value.kind = i < parameters ? FormulaValue::number : FormulaValue::series;
        slot.value.value = i < parameters ? program->parameters[i] : CDataArray::missing;
    }
}

//==============================================================================
void FormulaMachine::execute()
{
    using namespace formula_instructions;

    const auto& code = program->code;
    const int count = int (code.size());
    for (int next = 0; next < count;)
    {
        // The functions run parallel to the code, one entry for each step and null where the step
        // is no function call. The repeats are either empty or just as long.
        const auto& step = code[size_t (next)];
        const auto* function = program->functions[size_t (next)];
        if (! program->repeats.empty() && recall (program->repeats[size_t (next)], next))
            continue;
        // From here on next points past the current step, so a jump can simply overwrite it, and
        // the current step is next - 1. A recall has to come before this, as it sets next itself.
        ++next;

        if (function != nullptr)
        {
            callFunction (*function);
            // The result stays on the stack and a copy sharing its buffer goes into kept, where
            // recall() finds it for a later call.
            if (! program->repeats.empty() && program->repeats[size_t (next - 1)].keep >= 0)
                copy (peek(), kept[size_t (program->repeats[size_t (next - 1)].keep)]);
            continue;
        }
        if (formula_operators::isOperator (step.opcode))
        {
            // The right operand is on top and the left one below it. The result replaces the left
            // one, so popping the right one leaves just the result.
            need (2);
            auto& left = peek (1);
            // The cost follows the work: a text operation counts its search steps, one with a
            // series the number of bars, and one on two plain numbers nothing.
            if (left.kind == FormulaValue::text)
                spend (searchSteps (left.string, peek().string));
            else if (left.kind != FormulaValue::number || peek().kind != FormulaValue::number)
                spend (bars);
            formula_operators::apply (step.opcode, left, peek(), bars, pool);
            if (left.kind == FormulaValue::text && left.string.size() > formula_limits::textResultBytes)
                throw Failure { formula_errors::broken };
            pop();
            continue;
        }

        switch (step.opcode)
        {
            case pushNumber:      push().value = double (step.value()); break;
            case pushExact:       push().value = program->numbers[size_t (step.index())]; break;
            case pushPercent:     push().value = double (step.value()); peek().kind = FormulaValue::percent; break;
            case pushParameter:   push().value = scalar (slots[size_t (step.index())].value); break;
            case pushText:
            {
                auto& value = push();
                value.kind = FormulaValue::text;
                value.string = program->literals[size_t (step.index())];
                break;
            }
            case loadVariable:    load (step); break;
            // As next is already advanced, next - 2 is the step just before this store. If that
            // was a drawing function, the variable is to stand for the drawing and not for the
            // value.
            case storeVariable:   store (step, next > 1 && program->functions[size_t (next - 2)] != nullptr
                                                && program->functions[size_t (next - 2)]->isDrawing()); break;
            case reference:       callReference (step); break;
            case jumpIfFalse:
            {
                need (1);
                // Only a value above 0 holds, so 0, negative numbers and NaN jump. A series is
                // judged by its newest bar.
                const bool holds = scalar (peek()) > 0;
                pop();
                if (! holds)
                    next = step.operand;
                // Jumps are charged too, so that even a loop with an empty body comes to the time
                // check.
                spend (50);
                break;
            }
            case jump:            next = step.operand; spend (50); break;
            case endRun:          return;
            case countUp:
            case countDown:
            {
                auto& counter = slots[size_t (step.index())].value;
                // The number is read before the release, because releasing turns a series into a
                // plain number and its newest value could no longer be found.
                const double value = scalar (counter) + (step.opcode == countUp ? 1.0 : -1.0);
                release (counter);
                counter.value = value;
                break;
            }
            case declare:         declareArray (step); break;
            case fillDeclared:    fillArray (step); break;
            case overlayField:
            {
                const auto code = listener != nullptr ? listener->getOverlay (step.byte (0)) : std::string();
                if (code.empty())
                    throw Failure { formula_errors::noOverlay };
                pushOther (code, step.byte (1));
                break;
            }
            default:              break;             // marks
        }
    }
}

// A value that the same call gave before.
bool FormulaMachine::recall (const FormulaRepeat& repeat, int& next)
{
    // Only a series is worth recalling; a number, a text or a call that has not run yet makes the
    // steps run as usual. On success next moves to repeat.end, so the steps before it are skipped.
    if (repeat.recall < 0 || kept[size_t (repeat.recall)].kind != FormulaValue::series)
        return false;
    copy (kept[size_t (repeat.recall)], push());
    next = repeat.end;
    return true;
}

void FormulaMachine::callFunction (const InnerFuncEntry& function)
{
    const int count = function.getArgumentCount();
    need (count);
    // A function without arguments gets one placeholder, so that there is a valid place to point
    // at. With 2 arguments and top at 5, place is 4 and the arguments are 4 and 5.
    if (count == 0)
        push();
    const int place = count == 0 ? top : top - count + 1;
    spend (bars + 10);

    // The call receives an address inside the stack. Nothing may be pushed while the function
    // runs, since growing the vector would move the values away.
    FormulaCall call (*this, function, &stack[size_t (place)], count);
    function.code (call);
    for (int i = 0; i < call.borrowedCount; ++i)
        pool.drop (call.borrowed[size_t (i)]);
    // The arguments, or the placeholder, go first, so the result lands where the first of them
    // was. Swapping hands over its buffer without touching the count of users.
    pop (top - place + 1);
    std::swap (push(), call.result);
}

//==============================================================================
FormulaValue& FormulaMachine::push()
{
    // Place 0 stays unused, as top is raised before it is written; top = 0 means empty and 1023 is
    // the highest. The vector doubles from 32 as needed, which invalidates references got from
    // push() or peek() before. Only the kind is set, so the caller has to fill in the value.
    if (top + 1 >= formula_limits::stack)
        throw Failure { formula_errors::stackFull };
    if (++top == int (stack.size()))
        stack.resize (stack.size() * 2);
    auto& value = stack[size_t (top)];
    value.kind = FormulaValue::number;
    return value;
}

FormulaValue& FormulaMachine::peek (int below)
{
    // There is no check here: callers make sure with need() that enough values are waiting. 0 is
    // the newest value, 1 the one below it.
    return stack[size_t (top - below)];
}

void FormulaMachine::need (int count) const
{
    if (top < count)
        throw Failure { formula_errors::broken };
}

void FormulaMachine::pop (int count)
{
    for (; count > 0; --count)
        release (stack[size_t (top--)]);
}

void FormulaMachine::release (FormulaValue& value)
{
    // Plain numbers, texts and series lent from foreign bars have no buffer, so a null pointer is
    // passed here often.
    pool.drop (value.buffer);
    value.buffer = nullptr;
    value.kind = FormulaValue::number;
}

// The copy of a series reads the same room; whoever writes makes his own.
void FormulaMachine::copy (const FormulaValue& from, FormulaValue& to)
{
    // The target gives up its old buffer first, so from and to must not be the same value: it
    // would be a plain number before it was read. A null buffer is copied as it is, for a series
    // that reads columns held in others.
    release (to);
    to.kind = from.kind;
    if (from.kind == FormulaValue::series)
    {
        to.first = from.first;
        to.data = from.data;
        to.buffer = from.buffer;
        pool.add (to.buffer);
    }
    else if (from.kind == FormulaValue::text)
        to.string = from.string;
    else
        to.value = from.value;
}

// A series where one number is asked for stands for its newest value.
double FormulaMachine::scalar (const FormulaValue& value) const
{
    // A text counts as 0, and so does a series without any valid bar. A percent gives its number.
    if (value.kind != FormulaValue::series)
        return value.kind == FormulaValue::text ? 0.0 : value.value;
    return value.first >= 0 && bars > 0 ? value.data[bars - 1] : 0.0;
}

// Its values can be written from now on, on every bar: those without a meaning are 0.
void FormulaMachine::makeOwn (FormulaValue& value)
{
    // A buffer with this value as its only user is written in place, needing at most zeros in
    // front; otherwise a new one is taken and filled. With 5 bars and first = 2, bars 2 to 4 are
    // copied and 0 and 1 become 0. The field first is left alone, so the caller decides whether
    // those zeros count as values.
    const bool alone = value.buffer != nullptr && value.buffer->users == 1;
    if (value.first == 0 && alone)
        return;

    auto* own = alone ? value.buffer : pool.take();
    double* room = own->data.get();
    // A series without values is treated as starting behind the last bar: nothing is copied and
    // the whole buffer becomes 0.
    const int first = value.first < 0 ? bars : value.first;
    if (! alone)
        std::copy (value.data + (first < bars ? first : 0), value.data + (first < bars ? bars : 0), room + first);
    std::fill (room, room + first, 0.0);
    // The old buffer may be dropped only after the copy has been read from it.
    if (! alone)
        pool.drop (value.buffer);
    value.buffer = own;
    value.data = room;
}

void FormulaMachine::checkTime()
{
    // The clock is looked at only once in a while, as reading it costs time; each look allows
    // another stretch of steps.
    patience = stepsBetweenLooks;
    if (std::chrono::steady_clock::now() > running->end)
        throw Failure { formula_errors::tooSlow };
}

void FormulaMachine::charge (long long more)
{
    // The count only grows during a run, even if an array is declared again or a text replaced;
    // reset() puts it back to 0.
    bytes += more;
    if (bytes > byteLimit)
        throw Failure { formula_errors::broken };
}

//==============================================================================
void FormulaMachine::load (const FormulaInstruction& step)
{
    auto& slot = slots[size_t (step.index())];
    const auto& held = slot.value;

    // An array can only be read by subscript, and another variable is when the flag is set. The
    // subscript on the stack is replaced in place by the element, so the height of the stack stays
    // the same.
    if (step.flagA() == 1 || slot.isArray)
    {
        need (1);
        auto& value = peek();
        // The position must be taken before the release, which would make a subscript that is a
        // series lose its values.
        const auto at = position (scalar (value));
        release (value);
        if (slot.isArray)
        {
            if (at < 0 || at >= slot.size())
                throw Failure { formula_errors::badIndex };
            if (! slot.numbers.empty())
            {
                value.value = slot.numbers[size_t (at)];
                return;
            }
            value.kind = FormulaValue::text;
            value.string = *slot.texts[size_t (at)];
            return;
        }
        // A variable that holds no series, or one without values, gives 0 for any subscript.
        // Otherwise the bar must be valid: with first = 4, X[5] reads bar 4 and X[4] is a bad
        // index. The -1 of an unusable subscript fails the same test.
        value.value = 0;
        if (held.kind == FormulaValue::series && held.first >= 0)
        {
            if (at < held.first || at >= bars)
                throw Failure { formula_errors::badIndex };
            value.value = held.data[at];
        }
        return;
    }

    copy (held, push());
}

void FormulaMachine::store (const FormulaInstruction& step, bool drawingBefore)
{
    auto& slot = slots[size_t (step.index())];
    need (1);
    if (step.flagB() == 1)
        return storeElement (slot);

    if (drawingBefore)
    {
        // The drawing made last belongs to this variable; its index is kept, and the value on the
        // stack is discarded.
        slot.drawing = int (drawings.size()) - 1;
        pop();
        return;
    }

    auto& value = peek();
    if (slot.isArray)
    {
        std::fill (slot.numbers.begin(), slot.numbers.end(), scalar (value));
    }
    else if (value.kind != FormulaValue::percent)
    {
        // Swapping moves the buffer from the stack into the slot without copying, and the emptied
        // value goes back to be popped. A percent is not stored, so the variable keeps what it
        // had.
        release (slot.value);
        std::swap (slot.value, value);
    }
    pop();
}

// X[i] := value
void FormulaMachine::storeElement (FormulaSlot& slot)
{
    // The subscript lies below the new value. An array is limited by its declared size, a series
    // by the number of bars.
    need (2);
    const auto at = position (scalar (peek (1)));
    auto& value = peek();
    if (at < 0 || at >= (slot.isArray ? slot.size() : bars))
        throw Failure { formula_errors::badIndex };

    if (slot.isArray && slot.numbers.empty())
    {
        charge ((long long) value.string.size());
        // A new text is put in place and the old one is not altered, because many elements may
        // share it.
        slot.texts[size_t (at)] = std::make_shared<const std::string> (value.kind == FormulaValue::text ? value.string : "");
    }
    else if (slot.isArray)
    {
        slot.numbers[size_t (at)] = scalar (value);
    }
    else
    {
        auto& series = slot.value;
        // A variable that held a plain number starts over as an empty series; the number is not
        // spread over the bars.
        if (series.kind != FormulaValue::series)
        {
            release (series);
            series.kind = FormulaValue::series;
            series.first = -1;
        }
        // The buffer may be shared with another variable, the stack or a kept result, and writing
        // into it would change them as well.
        if (series.buffer == nullptr || series.buffer->users != 1 || series.first < 0)
            makeOwn (series);
        if (series.first < 0 || at < series.first)
        {
            // Writing before the first valid bar closes the gap with zeros: with first = 5 and at
            // = 2, bars 2 to 4 become 0, first becomes 2, and bar 2 then gets its value. In a
            // series without values nothing needs filling, as makeOwn() has just cleared it all.
            std::fill (series.buffer->data.get() + at, series.buffer->data.get() + (series.first < 0 ? at : series.first), 0.0);
            series.first = int (at);
        }
        series.buffer->data[size_t (at)] = scalar (value);
    }
    pop (2);
}

void FormulaMachine::declareArray (const FormulaInstruction& step)
{
    need (1);
    const double size = scalar (peek()) + 0.5;
    // The size is rounded: 9.6 gives 10.1 and so 10 elements, with 65,535 as the most. The negated
    // form also turns away NaN, which fails every comparison.
    if (! (size >= 1.0 && size < 65'536.0))
        throw Failure { formula_errors::broken };
    pop();

    auto& slot = slots[size_t (step.index())];
    release (slot.value);
    slot.isArray = true;
    slot.numbers.clear();
    slot.texts.clear();
    // Charging comes before the room is taken, so a size beyond the limit fails without using the
    // memory.
    charge ((long long) size * 16);
    // All elements start out sharing one empty text, and storing replaces the pointer of a single
    // element.
    if (step.flagB() == 1)
        slot.texts.assign (size_t (size), std::make_shared<const std::string>());
    else
        slot.numbers.assign (size_t (size), 0.0);
}

void FormulaMachine::fillArray (const FormulaInstruction& step)
{
    need (1);
    auto& slot = slots[size_t (step.index())];
    const auto& value = peek();
    if (! slot.isArray || (value.kind != FormulaValue::number && value.kind != FormulaValue::text))
        throw Failure { formula_errors::broken };

    // An array of numbers is recognised by its filled numbers; an array of texts leaves them
    // empty. A text given to numbers fills them with 0, and a number given to texts fills them
    // with empty ones.
    if (! slot.numbers.empty())
        std::fill (slot.numbers.begin(), slot.numbers.end(), scalar (value));
    else
        std::fill (slot.texts.begin(), slot.texts.end(),
                   std::make_shared<const std::string> (value.kind == FormulaValue::text ? value.string : ""));
    pop();
}

//==============================================================================
// "NAME.LINE"(parameters), "SH600000$CLOSE": the parameters stand on the stack.
void FormulaMachine::callReference (const FormulaInstruction& step)
{
    const auto& names = program->references[size_t (step.byte (0))];
    const int which = step.byte (1), count = step.byte (2), kind = step.byte (3);
    need (count);
    std::vector<double> parameters (size_t (count), 0.0);
    // The last parameter is on top, so counting down from count - 1 restores the written order: of
    // two, the first is peek (1) and the second peek (0).
    for (int i = 0; i < count; ++i)
        parameters[size_t (i)] = scalar (peek (count - 1 - i));
    pop (count);

    // From 64 on the name is a security code and not a formula. Exactly 64 asks for a column of
    // its bars; higher kinds pass a column out of range and get a series without values.
    if (kind >= 64)
        return pushOther (names.name, kind == 64 ? which : int (FormulaBars::columns));

    const auto formula = CFormulaMgr::getInstance()->findFormula (names.name);
    // The formula may have changed since this one was compiled, so the number of parameters is
    // checked again. If it is gone, runReferred() reports that.
    if (count > 0 && formula != nullptr && int (formula->getParams().size()) != count)
    {
        missing = names.name;                        // it took as many when this one was compiled
        throw Failure { formula_errors::wrongArguments };
    }

    // The period is stored one higher, so 0 becomes -1, which runReferred() takes as the period of
    // this machine.
    auto found = runReference (names.name, names.line, parameters, {}, which - 1);
    if ((kind & 1) != 0 && found.first >= 0)         // "##": what the bar before knew
    {
        // The found series shares its buffer with the remembered line, so it needs its own before
        // being shifted. With 5 bars and first = 2, bars 2 and 3 move to 3 and 4 and first becomes
        // 3; a series valid only on the last bar ends up with none. The ranges overlap upwards,
        // hence the copy from the back.
        makeOwn (found);
        double* values = found.buffer->data.get();
        std::copy_backward (values + found.first, values + bars - 1, values + bars);
        found.first = found.first + 1 < bars ? found.first + 1 : -1;
    }
    std::swap (push(), found);
}

void FormulaMachine::pushOther (const std::string& code, int column)
{
    auto& value = push();
    value.kind = FormulaValue::series;
    value.first = -1;
    if (column >= FormulaBars::columns)
        return;
    const auto& other = otherBars (code);
    // No buffer of the pool is involved: the data belongs to others and must stay there as long as
    // a value of this run can read it.
    value.data = other.values[size_t (column)].data();
    value.first = other.first;
}

const FormulaMachine::Other& FormulaMachine::otherBars (const std::string& code)
{
    // The entry is made before the bars are fetched, so a code without bars is also remembered and
    // asked for only once in a run.
    const auto [place, isNew] = others.try_emplace (code);
    auto& made = place->second;
    const auto fetched = isNew && listener != nullptr && ! code.empty() ? listener->getBars (code, data.getPeriod(), data.getMode()) : nullptr;
    if (fetched == nullptr)
        return made;
    if (fetched->coming)
        throw Failure { formula_errors::barsComing };

    // For each bar here this tells which foreign bar it sees, negative if none. The columns are
    // then laid out by the bars here, so both series can be used with the same index.
    const auto seen = bar_times::seenBars (data.getBars().time, data.getPeriod(), fetched->time, data.getPeriod());
    const auto first = std::find_if (seen.begin(), seen.end(), [] (int bar) { return bar >= 0; });
    if (first == seen.end())
        return made;
    made.first = int (first - seen.begin());
    for (size_t column = 0; column < made.values.size(); ++column)
    {
        made.values[column].resize (seen.size());
        // From the first match on, each entry is used as an index without a check, so none after
        // it may be negative.
        for (auto i = size_t (made.first); i < seen.size(); ++i)
            made.values[column][i] = fetched->values[column][size_t (seen[i])];
    }
    return made;
}

FormulaValue FormulaMachine::runReference (const std::string& name, const std::string& line, const std::vector<double>& parameters,
                                           const std::string& code, int period)
{
    // One run serves all lines of the same formula, code, period and parameters. The parameters go
    // in as raw bytes, so values that differ in the last digit stay apart.
    std::string key = name + '\n' + code + '\n' + std::to_string (period) + '\n';
    key.append (reinterpret_cast<const char*> (parameters.data()), parameters.size() * sizeof (double));
    const auto [place, isNew] = referred.try_emplace (key);
    auto& known = place->second;
    if (isNew)
        runReferred (known, name, parameters, code, period);

    FormulaValue found;
    found.kind = FormulaValue::series;
    // The line was already laid out by the bars here, so another reference just shares its buffer.
    if (const auto made = known.lines.find (line); made != known.lines.end())
    {
        copy (made->second, found);
        return found;
    }
    if (! line.empty() && known.program != nullptr
        && std::none_of (known.program->outputs.begin(), known.program->outputs.end(), [&line] (const FormulaResult& one) { return one.line->name == line; }))
    {
        missing = name + "." + line;                 // it was there when this one was compiled
        throw Failure { formula_errors::unknownLine };
    }

    // The line of that name; without a name the one called like the formula, else the last.
    const FormulaLine* wanted = nullptr;
    for (const auto& one : known.results)
    {
        if (one.kind != FormulaResult::isLine)
            continue;
        const bool named = one.line->name == (line.empty() ? name : line);
        if (named || line.empty())
            wanted = one.line.get();
        if (named)
            break;
    }
    if (wanted == nullptr || wanted->values->firstValid < 0 || bars == 0)
        return found;

    const auto& values = *wanted->values;
    found.buffer = pool.take();
    double* out = found.buffer->data.get();
    found.data = out;
    if (known.bars == data.shareBars())
    {
        // The stored values begin at firstValid, so they are written from that bar on. The bars
        // before it stay unset, which first tells the readers.
        std::copy (values.begin(), values.end(), out + values.firstValid);
        found.first = values.firstValid;
    }
    else
    {
        // The other formula ran on other bars, so each bar here takes the value of the one it
        // sees. With firstValid = 3 and seen bars 1, 2, 3, 3, 4 the series becomes valid at bar 2.
        const auto seen = bar_times::seenBars (data.getBars().time, data.getPeriod(), known.bars->time, known.period);
        for (int i = 0; i < bars; ++i)
        {
            out[i] = values.at (seen[size_t (i)]);
            if (found.first < 0 && seen[size_t (i)] >= values.firstValid)
                found.first = i;
        }
    }
    copy (found, known.lines[line]);
    return found;
}

void FormulaMachine::runReferred (Referred& made, const std::string& name, const std::vector<double>& parameters,
                                  const std::string& code, int period)
{
    const auto formula = CFormulaMgr::getInstance()->findFormula (name);
    int depth = 0;
    bool inCircle = false;
    // The chain runs from the formula at work up to the outermost one. A name found in it would
    // call itself without end; the number of entries is the depth, so with 8 formulas already
    // running a ninth is refused.
    for (const auto* one = running; one != nullptr; one = one->caller, ++depth)
        inCircle = inCircle || one->name == name;
    if (inCircle)
        throw Failure { formula_errors::refersToItself };
    if (formula == nullptr)
    {
        missing = name;
        throw Failure { formula_errors::unknownFormula };
    }
    if (depth >= formula_limits::references)
        throw Failure { formula_errors::stackFull };
    checkTime();                                     // the called one only counts its own steps
    // Without a listener no foreign bars can be had. The entry stays empty and the reference gives
    // a series without values.
    if (listener == nullptr && ! code.empty() && code != data.getCode())
        return;

    auto called = formula->getProgram();
    if (called == nullptr)
        throw Failure { formula_errors::broken };
    if (! parameters.empty())
    {
        // The compiled program is shared, so the parameters are put into a copy and other users
        // keep their defaults.
        auto own = std::make_shared<FormulaProgram> (*called);
        for (size_t i = 0; i < std::min (parameters.size(), own->parameters.size()); ++i)
            own->parameters[i] = parameters[i];
        called = std::move (own);
    }
    made.program = called;

    if (inner == nullptr)
        inner = std::make_unique<FormulaMachine> (byteLimit / 2);     // all of them together take no more than twice the first
    inner->listener = listener;
    // A period outside the known range, such as the -1 of a plain reference, means the one of this
    // machine.
    made.period = period >= 0 && period <= yearPeriod ? period : data.getPeriod();
    const auto& usedCode = code.empty() ? data.getCode() : code;
    if (usedCode == data.getCode() && made.period == data.getPeriod())
    {
        // For the same security and period everything is taken over without asking the listener
        // again. As the bars are then the same object, runReference() can copy the lines straight
        // across.
        inner->data = data;
        // The copied data still carries the request function bound to this machine; the inner one
        // needs its own.
        inner->data.financeSource = [machine = inner.get()] (const std::string& wanted, stFinance_t& out)
        {
            if (machine->listener != nullptr)
                machine->listener->getFinance (wanted, out);
        };
        inner->security = security;
        inner->bars = bars;
    }
    else
        inner->setInput (usedCode, made.period, data.getMode());
    if (inner->data.getBars().coming)
        throw Failure { formula_errors::barsComing };
    // A formula without bars is no error if this machine has none either; otherwise there is
    // nothing to compute from.
    if (inner->bars == 0)
    {
        if (bars == 0)
            return;
        throw Failure { formula_errors::noBars };
    }

    // Passing running links the chain and hands down the end time. A failure inside is thrown
    // again here with the name it was about, so it travels up through all levels.
    if (const int failure = inner->runFor (running, called))
    {
        missing = inner->missing;
        throw Failure { failure };
    }
    made.bars = inner->data.shareBars();
    made.results = inner->results;                   // shared; the next run there makes new ones
    // The lines stay in referred until it is cleared, so they count towards this run too: 10,000
    // values add 80,000 bytes.
    for (const auto& one : made.results)
        if (one.kind == FormulaResult::isLine)
            charge (one.line->values->count * (long long) sizeof (double));
}
