// A server of which nothing is known but the protocol: it answers late, twice, in another order, for others, or not whole.
// Whatever it does, an order goes out once, and its sender is told its own outcome or that nobody knows it.

#include <atomic>
#include <random>
#include <thread>

#include "TradeDay.h"
#include "Wire.h"

using namespace std::chrono_literals;
using test::cancelId, test::fundId, test::orderId, test::transferId;

namespace {

std::string word (std::uint32_t value)
{
    return { char (value >> 24), char (value >> 16), char (value >> 8), char (value) };
}

std::string frame (std::uint32_t id, const std::string& body)   { return word (id) + word (std::uint32_t (body.size())) + body; }
std::string text (int field, const std::string& value)          { return std::string { char (field << 3 | 2), char (value.size()) } + value; }
std::string outcome (const std::string& code)                   { return text (1, text (1, code)); }

// The n-th field of a request, when it is a short text.
std::string fieldOf (const std::string& request, int wanted)
{
    for (std::size_t at = 8; at + 1 < request.size();)
    {
        const int field = std::uint8_t (request[at]) >> 3, kind = request[at] & 7;
        if (kind == 1) { at += 9; continue; }
        const auto size = std::size_t (std::uint8_t (request[at + 1]));
        if (field == wanted) return request.substr (at + 2, size);
        at += 2 + size;
    }
    return {};
}

std::string accepted (const std::string& reference, const std::string& number)
{
    return frame (orderId, outcome ("0") + text (4, number) + text (8, reference) + text (9, "0"));
}

std::string refused (const std::string& reference)  { return frame (orderId, outcome ("251005") + text (8, reference)); }

struct HostileBroker : testing::Test
{
    test::Wire wire;
    const OperatorInfo user { "80010001", "x", "PC", "PC", "", "" };

    void SetUp() override
    {
        qntd::setTimes ({ 400ms, 1ms, 20ms, 10s, 100ms });
        qntd::connect ("127.0.0.1", wire.port, {});
        ASSERT_TRUE (isConnected());
    }

    void TearDown() override    { qntd::disconnect(); }

    struct Told { int indicator = 0; EntrustOrderResp answer; };
    using Future = std::future<Told>;

    Future order (const std::string& reference)
    {
        const auto told = std::make_shared<std::promise<Told>>();
        auto future = told->get_future();
        qntd::EntrustOrderInfo wanted {};
        wanted.operatorInfo = user;
        wanted.orderReffCode = reference;
        wanted.exchCode = "SSE";
        qntd::entrustOrder (wanted, [told] (auto body, qntd::indicator indicator) { told->set_value ({ indicator, qntd::toEntrustOrder (body) }); });
        return future;
    }

    // The next connection carries a question and its answer, and nothing before them.
    bool isConnected()
    {
        if (! wire.accept()) return false;
        auto asked = std::async (std::launch::async, [this]
        {
            while (test::ask ([this] (qntd::Reply reply) { qntd::queryFund (user, reply); }).indicator == qntd::NotConnected) {}
        });
        const bool isQuestion = wire.frame().substr (0, 4) == word (fundId);
        wire.send (frame (fundId, outcome ("0")));
        asked.get();
        return isQuestion;
    }
};

}

TEST_F (HostileBroker, ShiftsNoOutcomeByAFrameTooManyOrACutLine)
{
    for (const std::string name : { "notice", "again", "cut" })
    {
        SCOPED_TRACE (name);
        std::vector<Future> told;
        for (auto* number : { "1", "2", "3", "4" }) told.push_back (order (name + number));
        std::promise<void> listed;
        qntd::queryFund (user, [&] (auto, auto) { listed.set_value(); });

        ASSERT_EQ (fieldOf (wire.frame(), 2), name + "1");
        wire.send (accepted (name + "1", name + "1"));
        ASSERT_EQ (fieldOf (wire.frame(), 2), name + "2");
        const auto surplus = name == "notice" ? frame (0x09090100, outcome ("0")) : accepted (name + "1", name + "1");
        if (name == "cut") { ASSERT_TRUE (wire.accept()); }             // what had not gone out does so now, before any list
        else               wire.send (surplus + accepted (name + "2", name + "2"));
        ASSERT_EQ (fieldOf (wire.frame(), 2), name + "3");
        wire.send (refused (name + "3"));
        ASSERT_EQ (fieldOf (wire.frame(), 2), name + "4");
        wire.send (accepted (name + "4", name + "4"));
        ASSERT_EQ (wire.frame().substr (0, 4), word (fundId));
        wire.send (frame (fundId, outcome ("0")));
        listed.get_future().wait();
        EXPECT_EQ (told[0].get().answer.orderNO, name + "1");
        const auto second = told[1].get();
        EXPECT_EQ (second.indicator, name == "cut" ? qntd::Failed : qntd::Ok);
        EXPECT_EQ (second.answer.orderNO, name == "cut" ? "" : name + "2");
        EXPECT_EQ (told[2].get().answer.errorCode, "251005");
        EXPECT_EQ (told[3].get().answer.orderNO, name + "4");
    }
}

TEST_F (HostileBroker, FillsNoDiskWithWhatNobodyAskedFor)
{
    testing::internal::CaptureStderr();                                 // the log of a test
    std::string notices;
    for (int i = 0; i < 1000; ++i) notices += frame (0x09090100, outcome ("0"));
    wire.send (notices);
    auto told = order ("A");
    ASSERT_FALSE (wire.frame().empty());
    std::string ofOthers;
    for (int i = 0; i < 1000; ++i) ofOthers += accepted ("another", "6");
    wire.send (ofOthers + accepted ("A", "1"));
    EXPECT_EQ (told.get().answer.orderNO, "1");
    EXPECT_LT (testing::internal::GetCapturedStderr().size(), 10000u);
}

TEST_F (HostileBroker, TakesForACommandOnlyWhatNamesIt)
{
    const double amount = 1000, other = 1000.01;
    const auto bytes = [] (const double& value) { return std::string (reinterpret_cast<const char*> (&value), 8); };
    const auto transfer = [&] (qntd::Reply r) { qntd::bankTransfer ({ user, "1001", "1", "", amount }, r); };
    const auto cancel = [&] (qntd::Reply r) { qntd::cancelOrder (user, "77", "SSE", r); };
    qntd::EntrustOrderInfo purchase;
    purchase.operatorInfo = user;
    purchase.orderReffCode = "R";
    const auto buy = [&] (qntd::Reply r) { qntd::entrustOrder (purchase, r); };
    const auto bought = [] (const char* account) { return frame (orderId, outcome ("0") + text (2, account) + text (4, "1") + text (9, "0")); };
    const auto cancelled = [] (const char* original) { return frame (cancelId, outcome ("0") + text (4, "78") + text (5, original) + text (8, "0")); };
    const auto moved = [&] (const char* bank, const char* direction, double sum = 1000)
    {
        return frame (transferId, outcome ("0") + text (3, bank) + text (4, direction) + char (5 << 3 | 1) + bytes (sum) + text (6, "5"));
    };
    const struct { std::function<void (qntd::Reply)> ask; std::string answer; bool counts; } cases[] {
        { cancel, cancelled ("77"), true },            { cancel, cancelled ("76"), false },
        { buy, bought ("80010001"), true },            { buy, bought ("80010002"), false },
        { transfer, moved ("1001", "1"), true },       { transfer, moved ("1001", "1", other), false },
        { transfer, moved ("1002", "1"), false },      { transfer, moved ("1001", "2"), false },
        { transfer, frame (transferId, "\x0a\x7f"), false },
        { buy, frame (orderId, text (1, text (1, "5") + text (2, "\xD7\xCA\xBD"))), true },      // its reason is GBK, cut off
    };
    for (const auto& [ask, answer, counts] : cases)
    {
        SCOPED_TRACE (answer);
        auto told = std::async (std::launch::async, [&, ask = ask] { return test::ask (ask).indicator; });
        auto request = wire.frame();
        if (request.empty() && wire.accept()) request = wire.frame();   // on the next connection
        ASSERT_FALSE (request.empty());
        wire.send (answer);
        EXPECT_EQ (told.get(), counts ? qntd::Ok : qntd::Failed);
    }
}

// What names nobody and comes twice would be taken for that of the next of its kind: an order or transfer then goes out on a connection
// of its own.
TEST_F (HostileBroker, TakesNoAnswerWithoutANameForTheNextOrders)
{
    std::atomic<int> cancels { 0 }, transfers { 0 };
    for (int i = 0; i < 5; ++i)
        qntd::cancelOrder (user, "77", "SSE", [&] (auto, qntd::indicator indicator) { cancels += indicator == qntd::Ok; });
    for (int i = 0; i < 2; ++i)
        qntd::bankTransfer ({ user, "1001", "1", "", 1000 }, [&] (auto body, auto) { transfers += qntd::toBankTransfer (body).success; });
    auto refusal = order ("A"), purchase = order ("B"), next = order ("C");

    for (int i = 0; i < 5; ++i)
    {
        ASSERT_EQ (wire.frame().substr (0, 4), word (cancelId));
        wire.send (frame (cancelId, outcome ("1")));
    }
    const auto twice = [] (const std::string& answer) { return answer + answer; };
    for (const auto& [isFirstOfKind, answers] : { std::pair (true, twice (frame (transferId, outcome ("1")))), { false, twice (frame (transferId, outcome ("0"))) },
                                                  { true, twice (frame (orderId, outcome ("251005"))) }, { false, accepted ("B", "2") } })
    {
        if (! isFirstOfKind)
        {
            ASSERT_EQ (wire.frame(), "");
            ASSERT_TRUE (wire.accept());
        }
        ASSERT_EQ (wire.frame().substr (0, 4), answers.substr (0, 4));
        wire.send (answers);
    }
    ASSERT_EQ (fieldOf (wire.frame(), 2), "C");
    wire.send (accepted ("C", "3"));
    EXPECT_EQ (cancels, 5);
    EXPECT_EQ (transfers, 1);
    EXPECT_EQ (refusal.get().answer.errorCode, "251005");
    EXPECT_EQ (purchase.get().answer.orderNO, "2");
    EXPECT_EQ (next.get().answer.orderNO, "3");
}

// Whatever came between: the refusal may still come again.
TEST_F (HostileBroker, ForgetsNoAnswerWithoutANameForALaterOne)
{
    auto refusal = order ("A");
    ASSERT_EQ (fieldOf (wire.frame(), 2), "A");
    wire.send (frame (orderId, outcome ("5")));
    refusal.get();
    auto moved = std::async (std::launch::async, [&] { return test::ask ([&] (qntd::Reply r) { qntd::bankTransfer ({ user, "1001", "1", "", 1000 }, r); }).indicator; });
    ASSERT_EQ (wire.frame().substr (0, 4), word (transferId));
    wire.send (frame (transferId, outcome ("0")));
    EXPECT_EQ (moved.get(), qntd::Ok);

    auto purchase = order ("B");
    ASSERT_EQ (wire.frame(), "") << "goes out where the refusal can come again";
    ASSERT_TRUE (wire.accept());
    ASSERT_EQ (fieldOf (wire.frame(), 2), "B");
    wire.send (accepted ("B", "2"));
    EXPECT_EQ (purchase.get().answer.orderNO, "2");
}

// Where no answer carries an id, a refusal or an empty list could be taken for that of the next order or transfer.
TEST_F (HostileBroker, TakesNoAnswerWithoutAnIdForThatOfAnotherKind)
{
    constexpr std::uint32_t noId = 0x09090100;
    const auto transfer = [&] (qntd::Reply r) { qntd::bankTransfer ({ user, "1001", "1", "", 1000 }, r); };
    const auto list = [&] (qntd::Reply r) { qntd::queryFund (user, r); };
    const auto cancel = [&] (qntd::Reply r) { qntd::cancelOrder (user, "77", "SSE", r); };
    const auto buy = [&] (qntd::Reply r)
    {
        qntd::EntrustOrderInfo purchase;
        purchase.operatorInfo = user;
        qntd::entrustOrder (purchase, r);
    };
    const struct { std::uint32_t id; std::function<void (qntd::Reply)> ask; std::string answer; std::function<void (qntd::Reply)> next; const char* own; } cases[] {
        { transferId, transfer, outcome ("1"), buy, "0" }, { fundId, list, outcome ("1"), buy, "0" }, { fundId, list, outcome ("0"), transfer, "5" },
        { cancelId, cancel, outcome ("61") + text (5, "77"), buy, "0" } };
    for (const auto& [id, ask, answer, next, own] : cases)
    {
        SCOPED_TRACE (std::to_string (id) + " " + answer);
        ASSERT_TRUE (wire.accept());                                    // on the line before, answers had ids
        std::promise<void> answered;
        ask ([&] (auto, auto) { answered.set_value(); });
        ASSERT_EQ (wire.frame().substr (0, 4), word (id));
        wire.send (frame (noId, answer));
        answered.get_future().wait();
        std::promise<std::string> told;
        next ([&] (auto body, auto) { told.set_value (qntd::getErrorInfo (body, qntd::Logout).errorCode); });
        auto request = wire.frame();
        if (request.empty() && wire.accept()) request = wire.frame();
        else                                  wire.send (frame (noId, answer));
        ASSERT_FALSE (request.empty());
        wire.send (frame (noId, outcome (own)));
        EXPECT_EQ (told.get_future().get(), own);
    }
}

// Else it would sign in again without a pause.
TEST_F (HostileBroker, ComesBackLaterToAServerThatCutsTheLineAtOnce)
{
    qntd::setTimes ({ 400ms, 1ms, 1000ms, 10s, 100ms });
    ASSERT_TRUE (wire.accept());
    wire.drop();
    EXPECT_FALSE (wire.accept (100));
    ASSERT_TRUE (wire.accept());

    std::promise<void> answered;                                // a bad line, and an order may be due
    qntd::queryFund (user, [&] (auto, auto) { answered.set_value(); });
    ASSERT_FALSE (wire.frame().empty());
    wire.send (frame (fundId, outcome ("0")));
    answered.get_future().wait();
    wire.drop();
    EXPECT_TRUE (wire.accept (500));
}

TEST_F (HostileBroker, WaitsForTheOwnAnswerAsLongAfterThatOfAnother)
{
    auto told = order ("A");
    ASSERT_EQ (fieldOf (wire.frame(), 2), "A");
    wire.send (accepted ("another", "6"));
    std::this_thread::sleep_for (200ms);                                // of 400
    wire.send (accepted ("A", "7"));
    EXPECT_EQ (told.get().answer.orderNO, "7");
}

// Six threads send orders to a server that answers each one rightly, late, twice, for another, cut off, or not at all.
TEST_F (HostileBroker, TellsSixThreadsTheirOwnOutcomes)
{
    std::atomic<bool> isOver { false };
    std::map<std::string, std::pair<int, std::string>> book;            // reference: times received, number given; "": refused
    std::thread server ([&]
    {
        std::minstd_rand random (7);
        std::string last = accepted ("R0", "0");
        bool isCut = false;
        while (! isOver)
        {
            const auto request = isCut ? std::string() : wire.frame();
            isCut = false;
            if (request.empty())
            {
                while (! isOver && ! wire.accept (20)) {}
                continue;
            }
            const auto reference = fieldOf (request, 2);
            auto& [times, number] = book[reference];
            ++times;
            if (random() % 4 != 0) number = std::to_string (book.size());
            const auto answer = number.empty() ? refused (reference) : accepted (reference, number);
            switch (random() % 9)
            {
                case 0:  wire.send (answer + answer); break;
                case 1:  wire.send (last + answer); break;
                case 2:  wire.send (accepted ("R-", "x")); break;
                case 3:  wire.send (answer.substr (0, answer.size() - 3)); wire.drop(); isCut = true; break;
                case 4:  wire.send (frame (0x09090100, outcome ("0")) + answer); break;
                case 5:  std::this_thread::sleep_for (5ms); wire.send (answer); break;
                case 6:  wire.send (frame (cancelId, outcome ("0")) + answer); break;
                default: wire.send (answer); break;
            }
            last = answer;
        }
    });

    std::mutex lock;
    std::vector<std::pair<std::string, Told>> results;
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 6; ++thread)
        threads.emplace_back ([&, thread]
        {
            for (int out = 0, i = 0; out < 40; ++i)
            {
                const auto reference = std::to_string (thread) + "." + std::to_string (i);
                const auto told = order (reference).get();
                if (told.indicator == qntd::NotConnected) std::this_thread::sleep_for (1ms);
                else                                      ++out;
                const std::lock_guard guard (lock);
                results.emplace_back (reference, told);
            }
        });
    for (auto& thread : threads) thread.join();
    isOver = true;
    qntd::disconnect();
    server.join();

    std::map<int, int> counts;
    for (const auto& [reference, told] : results)
    {
        SCOPED_TRACE (reference);
        ++counts[told.indicator];
        const auto& [times, number] = book[reference];
        EXPECT_LE (times, told.indicator == qntd::NotConnected ? 0 : 1);
        if (told.indicator != qntd::Ok || told.answer.unknown) continue;
        EXPECT_EQ (times, 1);
        EXPECT_EQ (told.answer.success, ! number.empty());
        EXPECT_EQ (told.answer.orderNO, number);
    }
    EXPECT_GT (counts[qntd::Ok], 10);
    EXPECT_GT (counts[qntd::Failed], 10);
}
