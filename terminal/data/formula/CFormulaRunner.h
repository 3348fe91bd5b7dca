#pragma once

// Runs compiled formulas over the bars of one security. Owned by its executer, used by one thread at a time; any number
// of runners work side by side, for bars and programs are shared and never changed.

#include <memory>
#include <string>
#include <vector>

#include "data/formula/CFormula.h"
#include "data/formula/CFormulaData.h"
#include "data/formula/CResults.h"

class CFormulaRunner
{
public:
    // Where a run gets its data. All calls come on the runner's thread and must answer before they return.
    class Listener
    {
    public:
        virtual ~Listener() = default;

        // Bars and money flow; mode is the ex-right mode. The number of bars; 0: there are none; stillComing: they have been
        // asked for. The run then ends with error 116, and whoever started it runs it again once they are here.
        static constexpr int stillComing = -1;
        virtual int getKLines (const std::string& code, int period, int mode, std::vector<v1::HisQuote>& bars,
                               std::vector<v1::FundFlow>& moneyFlow) = 0;
        virtual void getFinance (const std::string&, stFinance_t&) {}
        virtual int getExtraSeries (const std::string&, std::vector<double>&, std::vector<double>&) { return 0; }
        virtual int getLevelSeries (const std::string&, std::vector<double>&, std::vector<double>&) { return 0; }
        virtual void getSecurityInfo (const std::string&, FormulaSecurityInfo&) {}
        virtual double getSystemParameter (int) { return 0; }
        virtual std::string getOverlay (int) { return {}; }          // DATA2 is 0: the code of the stock laid over the chart; empty: none

        // The same bars in columns. Whoever runs many formulas over the same bars makes them once and overrides this.
        virtual std::shared_ptr<const FormulaBars> getBars (const std::string& code, int period, int mode);
    };

    CFormulaRunner();
    ~CFormulaRunner();
    CFormulaRunner (const CFormulaRunner&) = delete;
    CFormulaRunner& operator= (const CFormulaRunner&) = delete;

    void setListener (Listener*);
    void setInput (const std::string& code, int period, int mode);
    void setBars (std::shared_ptr<const FormulaBars>);       // without asking the listener again

    void setTimeLimit (double seconds);                      // of each run; a few seconds unless set

    int run (const CFormula&);                               // 0 or the error of the run
    int run (const std::shared_ptr<const FormulaProgram>&);

    const CResults& getResults() const;                      // of the last run; empty after an error
    int getRunError() const;
    std::string getMissingFormula() const;                   // "MACD", or "MACD.DIF" when only the line is; empty: another error, or none
    int getBarCount() const;

private:
    struct State;
    std::unique_ptr<State> state;
};
