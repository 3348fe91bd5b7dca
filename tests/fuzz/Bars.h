#pragma once

#include <cmath>
#include <memory>

#include "data/formula/CFormulaRunner.h"

// 300 bars, and a listener that has some of everything.
inline std::shared_ptr<const FormulaBars> makeFuzzBars()
{
    std::vector<v1::HisQuote> bars (300);
    for (size_t i = 0; i < bars.size(); ++i)
    {
        auto& bar = bars[i];
        bar.time = 1'700'000'000 + 86'400LL * std::int64_t (i);
        bar.open = 10 + 3 * std::sin (double (i) / 9);
        bar.close = 10 + 3 * std::sin (double (i + 1) / 9);
        bar.high = std::max (bar.open, bar.close) + 0.1;
        bar.low = std::min (bar.open, bar.close) - 0.1;
        bar.volume = std::int64_t (1000 + i * 37 % 400);
        bar.amount = double (bar.volume) * bar.close;
    }
    return std::make_shared<const FormulaBars> (bars);
}

class FuzzListener final : public CFormulaRunner::Listener
{
public:
    int getKLines (const std::string&, int, int, std::vector<v1::HisQuote>&, std::vector<v1::FundFlow>&) override { return 0; }
    std::shared_ptr<const FormulaBars> getBars (const std::string& code, int, int) override { return code == "NONE" ? nullptr : bars; }
    int getLevelSeries (const std::string&, std::vector<double>& a, std::vector<double>& b) override
    {
        a.assign (300, 5.0);
        b.assign (300, 6.0);
        return 0;
    }
    void getSecurityInfo (const std::string& code, FormulaSecurityInfo& info) override
    {
        info.code = code;
        info.indexCode = "SH000001";
        info.capital = 100'000;
    }
    const std::shared_ptr<const FormulaBars> bars = makeFuzzBars();
};

inline CFormulaRunner& getFuzzRunner()
{
    static FuzzListener listener;
    static CFormulaRunner runner;
    static const bool ready = []
    {
        runner.setListener (&listener);
        runner.setInput ("SH600000", 5, 0);
        runner.setTimeLimit (0.02);
        return true;
    }();
    (void) ready;
    return runner;
}
