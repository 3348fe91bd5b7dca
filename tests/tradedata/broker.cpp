// The built-in broker's rules, as the program meets them.

#include <sys/wait.h>

#include "TradeDay.h"
#include "Wire.h"
#include "harness/BuiltInMarket.h"
#include "harness/FullDisk.h"
#include "sys/Files.h"
#include "sys/Processes.h"
#include "sys/Writer.h"

using Broker = test::TradeDay;

TEST_F (Broker, RefusesWhatTheExchangeWould)
{
    market.add ("SH600002", 10);
    market.quotes["SH600002"].status = 8;
    const struct { const char* code; std::string error; double price, quantity; std::string type, marketType, account; } cases[] {
        { "600000", "0", 9, 100, "0", "", "A800100010" },
        { "600000", "300001", 9, 100, "0", "", "0800100010" },
        { "600009", "300001", 9, 100, "0", "", "A800100010" },
        { "600002", "300002", 9, 100, "0", "", "A800100010" },
        { "600000", "300003", 9, 100, "1", "XXX", "A800100010" },
        { "600000", "300004", 11.01, 100, "0", "", "A800100010" },
        { "600000", "300004", 9.005, 100, "0", "", "A800100010" },
        { "600000", "251150", 9, 150, "0", "", "A800100010" },
        { "688001", "251150", 45, 199, "0", "", "A800100010" },
        { "688001", "0", 45, 201, "0", "", "A800100010" },
        { "600000", "300005", 10, 50000, "0", "", "A800100010" },
    };
    for (const auto& [code, error, price, quantity, type, marketType, account] : cases)
    {
        auto wanted = order ("1", price, quantity);
        wanted.secuCode = code;
        wanted.secuAcctCode = account;
        wanted.orderPriceTypeCode = type;
        wanted.marketPriceTypeCode = marketType;
        const auto answer = place (wanted);
        EXPECT_EQ (answer.brokerErrorCode, error) << code << " " << price << " " << quantity;
        EXPECT_EQ (answer.orderNO.empty(), error != "0");
    }
}

TEST_F (Broker, TransfersNoImpossibleAmount)
{
    for (const auto& [direction, amount] : { std::pair ("1", -100.0), { "2", -100.0 }, { "1", 0.0 }, { "1", 1e10 + 1 }, { "3", 100.0 } })
    {
        const qntd::BankTransferReq transfer { user, "1001", direction, user.operatorPassword, amount };
        const auto answer = qntd::toBankTransfer (test::ask ([&] (qntd::Reply reply) { qntd::bankTransfer (transfer, reply); }).body);
        EXPECT_EQ (answer.errorCode, "300009") << direction << " " << amount;
    }
    EXPECT_EQ (all (qntd::queryFund, qntd::toFundInfo)[0].cashBalanceAmt, 500000);
}

TEST_F (Broker, FillsEachKindOfOrder)
{
    // Five levels of 100 shares are offered from 10.01 upwards.
    const struct { const char* type; double price, quantity, matched; const char* status; double priceThen; } cases[] {
        { "", 10.02, 200, 200, "8", 10.02 }, { "", 10, 100, 0, "2", 10 },
        { "MTK", 0, 600, 500, "5", 0 },      { "FAK", 0, 300, 300, "8", 0 },
        { "MTL", 0, 600, 500, "7", 10.05 },  { "FOK", 0, 600, 0, "6", 0 },
        { "FOK", 0, 500, 500, "8", 0 },      { "CPM", 0, 200, 100, "7", 10.01 },
        { "SMO", 0, 200, 0, "2", 9.99 },
        // With a price a market order goes no further than that.
        { "MTK", 10.02, 600, 200, "5", 0 },  { "FOK", 10.02, 300, 0, "6", 0 },
        { "MTL", 10.02, 600, 200, "7", 10.02 }, { "CPM", 10, 200, 0, "6", 0 },
    };
    for (const auto& [type, price, quantity, matched, status, priceThen] : cases)
    {
        auto wanted = order ("1", price, quantity);
        wanted.orderPriceTypeCode = *type == 0 ? "0" : "1";
        wanted.marketPriceTypeCode = type;
        ASSERT_EQ (place (wanted).brokerErrorCode, "0");
        const auto entry = all (qntd::queryOrder, qntd::toOrderInfo).back();
        EXPECT_EQ (entry.matchQty, matched) << type;
        EXPECT_EQ (entry.orderStatusCode, status) << type;
        EXPECT_DOUBLE_EQ (entry.orderNetPrice, priceThen) << type;
    }
}

TEST_F (Broker, AllTheMoneyBuysAShareWithoutADailyLimit)
{
    {
        const std::lock_guard guard (market.lock);
        market.quotes["SH600000"].dyna.limitUpPrice = 0;
    }
    auto wanted = order ("1", 10.21, 47500);                        // what the form offers for 500,000 at 10.01
    wanted.orderPriceTypeCode = "1";
    wanted.marketPriceTypeCode = "MTK";
    EXPECT_EQ (place (wanted).brokerErrorMsg, "");
    EXPECT_EQ (all (qntd::queryOrder, qntd::toOrderInfo).back().matchQty, 500);
}

static void setAuction (test::SmallMarket& market, bool isOver, double price, std::int64_t volume)
{
    const std::lock_guard guard (market.lock);
    auto& quote = market.quotes["SH600000"];
    quote.status = isOver ? 7 : 4;
    quote.five.phaseCode = isOver ? 7 : 23;
    quote.dyna.lastPrice = price;
    quote.dyna.lastVolume = volume;
}

TEST_F (Broker, FillsOrdersOfTheClosingAuctionAtItsEnd)
{
    const auto matched = [&]
    {
        std::vector<double> found;
        for (const auto& entry : all (qntd::queryOrder, qntd::toOrderInfo))
            found.push_back (entry.matchQty);
        return found;
    };
    setAuction (market, false, 10, 0);
    for (const double price : { 10.02, 9.98 })
        EXPECT_TRUE (place (order ("1", price, 300)).success);
    EXPECT_EQ (matched(), std::vector<double> ({ 0, 0 }));
    setAuction (market, true, 10.01, 200);
    const auto late = place (order ("1", 10.02, 100));              // it would only be cancelled in the morning
    EXPECT_EQ (late.brokerErrorCode, "300011");
    EXPECT_NE (late.brokerErrorMsg.find ("09:00"), std::string::npos) << late.brokerErrorMsg;
    EXPECT_EQ (matched(), std::vector<double> ({ 200, 0 }));
    EXPECT_DOUBLE_EQ (all (qntd::queryOrder, qntd::toOrderInfo)[0].matchNetPrice, 10.01);
}

// Everybody buys at the upper limit, and nobody at the lower one.
TEST_F (Broker, AtALimitTheClosingAuctionServesOneSide)
{
    for (const auto& [price, bought, sold] : { std::tuple (11.0, 0, 300), { 9.0, 300, 0 } })
    {
        setAuction (market, false, price, 0);
        EXPECT_TRUE (place (order ("1", price, 300)).success);
        EXPECT_TRUE (place (order ("A", price, 300)).success);
        server.match();
        setAuction (market, true, price, 500);
        server.match();
        const auto orders = all (qntd::queryOrder, qntd::toOrderInfo);
        EXPECT_EQ (orders[orders.size() - 2].matchQty, bought) << price;
        EXPECT_EQ (orders.back().matchQty, sold) << price;
    }
}

// The program ran on neither of the two.
TEST_F (Broker, ExRightDaysCostNobodyAnything)
{
    constexpr std::int64_t day = 86400, today = 1704384000;
    auto source = market.asMarket();
    source.exRights = [] (const std::string& code, std::vector<v1::ExRight_t>& events)
    {
        if (code == "SH600000") events = { { today, 3, 0 }, { today + day, 0.5, 0 }, { today + 3 * day, 1, 0.3 }, { today + 9 * day, 2, 0 } };
    };
    mdlink::services::TradeBooks kept { source, "" };
    mdlink::services::TradeServer broker { source, kept, "" };
    kept.set ("80010001", "123456", 500000, { { "SH600000", 1000 }, { "SZ000001", 200 } });
    port = broker.start ("127.0.0.1", 0);
    ASSERT_TRUE (connect());
    for (const int days : { 5, -3, 4 })                                 // the clock was wrong for a while
    {
        market.quotes["SH000001"].dyna.time += days * day;
        EXPECT_DOUBLE_EQ (all (qntd::queryFund, qntd::toFundInfo)[0].cashBalanceAmt, 501500) << days;
        const auto positions = all (qntd::queryPosition, qntd::toPositionInfo);
        EXPECT_EQ (positions[0].posiAvailableQty, 1300) << days;
        EXPECT_DOUBLE_EQ (positions[0].investCostAmt, 8500) << days;
        EXPECT_EQ (positions[1].posiAvailableQty, 200);
    }
}

TEST_F (Broker, AnAccountIsWorthTheSameOnTheMorningOfAnExRightDay)
{
    test::ExRightEve eve;
    mdlink::services::TradeBooks kept { {}, "" };
    mdlink::services::TradeServer broker { {}, kept, "" };
    kept.set ("80010001", "123456", 0, { { "SH600000", 1100 } });
    port = broker.start ("127.0.0.1", 0);
    ASSERT_TRUE (connect());
    const double evening = all (qntd::queryFund, qntd::toFundInfo)[0].grossAssetAmt;
    eve.beginDay();
    const auto funds = all (qntd::queryFund, qntd::toFundInfo)[0];
    EXPECT_GT (funds.cashBalanceAmt, 0);
    EXPECT_NEAR (funds.grossAssetAmt, evening, 1100 * 0.01);            // its price is a whole hundredth
}

// Also when it is opened before the exchange.
TEST_F (Broker, BeginsWithNoOrderOfLaterToday)
{
    market.now -= 5 * 60;
    mdlink::services::TradeBooks first { market.asMarket(), "" };
    mdlink::services::TradeServer demo { market.asMarket(), first, "" };
    port = demo.start ("127.0.0.1", 0);
    ASSERT_TRUE (connect());
    const auto orders = all (qntd::queryOrder, qntd::toOrderInfo);
    ASSERT_EQ (orders.size(), 3u);
    for (const auto& order : orders)
        EXPECT_LE (std::max (order.orderTime, order.withdrawTime), "09:26:05");
    EXPECT_LE (all (qntd::queryMatch, qntd::toMatch).at (0).orderTime, "09:26:05");
}

TEST_F (Broker, KeepsItsBooksOverTheNight)
{
    const auto folder = sys::privateFolder();
    {
        mdlink::services::TradeBooks kept { market.asMarket(), folder };
        mdlink::services::TradeServer night { market.asMarket(), kept, "" };
        kept.set ("80010001", "123456", 500000, { { "SH600000", 1000 } });
        port = night.start ("127.0.0.1", 0);
        ASSERT_TRUE (connect());
        EXPECT_TRUE (place (order ("1", 10.01, 100)).success);
        EXPECT_TRUE (place (order ("1", 9.5, 100)).success);
        EXPECT_EQ (all (qntd::queryPosition, qntd::toPositionInfo)[0].posiAvailableQty, 1000);
    }

    market.quotes["SH000001"].dyna.time += 86400;
    mdlink::services::TradeBooks kept { market.asMarket(), folder };
    mdlink::services::TradeServer morning { market.asMarket(), kept, "" };
    port = morning.start ("127.0.0.1", 0);
    ASSERT_TRUE (connect());
    EXPECT_TRUE (all (qntd::queryOrder, qntd::toOrderInfo).empty());
    EXPECT_EQ (all (qntd::queryPosition, qntd::toPositionInfo)[0].posiAvailableQty, 1100);
    const auto past = qntd::toHisOrderInfo (test::ask ([&] (qntd::Reply reply) { qntd::queryHisOrder ({ user, "20240105", "20240105", "", "", "" }, reply); }).body);
    ASSERT_EQ (past.size(), 2u);
    EXPECT_EQ (past[0].orderStatus, "8");
    EXPECT_EQ (past[1].orderStatus, "6");
    std::filesystem::remove_all (folder);
}

// Orders of earlier days have a file of their own. In older books they stand in the account's.
TEST_F (Broker, KeepsThePastOnceWhateverComesBetween)
{
    const auto folder = sys::privateFolder(), account = folder / "account/80010001.json", past = folder / "account/80010001.past";
    std::unique_ptr<mdlink::services::TradeBooks> kept;
    std::unique_ptr<mdlink::services::TradeServer> broker;
    const auto end = [&] { broker.reset(); kept.reset(); };
    const auto begin = [&]
    {
        kept = std::make_unique<mdlink::services::TradeBooks> (market.asMarket(), folder);
        broker = std::make_unique<mdlink::services::TradeServer> (market.asMarket(), *kept, "");
        port = broker->start ("127.0.0.1", 0);
    };
    const auto countPast = [&]
    {
        EXPECT_TRUE (connect());
        const qntd::HisOrderReq january { user, "20240101", "20240131", "", "", "" };
        const auto orders = qntd::toHisOrderInfo (test::ask ([&] (qntd::Reply reply) { qntd::queryHisOrder (january, reply); }).body).size();
        EXPECT_EQ (qntd::toHisMatchInfo (test::ask ([&] (qntd::Reply reply) { qntd::queryHisMatch (january, reply); }).body).size(), orders) << "each was filled";
        return orders;
    };
    begin();
    kept->set ("80010001", "123456", 500000, {});
    EXPECT_EQ (countPast(), 0u);
    EXPECT_TRUE (place (order ("1", 10.01, 100)).success);
    broker->match();
    EXPECT_EQ (all (qntd::queryMatch, qntd::toMatch).size(), 1u);
    const auto evening = sys::readFile (account).value();

    std::filesystem::remove (past);
    std::filesystem::create_directory (past);
    market.quotes["SH000001"].dyna.time += 86400;
    broker->match();
    EXPECT_FALSE (place (order ("1", 10.01, 100)).success);
    EXPECT_EQ (sys::readFile (account), evening) << "the day before stands nowhere else";
    std::filesystem::remove (past);
    EXPECT_TRUE (place (order ("1", 10.01, 100)).success);
    EXPECT_EQ (countPast(), 1u);

    end();
    sys::replaceFile (account, evening);                                // killed between the two files
    begin();
    EXPECT_EQ (countPast(), 1u);
    EXPECT_TRUE (place (order ("1", 10.01, 100)).success);

    end();
    auto older = sys::readFile (account).value(), orders = sys::readFile (past).value();
    older.insert (older.find ('{') + 1, orders.substr (orders.find ('{') + 1, orders.rfind ('}') - orders.find ('{') - 1) + ",");
    sys::replaceFile (account, older);
    std::filesystem::remove (past);
    begin();
    EXPECT_EQ (countPast(), 1u);
    EXPECT_TRUE (place (order ("1", 10.01, 100)).success);
    end();
    EXPECT_EQ (sys::readFile (account).value().find ("pastOrders"), std::string::npos);
    begin();
    EXPECT_EQ (countPast(), 1u);
    end();
    std::filesystem::remove_all (folder);
}

TEST_F (Broker, TakesNoOrderThatItCannotKeep)
{
    const auto folder = sys::privateFolder();
    mdlink::services::TradeBooks kept { market.asMarket(), folder };
    mdlink::services::TradeServer server { market.asMarket(), kept, "" };
    kept.set ("80010001", "123456", 500000, {});
    port = server.start ("127.0.0.1", 0);
    ASSERT_TRUE (connect());
    {
        const test::FullDisk disk;
        for (int i = 0; i < 2; ++i)
        {
            const auto refused = test::ask ([&] (qntd::Reply reply) { qntd::entrustOrder (order ("1", 9.5, 100), reply); });
            EXPECT_EQ (refused.indicator, qntd::Ok) << "refused in the same words, not unknown";
            EXPECT_FALSE (qntd::toEntrustOrder (refused.body).success);
        }
    }
    EXPECT_TRUE (all (qntd::queryOrder, qntd::toOrderInfo).empty());
    EXPECT_TRUE (place (order ("1", 9.5, 200)).success);
    const auto file = folder / "account/80010001.json";
    const auto text = sys::readFile (file).value_or ("");
    EXPECT_NE (text.find (R"("quantity": "200")"), text.npos);
    EXPECT_EQ (text.find (R"("quantity": "100")"), text.npos);

    {
        const test::FullDisk disk;
        market.add ("SH600000", 9.4);
        server.match();
        for (int i = 0; i < 1000 && ! sys::whyUnsaved(); ++i)
            std::this_thread::sleep_for (std::chrono::milliseconds (5));
        EXPECT_TRUE (sys::whyUnsaved()) << "a fill cannot be refused: the user hears that it is not kept yet";
    }
    EXPECT_TRUE (place (order ("1", 9.0, 300)).success);
    EXPECT_FALSE (sys::whyUnsaved());
    EXPECT_NE (sys::readFile (file).value_or ("").find (R"("quantity": "100")"), text.npos) << "the fill";
    std::filesystem::remove_all (folder);
}

// Idle connections, of this user or another one, leave the terminal its files.
TEST_F (Broker, ServesItsOwnUserWithinBounds)
{
    const auto countServed = [this]
    {
        std::vector<int> links;
        int served = 0;
        for (int i = 0; i < 200; ++i)
        {
            links.push_back (::socket (AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
            sockaddr_in address {};
            address.sin_family = AF_INET;
            address.sin_addr.s_addr = htonl (INADDR_LOOPBACK);
            address.sin_port = htons (std::uint16_t (port));
            if (::connect (links.back(), reinterpret_cast<sockaddr*> (&address), sizeof address) != 0) continue;
            const auto ask = test::fromHex ("02010100 00000002 0A00");
            (void) ! ::send (links.back(), ask.data(), ask.size(), MSG_NOSIGNAL);
            char byte;
            served += ::recv (links.back(), &byte, 1, 0) == 1;
        }
        for (const int link : links) ::close (link);
        return served;
    };
    const int served = countServed();
    EXPECT_GT (served, 20);
    EXPECT_LT (served, 100);
    if (::getuid() != 0) GTEST_SKIP() << "only root can be another user";

    const auto child = ::fork();
    if (child == 0) ::_exit (::setuid (65534) == 0 ? countServed() : 255);
    int status = 0;
    ::waitpid (child, &status, 0);
    EXPECT_EQ (WEXITSTATUS (status), 0);
    EXPECT_EQ (all (qntd::queryPosition, qntd::toPositionInfo).size(), 2u);
}
