#pragma once

// The records of the market: instruments, sectors, quotes, bars, minutes, ticks, money flow, finance.

#include <array>
#include <cmath>
#include <cstdint>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "mdlink/types.h"

namespace mdlink {
struct FinSupplement {                   // figures that the financial getters read; NaN = no value
    enum { cashPerShare = 14, totalAssets, mainIncome, mainProfit, netProfit, netMargin, incomeGrowth,
           dividendYield, floatRatio, holders, profitGrowth };      // 0 to 13 unused; mainIncome is the 17th
    std::string code, name;
    std::array<double, 25> figures;
    FinSupplement () { figures.fill (std::nan ("")); }
};
}

namespace v1 {

enum ObjType : int {
    objIndex = 0, objStock = 1,          // index; A share
    objAfterHours = 9,                   // A share with after-hours trading, 15:05 to 15:30
    objBShare = 10, objSector = 9900,
    objFunctionKey = 9001, objFormula = 9002                        // search candidates only
};

struct ObjInfo {                         // instrument. Stored search histories hold the 16 fields in this order
    std::string  code;                   // "SH600000"; empty = no instrument. Function key: the key
    std::string  name;                   // formula: the formula's name
    std::string  shortCode;              // "600000", as lists show it; empty = unknown
    std::string  label;                  // the name again: the text that the stock picker returns
    std::int32_t category = -1;          // 0 index, 1 stock, 9900 sector, 9001 function key, 9002 formula
    std::int32_t type = -1;              // ObjType; 9001 and 9002 stand here too
    std::int32_t flags = 0;              // 1 ChiNext, 2 STAR, 4 margin trading, 8 new, 16 and 32 northbound SH, SZ
    std::int32_t volumeUnit = 0;         // shares per hand: 100; 0 = unknown, read as 1
    double       preClose = 0;           // price, of the data day
    double       limitRatio = 0;         // daily limit: 0.05, 0.1, 0.2; 0 = none
    double       limitUp = 0, limitDown = 0;                        // price; 0 = none
    double       floatShares = 0;        // shares
    std::int32_t decimals = -1;          // of prices: 2 or 3; -1 = unknown
    std::int32_t listDay = 0;            // first trading day, yyyymmdd
    std::int32_t reserved = 0;

    int    getType () const              { return type; }
    bool   checkType (int t) const       { return type == t; }
    bool   isIndex () const              { return type == objIndex || type == objSector; }
    bool   isGem () const                { return flags & 1; }
    bool   isSciTechInno () const        { return flags & 2; }
    bool   isMTSS () const               { return flags & 4; }
    bool   isNewStock () const           { return flags & 8; }
    bool   checkLuGuTong (int m) const   { return (flags >> 4) & m & 3; }   // 1 Shanghai, 2 Shenzhen, 3 either
    int    getDecimal () const           { return decimals; }
    double changeLimit () const          { return limitRatio; }
    bool   operator== (const ObjInfo&) const = default;
};

struct Minimal { std::string code, name; };                         // one entry of the local copy of stock groups

struct stBlock {                         // sector, market, board or index with members
    std::string blockId;                 // list source and "sectorCode" of the factor catalogue; empty = none
    std::string blockName;
    std::string blockCode;               // instrument under which it is quoted; empty = not quoted
    std::list<std::string> stocks;       // member codes in display order; may be sectors or indices
};

struct Dyna {                            // full quote. [n] = column id
    std::string  code, name;
    std::string  leadingCode;            // sector: member that rose most; else empty
    std::int64_t time = 0;               // seconds since 1970; its date is the market date
    double lastPrice = 0;                // [33, 40]
    double preClose = 0;                 // [34] reference of all changes
    double openPrice = 0, highPrice = 0, lowPrice = 0;              // [36, 37, 38] 0 = not traded yet
    double averagePrice = 0;             // [202] amount / volume
    std::int64_t volume = 0;             // [42] shares today, after-hours trades not counted
    double amount = 0;                   // [43] yuan
    std::int64_t tradeCount = 0, volumePerTrade = 0;
    std::int64_t lastVolume = 0;         // [195] shares of the last tick
    double innerVolume = 0, outerVolume = 0;                        // [196, 197] shares; sum = volume
    double change = 0;                   // [198] lastPrice - preClose
    double changeRatio = 0;              // [199] percent: 1.5 = 1.5 %
    double riseSpeed = 0;                // [200] fraction: 0.015 = 1.5 %
    double amplitude = 0;                // [201] percent
    double orderRatio = 0;               // [203] percent
    double volumeRatio = 0;              // [205] plain number
    std::int32_t risingCount = 0, fallingCount = 0, flatCount = 0;  // [213, 214, -] members of an index or sector
    double limitUpPrice = 0, limitDownPrice = 0;                    // [216, 217] 0 = no limit
    double change3Day = 0, change5Day = 0, change10Day = 0, change20Day = 0;   // [220, 222, 227, 235] fraction
    double change1Min = 0, change5Min = 0;                          // [230, 231] fraction
    double turnoverRate = 0;             // [256] percent
    double peDynamic = 0, pbRatio = 0;   // [258, 259]
    double floatMarketValue = 0, totalMarketValue = 0;              // [260, 261] yuan
    std::int64_t mainNet = 0;            // [289] yuan
    double totalShares = 0, floatShares = 0;                        // not filled here: the caller takes Financial's
    double carried = 0;                  // not filled; kept across updates by the caller
    std::int64_t afterHoursVolume = 0;   // shares
    double afterHoursAmount = 0;         // yuan
    double IncreaseSpeed () const        { return riseSpeed; }
};

struct FiveOrder {                       // five levels; index 0 = best; price 0 = no order
    std::string  code, name;
    std::int64_t time = 0;
    double       preClose = 0;
    double       buyPrices[5] {}, sellPrices[5] {};
    std::int64_t buyVolumes[5] {}, sellVolumes[5] {};               // shares
    double       orderRatio = 0;         // percent: (buy - sell) / (buy + sell) x 100
    double       orderDiff = 0;          // shares: buy - sell
    double       limitUpPrice = 0, limitDownPrice = 0;              // exact doubles, never through a float
    std::uint8_t phaseCode = 0;          // 23 = call auction at either end of the day, else the trading status
    std::int64_t auctionBuyVolume = 0, auctionSellVolume = 0;       // shares at the matched price, phase 23 only
};

struct HisQuote {                        // one K-line bar, one minute or one call-auction record
    std::string  code;
    std::int64_t time = 0;               // seconds since 1970; 0 = empty slot
    double price = 0;                    // minute: last price; auction: matched price
    double open = 0, high = 0, low = 0, close = 0;                  // bar
    std::int64_t volume = 0;             // shares of the bar or minute; auction: matched
    double amount = 0;                   // yuan of the bar or minute
    double average = 0;                  // minute: average price of the day so far
    double leading = 0, bullBear = 0;    // minute of SH000001, SZ399001, SZ399006, SH000688; else 0
    double preClose = 0;                 // written by the caller
    std::int64_t afterHoursVolume = 0;   // shares; auction: unmatched shares
    double afterHoursAmount = 0;         // yuan
    std::int8_t  marker = 0;             // auction: side of the unmatched shares, 1 buy, 0 sell
    std::uint8_t markerKind = 0;         // 2 = call-auction record, its marker is valid
};
using Kline = HisQuote;
std::size_t getSizeOfKline ();           // sizeof (Kline); called before main: touches no global

struct OrderFlow { std::int64_t in = 0, out = 0, buyTotal = 0, sellTotal = 0; };   // yuan
struct FundFlow {                        // money flow of a day, a bar or a minute
    std::string  code, name;
    std::int64_t time = 0;               // equals the time of the bar or minute
    std::int64_t mainNet = 0, mainNet3Day = 0, mainNet5Day = 0, mainNet10Day = 0;  // [289 = 1000, 1001, 1002, 1003] yuan
    double strength = 0, strength3Day = 0, strength5Day = 0, strength10Day = 0;    // [1035 to 1038] percent of floatMarketValue
    OrderFlow superLarge, large, middle, small;
};

struct ExRight_t { std::int64_t time = 0; double cash = 0, bonus = 0; };   // 00:00 of the day; yuan and shares per share

struct Financial {                       // NaN = no value. (n) = number in FINANCE (n)
    std::string code, name;
    double eps, navPerShare, reservePerShare;                       // (1, 2, 3) yuan a share
    double totalShares, roe, floatShares;                           // (4, 5, -) shares, percent, shares (circulating A)
    double peRatio, pbRatio;                                        // (6, 7)
    double currentAssets, fixedAssets, totalLiabilities;            // (8, 9, 10) yuan
    double longTermLiabilities, currentLiabilities;                 // (11, 12) yuan
    double debtRatio, netProfitGrowth, grossMargin;                 // (13, 14, 15) percent
    double netProfit, revenue;                                      // yuan a year
    std::shared_ptr<mdlink::FinSupplement> extra;                   // null = none

    Financial ()  { for (double* p : { &eps, &navPerShare, &reservePerShare, &totalShares, &roe, &floatShares, &peRatio,
                        &pbRatio, &currentAssets, &fixedAssets, &totalLiabilities, &longTermLiabilities, &currentLiabilities,
                        &debtRatio, &netProfitGrowth, &grossMargin, &netProfit, &revenue }) *p = std::nan (""); }
    void   supplement (std::shared_ptr<mdlink::FinSupplement> s)    { extra = std::move (s); }
    double figure (int i) const          { return extra ? extra->figures[i] : std::nan (""); }
    double MgrCashPerShare () const      { return figure (mdlink::FinSupplement::cashPerShare); }   // (16) yuan
    double TotalAssets () const          { return figure (mdlink::FinSupplement::totalAssets); }    // (17) yuan
    double MainIncome () const           { return figure (mdlink::FinSupplement::mainIncome); }     // (18) yuan
    double MainIncomeProfit () const     { return figure (mdlink::FinSupplement::mainProfit); }     // (19) yuan
    double jlr () const                  { return figure (mdlink::FinSupplement::netProfit); }      // (20) yuan
    double jlrl () const                 { return figure (mdlink::FinSupplement::netMargin); }      // (21) percent
    double yysrzzl () const              { return figure (mdlink::FinSupplement::incomeGrowth); }   // (22) percent
    double glsyl () const                { return figure (mdlink::FinSupplement::dividendYield); }  // (23) percent
    double ltbl () const                 { return figure (mdlink::FinSupplement::floatRatio); }     // (24) percent
    double gdzs () const                 { return figure (mdlink::FinSupplement::holders); }        // (25) count
};

struct Tick {
    std::string  code;
    std::int64_t time = 0;
    double       price = 0;
    std::int64_t volume = 0;             // shares of this tick
    std::int64_t tradeCount = 0;
    std::uint8_t direction = 2;          // 1 buy, 0 sell, else none
    std::uint8_t kind = 0;               // 2 = auction match, drawn white
    std::uint8_t boundary = 0;           // not 0 = a separator follows
};
struct stPriVol { double price = 0; std::int64_t buyVolume = 0, sellVolume = 0, otherVolume = 0; };   // shares of the day

struct MinHead {
    std::string  code;                   // minutes: "10.01,10.2,SH600000", previous closes and code; money flow: code. Empty = no data
    std::int32_t date = 0;               // 00:00 of the day, seconds since 1970
    std::uint8_t status = 4;             // trading status; 2 = opening call auction
    double       preClose = 0;           // price, of that day
};
}

namespace mdlink {
struct TickHead   { std::string code; double preClose = 0; bool clear = false; };   // clear: drop all that is held
struct PriVolHead { std::string code; double preClose = 0; bool clear = false; };
}
