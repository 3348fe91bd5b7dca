#pragma once

// A K-line series with bars of the test's own making, and formulas over it.

#include <cmath>

#include "data/formula/CFormulaMgr.h"
#include "data/kline/CK_Data.h"
#include "mdlink/market.h"

namespace test {

class Bars : public CK_Data
{
public:
    // Waves with gaps between the days; the newest `shown` bars are in the window.
    Bars (int count, int shown, CCalc_MaxMinValue* range = nullptr) : CK_Data (range)
    {
        std::vector<v1::HisQuote> made;
        double before = 20;
        for (int i = 0; i < count; ++i)
        {
            v1::HisQuote bar;
            bar.time = 1'600'000'000 + 86'400LL * i;
            bar.open = before + 0.2 * std::sin (i * 1.7);
            bar.close = 20 + 4 * std::sin (i * 0.11) + 0.8 * std::sin (i * 0.9);
            bar.high = std::max (bar.open, bar.close) + 0.3;
            bar.low = std::min (bar.open, bar.close) - 0.3;
            bar.volume = 1'000'000 + 400'000LL * (i * 7 % 5);
            bar.amount = bar.close * double (bar.volume);
            before = bar.close;
            made.push_back (bar);
        }
        bars = KBars (made);
        code = "SH600000";
        instrument.code = "SH600000";
        instrument.type = v1::objStock;
        instrument.category = 1;
        instrument.decimals = 2;
        show (count - shown, count - 1);
    }

    void show (int from, int to)
    {
        first = from;
        last = to;
        setVisibleCount (to - from + 1);
        calcMaxMin();
    }
    v1::ObjInfo& info()                              { return instrument; }
};

// The built-in market tells this newest bar of a series.
inline void pushBar (const CK_Data& series, const KBar& newest)
{
    veltra::CandleStick record;
    record.head.code = series.getCode().toStdString();
    record.head.period = series.getPeriod();
    record.bars.resize (1);
    auto& bar = record.bars[0];
    bar.time = newest.time;
    bar.open = newest.open;
    bar.high = newest.high;
    bar.low = newest.low;
    bar.close = newest.close;
    bar.volume = newest.volume;
    bar.amount = newest.amount;
    mdlink::market::push<mdlink::FetchCandleStick> (record.head.code, record);
}

inline void loadFormulas()                           { static const bool loaded = CFormulaMgr::getInstance()->loadAll(); (void) loaded; }

inline FormulaPtr formula (const std::string& name, const std::string& source, int kind = CFormula::indicator)
{
    const auto made = CFormula::create (kind);
    made->setName (name);
    made->setSourceText (source);
    EXPECT_EQ (made->compile (nullptr, nullptr, nullptr), 0) << source;
    return made;
}

}
