#pragma once

// What a built-in function gets: its arguments, the inputs of the run, and a place for its one result.

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <string>
#include <vector>

#include "data/formula/CFormulaData.h"
#include "data/formula/CFormulaRunner.h"
#include "data/formula/SeriesPool.h"

struct InnerFuncEntry;
class Winner_Calc;

// A value on the stack or in a variable. A series is either a buffer of the run or an input column that all runs share.
struct FormulaValue
{
    enum Kind : int { none = 1, number = 2, series = 4, text = 8, percent = 16 };

    int kind = number;
    int first = -1;                                  // first valid bar of a series
    double value = 0;
    const double* data = nullptr;
    SeriesPool::Buffer* buffer = nullptr;            // null: an input column
    std::string string;
};

// A variable, an output or a parameter while a formula runs.
struct FormulaSlot
{
    FormulaValue value;
    int drawing = -1;                                // index of the drawing that was assigned
    bool isArray = false;
    std::vector<double> numbers;                     // elements of an array; empty for one of texts
    std::vector<std::shared_ptr<const std::string>> texts;
    int size() const                                 { return int (numbers.empty() ? texts.size() : numbers.size()); }
};

class FormulaMachine;

class FormulaCall
{
public:
    // A series argument as a function reads it: meaningful from `first` on, -1 where no bar is.
    struct Series
    {
        const double* values = nullptr;
        int first = -1;
        bool isValid() const                         { return first >= 0; }
        double operator[] (int bar) const            { return values[bar]; }
    };

    FormulaCall (FormulaMachine&, const InnerFuncEntry&, FormulaValue* arguments, int count);

    const int bars;                                  // values in every series of the run
    const int id;

    bool isNumber (int i) const                      { return arguments[i].kind == FormulaValue::number; }
    bool isSeries (int i) const                      { return arguments[i].kind == FormulaValue::series; }
    bool isText (int i) const                        { return arguments[i].kind == FormulaValue::text; }
    bool areNumbers() const;                         // all of them
    double number (int i) const                      { return arguments[i].value; }
    double lastNumber (int i) const;                 // of a series: its value at the last bar, else missing
    const std::string& text (int i) const            { return arguments[i].string; }
    Series series (int i);                           // a number becomes a series of it, a text an invalid one
    int period (int i) const;                        // a number as a whole number of bars; see wholePeriod
    int start (std::initializer_list<Series>) const; // where all of them are valid, -1: nowhere

    double* output();                                // room for one value a bar
    void give (int firstValid);                      // the output, from there on; -1: no valid bar
    void giveInvalid()                               { give (-1); }
    void giveShared (const double* column, int firstValid);      // values that outlive the run, not copied
    void giveNumber (double);
    void giveText (std::string);
    void giveArgument (int i);                       // unchanged

    void work (long long steps);                     // said before long loops: the run's time is limited
    double* scratch();                               // another room of that size, until the call ends
    void fail (int error) const;                     // ends the run

    const FormulaBars& getBars() const;
    const double* column (int which) const           { return getBars().column (which); }
    CFormulaData& getData() const;
    const FormulaSecurityInfo& getSecurity() const;
    CFormulaRunner::Listener* getListener() const;
    Winner_Calc& getChips() const;
    FormulaSlot* variable (int argument) const;      // named by the first argument of SORT and its like; null: none
    FormulaDraw& newDrawing() const;
    void ownSeries (FormulaValue&) const;            // makes its values writable
    Series otherColumn (const std::string& code, int which) const;                   // of another security, as this one's bars saw it
    void reference (const std::string& name, const std::string& line, const std::vector<double>& parameters,
                    const std::string& code, int period);                            // gives its result

private:
    friend class FormulaMachine;

    FormulaMachine& machine;
    FormulaValue* arguments;
    int count;
    FormulaValue result;
    std::array<SeriesPool::Buffer*, 8> borrowed {};  // no function takes more than half of these
    int borrowedCount = 0;
};

// The most it takes to look for one text in another.
inline long long searchSteps (const std::string& text, const std::string& part)
{
    return (long long) (text.size() + part.size() + text.size() * part.size() / 64);
}

constexpr double nearlyNothing = 1e-6;               // differences below it count as none

// What a calculation missed in its last digits counts as the whole number: 19.99*100 is 1999.
inline double settled (double value)
{
    const double nearest = std::round (value);
    return std::abs (value - nearest) < nearlyNothing ? nearest : value;
}

// Cut to a whole number; safe to calculate with, whatever the value was.
inline int wholeNumber (double value)
{
    constexpr int most = 1'000'000'000;
    return value >= most ? most : value <= -most ? -most : value == value ? int (settled (value)) : 0;
}

// A number of bars as functions take it: rounding errors of a computed 5 must not make it 4.
inline int wholePeriod (double value)        { return wholeNumber (std::floor (value + 0.10000000149011612)); }

// The length of an average at one bar, read from a series: at least that bar.
inline int lengthOfAverage (double value)    { return std::max (1, wholeNumber (std::abs (value))); }
