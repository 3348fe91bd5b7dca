#pragma once

// The bars of a series, oldest first. They stand once, in the columns that formulas run over: whoever shares these keeps
// the state of that moment, and the next change copies them. One thread at a time.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/formula/BarTimes.h"
#include "data/formula/CFormulaData.h"
#include "mdlink/quotes.h"

struct KBar
{
    std::int64_t time = 0;                           // seconds since 1970; 0: no bar
    double open = 0, high = 0, low = 0, close = 0;
    std::int64_t volume = 0;                         // shares
    double amount = 0;                               // yuan
    double preClose = 0;                             // close of the bar before; the first one's own open
    std::int64_t afterHoursVolume = 0;
    double afterHoursAmount = 0;
};

class KBars
{
public:
    KBars();
    explicit KBars (const std::vector<v1::HisQuote>&);
    KBars (const veltra::CandleStick& answer, int exRight);  // 0 as traded, 1 adjusted forward, 2 backward

    int size() const                                 { return columns->size(); }
    bool isEmpty() const                             { return columns->time.empty(); }
    KBar operator[] (int index) const;
    std::int64_t timeAt (int index) const            { return columns->time[size_t (index)]; }
    double at (FormulaBars::Column, int index) const;
    int indexOfTime (std::int64_t) const;            // -1: no bar has exactly this time

    std::shared_ptr<const FormulaBars> share() const { return columns; }

    // Takes over what an answer has before and after these bars; a bar with the newest time replaces the newest one.
    struct Merged { int older = 0, newer = 0; };
    Merged merge (const KBars& answer, int period);

    bool setMoneyFlow (const std::vector<v1::FundFlow>&);    // matched by time; false: none of it belongs to these bars

private:
    FormulaBars& own();

    std::shared_ptr<FormulaBars> columns;
    std::vector<double> afterHoursVolume, afterHoursAmount;  // empty: nobody trades after hours
};

std::int64_t newestExRight (const std::string& code);        // when all adjusted prices changed last; 0: never
