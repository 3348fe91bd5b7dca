#pragma once

// The names of the built-in market's instruments and sectors, each with the initials that the search needs.

#include <array>

namespace mdlink::market {

struct Word { const char* text; const char* initials; };

constexpr std::array<Word, 20> firstCharacters { {
    { "岚", "L" }, { "朔", "S" }, { "穗", "S" }, { "澄", "C" }, { "岱", "D" }, { "霁", "J" }, { "沅", "Y" }, { "淞", "S" },
    { "麓", "L" }, { "旌", "J" }, { "珩", "H" }, { "桐", "T" }, { "汀", "T" }, { "蔚", "W" }, { "昀", "Y" }, { "陌", "M" },
    { "汐", "X" }, { "砚", "Y" }, { "筠", "J" }, { "沐", "M" } } };

constexpr std::array<Word, 16> secondCharacters { {
    { "川", "C" }, { "原", "Y" }, { "野", "Y" }, { "桥", "Q" }, { "帆", "F" }, { "禾", "H" }, { "石", "S" }, { "溪", "X" },
    { "峰", "F" }, { "林", "L" }, { "谷", "G" }, { "洲", "Z" }, { "湾", "W" }, { "岭", "L" }, { "渡", "D" }, { "塘", "T" } } };

// What a company of each industry calls itself, in the order of the industries.
constexpr std::array<Word, 20> trades { {
    { "银行", "YH" }, { "证券", "ZQ" }, { "保险", "BX" }, { "置业", "ZY" }, { "酒业", "JY" }, { "药业", "YY" }, { "医疗", "YL" },
    { "微电", "WD" }, { "软件", "RJ" }, { "通信", "TX" }, { "电子", "DZ" }, { "汽车", "QC" }, { "新能", "XN" }, { "电力", "DL" },
    { "煤业", "MY" }, { "钢铁", "GT" }, { "化工", "HG" }, { "重工", "ZG" }, { "物流", "WL" }, { "食品", "SP" } } };

constexpr std::array<Word, 20> industries { {
    { "银行", "YH" }, { "证券", "ZQ" }, { "保险", "BX" }, { "房地产", "FDC" }, { "白酒", "BJ" }, { "医药", "YY" }, { "医疗器械", "YLQX" },
    { "半导体", "BDT" }, { "软件", "RJ" }, { "通信设备", "TXSB" }, { "消费电子", "XFDZ" }, { "汽车", "QC" }, { "电池", "DC" },
    { "电力", "DL" }, { "煤炭", "MT" }, { "钢铁", "GT" }, { "化工", "HG" }, { "机械", "JX" }, { "物流", "WL" }, { "食品", "SP" } } };

constexpr std::array<Word, 12> concepts { {
    { "人工智能", "RGZN" }, { "新能源车", "XNYC" }, { "芯片", "XP" }, { "储能", "CN" }, { "机器人", "JQR" }, { "云计算", "YJS" },
    { "数据要素", "SJYS" }, { "创新药", "CXY" }, { "军工", "JG" }, { "光伏", "GF" }, { "低空经济", "DKJJ" }, { "国企改革", "GQGG" } } };

constexpr std::array<Word, 12> regions { {
    { "北京", "BJ" }, { "上海", "SH" }, { "广东", "GD" }, { "江苏", "JS" }, { "浙江", "ZJ" }, { "山东", "SD" }, { "四川", "SC" },
    { "湖北", "HB" }, { "福建", "FJ" }, { "湖南", "HN" }, { "安徽", "AH" }, { "陕西", "SX" } } };

struct IndexRow { const char* code; const char* name; const char* initials; double first; const char* members; };

constexpr std::array<IndexRow, 9> indices { {
    { "SH000001", "上证指数", "SZZS",  3000,  "SHind365" },
    { "SH000016", "上证50",   "SZ50",  2600,  "qn_3_000016" },
    { "SH000300", "沪深300",  "HS300", 3800,  "qn_3_000300" },
    { "SH000688", "科创50",   "KC50",  900,   "qn_1_sec_101" },
    { "SH000905", "中证500",  "ZZ500", 5500,  "qn_3_000905" },
    { "SZ399001", "深证成指", "SZCZ",  10000, "SZI00051" },
    { "SZ399005", "中小100",  "ZX100", 6300,  "SZI00052" },
    { "SZ399006", "创业板指", "CYBZ",  2000,  "SZI00131" },
    { "SZ399106", "深证综指", "SZZZ",  1900,  "SZI00051" } } };

}
