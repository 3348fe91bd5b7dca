/*
 * Checks the conversions between service answers, numbers and the texts on screen. Amounts are
 * shortened to Chinese units and read back, names become pinyin initials, and JSON answers of
 * different shapes become quote rows with extra columns. Most cases stand in tables, one line for
 * each rule or odd input. The parsers fill a vector owned by the caller, which is used again on
 * purpose to show that old rows do not survive.
 */
#include <gtest/gtest.h>

#include "data/quotes/CPinYinMgr.h"
#include "data/quotes/CodeLists.h"
#include "data/quotes/Numbers.h"
#include "data/quotes/RowFields.h"
#include "data/quotes/ServiceResults.h"
#include "harness/BuiltInMarket.h"
#include "mdlink/instruments.h"
#include "sys/Text.h"

TEST (Numbers, AsTheUserReadsThem)
{
    // The unit is chosen before rounding: 9999.999 is below ten thousand, so it becomes 10000.00
    // without a unit. A value that rounds to zero loses its minus sign, and both NaN and the
    // smallest 64-bit number read as two dashes. With small off, 123 has no decimals even though
    // two are asked for.
    struct { double value; int decimals; bool small; const wchar_t* text; } cases[]
    {
        { 123456789, 2, true, L"1.23亿" }, { -56000, 2, true, L"-5.60万" }, { 12.3, 2, true, L"12.30" },
        { 3e12, 2, true, L"3.00万亿" },
        { 12345, 2, true, L"1.23万" }, { 9999.999, 2, true, L"10000.00" },
        { 99999999, 2, true, L"10000.00万" }, { -0.004, 2, true, L"0.00" },
        { 123, 2, false, L"123" }, { 5e8, 0, false, L"5亿" }, { 1.5e12, 0, false, L"1.50万亿" },
        { -9223372036854775808.0, 2, true, L"--" },
        { std::nan (""), 2, true, L"--" }
    };
    for (auto& c : cases)
        EXPECT_EQ (formatAmountText (c.value, c.decimals, c.small), juce::String (c.text)) << c.value;

    // Reading back gives what the text says, not the number it was made from: 12345 was shown as
    // 1.23万 and returns as 12300. Dashes count as 0.
    for (auto [text, number] : { std::pair (L"1.23万", 12300.0),
                                 { L"-5.60亿", -5.6e8 },
                                 { L"3.00万亿", 3e12 },
                                 { L"900.00", 900.0 },
                                 { L"--", 0.0 } })
        EXPECT_DOUBLE_EQ (readAmountText (text), number);

    EXPECT_EQ (formatFixed (1234567.891, 2), "1,234,567.89");
    // Three digits need no comma; the sign must not be counted as a fourth.
    EXPECT_EQ (formatFixed (-123, 0), "-123");
    EXPECT_EQ (formatFixed (-1500.5, 2), "-1,500.50");
    EXPECT_EQ (roundToDecimals (2.345678, 2), 2.35);
    EXPECT_EQ (roundToDecimals (-1.004, 2), -1);
}

TEST (Codes, RepeatedOnesAreFoundAndRemoved)
{
    std::vector<std::string> codes { "SH600000", "SZ000001", "SH600000" };
    EXPECT_TRUE (hasDuplicateCodes (codes));
    // The first of equal codes stays, and the order is kept.
    removeDuplicateCodes (codes);
    EXPECT_EQ (codes, (std::vector<std::string> { "SH600000", "SZ000001" }));
    EXPECT_FALSE (hasDuplicateCodes (codes));
}

TEST (Pinyin, GivesTheInitialsOfEveryName)
{
    const test::BuiltInMarket market;
    auto& pinyin = *CPinYinMgr::getInstance();
    // The hyphen and the space are left out. Latin letters, digits, the star and the full-width
    // letter stay as they are, and each Chinese character gives one small letter.
    EXPECT_EQ (pinyin.getInitials (L"*ST岚川-Ａ股 8x"), juce::String (L"*STlcＡg8x"));

    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_19", all);
    for (auto& code : all.stocks)
    {
        const auto name = juce::String (juce::CharPointer_UTF8 (v1::QNdata_GetCNName (code).c_str()));
        if (name == L"重庆")                                     // whose first character is read in another way elsewhere
            continue;
        // One initial for each character, so a character that the table does not know would make
        // the text shorter than the name.
        const auto initials = pinyin.getInitials (name).toUpperCase().toStdString();
        EXPECT_EQ (initials.size(), size_t (name.length())) << name;

        // The search has to find the code by the same initials, or a name shown in the list could
        // not be typed in.
        const auto found = v1::QNdata_SpiritChange (initials, 1000, 49);
        EXPECT_TRUE (std::any_of (found.begin(), found.end(), [&] (auto& info) { return info.code == code; }))
            << name << " " << initials;
    }

    // This function takes GBK bytes, not UTF-8, and gives capital letters.
    for (auto [name, initials] : { std::pair ("均线abc", "JXABC"), { "岚川岱b", "LCDB" }, { "", "" } })
        EXPECT_EQ (toPinyinInitials (sys::toGbk (name)), initials);
}

TEST (ServiceAnswers, BecomeRowsWhateverTheirKeysAreCalled)
{
    const test::BuiltInMarket market;
    // Without a previous close it is worked out from the change: 10.5 / 1.05 is 10. A change of
    // -100 percent would divide by zero and gives 0. A close that is sent as 0 stays 0, and
    // stockCode goes before secCode.
    struct { const char* answer; const char* code; double price, preClose; } cases[]
    {
        { R"({"data":{"list":[{"secCode":"SH600000","presentPrice":"10.5","zhangfu":5}]}})", "SH600000", 10.5, 10 },
        { R"([{"secCode":"600000","stockCode":"SZ000001","guJia":11,"closePrice":0}])", "SZ000001", 11, 0 },
        { R"({"stockList":[{"sec_code":"SH600001","xianjia":2,"closePrice":null,"zhangfu":-100}],"data":[]})", "SH600001", 2, 0 },
        { R"({"sectorList":{"results":[{"sectorId":"qn_2_hy_01"}]}})", "BK110001", 0, 0 }
    };
    quote_data::QuoteRows rows;
    for (auto& c : cases)
    {
        parseStockPoolResult (c.answer, rows);
        ASSERT_EQ (rows.size(), 1u) << c.answer;
        EXPECT_EQ (rows[0].first, c.code);
        EXPECT_EQ (rows[0].second->dyna.lastPrice, c.price);
        EXPECT_EQ (rows[0].second->dyna.preClose, c.preClose) << c.answer;
    }

    // The rows still hold the last good answer here, so each useless text must empty them and not
    // just add nothing. A record without a code is no row.
    for (auto* useless : { "", "no json", "null", "{}", R"({"data":5})", R"([{"presentPrice":1}])", R"([5,"x"])" })
    {
        parseStockPoolResult (useless, rows);
        EXPECT_TRUE (rows.empty()) << useless;
    }
}

TEST (ServiceAnswers, FillTheExtraColumns)
{
    quote_data::QuoteRows rows;
    parseStockPoolResult (R"([{"secCode":"SH600000","gaoguan":1,"shouyilv":0.1234,"leave_price":"","cost_price":12345,"profit":900,
        "strength":12345678.5,"hugeNet1Day":1e300,"pkHangYe":2,"status":"-","research_create_date":"2023-05-04","flag":3}])", rows);
    ASSERT_EQ (rows.size(), 1u);
    auto& row = *rows[0].second;

    // Rates are shown in percent, so 0.1234 becomes 12.34. Slot 43 keeps all its digits, while
    // slot 68 is shortened to a unit.
    for (auto [slot, text] : { std::pair (2, L"1"),
                               { 3, L"-1" },
                               { 48, L"12.34" },
                               { 70, L"" },
                               { 68, L"1.23万" },
                               { 43, L"12345678.5" },
                               { 44, L"领跑" },
                               { 1, L"" },
                               { 60, L"" } })
        EXPECT_EQ (row.extra.text (slot), juce::String (text)) << slot;
    // The status in the answer is a dash and no number; the 3 comes from flag.
    EXPECT_EQ (row.signal.status, 3);
    EXPECT_GT (row.fundFlow.mainNet, 0);                         // out of reach, but not undefined

    // 312 is read back from the shortened text, hence 12300 and not 12345. 503 is midnight UTC of
    // 2023-05-04 in milliseconds, and an unknown field gives 0.
    for (auto [field, value] : { std::pair (312, 12300.0),
                                 { 315, 900.0 },
                                 { 503, 1683158400000.0 },
                                 { 552, 1.7976931348623157e308 },
                                 { 9999, 0.0 } })
        EXPECT_DOUBLE_EQ (getExtraFieldValue (row.extra, field), value) << field;
}

TEST (ServiceAnswers, CompactQuotesAreTextsInsideTheAnswer)
{
    quote_data::QuoteRows rows;
    // The inner quote is JSON written as a string and has to be parsed a second time. The record
    // with an empty code is dropped. The third has a plain object instead of a string, so its row
    // is kept without a price.
    parseFinancialResult (R"({"code":"200","object":[{"stockCode":"SZ000001","object":"{\"k\":11.2,\"e\":11,\"f\":1.2e7}","hugeNetData":12345678.0},
                                                     {"stockCode":""},{"stockCode":"SZ000002","object":{"k":5}}]})", rows);
    ASSERT_EQ (rows.size(), 2u);
    auto& row = *rows[0].second;
    EXPECT_EQ (row.dyna.lastPrice, 11.2);
    EXPECT_EQ (row.dyna.preClose, 11);
    EXPECT_EQ (row.dyna.volume, 12000000);
    EXPECT_EQ (row.fundFlow.mainNet, 12345678);
    // Neither figure is in the answer, yet one reads as 0 and the other as NaN; callers have to
    // expect both.
    EXPECT_EQ (row.financial.MainIncome(), 0);
    EXPECT_TRUE (std::isnan (row.financial.TotalAssets()));
    EXPECT_EQ (rows[1].second->dyna.lastPrice, 0);

    // With code 0 instead of 200 the answer is refused although it has a good record, and the two
    // old rows go.
    parseFinancialResult (R"({"code":0,"object":[{"stockCode":"SZ000001"}]})", rows);
    EXPECT_TRUE (rows.empty());
}
