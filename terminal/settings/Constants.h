/*
 * Holds values that need one definition for the whole program: marks for missing numbers, display
 * names, page routes, sector ids and indicator defaults. The inline ones are single objects shared
 * by all files that include them, and they are initialised before the ordinary static objects that
 * follow the include. The extern ones are filled in Constants.cpp without such an order, so a
 * static initialiser elsewhere must not read them.
 */
#pragma once

// Constants that many parts of the terminal share. Texts are UTF-8.

#include <array>
#include <limits>
#include <map>
#include <string>
#include <vector>

#include <juce_core/juce_core.h>

#include "mdlink/types.h"

namespace InvalidValues {

// Marks a missing number, so that 0 and -1 stay usable as values. Compare before calculating: this
// number has no positive counterpart, and negating it overflows.
inline constexpr std::int64_t INVALID_INT64 = std::numeric_limits<std::int64_t>::min();
// The most negative finite double; min() would be a tiny positive number. Unlike NaN it can be
// tested with ==, but a sum may hide it: adding 1 gives the same value again.
inline constexpr double INVALID_DOUBLE = std::numeric_limits<double>::lowest();

}

inline const juce::String PRODUCT_FAMILY_NAME (L"ZP交易系统");
inline constexpr const char* PROGRAM_VERSION = "1.1.1.102";
inline const std::string DEFAULT_STOCK_CODE = "SH600000";
inline const std::string RISK_DISCLAIMER = "温馨提示: 信息内容仅供参考，不构成操作决策依据。股市有风险，投资需谨慎。";

// Sunday comes first, which matches tm_wday and juce::Time::getDayOfWeek: 0 gives 日, 3 gives 三.
inline const std::array<juce::String, 7> WEEKDAY_SHORT_NAMES { L"日", L"一", L"二", L"三", L"四", L"五", L"六" };
inline const std::array<juce::String, 7> WEEKDAY_NAMES { L"星期日", L"星期一", L"星期二", L"星期三", L"星期四", L"星期五", L"星期六" };
// From the shortest to the longest. Only the position ties a name to its period: 0 is 1分钟, 5 is
// 日线, 10 is 年线, so an insertion shifts all that follow.
inline const std::array<juce::String, 11> PERIOD_NAMES { L"1分钟", L"5分钟", L"15分钟", L"30分钟", L"小时线", L"日线",
                                                         L"周线", L"月线", L"季线", L"半年线", L"年线" };

// The map is const and has no operator[]: use find, or at, which throws for an unknown code.
inline const std::map<int, juce::String> SEARCH_CATEGORIES {
    { 0, L"指数" }, { 1, L"股票" }, { 9001, L"功能" }, { 9002, L"指标" }, { 9900, L"板块" } };

// Below the program's own folder.
inline const juce::String PAGE_FOLDER ("Page/");

// Pages of the service. #addr#, #token#, #level# and #Live# are replaced when one is opened.
namespace WebRoutes {

// Routes that begin with a slash need the host put in front, the others carry a placeholder for
// it. liveVideo and jsonPage end in "=" and living in "?", so the caller appends the rest.
inline const std::string loginInfo = "/api/vmk/pc/v2/login_info", power = "/api/vmk/v1/get_power", center = "/center/0",
    liveVideo = "/drelbVideo?type=", growth = "/growth/0?token=#token#", law = "#addr#/declaration_law",
    disclaimer = "#addr#/declaration_disclaimer", feedback = "#addr#/feedback", message = "#addr#/message?pid=#level#",
    openAccount = "#addr#/openAccount", tradePage1 = "#addr#/ptradePage?index=1", tradePage0 = "#addr#/ptradePage?index=0",
    dailySpecial = "#addr#/dailySpecial", living = "#Live#/living?", jsonPage = "#addr#/tovan?jsonUrl=",
    introduction = "#addr#/pIntroduce";

}

// Sectors and indices.
inline const std::vector<std::string> BLOCK_IDS {
    "qn_1_sec_1", "qn_1_sec_5", "qn_1_sec_3", "qn_1_sec_4", "qn_1_sec_2", "qn_1_sec_6", "qn_1_sec_7", "qn_1_sec_103",
    "qn_1_sec_8", "qn_1_sec_19", "qn_1_sec_10", "SHind365", "SZI00051", "SZI00052", "SZI00131", "SHind366",
    "SZI00132", "qn_1_sec_101", "qn_1_sec_11", "qn_1_sec_12", "qn_1_sec_13", "qn_1_sec_14", "qn_1_sec_15",
    "qn_1_sec_16", "qn_1_sec_17", "qn_1_sec_18", "qn_1_sec_102", "qn_1_sec_103" };

// From a market's name to its sector id, such as "SH_A" to "SHind365". Each id is also in
// BLOCK_IDS.
inline const std::map<std::string, std::string> MARKET_BLOCK_MAP {
    { "HS_A", "qn_1_sec_8" }, { "SH_A", "SHind365" }, { "SZ_A", "SZI00051" }, { "SZ_ZX", "SZI00052" }, { "SZ_CY", "SZI00131" },
    { "SH_B", "SHind366" }, { "SZ_B", "SZI00132" }, { "SZ_KC", "qn_1_sec_101" }, { "BX_GGJH", "qn_1_sec_10" },
    { "quanbu", "qn_1_sec_1" }, { "hangye", "qn_1_sec_5" }, { "gainian", "qn_1_sec_3" }, { "diyu", "qn_1_sec_4" },
    { "ZS_ZH", "qn_1_sec_2" }, { "ZS_SH", "qn_1_sec_6" }, { "ZS_SZ", "qn_1_sec_7" }, { "ZS_CY", "qn_1_sec_103" } };

// The ids of the first seven entries of MARKET_BLOCK_MAP, in that order, so those of "SH_B" and
// "SZ_B" are among them.
inline const std::vector<std::string> A_SHARE_BLOCKS { "qn_1_sec_8", "SHind365", "SZI00051", "SZI00052", "SZI00131", "SHind366", "SZI00132" };
// The ids of "quanbu", "hangye", "gainian" and "diyu"; the next list has those of the four "ZS_"
// entries.
inline const std::vector<std::string> SECTOR_CATEGORY_BLOCKS { "qn_1_sec_1", "qn_1_sec_5", "qn_1_sec_3", "qn_1_sec_4" };
inline const std::vector<std::string> INDEX_CATEGORY_BLOCKS { "qn_1_sec_2", "qn_1_sec_6", "qn_1_sec_7", "qn_1_sec_103" };

// The numbers have a gap at 528, so a lookup must allow for a miss. The names begin with a small
// letter and do not equal their capitalised counterparts in COLUMN_KEYS.
inline const std::map<int, std::string> MARGIN_FIELDS {
    { 520, "marginTradingBalance" }, { 521, "marginTradingSellAmt" }, { 522, "marginTradingPayAmt" },
    { 523, "netMarginTradingSellAmt" }, { 524, "marginTradingSellAmtRatio" }, { 525, "netMarginTradingSellAmt5" },
    { 526, "netMarginTradingSellAmt10" }, { 527, "netMarginTradingSellAmt20" }, { 529, "shortSellingAmtBalance" },
    { 530, "shortSellingSellVol" }, { 531, "shortSellingPaymentVol" }, { 532, "netShortSellingSellVol" },
    { 533, "shortSellingSellVolRatio" } };

// Column masks. `characters` counts from 1: the mask holds the bit below it.
Title titleMask (int characters);
extern const Title QuoteRequestMask, TitleMaskGroup2;

// Keys by which tables, column sets and saved choices name a column. Stored and compared as they stand.
extern const std::vector<std::string> COLUMN_KEYS, COLUMN_KEYS_37;

inline constexpr const char* kTerminalSystemType = "PC";
inline const juce::String kMinuteArchiveName ("min_Archive");
// A character's position is its 6-bit value: A is 0, a is 26, 0 is 52 and / is 63. The padding
// sign "=" is not part of it.
inline constexpr const char* kBase64Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
inline const std::vector<int> kFormulaGroupIds { 1, 2, 4, 20 };
juce::String defaultGroupName();                    // "默认"

// Parameters of the built-in indicators until the user sets others.
inline const std::map<juce::String, std::vector<int>> INDICATOR_PARAMETERS {
    { "BDJX", { 12, 26, 9 } }, { "BDJX_MAIN", { 12, 26, 9 } }, { "BIAS", { 6, 12, 24 } }, { "BOLL", { 20, 2 } },
    { "CJE", { 5, 10, 20 } }, { "DMA", { 10, 50, 10 } }, { "MA", { 5, 10, 20, 60, 120, 250 } }, { "MACD", { 12, 26, 9 } },
    { "RSI", { 6, 12, 24 } }, { "STZF", { 5, 10, 20, 60, 120, 250 } }, { "VOL", { 5, 10, 20 } } };
