#pragma once

// A broker with one account in a small market that stands still, and the library connected to it.

#include <future>
#include <map>
#include <mutex>
#include <string>

#include <gtest/gtest.h>

#include "mdlink/trade_server.h"
#include "qntd/qntd.h"

namespace test {

using namespace std::chrono_literals;

struct SmallMarket
{
    std::int64_t now = 1704418265;                                      // 2024-01-05 09:31:05 in China
    std::map<std::string, veltra::FullQuote> quotes;
    std::mutex lock;

    SmallMarket()
    {
        add ("SH000001", 3000);
        add ("SH600000", 10);
        add ("SZ000001", 11);
        add ("SH688001", 50);
        add ("SZ300001", 20);
    }

    // Best five levels on either side, a hundredth apart, 100 shares each.
    void add (const std::string& code, double price)
    {
        veltra::FullQuote quote;
        quote.status = 4;
        quote.dyna.code = quote.five.code = code;
        quote.dyna.name = "股" + code.substr (5);
        quote.dyna.time = now;
        quote.dyna.lastPrice = quote.dyna.preClose = quote.dyna.openPrice = price;
        quote.dyna.limitUpPrice = price * 1.1;
        quote.dyna.limitDownPrice = price * 0.9;
        for (int i = 0; i < 5; ++i)
        {
            quote.five.sellPrices[i] = price + 0.01 * (i + 1);
            quote.five.buyPrices[i] = price - 0.01 * (i + 1);
            quote.five.sellVolumes[i] = quote.five.buyVolumes[i] = 100;
        }
        const std::lock_guard guard (lock);
        quotes[code] = quote;
    }

    mdlink::services::Market asMarket()
    {
        return { [this] { return now; },
                 [this] (const std::string& code) { const std::lock_guard guard (lock); return quotes[code]; },
                 [this] (const std::string& code, int count)
                 {
                     std::vector<v1::HisQuote> bars;
                     for (int day = count; day > 0; --day)
                         bars.push_back ({ .code = code, .time = now - day * 86400, .close = 10 });
                     return bars;
                 },
                 {} };
    }
};

struct Result
{
    int indicator = 0;                                                  // 0: no answer within ten seconds
    std::shared_ptr<MsgNode> body;
};

// Calls the request and waits. A callback that runs twice ends the test program.
template <class F>
Result ask (F request)
{
    const auto answer = std::make_shared<std::promise<Result>>();
    auto future = answer->get_future();
    request ([answer] (std::shared_ptr<MsgNode> body, qntd::indicator indicator) { answer->set_value ({ indicator, body }); });
    return future.wait_for (10s) == std::future_status::ready ? future.get() : Result();
}

class TradeDay : public testing::Test
{
protected:
    static constexpr qntd::Times quick { 150ms, 10ms, 50ms, 600ms };    // a hundred times shorter than a user's

    SmallMarket market;
    mdlink::services::TradeBooks books { market.asMarket(), "" };
    mdlink::services::TradeServer server { market.asMarket(), books, "" };
    int port = 0;
    OperatorInfo user { "80010001", "wjOGRqrZVgMznCMTSZ8Cjw==", "PC;;;;;;;;;;", "PC", "", "" };      // 123456

    void SetUp() override
    {
        books.set ("80010001", "123456", 500000, { { "SH600000", 1000 }, { "SZ000001", 2000 } });
        port = server.start ("127.0.0.1", 0);
        ASSERT_GT (port, 0);
        qntd::setTimes ({ 5s, 10ms, 50ms, 600ms });
        ASSERT_TRUE (connect());
    }

    void TearDown() override
    {
        ask ([&] (qntd::Reply reply) { qntd::logout (user, reply); });  // forgets the login
        qntd::disconnect();
    }

    bool connect()
    {
        const auto connected = std::make_shared<std::promise<void>>();
        auto future = connected->get_future();
        qntd::connect ("127.0.0.1", port, [connected] (auto, qntd::indicator indicator, bool)
        {
            if (indicator == qntd::Ok) connected->set_value();
        });
        return future.wait_for (10s) == std::future_status::ready;
    }

    Result login()      { return ask ([&] (qntd::Reply reply) { qntd::login (user, "uf20", reply); }); }

    // Asks again until the list has come whole, as a user would.
    template <class List, class Query>
    List all (Query query, List (*convert) (std::shared_ptr<MsgNode>))
    {
        for (int i = 0; i < 100; ++i)
        {
            const auto answer = ask ([&] (qntd::Reply reply) { query (user, reply); });
            if (answer.indicator == qntd::Ok && qntd::getErrorInfo (answer.body, qntd::Fund).success) return convert (answer.body);
            std::this_thread::sleep_for (5ms);
        }
        ADD_FAILURE() << "no answer to a query";
        return {};
    }

    qntd::EntrustOrderInfo order (const std::string& side, double price, double quantity) const
    {
        static int number = 0;
        return { .operatorInfo = user, .orderReffCode = "RKZ" + std::to_string (++number), .currencyCode = {}, .exchCode = "SSE",
                 .secuCode = "600000", .secuAcctCode = "A800100010", .buySellFlagCode = "1", .bizSubTypeCode = "S1",
                 .openCloseFlagCode = side, .hedgeFlagCode = "1", .orderPriceTypeCode = "0", .marketPriceTypeCode = {},
                 .orderNetPrice = price, .orderQty = quantity };
    }

    EntrustOrderResp place (const qntd::EntrustOrderInfo& order)
    {
        return qntd::toEntrustOrder (ask ([&] (qntd::Reply reply) { qntd::entrustOrder (order, reply); }).body);
    }

    int countSeen (std::uint32_t id) const
    {
        int count = 0;
        for (const auto& request : server.seen()) count += request.id == id;
        return count;
    }
};

}
