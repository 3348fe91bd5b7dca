#include <gtest/gtest.h>

#include "Bars.h"
#include "mdlink/kline.h"

using test::bar;
using test::day;

namespace {

struct Seen { std::int64_t time; double close, preClose; };

struct MergeCase
{
    const char* what;
    int period;
    std::vector<v1::HisQuote> held, answer;
    std::vector<Seen> result;
};

std::int64_t on (const char* date)   { return test::marketTime ((std::string (date) + " 00:00:00").c_str()); }

}

TEST (KBars, takeOverWhatIsOlderAndNewer)
{
    const auto d = on ("2024-01-08");
    const MergeCase cases[] {
        { "minutes on both sides", 0, { bar (100, 10, 11), bar (200, 12) }, { bar (0, 9, 9.5), bar (100, 11), bar (200, 12.5), bar (300, 13) },
          { { 0, 9.5, 9 }, { 100, 11, 9.5 }, { 200, 12.5, 11 }, { 300, 13, 12.5 } } },
        { "older days up to the first one held", 5, { bar (d, 10), bar (d + day, 11), bar (d + 2 * day, 12) },
          { bar (d - 3 * day, 7), bar (d - 2 * day, 8), bar (d - day, 9), bar (d, 99) },
          { { d - 3 * day, 7, 7 }, { d - 2 * day, 8, 7 }, { d - day, 9, 8 }, { d, 10, 9 }, { d + day, 11, 10 }, { d + 2 * day, 12, 11 } } },
        { "an older bar of the same day", 5, { bar (d + 60, 10) }, { bar (d - day, 9), bar (d, 99) }, { { d - day, 9, 9 }, { d + 60, 10, 9 } } },
        { "a new price", 5, { bar (d, 11), bar (d + day, 12) }, { bar (d + day, 12.5) }, { { d, 11, 11 }, { d + day, 12.5, 11 } } },
        { "the next day", 5, { bar (d, 12.5) }, { bar (d + day, 13) }, { { d, 12.5, 12.5 }, { d + day, 13, 12.5 } } },
        { "an older bar of the first week", 6, { bar (d + day, 10) }, { bar (d - 7 * day, 9), bar (d, 99) }, { { d - 7 * day, 9, 9 }, { d + day, 10, 9 } } },
        { "the running week under another day", 6, { bar (d - 7 * day, 9), bar (d, 10) }, { bar (d + 2 * day, 10.5) },
          { { d - 7 * day, 9, 9 }, { d + 2 * day, 10.5, 9 } } },
        { "quarters end with March", 8, { bar (on ("2024-04-01"), 10) }, { bar (on ("2024-03-29"), 9) }, { { on ("2024-03-29"), 9, 9 }, { on ("2024-04-01"), 10, 9 } } },
        { "nothing new", 5, { bar (d, 10) }, {}, { { d, 10, 10 } } } };

    for (const auto& c : cases)
    {
        SCOPED_TRACE (c.what);
        KBars held (c.held);
        const auto before = held.share();
        const int size = held.size();
        held.merge (KBars (c.answer), c.period);
        ASSERT_EQ (held.size(), int (c.result.size()));
        for (int i = 0; i < held.size(); ++i)
        {
            const auto expected = c.result[size_t (i)];
            EXPECT_EQ (held[i].time, expected.time) << i;
            EXPECT_DOUBLE_EQ (held[i].close, expected.close) << i;
            EXPECT_DOUBLE_EQ (held[i].preClose, expected.preClose) << i;
        }
        EXPECT_EQ (before->size(), size) << "what a formula runs over never changes";
    }
}

TEST (KBars, keepMoneyFlowAndAfterHoursTradesWithTheirBars)
{
    auto late = bar (3 * day, 12);
    late.afterHoursVolume = 700;
    KBars bars ({ bar (day, 10), bar (2 * day, 11) });
    v1::FundFlow flow;
    flow.time = 2 * day;
    flow.superLarge.in = 5000;
    EXPECT_TRUE (bars.setMoneyFlow ({ flow }));
    bars.merge (KBars ({ bar (0, 9), bar (day, 10), bar (2 * day, 11), late }), 5);

    const auto columns = bars.share();
    const auto& in = columns->moneyFlow[FormulaBars::superIn];
    EXPECT_EQ (in, (std::vector<double> { CDataArray::missing, CDataArray::missing, 5000, CDataArray::missing }));
    EXPECT_EQ (bars[3].afterHoursVolume, 700);
    EXPECT_EQ (bars[2].afterHoursVolume, 0);
}

TEST (KBars, takeALongAnswerAsTheMarketAdjustsIt)
{
    veltra::CandleStick answer;
    answer.head.period = 5;
    answer.exRights = { { 700 * day, 0.5, 0.1 } };
    for (int i = 0; i < 1300; ++i)
        answer.bars.push_back (bar (i * day, 10 + i * 0.01));
    answer.bars[900].afterHoursVolume = 700;

    const KBars bars (answer, 1);
    const auto expected = mdlink::helper::to_former_kline (answer);
    ASSERT_EQ (bars.size(), 1300);
    for (int i = 0; i < bars.size(); ++i)
    {
        EXPECT_EQ (bars[i].time, expected[size_t (i)].time);
        EXPECT_EQ (bars[i].close, expected[size_t (i)].close) << i;
        EXPECT_EQ (bars[i].afterHoursVolume, i == 900 ? 700 : 0) << i;
    }
}

TEST (KLineBar, knowsItsLimits)
{
    v1::ObjInfo stock;
    stock.decimals = 2;
    stock.limitRatio = 0.1;
    v1::ObjInfo index = stock;
    index.limitRatio = 0;
    const struct { double preClose, open, close; const v1::ObjInfo& info; int state; } cases[] {
        { 10.05, 10.5, 11.06, stock, 2 }, { 10.05, 10.5, 11.05, stock, 1 }, { 10.05, 9.5, 9.05, stock, -2 }, { 10.05, 9.5, 9.06, stock, -1 },
        { 9.87, 10, 10.86, stock, 2 }, { 9.87, 9, 8.88, stock, -2 }, { 10, 10.2, 10.99, stock, 1 }, { 10, 10.2, 11, index, 1 },
        { 10.2, 10, 10, stock, -1 }, { 10, 10, 10, stock, 1 } };
    for (const auto& c : cases)
    {
        KBar bar;
        bar.preClose = c.preClose;
        bar.open = c.open;
        bar.close = c.close;
        EXPECT_EQ (limitStateOf (bar, c.info), c.state) << c.preClose << ": " << c.open << " to " << c.close;
    }
}
