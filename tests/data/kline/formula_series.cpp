#include <gtest/gtest.h>

#include "data/formula/BarTimes.h"
#include "data/formula/FormulaMachine.h"
#include "data/formula/KeptFormula.h"
#include "data/kline/CFormula_Data.h"
#include "data/kline/CK_HistoryDataMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/ChartBars.h"
#include "harness/MessageLoop.h"

namespace {

// The newest bars of a stock, as many as a chart may have loaded.
struct Loaded : CK_Data
{
    Loaded (const std::string& stock, int mode, int count)
    {
        setCode (stock);
        setExRight (mode);
        bars = KBars (test::kline (test::request (stock, dayPeriod, count)).record, mode);
    }
};

}

TEST (FormulaSeries, drawsAsSoonAsTheBarsOfAnotherStockHaveCome)
{
    const test::BuiltInMarket market;
    CK_Data series;
    series.setCode ("SH600000");
    ASSERT_TRUE (series.subscribe (100));
    ASSERT_TRUE (test::waitFor ([&] { return series.getBarCount() > 0; }));

    const struct { const char* source; bool known; } rows[] = {
        { "X:C; Y:C/\"SZ000001$CLOSE\";", true }, { "X:C; Y:C/INDEXC;", true }, { "X:C; Y:C/\"SH699999$CLOSE\";", false } };
    for (const auto& row : rows)
    {
        CFormula_Data data (series);
        int late = 0;
        data.onLateResults = [&] { ++late; };
        data.setFormula (test::formula (row.source, row.source));
        EXPECT_TRUE (data.calculate());
        EXPECT_TRUE (data.isWaiting() && data.getResults().empty()) << row.source;
        ASSERT_TRUE (test::waitFor ([&] { return late > 0; })) << row.source;
        ASSERT_EQ (data.getResults().size(), 2u);
        const int newest = series.getBarCount() - 1;
        EXPECT_GT (data.getOutputValue (0, newest, "FormulaData"), 0);
        EXPECT_EQ (data.getOutputValue (1, newest, "FormulaData") > 0, row.known) << row.source;

        data.calculate();                            // from now on at once
        EXPECT_FALSE (data.isWaiting()) << row.source;
    }
    CK_HistoryDataMgr::releaseInstance();
}

TEST (FormulaSeries, tellsTheRangeOfWhatIsShown)
{
    test::Bars series (60, 10);
    const auto rangeOf = [&] (const char* source)
    {
        CFormula_Data data (series);
        data.setFormula (test::formula ("TEST", source));
        data.calculate();
        double max, min;
        data.getValueRange (max, min);
        return std::pair (max, min);
    };
    using Range = std::pair<double, double>;
    EXPECT_EQ (rangeOf ("X:BARPOS;"), Range (60, 51));
    EXPECT_EQ (rangeOf ("X:BARPOS,VOLSTICK;"), Range (60, 0));
    EXPECT_EQ (rangeOf ("X:BARPOS; VERTLINE(1); DRAWSL(1,55,1,1,0);"), Range (60, 51)) << "a condition is no price";
    EXPECT_EQ (rangeOf ("X:IF(BARPOS>55,BARPOS,DRAWNULL); DRAWICON(1,70,1);"), Range (70, 56));
}

TEST (FormulaSeries, runsAFormulaWithoutAnEndOnlyOnce)
{
    struct Impatient : CFormula_Data
    {
        explicit Impatient (CK_Data& series) : CFormula_Data (series)    { runner->setTimeLimit (0.1); }
        double getSystemParameter (int) override                         { return ++asked; }
        int asked = 0;
    };

    test::Bars series (60, 10);
    Impatient data (series);
    const struct { const char* source; int error; } rows[] = {
        { "A:=0; WHILE 1 DO A:=SYSPARAM(1); X:A;", formula_errors::tooSlow },
        { "A:=SYSPARAM(1); T:='ab'; WHILE 1 DO T:=T+T; X:A;", formula_errors::broken } };
    for (const auto& row : rows)
        for (const bool chosenAnew : { true, false, false, true })
        {
            if (chosenAnew)
                data.setFormula (test::formula ("ENDLESS", row.source));
            data.asked = 0;
            data.calculate();
            EXPECT_EQ (data.asked > 0, chosenAnew) << row.source;
            EXPECT_EQ (data.getRunError(), row.error) << row.source;
        }
}

TEST (FormulaSeries, saysTheSameHoweverManyBarsAreLoaded)
{
    const test::BuiltInMarket market;
    test::keep ("WKC", "W:C;");
    const auto formula = test::formula ("FIXED",
        "WEEKS:\"WKC.W#WEEK\"; MONTHS:\"WKC.W#MONTH\"; CROSSES:CROSS(MA(C,5),MA(C,10)); LONG:LONGCROSS(MA(C,5),MA(C,10),3); UP:COUNT(C>REF(C,1),9);"
        "HIGH1:HHV(H,20); SINCE:LLVBARS(L,20); SPREAD:STD(C,20); MIDDLE:SUM(V,10); TREND:SLOPE(C,10); ALIKE:RELATE(C,V,20); OTHER:C/\"SZ000001$CLOSE\";"
        "WITHIN:BETWEEN(C,MA(C,5),MA(C,10)); TOP:HHVBARS(MA(C,5),10); RANK:HOD(MA(C,5),10); CENTS:FLOOR(MA(C,5)*100); RECENT:LWINNER(10,C);");
    constexpr int lines = 17;
    constexpr int reach = 30;                        // bars before its own that a value knows
    for (const char* code : { "SH600000", "SH600001", "SH600002", "SH600003", "SH600004" })
        for (const int mode : { CK_Data::unadjusted, CK_Data::forwardAdjusted, CK_Data::backwardAdjusted })
        {
            const auto run = [&] (const Loaded& bars, CFormula_Data& data)
            {
                data.setFormula (formula);
                data.calculate();
                ASSERT_TRUE (test::waitFor ([&] { return ! data.isWaiting(); })) << code;
                ASSERT_EQ (data.getResults().size(), size_t (lines)) << code << " " << bars.getBarCount();
            };
            Loaded all (code, mode, 10'000);
            CFormula_Data whole (all);
            run (all, whole);
            for (int bar = 0; bar + 1 < all.getBarCount(); ++bar)
            {
                const bool endsWeek = bar_times::bucket (weekPeriod, all.getTime (bar)) != bar_times::bucket (weekPeriod, all.getTime (bar + 1));
                ASSERT_TRUE (! endsWeek || std::abs (whole.getOutputValue (0, bar, "FormulaData") - all.getValue (bar, "ShouPanJia")) < 1e-6)
                    << code << " " << mode << ", bar " << bar;
            }

            for (const int count : { 100, 500 })
            {
                Loaded some (code, mode, count);
                CFormula_Data part (some);
                run (some, part);
                ASSERT_EQ (some.getBarCount(), count);
                for (int line = 0; line < lines; ++line)
                    for (int bar = reach; bar < count; ++bar)
                    {
                        const double wanted = whole.getOutputValue (line, bar + all.getBarCount() - count, "FormulaData");
                        ASSERT_NEAR (part.getOutputValue (line, bar, "FormulaData"), wanted, 1e-6 * (1 + std::abs (wanted)))
                            << code << " " << mode << ", line " << line << ", bar " << bar << " of " << count;
                    }
            }
        }
    CK_HistoryDataMgr::releaseInstance();
}
