#pragma once

// Executes the instructions of a program. Owned by a runner; a reference to another formula runs it on a machine inside.

#include <chrono>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "data/formula/FormulaCall.h"
#include "data/formula/FormulaLimits.h"
#include "data/formula/FormulaProgram.h"
#include "data/formula/Winner_Calc.h"

namespace formula_errors {
enum : int { wrongArguments = 17, noBars = 39, refersToItself = 51, unknownLine = 52, unknownFormula = 101, dailyOnly = 105, broken = 108,
             tooSlow = 110, noOverlay = 113, badIndex = 114, stackFull = 115, barsComing = 116 };
}

class FormulaMachine
{
public:
    explicit FormulaMachine (long long byteLimit = formula_limits::runBytes);
    ~FormulaMachine();

    void setInput (const std::string& code, int period, int mode);
    void setBars (std::shared_ptr<const FormulaBars>);
    int run (const std::shared_ptr<const FormulaProgram>&);

    CFormulaRunner::Listener* listener = nullptr;
    CFormulaData data;
    FormulaSecurityInfo security;
    double timeLimit = formula_limits::runSeconds;
    int bars = 0;
    int error = 0;
    std::string missing;                             // the formula that errors 17 and 101 are about, or the "FORMULA.LINE" of error 52
    CResults results;

private:
    friend class FormulaCall;
    struct Failure { int error; };

    // A run, and the formulas that wait for it because they refer to it.
    struct Running
    {
        const std::string& name;
        std::chrono::steady_clock::time_point end;   // the same for all of them
        const Running* caller = nullptr;
    };

    int runFor (const Running* caller, const std::shared_ptr<const FormulaProgram>&);
    void reset();
    void execute();
    bool recall (const FormulaRepeat&, int& next);
    void callFunction (const InnerFuncEntry&);
    void callReference (const FormulaInstruction&);
    void pushOther (const std::string& code, int column);
    void load (const FormulaInstruction&);
    void store (const FormulaInstruction&, bool drawingBefore);
    void storeElement (FormulaSlot&);
    void declareArray (const FormulaInstruction&);
    void fillArray (const FormulaInstruction&);
    FormulaValue runReference (const std::string& name, const std::string& line, const std::vector<double>& parameters,
                               const std::string& code, int period);
    struct Referred;
    void runReferred (Referred&, const std::string& name, const std::vector<double>& parameters, const std::string& code, int period);

    FormulaValue& push();
    FormulaValue& peek (int below = 0);
    void pop (int count = 1);
    void need (int count) const;
    void release (FormulaValue&);
    void copy (const FormulaValue& from, FormulaValue& to);
    void makeOwn (FormulaValue&);
    double scalar (const FormulaValue&) const;
    void checkTime();
    void spend (long long steps)                     { if ((patience -= steps) < 0) checkTime(); }
    void charge (long long bytes);

    std::shared_ptr<const FormulaProgram> program;
    const Running* running = nullptr;
    const long long byteLimit;
    SeriesPool pool;
    std::vector<FormulaValue> stack;
    int top = 0;                                     // place of the top value; place 0 stays empty
    std::vector<FormulaSlot> slots;                  // parameters, then variables
    std::vector<FormulaValue> kept;                  // of calls that come again
    std::vector<std::shared_ptr<FormulaDraw>> drawings;
    long long patience = 0;                          // steps until the clock is looked at
    long long bytes = 0;                             // of arrays, texts and drawings
    Winner_Calc chips;

    // Another security's columns: at each bar of this run its newest bar up to then. Nothing before its first.
    struct Other
    {
        std::array<std::vector<double>, FormulaBars::columns> values;
        int first = -1;
    };
    const Other& otherBars (const std::string& code);
    std::map<std::string, Other> others;
    std::unique_ptr<FormulaMachine> inner;

    // What a formula that this one refers to has given: it runs once, however often and for whichever line it is named.
    struct Referred
    {
        std::shared_ptr<const FormulaProgram> program;
        CResults results;
        std::shared_ptr<const FormulaBars> bars;
        int period = 0;
        std::map<std::string, FormulaValue> lines;   // as asked for so far
    };
    std::map<std::string, Referred> referred;        // by name, parameters, code and period
};
