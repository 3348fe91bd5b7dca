#pragma once

// The inputs of one run: code, period, bars, money flow, financial record. Owned by the runner, used on its thread.
// The bars themselves are shared and never changed: any number of runs on any thread may read the same ones.

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "data/formula/BarTimes.h"
#include "data/formula/CDataArray.h"
#include "mdlink/records.h"

// The bars of one security and period, a column each, oldest first. Made once, then shared.
struct FormulaBars
{
    enum Column { open, high, low, close, volume, amount, columns };
    enum Flow { superIn, superOut, largeIn, largeOut, middleIn, middleOut, smallIn, smallOut, flows };

    FormulaBars() = default;
    explicit FormulaBars (const std::vector<v1::HisQuote>&, const std::vector<v1::FundFlow>& moneyFlow = {});

    // In place of bars that have been asked for and are not here yet.
    static std::shared_ptr<const FormulaBars> stillComing();

    int size() const                                  { return int (time.size()); }
    const double* column (int which) const            { return values[size_t (which)].data(); }
    void highLow (int last, double& low, double& high) const;      // of the bars up to `last`, below 0 of all; none: unchanged

    std::vector<std::int64_t> time;                  // seconds since 1970
    std::array<std::vector<double>, columns> values;
    std::array<std::vector<double>, flows> moneyFlow;    // all empty, or one a bar
    bool coming = false;
};

struct stFinance_t
{
    std::string code;                                // empty: nothing known
    std::array<double, 25> values {};                // FINANCE (1) to FINANCE (25)
};

struct FormulaSecurityInfo
{
    std::int32_t flags = 2;
    std::string code;                                // "SH600000"
    std::string shortCode;                           // "600000", written by the runner
    std::string name;
    std::string indexCode;                           // "SH000001": the index of its market
    std::int16_t category = 0;                       // STKTYPE, 0 to 3
    double capital = 0;                              // float shares
};

class CFormulaData
{
public:
    struct Level { std::array<double, 15> values {}; };

    using FinanceSource = std::function<void (const std::string& code, stFinance_t& out)>;

    CFormulaData();
    virtual ~CFormulaData() = default;

    void setRequest (const std::string& code, int period, int mode);
    void setBars (std::shared_ptr<const FormulaBars>);                                        // shared, not copied
    void setBars (const std::vector<v1::HisQuote>&, const std::vector<v1::FundFlow>& moneyFlow);
    void setExtraSeries (std::vector<double> first, std::vector<double> second);
    void setLevels (const std::vector<double>& first, const std::vector<double>& second);

    const stFinance_t& getFinance (const std::string& code);       // empty code: the run's own security

    const std::string& getCode() const                { return code; }
    int getPeriod() const                             { return period; }
    int getMode() const                               { return mode; }
    const FormulaBars& getBars() const                { return *bars; }
    std::shared_ptr<const FormulaBars> shareBars() const { return bars; }
    const std::vector<Level>& getLevels() const       { return levels; }
    const std::vector<double>& getExtraSeries (int which) const { return extra[size_t (which)]; }

    FinanceSource financeSource;

private:
    std::string code;
    int period = dayPeriod, mode = 0;
    stFinance_t finance;
    std::shared_ptr<const FormulaBars> bars;
    std::vector<Level> levels;
    std::array<std::vector<double>, 2> extra;
};
