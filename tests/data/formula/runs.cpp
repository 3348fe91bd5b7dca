#include <gtest/gtest.h>

#include <cmath>
#include <malloc.h>
#include <thread>

#include "data/formula/CFormulaExecuter.h"
#include "data/formula/CFormulaMgr.h"
#include "KeptFormula.h"

namespace {

constexpr std::int64_t firstDay = 1'735'801'200;             // Thursday, 2 January 2025, 15:00
constexpr std::int64_t day = 86'400;

std::vector<v1::HisQuote> makeBars (const std::vector<int>& days, double firstClose)
{
    std::vector<v1::HisQuote> bars;
    for (size_t i = 0; i < days.size(); ++i)
    {
        v1::HisQuote bar;
        bar.time = firstDay + day * days[i];
        bar.close = firstClose + double (i);
        bar.open = bar.close - 0.5;
        bar.high = bar.close + 1;
        bar.low = bar.close - 1;
        bar.volume = 100;
        bars.push_back (bar);
    }
    return bars;
}

class Market final : public CFormulaExecuter
{
public:
    std::map<std::pair<std::string, int>, std::vector<v1::HisQuote>> bars;
    std::vector<v1::FundFlow> flow;
    std::map<std::string, double> earnings;
    std::string overlay;
    CResults results;

    void setTimeLimit (double seconds)           { runner->setTimeLimit (seconds); }

    int run (const std::string& source, int kind = CFormula::indicator)
    {
        const auto formula = CFormula::create (kind);
        formula->setSourceText (source);
        EXPECT_EQ (formula->compile (nullptr, nullptr, nullptr), 0) << source;
        results.clear();
        execute (formula.get(), "SH600000", 5, 0);
        return getRunError();
    }

    // The values of an output, -1 where there is none.
    std::vector<double> line (size_t output = 0) const
    {
        std::vector<double> all;
        if (output < results.size() && results[output].line != nullptr)
            for (int i = 0; i < results[output].line->values->count; ++i)
            {
                const auto& values = *results[output].line->values;
                const double value = values.firstValid < 0 ? CDataArray::missing : values.at (i);
                all.push_back (value > CDataArray::missing ? value : -1);
            }
        return all;
    }

    int getKLines (const std::string& code, int period, int, std::vector<v1::HisQuote>& out, std::vector<v1::FundFlow>& flows) override
    {
        out = bars[{ code, period }];
        flows = code == "SH600000" ? flow : std::vector<v1::FundFlow>();
        return int (out.size());
    }
    void getFinance (const std::string& code, stFinance_t& record) override
    {
        if (earnings.contains (code))
            record.values[0] = earnings[code];
    }
    void getSecurityInfo (const std::string& code, FormulaSecurityInfo& info) override
    {
        info.code = code;
        info.indexCode = "SH000001";
    }
    double getSystemParameter (int which) override                       { return which * 10; }
    std::string getOverlay (int which) override                          { return which == 1 ? overlay : std::string(); }
    bool onResults (const CFormula&, const std::string&, const CResults& given) override { results = given; return true; }
};

using Values = std::vector<double>;

}

TEST (FormulaRuns, seeOtherSecuritiesOnTheirOwnDays)
{
    Market market;
    market.bars[{ "SH600000", 5 }] = makeBars ({ 1, 2, 3, 4, 5 }, 10);
    market.bars[{ "SH000001", 5 }] = makeBars ({ 2, 3, 5, 6 }, 100);
    market.overlay = "SH000001";
    EXPECT_EQ (market.run ("A:INDEXC; B:\"SH000001$OPEN\"; D:INDEXADV; E:\"SH000002$OPEN\"; F:SYSPARAM(9); G:DATA3.HIGH; H1:BETA(2);"), 0);
    EXPECT_EQ (market.line (0), (Values { -1, 100, 101, 101, 102 })) << "the price before, never the next one";
    EXPECT_EQ (market.line (1), (Values { -1, 99.5, 100.5, 100.5, 101.5 }));
    EXPECT_EQ (market.line (2), (Values { -1, 0, 0, 0, 0 }));
    EXPECT_EQ (market.line (3), Values (5, -1));
    EXPECT_EQ (market.line (4), Values (5, 60));
    EXPECT_EQ (market.line (5), (Values { -1, 101, 102, 102, 103 }));
    EXPECT_GT (market.line (6)[3], 0);
    EXPECT_EQ (market.line (6)[2], -1);
}

TEST (FormulaRuns, referToOtherFormulas)
{
    Market market;
    market.bars[{ "SH600000", 5 }] = makeBars ({ 0, 1, 4, 5, 6, 7, 8, 11 }, 10);      // Thursday, Friday, a week, Monday
    market.bars[{ "SH600000", 6 }] = makeBars ({ 1, 8, 11 }, 50);
    test::keep ("STEP", "INPUT:N(1,1,9); EARLIER:REF(C,N); STEP:C+N;");
    EXPECT_EQ (market.run ("A:\"STEP.EARLIER\"(2); B:\"STEP\"; D:\"STEP.EARLIER\"; E:\"STEP.STEP#WEEK\"; F:\"STEP.STEP##WEEK\";"), 0);
    EXPECT_EQ (market.line (0), (Values { -1, -1, 10, 11, 12, 13, 14, 15 }));
    EXPECT_EQ (market.line (1), (Values { 11, 12, 13, 14, 15, 16, 17, 18 }));
    EXPECT_EQ (market.line (2), (Values { -1, 10, 11, 12, 13, 14, 15, 16 }));
    EXPECT_EQ (market.line (3), (Values { 51, 51, 52, 52, 52, 52, 52, 53 }));
    EXPECT_EQ (market.line (4), (Values { -1, 51, 51, 52, 52, 52, 52, 52 }));
    EXPECT_EQ (market.run ("A:\"STEP#MONTH\";"), 39);
    EXPECT_EQ (market.run ("A:STKINDI('','STEP.NOWHERE',0,-1);"), 52);
    EXPECT_EQ (market.getMissingFormula(), "STEP.NOWHERE");

    test::keep ("Own", "X:C;");
    EXPECT_EQ (market.run ("A:STKINDI('','Own.x',0,-1); B:STRCMP(INDINOTE('Own',0),'无此指标。');"), 0);
    EXPECT_EQ (market.line (0)[0], 10);
    EXPECT_NE (market.line (1)[0], 0);

    const auto caller = CFormula::create (CFormula::indicator);
    caller->setSourceText ("A:\"STEP\"(2);");
    EXPECT_EQ (caller->compile (nullptr, nullptr, nullptr), 0);
    test::keep ("STEP", "INPUT:M(1,1,9),N(1,1,9); STEP:C*M+N;");
    market.execute (caller.get(), "SH600000", 5, 0);
    EXPECT_EQ (market.getRunError(), 17) << "its 2 would be another parameter now";
    EXPECT_EQ (market.getMissingFormula(), "STEP");

    // In a circle, whichever way they are called.
    test::keep ("FIRST", "X:C;");
    test::keep ("SECOND", "X:\"FIRST.X\";");
    test::keep ("FIRST", "X:\"SECOND.X\";");
    EXPECT_EQ (market.run ("A:\"FIRST.X\";"), 51);
    EXPECT_EQ (market.run ("A:STKINDI('','SECOND.X',0,-1);"), 51);

    test::keep ("DEEP0", "X:C;");
    for (int i = 1; i < 20; ++i)
        test::keep ("DEEP" + std::to_string (i), "X:\"DEEP" + std::to_string (i - 1) + ".X\";");
    EXPECT_EQ (market.run ("A:\"DEEP3.X\";"), 0);
    EXPECT_EQ (market.run ("A:\"DEEP19.X\";"), 115);
}

TEST (FormulaRuns, refuseWhatHasNoEnd)
{
    Market market;
    market.bars[{ "SH600000", 5 }] = makeBars ({ 0, 1 }, 10);
    market.setTimeLimit (0.3);
    test::keep ("MACHINE", "X:WINNER(C);");
    const struct { const char* source; int error; } rows[] = {
        { "A:DATA2.CLOSE;", 113 },
        { "B:=C; A:B[3];", 114 },
        { "B:=C; B[-1]:=1; A:B;", 114 },
        { "VARIABLE:B[2]=0; A:B[3];", 114 },
        { "T:='ab'; WHILE 1 DO T:=T+T; A:STRLEN(T);", 108 },
        { "WHILE 1 DO A:=1; B:A;", 110 },
        { "T:='a'; FOR I=1 TO 15 DO T:=T+T; WHILE 1 DO S:=T-'a'; A:C;", 110 },
        { "WHILE 1 DO S:=\"MACHINE.X\"; A:C;", 110 }
    };
    for (const auto& row : rows)
    {
        EXPECT_EQ (market.run (row.source), row.error) << row.source;
        EXPECT_TRUE (market.results.empty());
    }

    // Which limit these meet first depends on the machine.
    for (const char* source : { "WHILE 1 DO DRAWTEXT(C>O,C,'a'); A:C;",
                                "VARIABLE:T[60000]='a'; S:=NUMTOSTR(1,15); FOR I=1 TO 11 DO S:=S+S; FOR I=1 TO 60000 DO T[I]:=S; A:C;" })
    {
        const auto before = mallinfo2().uordblks;
        EXPECT_NE (market.run (source), 0) << source;
        EXPECT_LT (mallinfo2().uordblks, before + (4 << 20)) << source << " keeps what it drew";
    }

    const auto nested = [] (int values)
    {
        std::string text = "A:";
        for (int i = 1; i < values; ++i)
            text += "MA(C,1)+(";
        return text + "C" + std::string (size_t (values - 1), ')') + ";";
    };
    EXPECT_EQ (market.run (nested (1023)), 0);
    EXPECT_EQ (market.run (nested (1024)), 115);
    EXPECT_EQ (market.run (nested (1023)), 0);
    EXPECT_EQ (market.line (0), (Values { 10230, 11253 })) << "with what the broken run had left behind";

    const auto daily = CFormula::create (CFormula::indicator);
    daily->setSourceText ("A:C;");
    daily->setDailyOnly (true);
    market.execute (daily.get(), "SH600000", 1, 0);
    EXPECT_EQ (market.getRunError(), 105);
}

TEST (FormulaRuns, withoutBarsGiveNothing)
{
    Market market;
    market.bars[{ "SH600000", 5 }] = makeBars ({ 0, 1 }, 10);
    EXPECT_EQ (market.run ("A:C;"), 0);
    market.bars.clear();
    EXPECT_EQ (market.run ("A:C; B:MA(C,5); D:ZIG(3,5); E:5; F:WINNER(C); G:SAR(4,2,20); H1:IF(C>O,C,1); I:HOD(C,0); J:FFT(C,5);"), 0);
    for (size_t i = 0; i < 9; ++i)
        EXPECT_TRUE (market.line (i).empty());
}

TEST (FormulaRuns, neverShowAnotherSecuritysFigures)
{
    Market market;
    market.bars[{ "SH600000", 5 }] = makeBars ({ 0 }, 10);
    market.earnings["SH600000"] = 1.5;
    market.earnings["SZ000001"] = std::nan ("");
    EXPECT_EQ (market.run ("A:FINANCE(1); B:FINANCE2(1,' sh600009 '); D:FINANCE2(1,'SZ000001'); E:FINANCE(1);"), 0);
    EXPECT_EQ (market.line (0), Values { 1.5 });
    EXPECT_EQ (market.line (1), Values { 0 });
    EXPECT_EQ (market.line (2), Values { -1 });
    EXPECT_EQ (market.line (3), Values { 1.5 });
}

TEST (FormulaRuns, readMoneyFlowByItsTime)
{
    Market market;
    market.bars[{ "SH600000", 5 }] = makeBars ({ 0, 1, 2 }, 10);
    for (int i : { 1, 2 })
    {
        v1::FundFlow one;
        one.time = firstDay + day * i;
        one.superLarge.in = 100 * i;
        one.small.out = 7;
        market.flow.push_back (one);
    }
    EXPECT_EQ (market.run ("A:SUPERIN; B:SMALLOUT; D:LARGEIN;"), 0);
    EXPECT_EQ (market.line (0), (Values { -1, 100, 200 }));
    EXPECT_EQ (market.line (1), (Values { -1, 7, 7 }));
    EXPECT_EQ (market.line (2), (Values { -1, 0, 0 }));
}

TEST (FormulaRuns, dropRepeatedTradingSignals)
{
    Market market;
    market.bars[{ "SH600000", 5 }] = makeBars ({ 0, 1, 2, 3, 4, 5, 6 }, 10);
    EXPECT_EQ (market.run ("ENTERLONG:BARPOS<>3; EXITLONG:BARPOS=3 OR BARPOS=4 OR BARPOS=7;", CFormula::trader), 0);
    EXPECT_EQ (market.line (0), (Values { 1, 0, 0, 1, 1, 0, 1 }));
    EXPECT_EQ (market.line (1), (Values { 0, 0, 1, 1, 0, 0, 1 }));
    EXPECT_EQ (market.results[0].line->thickness, 2.0f);
    EXPECT_EQ (market.results[1].line->thickness, 4.0f);
}

TEST (FormulaRuns, fillTheRecordsOfDrawings)
{
    Market market;
    market.bars[{ "SH600000", 5 }] = makeBars ({ 0, 1 }, 10);
    EXPECT_EQ (market.run ("STICKLINE(C>O,C,O,8,1),COLORRED; DRAWICON(C>O,L,'up'); EXPLAINICON(C>O,7); A:=DRAWTEXT(1,C,'文字'); X:C;"), 0);
    ASSERT_EQ (market.results.size(), 5u);
    const auto& stick = *market.results[0].drawing;
    EXPECT_EQ (stick.kind, FormulaDraw::stick);
    EXPECT_EQ (stick.colour, 0xFF0000);
    EXPECT_EQ (stick.series[1].at (1), 11);
    EXPECT_EQ (stick.series[3].at (0), 8);
    EXPECT_EQ (stick.numbers[0], 1);
    EXPECT_EQ (market.results[1].drawing->numbers[0], -1);
    EXPECT_EQ (market.results[1].drawing->text, "up");
    EXPECT_EQ (market.results[2].drawing->numbers[0], 4);
    EXPECT_EQ (market.results[3].kind, FormulaResult::isLine);
    EXPECT_EQ (market.results[4].drawing->text, "文字") << "assigned, not put out: it comes last";

    // Whoever keeps results may go on reading them.
    const auto kept = market.results;
    EXPECT_EQ (market.run ("STICKLINE(C<O,1,1,1,0); B:O; D:O; E:O;"), 0);
    EXPECT_EQ (kept[0].drawing->series[1].at (1), 11);
    EXPECT_EQ (kept[3].line->values->at (1), 11);
}

TEST (FormulaRuns, workSideBySide)
{
    const auto bars = std::make_shared<const FormulaBars> (makeBars (std::vector<int> (500, 1), 10));
    test::keep ("SHARED", "X:MA(C,3);");
    CIndicator formula;
    formula.setSourceText ("A:EMA(C,5)+\"SHARED.X\"; B:IF(CROSS(C,MA(C,9)),WINNER(C),RAND(1)); D:=DRAWTEXT(C>O,C,'a');");
    ASSERT_EQ (formula.compile (nullptr, nullptr, nullptr), 0);

    std::array<double, 8> last {};
    std::vector<std::thread> threads;
    for (auto& one : last)
        threads.emplace_back ([&]
        {
            CFormulaRunner runner;
            runner.setBars (bars);
            for (int i = 0; i < 50; ++i)
                ASSERT_EQ (runner.run (formula), 0);
            one = runner.getResults()[0].line->values->last();
        });
    for (auto& thread : threads)
        thread.join();
    for (const double one : last)
        EXPECT_EQ (one, last[0]);
    EXPECT_NEAR (last[0], 507 + 508, 0.01);
}
