#pragma once

// The names of the built-in market's instruments and sectors, each with the initials that the search needs.

#include <array>

namespace mdlink::market {

struct Word { const char* text; const char* initials; };

constexpr std::array<Word, 24> firstCharacters { {
    { "岚", "L" }, { "朔", "S" }, { "穗", "S" }, { "澄", "C" }, { "岱", "D" }, { "霁", "J" }, { "沅", "Y" }, { "淞", "S" },
    { "麓", "L" }, { "旌", "J" }, { "珩", "H" }, { "桐", "T" }, { "汀", "T" }, { "蔚", "W" }, { "昀", "Y" }, { "陌", "M" },
    { "汐", "X" }, { "砚", "Y" }, { "筠", "J" }, { "沐", "M" }, { "沁", "Q" }, { "湛", "Z" }, { "昱", "Y" }, { "泓", "H" } } };

constexpr std::array<Word, 31> secondCharacters { {
    { "川", "C" }, { "原", "Y" }, { "野", "Y" }, { "桥", "Q" }, { "帆", "F" }, { "禾", "H" }, { "石", "S" }, { "溪", "X" },
    { "峰", "F" }, { "林", "L" }, { "谷", "G" }, { "洲", "Z" }, { "湾", "W" }, { "岭", "L" }, { "渡", "D" }, { "塘", "T" },
    { "泉", "Q" }, { "江", "J" }, { "港", "G" }, { "湖", "H" }, { "丘", "Q" }, { "舟", "Z" }, { "松", "S" }, { "云", "Y" },
    { "田", "T" }, { "岩", "Y" }, { "杉", "S" }, { "浦", "P" }, { "堤", "D" }, { "洋", "Y" }, { "岸", "A" } } };

enum Industry { banks, brokers, insurers, property, liquor, medicine, devices, chips, software, telecom, electronics, cars, batteries,
                power, coal, steel, chemicals, machines, transport, food, industryCount };

// trade: what its companies call themselves; companies: how many there are, one industry beside another; young: it is found on all
// boards, else on the main ones only; years: how many years of profit a share usually costs; profitability: what a company usually
// earns on its capital in a year, debts: what it owes of all it has, both in percent.
struct IndustryRow : Word { Word trade; int companies; bool young; double years, profitability, debts; };

constexpr std::array<IndustryRow, industryCount> industries { {
    { { "银行", "YH" },       { "银行", "YH" }, 42,  false, 6,  10, 92 },
    { { "证券", "ZQ" },       { "证券", "ZQ" }, 48,  false, 20, 7, 76 },
    { { "保险", "BX" },       { "保险", "BX" }, 6,   false, 11, 11, 88 },
    { { "房地产", "FDC" },    { "置业", "ZY" }, 95,  false, 18, 4, 75 },
    { { "白酒", "BJ" },       { "酒业", "JY" }, 20,  false, 24, 21, 25 },
    { { "医药", "YY" },       { "药业", "YY" }, 280, true,  32, 9, 36 },
    { { "医疗器械", "YLQX" }, { "医疗", "YL" }, 120, true,  35, 10, 28 },
    { { "半导体", "BDT" },    { "微电", "WD" }, 150, true,  70, 7, 32 },
    { { "软件", "RJ" },       { "软件", "RJ" }, 260, true,  65, 6, 35 },
    { { "通信设备", "TXSB" }, { "通信", "TX" }, 120, true,  42, 8, 42 },
    { { "消费电子", "XFDZ" }, { "电子", "DZ" }, 250, true,  33, 9, 48 },
    { { "汽车", "QC" },       { "汽车", "QC" }, 220, true,  25, 9, 58 },
    { { "电池", "DC" },       { "新能", "XN" }, 110, true,  27, 11, 57 },
    { { "电力", "DL" },       { "电力", "DL" }, 100, false, 17, 9, 62 },
    { { "煤炭", "MT" },       { "煤业", "MY" }, 35,  false, 11, 13, 48 },
    { { "钢铁", "GT" },       { "钢铁", "GT" }, 45,  false, 17, 5, 58 },
    { { "化工", "HG" },       { "化工", "HG" }, 290, true,  24, 9, 46 },
    { { "机械", "JX" },       { "重工", "ZG" }, 300, true,  31, 8, 48 },
    { { "物流", "WL" },       { "物流", "WL" }, 110, false, 17, 9, 48 },
    { { "食品", "SP" },       { "食品", "SP" }, 120, false, 25, 13, 38 } } };

// Some of the companies of these industries belong to a concept.
struct ConceptRow : Word { std::array<Industry, 3> industries; };

constexpr std::array<ConceptRow, 12> concepts { {
    { { "人工智能", "RGZN" }, { software, chips, telecom } },
    { { "新能源车", "XNYC" }, { cars, batteries, chemicals } },
    { { "芯片", "XP" },       { chips, electronics, telecom } },
    { { "储能", "CN" },       { batteries, power, machines } },
    { { "机器人", "JQR" },    { machines, cars, electronics } },
    { { "云计算", "YJS" },    { software, telecom, electronics } },
    { { "数据要素", "SJYS" }, { software, telecom, brokers } },
    { { "创新药", "CXY" },    { medicine, devices, chemicals } },
    { { "军工", "JG" },       { machines, telecom, steel } },
    { { "光伏", "GF" },       { batteries, power, chips } },
    { { "低空经济", "DKJJ" }, { machines, transport, batteries } },
    { { "国企改革", "GQGG" }, { power, steel, banks } } } };

struct RegionRow : Word { int companies; };

constexpr std::array<RegionRow, 31> regions { {
    { { "北京", "BJ" }, 475 }, { { "上海", "SH" }, 440 }, { { "广东", "GD" }, 870 }, { { "江苏", "JS" }, 690 },
    { { "浙江", "ZJ" }, 710 }, { { "山东", "SD" }, 310 }, { { "四川", "SC" }, 175 }, { { "湖北", "HB" }, 150 },
    { { "福建", "FJ" }, 170 }, { { "湖南", "HN" }, 145 }, { { "安徽", "AH" }, 175 }, { { "陕西", "SX" }, 80 },
    { { "河南", "HN" }, 110 }, { { "江西", "JX" }, 90 }, { { "辽宁", "LN" }, 85 }, { { "河北", "HB" }, 80 },
    { { "重庆", "CQ" }, 75 }, { { "天津", "TJ" }, 70 }, { { "新疆", "XJ" }, 60 }, { { "吉林", "JL" }, 48 },
    { { "广西", "GX" }, 41 }, { { "云南", "YN" }, 41 }, { { "山西", "SX" }, 40 }, { { "黑龙江", "HLJ" }, 38 },
    { { "贵州", "GZ" }, 35 }, { { "甘肃", "GS" }, 35 }, { { "海南", "HN" }, 27 }, { { "内蒙古", "NMG" }, 25 },
    { { "西藏", "XZ" }, 22 }, { { "宁夏", "NX" }, 16 }, { { "青海", "QH" }, 10 } } };

// byTotal: its members weigh by all their shares, not by the free ones.
struct IndexRow { const char* code; const char* name; const char* initials; double first; const char* members; bool byTotal = false; };

constexpr std::array<IndexRow, 9> indices { {
    { "SH000001", "上证指数", "SZZS",  3000,  "SHind365" },
    { "SH000016", "上证50",   "SZ50",  2600,  "qn_3_000016" },
    { "SH000300", "沪深300",  "HS300", 3800,  "qn_3_000300" },
    { "SH000688", "科创50",   "KC50",  900,   "qn_1_sec_101" },
    { "SH000905", "中证500",  "ZZ500", 5500,  "qn_3_000905" },
    { "SZ399001", "深证成指", "SZCZ",  10000, "SZI00051" },
    { "SZ399005", "中小100",  "ZX100", 6300,  "SZI00052" },
    { "SZ399006", "创业板指", "CYBZ",  2000,  "SZI00131" },
    { "SZ399106", "深证综指", "SZZZ",  1900,  "SZI00051", true } } };

}
