#include <future>

#include <gtest/gtest.h>

#include "Wire.h"
#include "qntd/qntd.h"

using namespace std::chrono_literals;

TEST (Requests, HaveTheProtocolsBytes)
{
    const OperatorInfo nobody { "", "", "", "", "", "" }, user { "A1", "", "", "", "", "" };
    qntd::EntrustOrderInfo nothing, sale;
    nothing.operatorInfo = nobody;
    sale.operatorInfo = user;
    sale.openCloseFlagCode = "A";
    sale.hedgeFlagCode = "1";
    sale.orderPriceTypeCode = "0";
    sale.orderNetPrice = 10.5;
    sale.orderQty = 100;

    test::Wire wire;
    qntd::setTimes ({ 10s, 1ms, 1ms, 60s });
    std::promise<void> connected;
    qntd::connect ("127.0.0.1", wire.port, [&] (auto, auto, bool) { connected.set_value(); });
    ASSERT_TRUE (wire.accept());
    connected.get_future().wait();
    EXPECT_EQ (wire.frame (true), test::fromHex ("0404010000000000"));

    const struct { std::function<void()> send; std::string frame; } cases[] {
        { [&] { qntd::logout (nobody, {}); }, "03020100 00000002 0A00" },
        { [&] { qntd::login (nobody, "", {}); }, "03010100 00000006 0A00 22023031" },
        { [&] { qntd::login (user, "uf20", {}); }, "03010100 00000010 0A040A024131 1A0475663230 22023031" },
        { [&] { qntd::entrustOrder (nothing, {}); }, "01010100 00000007 0A00 2203434E59" },
        { [&] { qntd::entrustOrder (sale, {}); },
          "01010100 0000002A 0A040A024131 1A024131 2203434E59 520141 5A0131 620130 710000000000002540 790000000000005940" },
        { [&] { qntd::cancelOrder (user, "77", "SSE", {}); }, "01020100 0000000F 0A040A024131 12023737 2203535345" },
        { [&] { qntd::querySecuAccount (user, {}); }, "02030100 0000000A 0A040A024131 12024131" },
        { [&] { qntd::queryBranch (user, "x", {}); }, "020C0100 00000009 0A040A024131 120178" },
    };
    for (const auto& [send, frame] : cases)
    {
        send();
        const auto sent = wire.frame();
        EXPECT_EQ (sent, test::fromHex (frame)) << frame;
        wire.send (sent.substr (0, 4) + test::fromHex ("00000008 0A030A0130 420130"));     // errorCode "0", and an order's reference
    }
    qntd::logout (nobody, {});
    qntd::disconnect();
}
