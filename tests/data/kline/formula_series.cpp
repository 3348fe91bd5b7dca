#include <gtest/gtest.h>

#include "data/kline/CFormula_Data.h"
#include "data/kline/CK_HistoryDataMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/ChartBars.h"
#include "harness/MessageLoop.h"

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
