#include "frame/SearchKeys.h"

std::span<const SearchKey> searchKeys()
{
    using enum SearchKey::Action;
    static constexpr SearchKey keys[]
    {
        { "1", "沪深A股报价", list, "ranklist.json", "qn_1_sec_8" },
        { "2", "上证A股报价", list, "ranklist.json", "SHind365" },
        { "3", "上证B股报价", list, "ranklist.json", "SHind366" },
        { "4", "深证A股报价", list, "ranklist.json", "SZI00051" },
        { "5", "深证B股报价", list, "ranklist.json", "SZI00132" },
        { "7", "创业板报价", list, "ranklist.json", "SZI00131" },
        { "60", "沪深A股涨幅排行", list, "increase_ranks.json", "qn_1_sec_8" },
        { "61", "上证A股涨幅排行", list, "increase_ranks.json", "SHind365" },
        { "62", "上证B股涨幅排行", list, "increase_ranks.json", "SHind366" },
        { "63", "深证A股涨幅排行", list, "increase_ranks.json", "SZI00051" },
        { "64", "深证B股涨幅排行", list, "increase_ranks.json", "SZI00132" },
        { "66", "创业板涨幅排行", list, "increase_ranks.json", "SZI00131" },
        { "301", "行业涨幅排行", list, "increase_ranks.json", "qn_1_sec_5" },
        { "302", "概念涨幅排行", list, "increase_ranks.json", "qn_1_sec_3" },
        { "303", "地域涨幅排行", list, "increase_ranks.json", "qn_1_sec_4" },
        { "80", "沪深A股综合排名", list, "rank_9.json", "qn_1_sec_8" },
        { "81", "上证A股综合排名", list, "rank_9.json", "SHind365" },
        { "82", "上证B股综合排名", list, "rank_9.json", "SHind366" },
        { "83", "深证A股综合排名", list, "rank_9.json", "SZI00051" },
        { "84", "深证B股综合排名", list, "rank_9.json", "SZI00132" },
        { "802", "中小板综合排名", list, "rank_9.json", "SZI00052" },
        { "803", "创业板综合排名", list, "rank_9.json", "SZI00131" },
        { "03", "上证指数走势", stock, "SH000001" },
        { "04", "深证成指走势", stock, "SZ399001" },
        { "05", "F5功能切换", keyF5 },
        { "06", "自选股", myStocks },
        { "10", nullptr, keyF10 },
        { "K", "K线图", kLines },
        { "k", nullptr, kLines },
        { "91", "1分钟K线", period },
        { "92", "5分钟K线", period },
        { "93", "15分钟K线", period },
        { "94", "30分钟K线", period },
        { "95", "60分钟K线", period },
        { "96", "日K线", period },
        { "97", "周K线", period },
        { "98", "月K线", period },
        { "615", "热点板块", blocks },
        { "998", "深证指数列表", market, "ZS_SZ" },
        { "999", "上证指数列表", market, "ZS_SH" },
        { "JY", "交易", trade },
        { "MNJY", "交易", trade }
    };
    return keys;
}
