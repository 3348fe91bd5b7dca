#include <cmath>
#include <cstring>

#include <gtest/gtest.h>

#include "Wire.h"
#include "qntd/qntd.h"

static std::shared_ptr<MsgNode> body (const std::string& hex)
{
    const auto bytes = test::fromHex (hex);
    const auto node = std::make_shared<MsgNode> (int (bytes.size()));
    std::copy (bytes.begin(), bytes.end(), node->data.get());
    return node;
}

TEST (Answers, OnlyAWholeAnswerWithZeroIsASuccess)
{
    const struct { const char* bytes; bool success; const char* code; } cases[] {
        { "0A030A0130", true, "0" },
        { "0A040A023030", false, "00" },
        { "0A040A022030", false, " 0" },
        { "0A00", false, "" },
        { "", false, "" },
        { "1200", false, "" },                                  // a list, but no outcome
        { "0A030A0130 1205", false, "0" },                      // cut in its list
        { "0A080A013012 03 D5CBBA", true, "0" },                // a message that is not UTF-8
    };
    for (const auto& [bytes, success, code] : cases)
        for (const auto kind : { qntd::Fund, qntd::Position, qntd::Order, qntd::HisMatch })
        {
            const auto outcome = qntd::getErrorInfo (body (bytes), kind);
            EXPECT_EQ (outcome.success, success) << bytes;
            EXPECT_EQ (outcome.errorCode, code) << bytes;
        }
    EXPECT_FALSE (qntd::getErrorInfo (body ("0A030A0130"), qntd::ErrorSourceType (16)).success);
    EXPECT_FALSE (qntd::getErrorInfo (nullptr, qntd::Order).success);
}

// Brokers cut texts off, and write GBK. What they repeat of a request goes no further.
TEST (Answers, ATextOfAnyKindCanBeRead)
{
    const struct { std::string written, read; } cases[] {
        { "资金不足", "资金不足" },
        { std::string ("价格超出范围").substr (0, 17), "价格超出范" },
        { std::string ("价格超出范围").substr (0, 16), "价格超出范" },
        { "ST\xD5\xC5\xC8\xFD", "ST张三" },
        { "\xD5\xC5\xC8", "张" },
        { "\xCE\xB4\xD6\xAA", "未知" },
        { "a=b for wjOGRqrZVgMznCMTSZ8Cjw== 重试", "a=b for *** 重试" },
    };
    for (const auto& [written, read] : cases)
    {
        const auto text = [&] (char field, const std::string& value) { return std::string { char (field << 3 | 2), char (value.size()) } + value; };
        const auto bytes = text (1, text (1, "0") + text (2, written)) + text (2, text (4, written)) + text (2, text (4, "B1"));
        const auto answer = std::make_shared<MsgNode> (int (bytes.size()));
        std::copy (bytes.begin(), bytes.end(), answer->data.get());
        EXPECT_TRUE (qntd::getErrorInfo (answer, qntd::SecuAccount).success);
        EXPECT_EQ (qntd::getErrorInfo (answer, qntd::SecuAccount).errorMsg, read);
        const auto accounts = qntd::toAccountInfo (answer);
        ASSERT_EQ (accounts.size(), 2u);
        EXPECT_EQ (accounts[0].secuAcctName, read);
        EXPECT_EQ (accounts[1].secuAcctName, "B1");
    }
}

TEST (Answers, ABrokenListIsNoSuccess)
{
    const auto cut = body ("0A030A0130 120A 2206363030303030 3064 120B 2206303030303031");
    EXPECT_FALSE (qntd::getErrorInfo (cut, qntd::Position).success);

    // Short on the wire, many gigabytes as records.
    std::string rows = "0A030A0130";
    for (int i = 0; i < 400000; ++i) rows += "1200";
    EXPECT_FALSE (qntd::getErrorInfo (body (rows), qntd::HisOrder).success);
    EXPECT_TRUE (qntd::toHisOrderInfo (body (rows)).empty());
}

// What cannot be read to its end is neither an acceptance nor a refusal.
TEST (Answers, AnOrderIsAcceptedRefusedOrUnknown)
{
    const struct { const char* bytes; bool success, unknown; } cases[] {
        { "0A030A0130 4A0130", true, false },
        { "0A030A0139", false, false },
        { "0A030A0130 22013A", true, false },       // a number, no word of the broker
        { "0A030A0130 4A05", true, true },
        { "0A030A0139 4A05", false, true },
        { "0A030A01", false, true },
        { "0A030A0530", false, true },
        { "4A0130", false, true },
    };
    for (const auto& [bytes, success, unknown] : cases)
    {
        const auto order = qntd::toEntrustOrder (body (bytes));
        EXPECT_EQ (order.success, success) << bytes;
        EXPECT_EQ (order.unknown, unknown) << bytes;
        EXPECT_EQ (qntd::toBankTransfer (body (bytes)).unknown, unknown) << bytes;
    }
    EXPECT_TRUE (qntd::toEntrustOrder (body ("0A030A0130 220130")).unknown) << "0 is no number";
    EXPECT_FALSE (qntd::toEntrustOrder (nullptr).unknown || qntd::toCancelOrder (nullptr).unknown || qntd::toBankTransfer (nullptr).unknown) << "nothing went out";
}

TEST (Answers, NumbersAreMadeToFit)
{
    EXPECT_EQ (qntd::toHisTransRecordInfo (body ("0A030A0130 1206 608580808010"))[0].bankErrorCode, 5);     // 2^32 + 5

    const auto withdrawn = [] (double quantity)
    {
        std::string bytes (8, 0);
        std::memcpy (bytes.data(), &quantity, 8);
        auto node = body ("1209 59 0000000000000000");
        std::copy (bytes.begin(), bytes.end(), node->data.get() + 3);
        return qntd::toHisOrderInfo (node)[0].withdrawQty;
    };
    EXPECT_EQ (withdrawn (300.9), 300);
    EXPECT_EQ (withdrawn (-0.5), 0);
    EXPECT_EQ (withdrawn (1e300), 2147483647);
    EXPECT_EQ (withdrawn (std::nan ("")), 0);
}
