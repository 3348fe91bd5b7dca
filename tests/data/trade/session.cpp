#include <fstream>

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/account/SiteData.h"
#include "data/trade/CTradeData.h"
#include "data/trade/TradePassword.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "mdlink/broker/Schema.h"
#include "mdlink/instruments.h"
#include "mdlink/trade_server.h"
#include "settings/AppConfig.h"
#include "sys/Clock.h"
#include "sys/Files.h"
#include "sys/Notice.h"
#include "sys/Writer.h"

using namespace mdlink::services;
using namespace std::chrono_literals;

namespace {

constexpr std::uint32_t loginId = 0x03010100, orderId = 0x01010100, positionId = 0x02020100, accountId = 0x02030100, historyId = 0x02090100,
                        matchesId = 0x02040100, transferId = 0x01030100, transferLogId = 0x02080100;

struct SitesEndLast             // the session asks them
{
    ~SitesEndLast()
    {
        SiteData::releaseInstance();
        CUserMgr::releaseInstance();
        AppConfig::releaseInstance();
    }
};

// Else the session would leave the test's broker for the built-in one as soon as that one's sites are known.
struct NoOtherBroker
{
    NoOtherBroker()     { setOptions ({ .market = {}, .tradePort = -2, .tradePasswordKey = {} }); }
};

struct Session : testing::Test
{
    NoOtherBroker alone;
    SitesEndLast sites;
    test::BuiltInMarket market;
    TradeBooks books { {}, "" };
    TradeServer server { {}, books, "" };
    std::unique_ptr<CTradeData> session = std::make_unique<CTradeData>();
    int port = 0;
    bool isConnected = false;                                           // told with every new connection

    void SetUp() override
    {
        qntd::setTimes ({ 5s, 10ms, 50ms, 600ms });
        books.set ("80010001", "123456", 500000, { { "SH600000", 1000 }, { "SZ000001", 2000 } });
        books.set ("80010003", "333333", 700, {});
        port = server.start ("127.0.0.1", 0);
        start();
    }

    void start()
    {
        session->makeStationText = [] (bool) { return std::string ("PC;test"); };
        session->fillTime = 100000;
        isConnected = false;
        session->start ([&] (bool connected) { isConnected = connected; });
        session->connectServer ("127.0.0.1", port);
        ASSERT_TRUE (test::waitFor ([&] { return isConnected; }));
    }

    void TearDown() override
    {
        sys::removeLater (sys::userFolder ({}) / "tradeDay");           // of unknown outcomes: the next test has the same day
        if (session == nullptr) return;
        session->onStateChanged = CallbackList<>();                     // a test's functions count in variables that have gone with it
        bool isOut = false;
        session->logout ([&] (bool, std::string) { isOut = true; });
        test::waitFor ([&] { return isOut; });
    }

    std::pair<bool, std::string> login (const char* account, const char* password)
    {
        struct Answer { bool isThere = false; std::pair<bool, std::string> result; };
        const auto answer = std::make_shared<Answer>();                 // called again after a cut line
        session->login (account, password, [answer] (bool success, std::string code, std::string) { *answer = { true, { success, code } }; });
        EXPECT_TRUE (test::waitFor ([&] { return answer->isThere; }));
        return answer->result;
    }

    void signIn()
    {
        ASSERT_TRUE (login ("80010001", "123456").first);
        session->startRefresh();
        ASSERT_TRUE (test::waitFor ([&] { return session->getPositionRows().size() == 2 && session->getFundRecord().cashBalanceAmt > 0; }));
    }

    qntd::EntrustOrderInfo order (double price, double quantity) const
    {
        const auto& account = session->findShareholderAccount ("SH600000");
        return { session->getOperatorInfo(), "RKZ", "", account.exchCode, "600000", account.secuAcctCode, "1", "S1", "1", "1", "0", "", price, quantity };
    }

    int countSeen (std::uint32_t id) const
    {
        const auto seen = server.seen();
        return int (std::count_if (seen.begin(), seen.end(), [id] (const Seen& request) { return request.id == id; }));
    }

    bool isLineUp()
    {
        bool isAnswered = false, isThere = false;
        session->queryBankAcct ([&] (bool success, const std::string&, auto&) { isAnswered = true; isThere = success; });
        return test::waitFor ([&] { return isAnswered; }) && isThere;
    }

    double lowestPrice() const  { return mdlink::market::quote ("SH600000").dyna.limitDownPrice; }

    // The next answer to this request holds these rows instead.
    void answerNext (std::uint32_t id, const std::vector<broker::Values>& rows, const std::string& errorCode = "0")
    {
        const auto& message = *broker::findMessage (id);
        server.fault ({ .kind = Fault::brokenBody, .id = id, .text = broker::encodeAnswer (message, { errorCode, "", {}, rows }, "") });
    }
};

}

// As the program is first started: the built-in service names the site, its demonstration account signs in.
TEST (SessionWithTheBuiltInBroker, FindsItsSiteAndAFullAccount)
{
    const SitesEndLast sites;
    test::BuiltInMarket market;
    setOptions ({ .market = {}, .tradePort = -1, .tradePasswordKey = {} });
    qntd::setTimes ({ 5s, 10ms, 50ms, 600ms });
    CTradeData session;
    session.makeStationText = [] (bool) { return std::string ("PC"); };
    bool isConnected = false, isIn = false;
    session.start ([&] (bool connected) { isConnected = connected; });
    ASSERT_TRUE (test::waitFor ([&] { return isConnected; }));
    session.login ("80010001", "123456", [&] (bool success, std::string, std::string) { isIn = success; });
    ASSERT_TRUE (test::waitFor ([&] { return isIn; }));
    session.startRefresh();
    EXPECT_TRUE (test::waitFor ([&] { return session.getPositionRows().size() == 4 && session.getCancellableOrders().size() == 1; }));

    std::size_t rows = 0;
    session.queryHisOrder ({ session.getOperatorInfo(), "20230101", "20240104", "", "", "" },
                           [&] (bool, const std::string&, const std::vector<HisOrderInfo>& list) { rows = list.size(); });
    EXPECT_TRUE (test::waitFor ([&] { return rows == 35; }));
    bool isOut = false;
    session.logout ([&] (bool, std::string) { isOut = true; });
    EXPECT_TRUE (test::waitFor ([&] { return isOut; }));
}

TEST_F (Session, TradesAndKeepsWhatTheAccountHolds)
{
    signIn();
    EXPECT_EQ (session->getOperatorInfo().operateStationText, "PC;test");
    EXPECT_EQ (session->getCurrentAccount().secuAcctCode, "A800100010");
    EXPECT_EQ (session->getSellableQty ("SZ000001"), 2000);
    EXPECT_EQ (session->findShareholderAccount ("SZ000001").exchCode, "SZSE");

    // Two at once: each hears of its own.
    const double free = session->getFundRecord().cashAvailableAmt;
    std::map<int, std::string> numbers;
    for (const int quantity : { 100, 200 })
        session->entrustOrder (order (lowestPrice(), quantity), [&, quantity] (bool success, const std::string&, const EntrustOrderResp& answer)
        {
            EXPECT_TRUE (success);
            numbers[quantity] = answer.orderNO;
        });
    ASSERT_TRUE (test::waitFor ([&] { return session->getCancellableOrders().size() == 2; }));
    for (const auto& entry : session->getTodayOrders()) EXPECT_EQ (entry.orderNO, numbers[int (entry.orderQty)]);

    const auto bound = [&] { return std::llround ((free - session->getFundRecord().cashAvailableAmt) / lowestPrice()); };
    EXPECT_TRUE (test::waitFor ([&] { return bound() == 300; }));

    // The list that is under way when an order is cancelled does not know it yet.
    const int seen = countSeen (matchesId);
    server.fault ({ .kind = Fault::late, .id = matchesId, .value = 300 });
    session->refreshAll();
    ASSERT_TRUE (server.waitFor (matchesId, seen + 1, 5000));
    int changes = 0;
    session->setChangeCallbacks ([&] { ++changes; }, {});
    session->cancelOrder (numbers[100], "SSE", [&] (bool success, const std::string&, auto&) { EXPECT_TRUE (success); numbers.erase (100); });
    ASSERT_TRUE (test::waitFor ([&] { return ! numbers.contains (100); }));
    ASSERT_EQ (session->getCancellableOrders().size(), 1u);
    EXPECT_EQ (session->getCancellableOrders()[0].orderNO, numbers[200]);
    EXPECT_TRUE (test::waitFor ([&] { return changes == 1 && bound() == 200; })) << "the money is free again";
}

// An exchange fills and cancels, and a bank pays, a moment after the answer: the account is asked for again.
TEST_F (Session, SeesSoonWhatComesOfACommandRightAfterItsAnswer)
{
    signIn();
    std::string number;
    bool isDone = false;
    const auto done = [&] (bool success, const std::string&, const auto&) { isDone = success; };
    const std::function<void()> commands[] {
        [&] { session->entrustOrder (order (lowestPrice(), 100), [&] (bool success, auto&, const EntrustOrderResp& answer) { isDone = success; number = answer.orderNO; }); },
        [&] { session->cancelOrder (number, "SSE", done); },
        [&] { session->bankTransfer ({ session->getOperatorInfo(), "1001", "1", encryptTradePassword ("888888"), 100 }, done); } };
    session->fillTime = 200;
    for (const auto& send : commands)
    {
        isDone = false;
        send();
        ASSERT_TRUE (test::waitFor ([&] { return isDone; }) && isLineUp());        // and with it the lists, as they were then
        const int asked = countSeen (positionId);
        EXPECT_TRUE (test::waitFor ([&] { return countSeen (positionId) > asked; })) << &send - commands;
        ASSERT_TRUE (isLineUp());
    }
}

// Whoever looks whether an order is there must not take an old list for the answer.
TEST_F (Session, TellsWhichListsMayHaveChanged)
{
    const CTradeData::Lists orders { qntd::Order }, all { qntd::Fund, qntd::Position, qntd::Order, qntd::Match };
    session->patience = 100;
    signIn();
    ASSERT_TRUE (test::waitFor ([&] { return server.waitFor (0x02050100, 1, 0) && ! session->outdatedSince (all); }));
    int told = 0;
    session->onStateChanged.add ([&] { ++told; });

    server.fault ({ .kind = Fault::refuse, .id = 0x02050100, .code = "5", .text = "busy" });
    session->refreshAll();
    EXPECT_TRUE (test::waitFor ([&] { return session->outdatedSince (orders).has_value(); }));
    EXPECT_EQ (session->outdatedSince (orders), sys::now()) << "the clock of this market stands still";
    EXPECT_FALSE (session->outdatedSince ({ qntd::Position }));
    session->refreshAll();
    EXPECT_TRUE (test::waitFor ([&] { return ! session->outdatedSince (orders); }));
    EXPECT_EQ (told, 2);

    server.fault ({ .kind = Fault::late, .id = 0x02050100, .value = 400 });
    session->refreshAll();
    EXPECT_TRUE (test::waitFor ([&] { return session->outdatedSince (orders).has_value(); }, 300)) << "no answer yet";
    EXPECT_TRUE (test::waitFor ([&] { return ! session->outdatedSince (all); }));

    // An order of which nobody knows: until they have been asked for again.
    server.fault ({ .kind = Fault::dropAfter, .id = orderId });
    bool isDoubted = false;
    session->entrustOrder (order (lowestPrice(), 100), [&] (bool, const std::string&, const EntrustOrderResp& answer)
    {
        isDoubted = answer.unknown && session->outdatedSince (orders) && session->getTodayOrders().empty();
    });
    EXPECT_TRUE (test::waitFor ([&] { return isDoubted; }));
    EXPECT_TRUE (test::waitFor ([&] { return ! session->outdatedSince (all); }));
    EXPECT_EQ (session->getTodayOrders().size(), 1u);
}

TEST_F (Session, ShowsNothingOfALockedAccount)
{
    signIn();
    bool isForgotten = false;
    const int listener = CUserMgr::getInstance()->onPasswordsForgotten.add ([&] { isForgotten = true; });
    session->setLocked (true);
    CUserMgr::getInstance()->onPasswordsForgotten.remove (listener);
    EXPECT_TRUE (isForgotten) << "the login window would open the lock";
    EXPECT_TRUE (session->getPositionRows().empty());
    EXPECT_LT (session->getFundRecord().grossAssetAmt, 0);
    const int asked = countSeen (positionId);
    session->setLocked (false);
    EXPECT_EQ (session->getPositionRows().size(), 2u);
    EXPECT_TRUE (server.waitFor (positionId, asked + 1, 5000)) << "it may be yesterday's";

    const int last = countSeen (positionId);
    session->logout ({});
    session->startRefresh();                                            // the program goes on with a visitor
    EXPECT_TRUE (login ("80010003", "333333").first);
    EXPECT_EQ (countSeen (positionId), last);
}

TEST_F (Session, SaysWhatBecameOfAnOrder)
{
    signIn();
    const std::string unknown = "委托结果未知，请先查看当日委托，确认后再操作！";
    const struct { const char* name; Fault fault; bool success, isUnknown; std::string message; } cases[] {
        { "accepted", { .kind = Fault::pieces, .id = orderId, .value = 7 }, true, false, "" },
        { "refused", { .kind = Fault::refuse, .id = orderId, .code = "7", .text = "no\nmoney\n" }, false, false, "no money" },
        { "refused by the broker", { .kind = Fault::brokerRefuse, .id = orderId, .code = "9", .text = "never" }, false, false, "never" },
        { "accepted with zeros", { .kind = Fault::brokerRefuse, .id = orderId, .code = "0000" }, true, false, "" },
        { "unreadable", { .kind = Fault::brokenBody, .id = orderId, .text = std::string ("\x0a\x7f", 2) }, false, true, unknown },
        { "refused, but he has it", { .kind = Fault::brokenBody, .id = orderId, .text = broker::encodeAnswer (*broker::findMessage (orderId),
              { "0", "", { { "orderNO", "5" }, { "brokerErrorCode", "12" }, { "brokerErrorMsg", "later" } }, {} }, "") }, false, true, unknown + "（later）" },
        { "unanswered", { .kind = Fault::dropAfter, .id = orderId }, false, true, unknown },
    };
    for (const auto& [name, fault, success, isUnknown, message] : cases)
    {
        SCOPED_TRACE (name);
        while (! isLineUp()) {}                                         // the order before may have cost it
        server.fault (fault);
        const auto listsAsked = [&] { return std::ranges::count (server.seen(), 0x02050100u, [] (const auto& one) { return one.id; }); };
        const auto before = listsAsked();
        bool isAnswered = false;
        session->entrustOrder (order (lowestPrice(), 100), [&, success = success, isUnknown = isUnknown, &message = message]
                                                           (bool ok, const std::string& text, const EntrustOrderResp& answer)
        {
            EXPECT_EQ (ok, success);
            EXPECT_EQ (text, message);
            EXPECT_EQ (answer.unknown, isUnknown);
            isAnswered = true;
        });
        EXPECT_TRUE (test::waitFor ([&] { return isAnswered && listsAsked() > before; }));
    }

    // The line was cut: signed in again by itself, and the order that nobody knew of shows.
    EXPECT_TRUE (test::waitFor ([&] { return session->getTodayOrders().size() == 4 && session->getMissingOrders().empty(); }));

    // Lost on its way, or taken later than the list was made: the list alone would lead him to order again.
    while (! isLineUp()) {}
    server.fault ({ .kind = Fault::dropBefore, .id = orderId });
    auto lost = order (lowestPrice(), 100);
    lost.orderReffCode = "lost";
    session->entrustOrder (lost, {});
    EXPECT_TRUE (test::waitFor ([&] { return session->getMissingOrders().size() == 1 && ! session->outdatedSince ({ qntd::Order }); }));
    session->setLocked (true);
    EXPECT_TRUE (session->getMissingOrders().empty());

    while (! isLineUp()) {}
    server.fault ({ .kind = Fault::dropAfter, .id = 0x01020100 });
    std::string told;
    session->cancelOrder ("1", "SSE", [&] (bool, const std::string& text, auto&) { told = text; });
    EXPECT_TRUE (test::waitFor ([&] { return ! told.empty(); }));
    EXPECT_EQ (told, "撤单结果未知，原委托仍可能成交，请先查看当日委托。");
}

// He comes back to what he left: the order may still be taken. Nobody else sees it, and the next day it is over.
TEST_F (Session, MissesAnOrderUntilTheDayEnds)
{
    signIn();
    server.fault ({ .kind = Fault::dropBefore, .id = orderId });
    auto lost = order (lowestPrice(), 100);
    session->entrustOrder (lost, {});
    ASSERT_TRUE (test::waitFor ([&] { return session->getMissingOrders().size() == 1; }));
    EXPECT_TRUE (session->getMissingOrders()[0].operatorInfo.operatorPassword.empty());
    while (! isLineUp()) {}
    for (const bool isBack : { false, true })
    {
        bool isOut = false;
        session->logout ([&] (bool, std::string) { isOut = true; });
        ASSERT_TRUE (test::waitFor ([&] { return isOut; }));
        EXPECT_TRUE (session->getMissingOrders().empty());
        ASSERT_TRUE (isBack ? login ("80010001", "123456").first : login ("80010003", "333333").first);
        session->refreshAll();
        ASSERT_TRUE (isLineUp());
        EXPECT_EQ (session->getMissingOrders().size(), isBack ? 1u : 0u);
    }
    server.fault ({ .kind = Fault::silence, .id = orderId });
    const int sent = countSeen (orderId);
    session->entrustOrder (lost, {});
    ASSERT_TRUE (test::waitFor ([&] { return countSeen (orderId) > sent; }));
    server.fault ({ .kind = Fault::refuse, .id = 0x02050100, .times = -1, .code = "5", .text = "busy" });
    session.reset();                                                    // who thinks that the program hangs starts it anew
    qntd::logout (lost.operatorInfo, {});                               // a new program has no login yet
    session = std::make_unique<CTradeData>();
    start();
    ASSERT_TRUE (login ("80010001", "123456").first);
    EXPECT_EQ (session->getMissingOrders().size(), 2u);
    for (const auto today = sys::now(); const bool isOver : { true, false })
    {
        sys::useClock ([=] { return today + 86400 * isOver; });
        EXPECT_EQ (session->getMissingOrders().size(), isOver ? 0u : 2u) << "whoever looks ends no day";
    }
    sys::useClock ({});
}

// What a disk or a crash left of the day's file must not keep anybody from trading, and is not written over unread.
TEST_F (Session, GoesOnWithoutTheRecordsOfTheDay)
{
    const auto file = sys::userFolder ({}) / "tradeDay";
    const std::string damaged = "damaged";
    std::string told;
    sys::onTellUser ([&told] (const std::string& text) { told = text; });
    for (const bool isReadable : { true, false })
    {
        SCOPED_TRACE (isReadable);
        ASSERT_TRUE (sys::finishWriting());
        sys::fs::remove (file);
        if (isReadable) std::ofstream (file) << damaged;
        else            sys::fs::create_symlink (file.filename(), file);        // leads to itself
        session.reset();
        qntd::logout ({}, {});
        session = std::make_unique<CTradeData>();
        start();
        signIn();
        EXPECT_TRUE (session->getMissingOrders().empty());
        EXPECT_NE (std::exchange (told, {}).find ("委托"), told.npos);
        server.fault ({ .kind = Fault::dropBefore, .id = orderId });
        session->entrustOrder (order (lowestPrice(), 100), {});
        EXPECT_TRUE (test::waitFor ([&] { return session->getMissingOrders().size() == 1; }));
        ASSERT_TRUE (sys::finishWriting());
        EXPECT_EQ (sys::fs::is_symlink (file), ! isReadable);
        while (! isLineUp()) {}
    }
    sys::onTellUser ({});
    sys::fs::remove (file);
}

// The line is there, and the broker refuses whatever is asked. A list that he refuses for another reason ends nothing.
TEST_F (Session, EndsWhenTheBrokerAsksForANewLogin)
{
    signIn();
    std::vector<std::string> told;
    session->onSignedOut.add ([&] (const std::string& reason) { told.push_back (reason); });
    for (const std::string reason : { "系统繁忙，请稍后再试", "会话已失效，请重新登录" })
    {
        EXPECT_EQ (told.size(), 0u);
        server.fault ({ .kind = Fault::refuse, .id = positionId, .code = "120", .text = reason });
        const int asked = countSeen (positionId);
        session->refreshAll();
        ASSERT_TRUE (server.waitFor (positionId, asked + 1, 5000));
        test::runLoop (100);
    }
    ASSERT_TRUE (test::waitFor ([&] { return ! told.empty(); }));
    EXPECT_EQ (told, std::vector<std::string> { "会话已失效，请重新登录" });
    EXPECT_TRUE (session->getOperatorInfo().operatorCode.empty());
    const int logins = countSeen (loginId);
    ASSERT_TRUE (test::waitFor ([] { return qntd::isConnected(); }));
    EXPECT_TRUE (login ("80010001", "123456").first);
    EXPECT_EQ (countSeen (loginId), logins + 1) << "none by itself";
}

// Not every broker repeats the reference in his list: another order over as many shares is not the one that is missed, nor is the entry of a cancel.
TEST_F (Session, MissesAnOrderThoughAnotherIsLikeIt)
{
    signIn();
    std::vector<broker::Values> rows;
    const auto lists = [&] (const char* side, const char* type, double price)      // one more
    {
        rows.push_back ({ { "orderNO", std::to_string (rows.size() + 1) }, { "exchCode", "SSE" }, { "secuCode", "600000" }, { "secuAcctCode", "A800100010" }, { "orderQty", 100.0 },
                          { "openCloseFlagCode", side }, { "orderType", type }, { "orderNetPrice", price } });
        server.clearFaults();
        server.fault ({ .kind = Fault::brokenBody, .id = 0x02050100, .times = -1, .text = broker::encodeAnswer (*broker::findMessage (0x02050100), { "0", "", {}, rows }, "") });
        session->queryOrder (false);
        return test::waitFor ([&] { return session->getTodayOrders().size() == rows.size(); });
    };
    ASSERT_TRUE (lists ("1", "1", lowestPrice()));
    server.fault ({ .kind = Fault::dropBefore, .id = orderId });
    session->entrustOrder (order (lowestPrice(), 100), {});
    ASSERT_TRUE (test::waitFor ([&] { return ! session->getMissingOrders().empty(); }));
    while (! isLineUp()) {}
    EXPECT_EQ (session->getMissingOrders().size(), 1u);
    const struct { const char* side; const char* type; double price; std::size_t missing; } others[] {
        { "A", "1", lowestPrice(), 1 }, { "1", "2", lowestPrice(), 1 }, { "1", "1", lowestPrice() + 0.01, 1 }, { "1", "1", lowestPrice(), 0 } };
    for (const auto& [side, type, price, missing] : others)
    {
        ASSERT_TRUE (lists (side, type, price));
        EXPECT_EQ (session->getMissingOrders().size(), missing) << rows.size();
    }
}

// An equal transfer before it, or another one after it, is not the one that is missed. At first no log is known.
TEST_F (Session, MissesATransferUntilTheLogShowsIt)
{
    signIn();
    const qntd::BankTransferReq transfer { session->getOperatorInfo(), "1001", "1", encryptTradePassword ("888888"), 100 };
    const struct { const char* bank; const char* name; double amount; bool isIt; } rows[] {
        { "1002", "银行转证券", 100, false }, { "1001", "证券转银行", 100, false }, { "1001", "银行转证券", 100.01, false }, { "1001", "银行转证券", 100, true } };
    int number = 900;
    std::set<std::string> seen;                                     // a later log may already have taken its place
    const int listener = session->onFundChanged.add ([&] { if (const auto& log = session->getTransferLog(); log && ! log->empty()) seen.insert (log->front().orderNo); });
    for (const std::size_t accepted : { 1, 2 })
    {
        bool isDone = false;
        session->bankTransfer (transfer, [&] (bool success, const std::string&, auto&) { isDone = success; });
        ASSERT_TRUE (test::waitFor ([&] { return isDone; }));
        sys::useClock ([later = sys::now() + 60] { return later; });
        server.fault ({ .kind = Fault::dropBefore, .id = transferId });
        session->bankTransfer (transfer, {});
        ASSERT_TRUE (test::waitFor ([&] { return session->getMissingTransfers().size() == 1; }));
        ASSERT_TRUE (test::waitFor ([&] { return session->getTransferLog() && session->getTransferLog()->size() == accepted; })) << "asked for by itself";
        for (const auto& [bank, name, amount, isIt] : rows)
        {
            EXPECT_EQ (session->getMissingTransfers().size(), 1u);
            const auto next = std::to_string (++number);
            answerNext (transferLogId, { { { "orderNo", next }, { "bankNo", bank }, { "transName", name }, { "occurAmt", amount } } });
            session->refreshAll();
            ASSERT_TRUE (test::waitFor ([&] { return seen.contains (next); }));
            EXPECT_EQ (session->getMissingTransfers().empty(), isIt) << next;
        }
    }
    session->onFundChanged.remove (listener);
    server.fault ({ .kind = Fault::dropBefore, .id = transferId });
    session->bankTransfer (transfer, {});
    ASSERT_TRUE (test::waitFor ([&] { return ! session->getMissingTransfers().empty(); }));
    session->logout ({});
    EXPECT_TRUE (test::waitFor ([&] { return session->getMissingTransfers().empty(); })) << "the next user reads nothing of it";
}

// The first log of the day may already show it: whatever is not older than the transfer.
TEST_F (Session, FindsAMissedTransferInTheFirstLog)
{
    signIn();
    server.fault ({ .kind = Fault::refuse, .id = transferLogId, .times = 1, .code = "5", .text = "busy" });
    server.fault ({ .kind = Fault::dropAfter, .id = transferId });
    session->bankTransfer ({ session->getOperatorInfo(), "1001", "1", encryptTradePassword ("888888"), 100 }, {});
    ASSERT_TRUE (test::waitFor ([&] { return ! session->getMissingTransfers().empty(); }));
    while (! isLineUp()) {}
    session->refreshAll();
    EXPECT_TRUE (test::waitFor ([&] { return session->getTransferLog() && session->getMissingTransfers().empty(); }));
}

// The page that asked again while there was no line does not make the answer to the first question an old one.
TEST_F (Session, TakesALogAsFreshThoughALaterQuestionWasRefused)
{
    signIn();
    ASSERT_TRUE (isLineUp());
    const int asked = countSeen (transferLogId);
    server.fault ({ .kind = Fault::silence, .id = transferLogId });
    std::vector<bool> told;
    const auto ask = [&] { session->queryBankTransLog ([&] (bool success, const std::string&, auto&) { told.push_back (success); }); };
    ask();
    ASSERT_TRUE (server.waitFor (transferLogId, asked + 1, 5000));
    qntd::disconnect();
    ask();
    ASSERT_TRUE (test::waitFor ([&] { return told.size() == 1; }));
    EXPECT_TRUE (session->outdatedSince ({ qntd::BankTransLog }));
    session->connectServer ("127.0.0.1", port);
    ASSERT_TRUE (test::waitFor ([&] { return told.size() == 2; }));
    EXPECT_EQ (told, (std::vector<bool> { false, true }));
    EXPECT_FALSE (session->outdatedSince ({ qntd::BankTransLog }));
}

TEST_F (Session, ShowsThePastThoughTheShareholderAccountsFailed)
{
    books.addPast ("80010001", 45);
    server.fault ({ .kind = Fault::refuse, .id = accountId, .times = -1, .code = "5", .text = "busy" });
    ASSERT_TRUE (login ("80010001", "123456").first);
    std::size_t rows = 0;
    session->queryHisOrder ({ session->getOperatorInfo(), "20230101", "20240104", "", "", "" },
                            [&] (bool, const std::string&, const std::vector<HisOrderInfo>& list) { rows = list.size(); });
    EXPECT_TRUE (test::waitFor ([&] { return rows == 45; })) << rows;
}

// Every page looks again at each change: a thousand cancels would hold up the window.
TEST_F (Session, TellsOfManyCancelsOnce)
{
    signIn();
    ASSERT_TRUE (isLineUp());
    int changes = 0, answers = 0;
    session->onStateChanged.add ([&] { ++changes; });
    for (int number = 1; number <= 50; ++number)
        session->cancelOrder (std::to_string (number), "SSE", [&] (bool, const std::string&, auto&) { ++answers; });
    ASSERT_TRUE (test::waitFor ([&] { return answers == 50; }));
    EXPECT_EQ (changes, 2);
}

// He has answered the first one when the second comes, and refuses that: the user would take the order for open.
TEST_F (Session, AsksForACancelOnceWhileItIsUnderWay)
{
    signIn();
    std::string number;
    session->entrustOrder (order (lowestPrice(), 100), [&] (bool, const std::string&, const EntrustOrderResp& answer) { number = answer.orderNO; });
    ASSERT_TRUE (test::waitFor ([&] { return ! number.empty(); }));
    server.fault ({ .kind = Fault::late, .id = 0x01020100, .value = 200 });
    std::vector<bool> told;
    const auto cancel = [&] { session->cancelOrder (number, "SSE", [&] (bool success, const std::string&, auto&) { told.push_back (success); }); };
    cancel();
    cancel();
    ASSERT_TRUE (test::waitFor ([&] { return ! told.empty(); }) && isLineUp());
    EXPECT_EQ (told, std::vector<bool> { true });
    cancel();
    EXPECT_TRUE (test::waitFor ([&] { return told.size() == 2; }));
}

// Each exchange has its own numbers; the list that would show it anew may fail.
TEST_F (Session, ACancelledOrderLeavesTheListAndNoOther)
{
    signIn();
    constexpr std::uint32_t cancelId = 0x01020100, ordersId = 0x02050100;
    std::vector<broker::Values> rows;
    for (const auto& [exchange, code, account] : { std::tuple ("SSE", "600000", "A800100010"), { "SZSE", "000001", "0800100010" } })
        rows.push_back ({ { "orderNO", "5001" }, { "exchCode", exchange }, { "secuCode", code }, { "secuAcctCode", account }, { "orderStatusCode", "2" } });
    answerNext (ordersId, rows);
    session->queryOrder (false);
    ASSERT_TRUE (test::waitFor ([&] { return session->getCancellableOrders().size() == 2; }));
    server.fault ({ .kind = Fault::refuse, .id = ordersId, .times = -1, .code = "5", .text = "busy" });
    server.fault ({ .kind = Fault::brokenBody, .id = cancelId, .text = broker::encodeAnswer (*broker::findMessage (cancelId), { "0", "", { { "orderNo", "5002" }, { "origOrderNo", "5001" }, { "brokerErrorCode", "0" } }, {} }, "") });
    bool isCancelled = false;
    session->cancelOrder ("5001", "SZSE", [&] (bool success, const std::string&, auto&) { isCancelled = success; });
    ASSERT_TRUE (test::waitFor ([&] { return isCancelled; }));
    ASSERT_EQ (session->getCancellableOrders().size(), 1u);
    EXPECT_EQ (session->getCancellableOrders()[0].exchCode, "SSE");
}

// The broker takes his time with the logout; what shows the account may still be open.
TEST_F (Session, SendsNoOrderOfWhoHasSignedOut)
{
    signIn();
    server.fault ({ .kind = Fault::late, .id = 0x03020100, .value = 200 });
    bool isOut = false, isTold = false;
    session->logout ([&] (bool, std::string) { isOut = true; });
    session->entrustOrder (order (lowestPrice(), 100), [&] (bool success, const std::string&, const EntrustOrderResp& answer) { isTold = ! success && ! answer.unknown; });
    EXPECT_TRUE (test::waitFor ([&] { return isOut && isTold; }));
    EXPECT_EQ (countSeen (orderId), 0);
}

TEST_F (Session, KeepsItsAccountWhenAnotherLoginIsRefused)
{
    signIn();
    session->setLocked (true);
    EXPECT_FALSE (login ("80010001", "x").first);
    EXPECT_EQ (session->getOperatorInfo().operatorPassword, encryptTradePassword ("123456"));
    session->startRefresh();
    EXPECT_TRUE (session->isLocked());

    EXPECT_TRUE (login ("80010003", "333333").first);
    EXPECT_FALSE (session->isLocked());
    EXPECT_TRUE (session->getPositionRows().empty());                   // nothing of the account before
    EXPECT_TRUE (session->findShareholderAccount ("SH600000").secuAcctCode.empty());

    // Whoever shows the account hears that it has gone.
    session->querySecuAccount();
    ASSERT_TRUE (test::waitFor ([&] { return ! session->getCurrentAccount().secuAcctCode.empty(); }));
    std::string shown = "the account before";
    const int title = session->onAccountsChanged.add ([&] { shown = session->getCurrentAccount().secuAcctCode; });
    bool isOut = false;
    session->logout ([&] (bool success, std::string) { isOut = success; });
    EXPECT_TRUE (test::waitFor ([&] { return isOut; }));
    session->onAccountsChanged.remove (title);
    EXPECT_EQ (shown, "");
    EXPECT_TRUE (session->getOperatorInfo().operatorCode.empty());
    EXPECT_EQ (session->getOperatorInfo().operateWayTypeCode, "PC");
    session->setLocked (true);
    EXPECT_FALSE (session->isLocked());                                 // no password would open it
}

// The password was changed elsewhere while the line was cut.
TEST_F (Session, EndsWhenTheBrokerNoLongerLetsItIn)
{
    signIn();
    std::vector<std::string> told;
    session->onSignedOut.add ([&] (const std::string& reason) { told.push_back (reason); });
    session->refreshPeriod = 10;
    session->startRefresh();
    books.setPassword ("80010001", "654321");
    server.dropAll();
    ASSERT_TRUE (test::waitFor ([&] { return ! told.empty(); }));
    EXPECT_TRUE (session->getOperatorInfo().operatorCode.empty());
    EXPECT_TRUE (session->getPositionRows().empty());

    const auto before = server.seen();
    const auto logins = countSeen (loginId);
    session->refreshAll();                                              // asked just before the news came
    server.dropAll();
    ASSERT_TRUE (server.waitFor (0x04040100, int (std::count_if (before.begin(), before.end(), [] (auto& r) { return r.id == 0x04040100; })) + 3, 5000));
    EXPECT_EQ (countSeen (loginId), logins);
    const auto after = server.seen();
    EXPECT_TRUE (std::all_of (after.begin() + std::ptrdiff_t (before.size()), after.end(), [] (auto& r) { return r.id == 0x04040100; }));
    EXPECT_EQ (told.size(), 1u);
}

// Whatever is not plainly "signed in" ends the session, and nothing that waited or is asked later goes out for the account.
TEST_F (Session, EndsWithTheBrokersReasonAndAsksNothingMore)
{
    const std::string changed = "密码已修改", problem = "登录接口异常";
    const struct { const char* name; Fault fault; std::string reason; } cases[] {
        { "with a code", { .kind = Fault::refuse, .id = loginId, .code = "-61", .text = changed }, changed },
        { "without a code", { .kind = Fault::refuse, .id = loginId, .code = "", .text = changed }, changed },
        { "without a word", { .kind = Fault::refuse, .id = loginId, .code = "", .text = "" }, problem },
        { "unreadable", { .kind = Fault::brokenBody, .id = loginId, .text = std::string ("\x0a\x7f", 2) }, problem },
        { "empty", { .kind = Fault::brokenBody, .id = loginId, .text = "" }, problem },
    };
    std::vector<std::string> told;
    session->onSignedOut.add ([&] (const std::string& reason) { told.push_back (reason); });
    for (const auto& [name, fault, reason] : cases)
    {
        SCOPED_TRACE (name);
        ASSERT_TRUE (test::waitFor ([] { return qntd::isConnected(); }));
        std::string refusal;
        server.fault (fault);
        session->login ("80010001", "123456", [&] (bool, std::string, std::string message) { refusal = message; });
        EXPECT_TRUE (test::waitFor ([&, &reason = reason] { return refusal == reason; })) << refusal;

        signIn();
        const auto lateOrder = order (lowestPrice(), 100);
        told.clear();
        server.fault (fault);
        server.fault ({ .kind = Fault::dropBefore, .id = positionId });
        session->refreshAll();                                          // costs the line; all of it waits for the next one
        ASSERT_TRUE (test::waitFor ([&] { return ! told.empty(); }));
        EXPECT_EQ (told, std::vector { reason });
        EXPECT_TRUE (session->getOperatorInfo().operatorCode.empty());
        EXPECT_TRUE (session->getPositionRows().empty());

        ASSERT_TRUE (test::waitFor ([] { return qntd::isConnected(); }));
        int answers = 0;
        session->refreshAll();
        session->queryOrder (false);
        session->queryBankAcct ([&] (bool success, const std::string&, auto&) { answers += ! success; });
        session->entrustOrder (lateOrder, [&] (bool success, const std::string&, const EntrustOrderResp& answer) { answers += ! success && ! answer.unknown; });
        EXPECT_TRUE (test::waitFor ([&] { return answers == 2; }));

        // One request after the other: what had gone out would stand before the next login.
        const auto logins = countSeen (loginId);
        ASSERT_TRUE (login ("80010003", "333333").first);
        const auto seen = server.seen();
        int login = 0;
        for (const auto& request : seen)
        {
            login += request.id == loginId;
            if (login == logins)
            {
                EXPECT_TRUE (request.id == loginId || request.id == 0x04040100) << std::hex << request.id;
            }
        }
    }
}

// The first answer comes late, and whoever asked has gone: he signs out what was signed in for him.
TEST_F (Session, ALaterLoginCounts)
{
    for (const bool isRight : { true, false })
    {
        SCOPED_TRACE (isRight);
        const int before = countSeen (loginId);
        server.fault ({ .kind = Fault::late, .id = loginId, .value = 200 });
        session->login ("80010001", "123456", [&] (bool success, std::string, std::string) { if (success) session->logout ({}); });
        ASSERT_TRUE (test::waitFor ([&] { return countSeen (loginId) > before; }));
        EXPECT_EQ (login ("80010003", isRight ? "333333" : "x").first, isRight);

        bool isOver = false;
        session->queryBankAcct ([&] (bool, const std::string&, auto&) { isOver = true; });
        EXPECT_TRUE (test::waitFor ([&] { return isOver; }));
        EXPECT_EQ (session->getOperatorInfo().operatorCode, "80010003");
        std::string atTheBroker;
        for (const auto& request : server.seen())
            if (request.id == loginId) atTheBroker = request.fields.at ("head.operatorPassword");
        EXPECT_EQ (atTheBroker, encryptTradePassword ("333333"));
    }
}

TEST_F (Session, AsksASlowBrokerOnce)
{
    ASSERT_TRUE (login ("80010001", "123456").first);
    server.fault ({ .kind = Fault::late, .id = accountId, .value = 300 });
    session->refreshPeriod = 10;
    session->startRefresh();
    ASSERT_TRUE (server.waitFor (accountId, 1, 5000));
    bool isOver = false;
    session->queryBankAcct ([&] (bool, const std::string&, auto&) { isOver = true; });
    ASSERT_TRUE (test::waitFor ([&] { return isOver; }));
    EXPECT_LT (countSeen (positionId), 10) << "and not every ten milliseconds";
    EXPECT_TRUE (test::waitFor ([&] { return countSeen (positionId) > 2; }));
}

TEST_F (Session, AsksForItsAccountsUntilTheyAreThere)
{
    ASSERT_TRUE (login ("80010001", "123456").first);
    answerNext (accountId, {}, "5");
    session->startRefresh();
    bool isOver = false;
    session->queryBankAcct ([&] (bool, const std::string&, auto&) { isOver = true; });
    ASSERT_TRUE (test::waitFor ([&] { return isOver; }));
    EXPECT_TRUE (session->getPositionRows().empty());
    session->refreshAll();
    EXPECT_TRUE (test::waitFor ([&] { return session->getPositionRows().size() == 2; }));
}

// A late or doubled answer to somebody else's question: neither his money nor his bank becomes this account's.
TEST_F (Session, TakesNoAnswerAboutAnotherAccount)
{
    signIn();
    const std::string other = "80010099";
    answerNext (positionId, { { { "fundAcctCode", other }, { "exchCode", "SSE" }, { "secuCode", "600000" }, { "secuAcctCode", "A800100010" } } });
    answerNext (0x02010100, { { { "fundAcctCode", other }, { "cashBalanceAmt", 1e8 }, { "cashAvailableAmt", 1e8 } } });
    answerNext (0x02060100, { { { "fundAcctCode", other }, { "bankNo", "9" } } });
    session->refreshAll();
    std::size_t banks = 9;
    session->queryBankAcct ([&] (bool, const std::string&, auto& list) { banks = list.size(); });
    ASSERT_TRUE (test::waitFor ([&] { return banks != 9; }));
    EXPECT_EQ (banks, 0u);
    EXPECT_EQ (session->getFundRecord().cashAvailableAmt, 500000);
    EXPECT_EQ (session->getPositionRows().size(), 2u);

    // One row of another leaves the others what they are.
    const auto held = [] (const std::string& account, const char* code)
    {
        return broker::Values { { "fundAcctCode", account }, { "exchCode", "SSE" }, { "secuCode", code }, { "secuAcctCode", "A800100010" } };
    };
    answerNext (positionId, { held (other, "600000"), held ("80010001", "600002") });
    session->queryPosition();
    EXPECT_TRUE (test::waitFor ([&] { return session->getPositionRows().size() == 1; }));
    EXPECT_EQ (session->getPositionRows()[0].secuCode, "600002");

    // Asked for by this account, and answered when another has taken its place.
    const int logins = countSeen (loginId);
    server.fault ({ .kind = Fault::late, .id = loginId, .value = 200 });
    bool isIn = false;
    session->login ("80010003", "333333", [&] (bool success, std::string, std::string) { isIn = success; });
    ASSERT_TRUE (test::waitFor ([&] { return countSeen (loginId) > logins; }));
    session->queryFund();
    ASSERT_TRUE (test::waitFor ([&] { return isIn; }) && isLineUp());
    EXPECT_LT (session->getFundRecord().cashAvailableAmt, 0) << "not known yet";
}

TEST_F (Session, AnswersALoginThatCannotBeSent)
{
    CTradeData other;
    bool isAnswered = false;
    other.login ("80010001", "123456", [&] (bool success, std::string, std::string message)
    {
        isAnswered = ! success && message == "登录接口异常";
    });
    EXPECT_FALSE (isAnswered);
    EXPECT_TRUE (test::waitFor ([&] { return isAnswered; }));
}

TEST_F (Session, ValuesThePositionsThatItKnows)
{
    signIn();
    const auto position = [] (const char* exchange, const char* code, const char* account, double quantity, double cost, double profit)
    {
        return broker::Values { { "exchCode", exchange }, { "secuCode", code }, { "secuAcctCode", account }, { "posiQty", std::int64_t (quantity) }, { "posiAvailableQty", std::int64_t (quantity / 2) },
                                { "investCostAmt", cost }, { "profitAmt", profit } };
    };
    mdlink::UnionBlockSort::ReturnT prices;
    prices.rows = { { "SZ000001", 11.2 }, { "SH600000", 9.88 } };
    mdlink::market::push<mdlink::UnionBlockSort> ("qn_1_sec_8", prices);
    EXPECT_TRUE (test::waitFor ([&] { return session->getPositionRows()[0].lastPrice == 9.88; }));

    const std::vector<broker::Values> rows { position ("SSE", "600000", "A800100010", 1000, 10000.5, 7), position ("SZSE", "000001", "0800100010", 200, 2000, 30),
                                             position ("SSE", "600002", "A800100010", 100, 500, 30),     // without a price: as the broker says
                                             position ("SSE", "510300", "A800100010", 1, 1, 1), position ("SSE", "600001", "X", 1, 1, 1) };
    const auto refresh = [&]
    {
        bool isThere = false;
        const int id = session->onPositionsChanged.add ([&] { isThere = true; });
        answerNext (positionId, rows);
        session->queryPosition();
        EXPECT_TRUE (test::waitFor ([&] { return isThere; }));
        session->onPositionsChanged.remove (id);
    };
    refresh();
    ASSERT_EQ (session->getPositionRows().size(), 3u);
    EXPECT_EQ (session->getSellableQty ("SH600000"), 500);
    const auto match = [] (const char* side, double quantity)
    {
        return broker::Values { { "exchCode", "SSE" }, { "secuCode", "600000" }, { "secuAcctCode", "A800100010" }, { "openCloseFlagCode", side }, { "matchQty", quantity } };
    };
    answerNext (matchesId, { match ("1", 300), match ("2", 100) });
    session->queryMatch();
    EXPECT_TRUE (test::waitFor ([&] { return session->getPositionRows()[0].boughtTodayQty == 300; })) << "a sale is no purchase";
    EXPECT_EQ (session->getFundRecord().positionsProfit, 149.5);        // after the close no other prices come

    mdlink::market::push<mdlink::UnionBlockSort> ("qn_1_sec_8", prices);
    EXPECT_TRUE (test::waitFor ([&] { return session->getFundRecord().positionsProfit == 149.5; }));
    EXPECT_EQ (session->getFundRecord().positionsValue, 12650);
    EXPECT_EQ (session->getPositionRows()[0].profitAmt, -120.5);
    EXPECT_NEAR (session->getPositionRows()[0].profitRatio, -1.205, 0.001);

    prices.rows.clear();                                                // an empty list says nothing
    int told = 0;
    const int listener = session->onFundChanged.add ([&] { ++told; });
    mdlink::market::push<mdlink::UnionBlockSort> ("qn_1_sec_8", prices);
    EXPECT_TRUE (test::waitFor ([&] { return told > 0; }));
    session->onFundChanged.remove (listener);
    EXPECT_EQ (session->getFundRecord().positionsProfit, 149.5);

    refresh();
    EXPECT_EQ (session->getPositionRows()[0].lastPrice, 9.88);

    // An error is no empty account.
    answerNext (positionId, {}, "5");
    session->queryPosition();
    session->queryOrder (false);
    bool isOver = false;
    session->queryBankAcct ([&] (bool, const std::string&, auto&) { isOver = true; });
    EXPECT_TRUE (test::waitFor ([&] { return isOver; }));
    EXPECT_EQ (session->getPositionRows().size(), 3u);
}

TEST_F (Session, HandsOverAHistoryInTwoSteps)
{
    ASSERT_TRUE (login ("80010001", "123456").first);
    session->startRefresh();                                            // the first question does not wait for the accounts
    const auto rowsOf = [] (int count, const char* account, int unknownAt)
    {
        std::vector<broker::Values> rows;
        for (int i = 0; i < count; ++i)
            rows.push_back ({ { "secuAcctCode", account }, { "secuCode", i == unknownAt ? "999999" : "600000" }, { "orderNo", std::to_string (i) },
                              { "orderDate", std::to_string (20240101 + i % 3) }, { "orderTime", std::to_string (100 + i) } });
        return rows;
    };
    books.addPast ("80010001", 45);
    const struct { int count; const char* account; int unknownAt; std::vector<std::size_t> calls; } cases[] {
        { -1, "as the broker has it", 0, { 30, 45 } }, { 31, "A800100010", -1, { 30, 31 } }, { 30, "A800100010", -1, { 30 } }, { 5, "X", -1, { 0 } },
        { 0, "", -1, { 0 } }, { 31, "A800100010", 29, { 29, 30 } },
    };
    for (const auto& [count, account, unknownAt, calls] : cases)
    {
        if (count >= 0) answerNext (historyId, rowsOf (count, account, unknownAt));
        std::vector<std::size_t> sizes;
        session->queryHisOrder ({ session->getOperatorInfo(), "20231101", "20240104", "", "", "" },
                                [&] (bool success, const std::string&, const std::vector<HisOrderInfo>& rows)
        {
            EXPECT_TRUE (success);
            sizes.push_back (rows.size());
            EXPECT_TRUE (std::is_sorted (rows.begin(), rows.end(), [] (const HisOrderInfo& a, const HisOrderInfo& b)
            {
                return std::pair (a.orderDate, a.orderTime) > std::pair (b.orderDate, b.orderTime);
            }));
        });
        EXPECT_TRUE (test::waitFor ([&, &calls = calls] { return sizes.size() == calls.size(); }));
        test::runLoop (20);
        EXPECT_EQ (sizes, calls);
    }
}

// Each click on the menu opens a new page, and that asks.
TEST_F (Session, OfTheQuestionsThatWaitForAHistoryOnlyTheLastGoesOut)
{
    signIn();
    server.fault ({ .kind = Fault::late, .id = historyId, .value = 200 });
    std::vector<int> answered;
    const auto ask = [&] (int number)
    {
        session->queryHisOrder ({ session->getOperatorInfo(), "20231101", "20240104", "", "", "" },
                                [&, number] (bool, const std::string&, auto&) { answered.push_back (number); });
    };
    for (int i = 0; i < 8; ++i) ask (i);
    EXPECT_TRUE (test::waitFor ([&] { return answered.size() == 2; }) && isLineUp());
    EXPECT_EQ (answered, (std::vector<int> { 0, 7 }));
    EXPECT_EQ (countSeen (historyId), 2);

    server.fault ({ .kind = Fault::silence, .id = historyId });
    ask (8);
    ASSERT_TRUE (server.waitFor (historyId, 3, 5000));
    server.stop();
    ASSERT_TRUE (test::waitFor ([] { return ! qntd::isConnected(); }));
    ask (9);
    EXPECT_TRUE (test::waitFor ([&] { return answered.back() == 9; })) << "there is no line";
}

TEST_F (Session, LeavesAnswersAloneOnceItHasGone)
{
    signIn();
    server.fault ({ .kind = Fault::late, .value = 50 });
    session->queryBankAcct ([] (bool, const std::string&, auto&) { ADD_FAILURE() << "answered after the end"; });
    session.reset();
    test::runLoop (150);
    qntd::logout ({}, {});
}

TEST (PositionPrices, ComeForEveryShareAlsoDaysLater)
{
    test::BuiltInMarket market;
    const auto listed = []
    {
        v1::stBlock shares;
        v1::QNdata_GetBlockInfo ("qn_1_sec_8", shares);
        return shares.stocks.size();
    };
    const auto first = listed();
    size_t priced = 0;
    CQuotaData quotes;
    quotes.onQuotes = [&priced] (const auto& prices) { priced = prices.rows.size(); };
    quotes.startQuotes (QuoteField::lastPrice, true);
    EXPECT_TRUE (test::waitFor ([&] { return priced == first; }));
    mdlink::market::setClock (test::marketTime ("2024-01-12 10:30:00"));
    ASSERT_GT (listed(), first);
    EXPECT_TRUE (test::waitFor ([&] { return priced == listed(); }));
}
