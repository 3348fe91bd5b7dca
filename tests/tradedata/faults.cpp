// The same day while the broker, in turn at every step, is silent, late, cuts frames, sends foreign ones or drops the line.

#include "TradeDay.h"

using mdlink::services::Fault;
using namespace std::chrono_literals;

namespace {

constexpr std::uint32_t steps[] { 0x03010100, 0x02030100, 0x01010100, 0x02050100, 0x01020100, 0x01030100, 0x02010100, 0x02090100 };
const std::string unreadable { "\x0a\x7f", 2 }, acceptedOrder { "\x0a\x03\x0a\x01\x30\x4a\x01\x30", 8 };

struct Case
{
    const char* name;
    Fault fault;
    friend void PrintTo (const Case& c, std::ostream* to)   { *to << c.name; }
};

struct FaultyDay : test::TradeDay, testing::WithParamInterface<Case>
{
    // What the broker has on its books, asked over a line without faults.
    int countOrders (const std::string& reference)
    {
        int count = 0;
        for (const auto& entry : all (qntd::queryOrder, qntd::toOrderInfo))
            count += entry.orderReffCode == reference && entry.orderType != "2";
        return count;
    }

    // Requests are refused while the line is down; a user would try again.
    template <class F> test::Result askWhenConnected (F request)
    {
        for (;;)
            if (const auto result = test::ask (request); result.indicator != qntd::NotConnected) return result;
            else                                                                                std::this_thread::sleep_for (5ms);
    }
};

}

TEST_P (FaultyDay, NothingIsDoneTwiceAndNothingIsMadeUp)
{
    ASSERT_TRUE (qntd::getErrorInfo (login().body, qntd::Login).success);
    auto times = quick;
    times.reply = 250ms;
    qntd::setTimes (times);

    double cash = 500000;
    for (const auto step : steps)
    {
        SCOPED_TRACE (step);
        auto fault = GetParam().fault;
        fault.id = step;
        server.fault (fault);
        const int written = countSeen (0x01010100), cancelled = countSeen (0x01020100), paid = countSeen (0x01030100);

        askWhenConnected ([&] (qntd::Reply r) { qntd::login (user, "uf20", r); });
        EXPECT_NE (askWhenConnected ([&] (qntd::Reply r) { qntd::querySecuAccount (user, r); }).indicator, 0);

        const auto wanted = order ("1", 9.5, 100);                      // below the market: waits
        const auto placed = askWhenConnected ([&] (qntd::Reply r) { qntd::entrustOrder (wanted, r); });
        EXPECT_LE (countSeen (0x01010100), written + 1);

        const auto answer = qntd::toEntrustOrder (placed.body);
        const int found = countOrders (wanted.orderReffCode);
        EXPECT_LE (found, 1);
        if (placed.indicator == qntd::Ok && answer.success && ! answer.unknown && ! answer.orderNO.empty()) { EXPECT_EQ (found, 1); }

        std::string number;
        for (const auto& entry : all (qntd::queryOrder, qntd::toOrderInfo))
            if (entry.orderReffCode == wanted.orderReffCode) number = entry.orderNO;
        askWhenConnected ([&] (qntd::Reply r) { qntd::cancelOrder (user, number, "SSE", r); });
        EXPECT_LE (countSeen (0x01020100), cancelled + 1);

        const qntd::BankTransferReq transfer { user, "1001", "2", "", 1000 };
        const auto moved = askWhenConnected ([&] (qntd::Reply r) { qntd::bankTransfer (transfer, r); });
        EXPECT_LE (countSeen (0x01030100), paid + 1);

        askWhenConnected ([&] (qntd::Reply r) { qntd::queryFund (user, r); });
        const auto history = askWhenConnected ([&] (qntd::Reply r) { qntd::queryHisOrder ({ user, "20240101", "20240104", "", "", "" }, r); });
        EXPECT_NE (history.indicator, 0);

        server.clearFaults();
        const auto funds = all (qntd::queryFund, qntd::toFundInfo);
        ASSERT_EQ (funds.size(), 1u);
        const double change = cash - funds[0].cashBalanceAmt;
        EXPECT_TRUE (change == 0 || change == 1000) << change;
        if (moved.indicator == qntd::Ok && qntd::toBankTransfer (moved.body).success) { EXPECT_EQ (change, 1000); }
        cash = funds[0].cashBalanceAmt;
    }
}

INSTANTIATE_TEST_SUITE_P (Broker, FaultyDay, testing::Values (
    Case { "silent",        Fault { Fault::silence } },
    Case { "deaf",          Fault { Fault::lost } },
    Case { "late",          Fault { Fault::late, 0, 1, 400 } },
    Case { "cutInHead",     Fault { Fault::cut, 0, 1, 5 } },
    Case { "cutInBody",     Fault { Fault::cut, 0, 1, 11 } },
    Case { "lengthZero",    Fault { Fault::wrongLength, 0, 1, 0 } },
    Case { "lengthTooSmall",Fault { Fault::wrongLength, 0, 1, 4 } },
    Case { "lengthTooGreat",Fault { Fault::wrongLength, 0, 1, 0x7fffffff } },
    Case { "lengthNegative",Fault { Fault::wrongLength, 0, 1, 0xffffffff } },
    Case { "foreignAnswer", Fault { Fault::foreignFrame, 0, 1, 0x01010200, acceptedOrder } },
    Case { "foreignOrder",  Fault { Fault::foreignFrame, 0, 1, 0x03020100, acceptedOrder } },
    Case { "wrongId",       Fault { Fault::wrongId, 0, 1, 0x04040100 } },
    Case { "unreadable",    Fault { Fault::brokenBody, 0, 1, 0, {}, unreadable } },
    Case { "refuses",       Fault { Fault::refuse, 0, 1, 0, "1", "no" } },
    Case { "dropsBefore",   Fault { Fault::dropBefore } },
    Case { "dropsAfter",    Fault { Fault::dropAfter } },
    Case { "inPieces",      Fault { Fault::pieces, 0, 1, 3 } }),
    [] (const auto& info) { return std::string (info.param.name); });
