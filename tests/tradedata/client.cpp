#include <atomic>
#include <random>
#include <thread>

#include <sys/syscall.h>
#include <unistd.h>

#include "TradeDay.h"
#include "Wire.h"

static std::atomic<int> secondsSlept { 0 };

// In place of the system's, also for the library: only this clock goes on while the computer sleeps.
extern "C" int clock_gettime (clockid_t which, timespec* time) noexcept
{
    const auto result = int (syscall (SYS_clock_gettime, which, time));
    if (which == CLOCK_BOOTTIME) time->tv_sec += secondsSlept;
    return result;
}

using Client = test::TradeDay;
using mdlink::services::Fault;
using test::fundId, test::heartbeatId, test::loginId, test::orderId, test::positionId;
using namespace std::chrono_literals;

TEST_F (Client, WritesWhatACallbackAsksOnce)
{
    const auto inner = test::ask ([&] (qntd::Reply reply)
    {
        qntd::queryFund (user, [this, reply] (auto, auto) { qntd::queryPosition (user, reply); });
    });
    EXPECT_EQ (qntd::toPositionInfo (inner.body).size(), 2u);
    EXPECT_EQ (countSeen (fundId), 1);
    EXPECT_EQ (countSeen (positionId), 1);
}

TEST_F (Client, SendsInTheOrderAskedButCommandsFirst)
{
    server.fault ({ .kind = Fault::late, .value = 50 });
    qntd::queryFund (user, {});
    ASSERT_TRUE (server.waitFor (fundId, 1, 5000));
    qntd::queryPosition (user, {});
    qntd::queryOrder (user, {});
    qntd::entrustOrder (order ("1", 9.5, 100), {});
    qntd::cancelOrder (user, "1", "SSE", {});
    EXPECT_EQ (test::ask ([&] (qntd::Reply reply) { qntd::queryMatch (user, reply); }).indicator, qntd::Ok);

    std::vector<std::uint32_t> ids;
    for (const auto& request : server.seen())
        if (request.id != heartbeatId) ids.push_back (request.id);
    EXPECT_EQ (ids, (std::vector<std::uint32_t> { fundId, orderId, 0x01020100, positionId, 0x02050100, 0x02040100 }));
}

TEST_F (Client, WritesAnUnansweredOrderOnceAndSaysSo)
{
    auto times = quick;
    times.reply = 1s;                                           // both are asked for by then
    qntd::setTimes (times);
    server.fault ({ .kind = Fault::silence, .id = orderId });
    std::promise<int> first, second;
    qntd::entrustOrder (order ("1", 9.5, 100), [&] (auto, qntd::indicator indicator) { first.set_value (indicator); });
    qntd::entrustOrder (order ("1", 9.5, 200), [&] (auto, qntd::indicator indicator) { second.set_value (indicator); });
    EXPECT_EQ (first.get_future().get(), qntd::Failed);
    EXPECT_EQ (second.get_future().get(), qntd::NotConnected);  // had not gone out when the line was given up

    ASSERT_TRUE (server.waitFor (heartbeatId, 3, 5000));        // connected again, and a while passed
    EXPECT_EQ (countSeen (orderId), 1);
}

// The next line carries it, right after the login: the list that nobody answers comes last. Too late, an order stays unsent.
TEST_F (Client, SendsACommandThoughAListHasNoAnswer)
{
    login();
    for (const auto reply : { 5000ms, 500ms })
    {
        SCOPED_TRACE (reply.count());
        const bool isInTime = reply == 5000ms;
        qntd::setTimes ({ reply, isInTime ? 10ms : 1000ms, 50ms, 10s, 100ms });
        server.fault ({ .kind = Fault::silence, .id = positionId });
        const int asked = countSeen (positionId), logins = countSeen (loginId);
        qntd::queryPosition (user, {});
        ASSERT_TRUE (server.waitFor (positionId, asked + 1, 5000));
        qntd::queryFund (user, {});
        std::promise<int> cancelled;
        qntd::cancelOrder (user, "1", "SSE", [&] (auto, qntd::indicator indicator) { cancelled.set_value (indicator); });
        const auto answer = test::ask ([&] (qntd::Reply reply) { qntd::entrustOrder (order ("1", 9.5, 100), reply); });
        EXPECT_EQ (answer.indicator, isInTime ? qntd::Ok : qntd::NotConnected);
        EXPECT_EQ (cancelled.get_future().get(), qntd::Ok);
        ASSERT_TRUE (server.waitFor (positionId, asked + 2, 5000));
        EXPECT_EQ (countSeen (loginId), logins + 1);
        EXPECT_EQ (countSeen (orderId), 1);
    }
    std::vector<std::uint32_t> ids;
    for (const auto& request : server.seen())
        if (request.id != heartbeatId) ids.push_back (request.id);
    ids.resize (7);
    EXPECT_EQ (ids, (std::vector<std::uint32_t> { loginId, positionId, loginId, 0x01020100, orderId, fundId, positionId }));
}

TEST_F (Client, LetsNoOrderWaitForALoginThatIsNeverAnswered)
{
    login();
    qntd::setTimes (quick);
    server.fault ({ .kind = Fault::silence, .id = loginId, .times = -1 });
    server.dropAll();
    ASSERT_TRUE (server.waitFor (loginId, 2, 5000));
    EXPECT_EQ (test::ask ([&] (qntd::Reply reply) { qntd::entrustOrder (order ("1", 9.5, 100), reply); }).indicator, qntd::NotConnected);
}

TEST_F (Client, SendsNoOrderFromBeforeTheComputerSlept)
{
    qntd::setTimes ({ 5000ms, 10ms, 50ms, 10s });
    server.fault ({ .kind = Fault::late, .id = positionId, .value = 500 });
    qntd::queryPosition (user, {});
    ASSERT_TRUE (server.waitFor (positionId, 1, 5000));
    const auto answer = test::ask ([&] (qntd::Reply reply)
    {
        qntd::entrustOrder (order ("1", 9.5, 100), reply);
        secondsSlept += 3600;
    });
    EXPECT_EQ (answer.indicator, qntd::NotConnected);
    EXPECT_EQ (countSeen (orderId), 0);
}

TEST_F (Client, AsksAgainForAListAfterACutLineAndSignsInFirst)
{
    const auto signedIn = std::make_shared<std::promise<bool>>();
    auto future = signedIn->get_future();
    qntd::registerReconnection ([signedIn] (std::shared_ptr<MsgNode> answer, auto)
    {
        signedIn->set_value (qntd::getErrorInfo (answer, qntd::Login).success);
    });
    login();
    server.fault ({ .kind = Fault::dropBefore, .id = fundId });
    EXPECT_EQ (test::ask ([&] (qntd::Reply reply) { qntd::queryFund (user, reply); }).indicator, qntd::Ok);
    EXPECT_TRUE (future.get());
    qntd::registerReconnection ({});

    const auto seen = server.seen();
    ASSERT_EQ (seen.size(), 6u);                                // heartbeat, login, funds; heartbeat, login, funds
    EXPECT_EQ (seen[4].id, loginId);
    EXPECT_EQ (seen[5].id, fundId);
}

TEST_F (Client, KeepsTheLastAcceptedLoginUntilTheLogout)
{
    const auto loginAfterACut = [&]
    {
        const int before = countSeen (heartbeatId);
        server.dropAll();
        server.waitFor (heartbeatId, before + 1, 5000);
        while (test::ask ([&] (qntd::Reply reply) { qntd::queryFund (user, reply); }).indicator != qntd::Ok) {}
        for (const auto& request : server.seen())
            if (request.id == loginId && request.connection == server.seen().back().connection)
                return request.fields.at ("head.operatorPassword");
        return std::string ("none");
    };

    EXPECT_EQ (loginAfterACut(), "none");
    login();
    auto other = user;
    other.operatorPassword = "x";
    EXPECT_FALSE (qntd::getErrorInfo (test::ask ([&] (qntd::Reply r) { qntd::login (other, "", r); }).body, qntd::Login).success);
    EXPECT_EQ (loginAfterACut(), user.operatorPassword);

    test::ask ([&] (qntd::Reply reply) { qntd::logout (user, reply); });
    EXPECT_EQ (loginAfterACut(), "none");

    const int before = countSeen (loginId);
    server.fault ({ .kind = Fault::late, .id = loginId, .value = 100 });
    qntd::login (user, "uf20", {});
    ASSERT_TRUE (server.waitFor (loginId, before + 1, 5000));
    test::ask ([&] (qntd::Reply reply) { qntd::logout (user, reply); });
    EXPECT_EQ (loginAfterACut(), "none") << "answered after the user had signed out";
}

TEST_F (Client, DoesNotRepeatALoginThatWasNotAccepted)
{
    login();
    server.fault ({ .kind = Fault::refuse, .id = loginId, .code = "", .text = "no" });
    for (int cut = 0; cut < 2; ++cut)
    {
        const int before = countSeen (heartbeatId);
        server.dropAll();
        ASSERT_TRUE (server.waitFor (heartbeatId, before + 1, 5000));
        while (! qntd::isConnected()) {}
        test::ask ([&] (qntd::Reply reply) { qntd::queryFund (user, reply); });
    }
    EXPECT_EQ (countSeen (loginId), 2);
}

TEST_F (Client, EndsSignInAndSignOutWithTheLine)
{
    server.fault ({ .kind = Fault::silence, .id = loginId });
    auto waiting = std::async (std::launch::async, [&] { return login().indicator; });
    ASSERT_TRUE (server.waitFor (loginId, 1, 5000));
    std::promise<int> signedOut;
    qntd::logout (user, [&] (auto, qntd::indicator indicator) { signedOut.set_value (indicator); });
    server.stop();
    EXPECT_EQ (signedOut.get_future().get(), qntd::NotConnected);       // though the site does not come back
    EXPECT_EQ (waiting.get(), qntd::Failed);
    const int before = countSeen (heartbeatId);
    ASSERT_EQ (server.start ("127.0.0.1", port), port);
    ASSERT_TRUE (server.waitFor (heartbeatId, before + 1, 5000));
    while (test::ask ([&] (qntd::Reply reply) { qntd::queryFund (user, reply); }).indicator != qntd::Ok) {}
    EXPECT_EQ (countSeen (loginId), 1);
}

TEST_F (Client, AsksNothingOnANewLineForWhoHasSignedOut)
{
    server.fault ({ .kind = Fault::silence, .id = fundId });
    std::promise<int> answered;
    qntd::queryFund (user, [&] (auto, qntd::indicator indicator) { answered.set_value (indicator); });
    ASSERT_TRUE (server.waitFor (fundId, 1, 5000));
    server.stop();
    EXPECT_EQ (test::ask ([&] (qntd::Reply reply) { qntd::logout (user, reply); }).indicator, qntd::NotConnected);
    ASSERT_EQ (server.start ("127.0.0.1", port), port);
    EXPECT_EQ (answered.get_future().get(), qntd::Failed);
    EXPECT_EQ (countSeen (fundId), 1);
}

TEST_F (Client, GivesAForeignFrameToNobody)
{
    // An accepted order, a heartbeat, and an answer while nothing waits.
    const std::string accepted = test::fromHex ("01010100 00000005 0A030A0130"), heartbeat = test::fromHex ("04040100 00000000");
    server.push (accepted + heartbeat);
    all (qntd::queryFund, qntd::toFundInfo);                    // comes behind them
    server.fault ({ .kind = Fault::late, .id = orderId, .value = 100 });
    auto answer = std::async (std::launch::async, [&] { return place (order ("1", 9.5, 100)); });
    server.waitFor (orderId, 1, 5000);
    server.push (test::fromHex ("02010100 00000005 0A030A0130") + heartbeat);
    EXPECT_FALSE (answer.get().orderNO.empty());
}

TEST_F (Client, KeepsFramesWholeWhenManyAsk)
{
    qntd::setTimes ({ 5s, 10ms, 50ms, 1ms });                   // heartbeats all the time
    ASSERT_TRUE (connect());
    std::atomic<int> answered { 0 };
    std::vector<std::thread> threads;
    for (int i = 0; i < 10; ++i)
        threads.emplace_back ([&]
        {
            for (int k = 0; k < 20; ++k)
                answered += test::ask ([&] (qntd::Reply reply) { qntd::queryFund (user, reply); }).indicator == qntd::Ok;
        });
    for (auto& thread : threads) thread.join();
    EXPECT_EQ (answered, 200);
    EXPECT_EQ (countSeen (fundId), 200);
    EXPECT_EQ (server.seen().back().connection, 2);
}

TEST_F (Client, RefusesAListButNoOrderWhenTooManyWait)
{
    server.fault ({ .kind = Fault::late, .value = 300 });
    std::atomic<int> refused { 0 };
    for (int i = 0; i < 1010; ++i)
    {
        qntd::queryFund (user, [&] (auto, qntd::indicator indicator) { refused += indicator == qntd::NotConnected; });
        if (i == 0) { ASSERT_TRUE (server.waitFor (fundId, 1, 5000)); }
    }
    EXPECT_EQ (refused, 9);
    EXPECT_TRUE (place (order ("1", 9.5, 100)).success);
    while (test::ask ([&] (qntd::Reply reply) { qntd::queryMatch (user, reply); }).indicator != qntd::Ok) {}
}

TEST_F (Client, DisconnectEndsEveryAttempt)
{
    qntd::disconnect();
    EXPECT_EQ (test::ask ([&] (qntd::Reply reply) { qntd::queryFund (user, reply); }).indicator, qntd::NotConnected);

    test::Wire wire;
    qntd::connect ("127.0.0.1", wire.port, {});
    qntd::disconnect();
    EXPECT_FALSE (wire.accept (200));
}

TEST_F (Client, TriesUntilTheSiteAnswersAndLeavesADeadOneForAnother)
{
    server.stop();
    std::promise<void> failedTwice;
    int failures = 0;
    qntd::connect ("127.0.0.1", port, [&] (auto, qntd::indicator indicator, bool)
    {
        if (indicator == qntd::Failed && ++failures == 2) failedTwice.set_value();
    });
    failedTwice.get_future().wait();

    ASSERT_EQ (server.start ("127.0.0.1", 0) > 0, true);
    port = server.start ("127.0.0.2", 0);
    std::promise<void> connected;
    qntd::connect ("localhost.invalid", port, {});
    qntd::connect ("127.0.0.2", port, [&] (auto, qntd::indicator indicator, bool) { if (indicator == qntd::Ok) connected.set_value(); });
    connected.get_future().wait();

    bool isToldAtOnce = false;
    qntd::connect ("", 0, [&] (auto, qntd::indicator indicator, bool) { isToldAtOnce = indicator == qntd::Failed; });
    EXPECT_TRUE (isToldAtOnce);
}

// A callback leaves the line, and before it has returned somebody else asks for a new one.
TEST_F (Client, DoesWhatItWasAskedLast)
{
    std::promise<void> connected;
    test::ask ([&] (qntd::Reply reply)
    {
        qntd::queryFund (user, [&, reply] (auto body, auto indicator)
        {
            qntd::disconnect();
            std::thread ([&] { qntd::connect ("127.0.0.1", port, [&] (auto, auto, bool) { connected.set_value(); }); }).join();
            reply (body, indicator);
        });
    });
    ASSERT_EQ (connected.get_future().wait_for (5s), std::future_status::ready);
    EXPECT_TRUE (qntd::isConnected());
}

// Whatever comes over the line, the next connection works.
TEST_F (Client, OutlivesAnyBytes)
{
    qntd::setTimes ({ 5s, 1ms, 1ms, 600ms });
    test::Wire wire;
    std::minstd_rand random (1);
    const std::string heads[] { test::fromHex ("02010100"), test::fromHex ("04040100"), test::fromHex ("01010100"), "" };
    qntd::connect ("127.0.0.1", wire.port, {});
    for (int round = 0; round < 100; ++round)
    {
        ASSERT_TRUE (wire.accept());
        qntd::queryFund (user, {});
        std::string bytes = heads[random() % 4] + (random() % 2 == 0 ? std::string (3, 0) : std::string());
        for (auto length = random() % 200; length > 0; --length) bytes += char (random());
        wire.send (bytes);
    }
    wire.drop();
    ASSERT_TRUE (connect());
    EXPECT_EQ (all (qntd::queryPosition, qntd::toPositionInfo).size(), 2u);
}

// The process ends while an answer is pending, and from within a callback.
TEST (ClientDeathTest, LetsTheProcessEnd)
{
    testing::GTEST_FLAG (death_test_style) = "threadsafe";
    const auto run = [] (bool fromCallback)
    {
        test::Wire wire;
        qntd::setTimes ({ 15s, 1ms, 1ms, 60s });
        std::promise<void> connected;
        qntd::connect ("127.0.0.1", wire.port, [&] (auto, auto, bool)
        {
            if (fromCallback) std::exit (7);
            connected.set_value();
        });
        wire.accept();
        if (fromCallback) std::this_thread::sleep_for (10s);
        connected.get_future().wait();
        qntd::queryFund ({}, {});
        wire.frame();
        std::exit (7);
    };
    EXPECT_EXIT (run (false), testing::ExitedWithCode (7), "");
    EXPECT_EXIT (run (true), testing::ExitedWithCode (7), "");
}
