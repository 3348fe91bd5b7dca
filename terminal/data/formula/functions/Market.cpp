#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>

#include "data/formula/BarTimes.h"
#include "data/formula/CFormulaMgr.h"
#include "data/formula/FormulaTokens.h"
#include "data/formula/InnerFunctions.h"
#include "data/formula/Winner_Calc.h"

// What is known of the security: its bars, money flow, figures and chips, its index, other securities.

namespace formula_functions {

using Series = FormulaCall::Series;

namespace {

std::string trimmed (const std::string& text)
{
    const auto from = text.find_first_not_of (" \t\r\n"), to = text.find_last_not_of (" \t\r\n");
    return from == std::string::npos ? std::string() : text.substr (from, to - from + 1);
}

// Valid from the first value that is known; one that is missing later stays so.
void giveKnown (FormulaCall& call, const std::vector<double>& values)
{
    if (int (values.size()) != call.bars)
        return call.giveInvalid();
    const auto first = std::find_if (values.begin(), values.end(), [] (double v) { return v > CDataArray::missing; });
    call.giveShared (values.data(), int (first - values.begin()));
}

double figure (const stFinance_t& record, int number)
{
    const double value = number >= 1 && number <= 25 ? record.values[size_t (number - 1)] : 0.0;
    return std::isfinite (value) ? value : CDataArray::missing;
}

}

void barOpen (FormulaCall& call)         { call.giveShared (call.column (FormulaBars::open), 0); }
void barHigh (FormulaCall& call)         { call.giveShared (call.column (FormulaBars::high), 0); }
void barLow (FormulaCall& call)          { call.giveShared (call.column (FormulaBars::low), 0); }
void barClose (FormulaCall& call)        { call.giveShared (call.column (FormulaBars::close), 0); }
void barVolume (FormulaCall& call)       { call.giveShared (call.column (FormulaBars::volume), 0); }
void barAmount (FormulaCall& call)       { call.giveShared (call.column (FormulaBars::amount), 0); }

void moneyFlow (FormulaCall& call)
{
    const int which = call.id - firstFlowId;
    giveKnown (call, call.getBars().moneyFlow[size_t (which)]);
}

void priceEarnings (FormulaCall& call)       { giveKnown (call, call.getData().getExtraSeries (0)); }
void indexPriceEarnings (FormulaCall& call)  { giveKnown (call, call.getData().getExtraSeries (1)); }

void indexColumn (FormulaCall& call)
{
    const int which = call.id - firstIndexId;
    const bool known = which < FormulaBars::columns; // rising and falling members come last: nobody counts them
    const auto column = call.otherColumn (call.getSecurity().indexCode, known ? which : 0);
    if (known)
        return call.giveShared (column.values, column.first);
    std::fill_n (call.output(), call.bars, 0.0);
    call.give (column.first);
}

void orderLevel (FormulaCall& call)
{
    const auto& levels = call.getData().getLevels();
    if (! call.isNumber (0) || int (levels.size()) != call.bars)
        return call.giveInvalid();

    const auto level = size_t (std::clamp (wholeNumber (call.number (0)) - 1, 0, 2));
    double* out = call.output();
    int first = 0;
    for (int i = 0; i < call.bars; ++i)
    {
        const double value = levels[size_t (i)].values[level];
        const bool usable = std::isfinite (value) && value > CDataArray::missing;
        out[i] = usable ? value : CDataArray::missing;
        first += ! usable && first == i ? 1 : 0;
    }
    call.give (first);
}

//==============================================================================
void floatShares (FormulaCall& call)     { call.giveNumber (call.getSecurity().capital); }
void securityType (FormulaCall& call)    { call.giveNumber (call.getSecurity().category); }
void periodCode (FormulaCall& call)      { call.giveNumber (call.getData().getPeriod()); }
void barTotal (FormulaCall& call)        { call.giveNumber (call.bars); }
void volumeUnit (FormulaCall& call)      { call.giveNumber (100); }
void drawNothing (FormulaCall& call)     { call.giveNumber (CDataArray::nothing); }
void securityCode (FormulaCall& call)    { call.giveText (call.getSecurity().code); }
void securityName (FormulaCall& call)    { call.giveText (call.getSecurity().name); }

void zero (FormulaCall& call)            { call.giveNumber (0); }
void emptyText (FormulaCall& call)       { call.giveText ({}); }
void unknownSeries (FormulaCall& call)   { call.giveInvalid(); }

void finance (FormulaCall& call)
{
    if (! call.isNumber (0))
        return call.giveInvalid();
    call.giveNumber (figure (call.getData().getFinance ({}), wholeNumber (std::round (call.number (0)))));
}

void financeOf (FormulaCall& call)
{
    if (! call.isNumber (0) || ! call.isText (1))
        return call.giveNumber (0);
    call.giveNumber (figure (call.getData().getFinance (upperCaseLetters (trimmed (call.text (1)))), call.period (0)));
}

void systemParameter (FormulaCall& call)
{
    auto* listener = call.getListener();
    const int which = std::clamp (wholeNumber (std::round (call.number (0))), 1, 6);
    call.giveNumber (listener != nullptr ? listener->getSystemParameter (which) : 0.0);
}

//==============================================================================
namespace {

void askChips (FormulaCall& call, Winner_Calc::Question question, int argument, int age)
{
    const Series asked = call.series (argument);
    const auto& bars = call.getBars();
    call.work ((600LL + age) * call.bars);
    call.give (call.getChips().compute (bars, call.getSecurity().capital, question, asked.values, asked.first, age, call.output()));
}

}

void costOf (FormulaCall& call)          { askChips (call, Winner_Calc::cost, 0, 0); }
void winnerOf (FormulaCall& call)        { askChips (call, Winner_Calc::winner, 0, 0); }

void recentWinner (FormulaCall& call)
{
    const int age = call.period (0);
    age >= 1 ? askChips (call, Winner_Calc::recentWinner, 1, age) : call.giveInvalid();
}

void olderWinner (FormulaCall& call)
{
    const int age = call.period (0);
    age >= 1 ? askChips (call, Winner_Calc::olderWinner, 1, age) : call.giveInvalid();
}

void olderPart (FormulaCall& call)
{
    const int age = call.period (0);
    age >= 1 ? askChips (call, Winner_Calc::olderPart, 0, age) : call.giveInvalid();
}

//==============================================================================
void upperBound (FormulaCall& call)      { call.giveNumber (call.bars); }
void lowerBound (FormulaCall& call)      { call.giveNumber (call.series (0).first + 1); }

void setLowerBound (FormulaCall& call)
{
    auto* slot = call.variable (0);
    const int wanted = std::max (wholeNumber (call.number (1)), 0), bound = wanted > call.bars ? 0 : wanted;
    if (slot == nullptr || slot->isArray)
        return call.giveNumber (0);

    auto& value = slot->value;
    if (value.kind != FormulaValue::series && call.bars > 0)
    {
        const double number = value.kind == FormulaValue::number ? value.value : 0.0;
        value.kind = FormulaValue::series;
        value.first = -1;
        call.ownSeries (value);
        std::fill_n (value.buffer->data.get(), call.bars, number);
        value.first = 0;
    }
    if (bound - 1 < value.first || value.first < 0)
        call.ownSeries (value);                      // what was not valid before is 0
    value.first = bound - 1;
    call.giveNumber (bound);
}

namespace {

// SORT (X, D, N1, N2): puts the values N1 to N2 of X in order, or the places where they stood.
void sortVariable (FormulaCall& call, bool places)
{
    auto* slot = call.variable (0);
    if (slot == nullptr || (! slot->isArray && (slot->value.kind != FormulaValue::series || slot->value.first < 0)))
        return call.giveNumber (0);

    const int size = slot->isArray ? slot->size() : call.bars, start = slot->isArray ? 0 : slot->value.first;
    const int from = std::max (wholeNumber (call.number (2)) - 1, start), to = std::min (wholeNumber (call.number (3)), size);
    if (from >= to)
        return call.giveNumber (0);

    std::vector<int> order (size_t (to - from));
    std::iota (order.begin(), order.end(), from);
    call.work (20LL * (to - from));
    const bool descending = call.period (1) != 0;
    const auto arrange = [&] (const auto& less)
    {
        std::stable_sort (order.begin(), order.end(), [&] (int a, int b) { return descending ? less (b, a) : less (a, b); });
    };

    if (slot->isArray && slot->numbers.empty())
    {
        const auto old = slot->texts;
        arrange ([&] (int a, int b) { return *old[size_t (a)] < *old[size_t (b)]; });
        for (size_t i = 0; i < order.size(); ++i)
            slot->texts[size_t (from) + i] = places ? std::make_shared<const std::string> (std::to_string (order[i] + 1))
                                                    : old[size_t (order[i])];
        return call.giveNumber (to - from);
    }

    if (! slot->isArray)
        call.ownSeries (slot->value);
    double* values = slot->isArray ? slot->numbers.data() : slot->value.buffer->data.get();
    const std::vector<double> old (values, values + to);
    arrange ([&] (int a, int b) { return old[size_t (a)] < old[size_t (b)]; });
    for (size_t i = 0; i < order.size(); ++i)
        values[size_t (from) + i] = places ? double (order[i] + 1) : old[size_t (order[i])];
    call.giveNumber (to - from);
}

}

void sortValues (FormulaCall& call)      { sortVariable (call, false); }
void sortPlaces (FormulaCall& call)      { sortVariable (call, true); }

//==============================================================================
// "NAME.LINE(1,2)" of a security and period.
void indicatorOf (FormulaCall& call)
{
    std::string name = trimmed (call.text (1)), line;
    std::vector<double> parameters;
    if (const auto open = name.find ('('); open != std::string::npos)
    {
        const auto list = name.substr (open + 1, name.rfind (')') - open - 1);
        name = trimmed (name.substr (0, open));
        for (size_t at = 0; at < list.size();)
        {
            const auto end = std::min (list.find (',', at), list.size());
            parameters.push_back (std::strtod (list.substr (at, end - at).c_str(), nullptr));
            at = end + 1;
        }
    }
    if (const auto dot = name.find ('.'); dot != std::string::npos)
    {
        line = upperCaseLetters (trimmed (name.substr (dot + 1)));
        name = trimmed (name.substr (0, dot));
    }
    const auto formula = CFormulaMgr::getInstance()->findWritten (name);
    call.reference (formula != nullptr ? formula->getName() : name, line, parameters, upperCaseLetters (trimmed (call.text (0))),
                    wholeNumber (call.number (3)));
}

}
