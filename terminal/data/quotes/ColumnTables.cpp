// The columns that quotation lists know, and which of them each kind of list shows.

#include <cmath>
#include <functional>
#include <unordered_map>

#include "data/quotes/CQuotationTitleMgr.h"
#include "data/quotes/Numbers.h"
#include "mdlink/QuoteField.h"

namespace quote_columns {

using F = QuoteField;
using Slot = ResultSlot;
using v1::Dyna, v1::Financial, v1::FundFlow, v1::ObjInfo, v1::OrderFlow;
using enum QuoteValue::Colour;
using enum QuoteValue::Missing;

//==============================================================================
// where values come from

template <auto value> constexpr ValueSource quote {
    .group = QuoteColumn::quote, .quote = [] (const Dyna& d) { return double (std::invoke (value, d)); } };
// Reads a data member of FundFlow with .*, while quote above uses std::invoke and so takes member
// functions as well. The unused Dyna is there because orders below needs one, and both have to fit
// the same flow function.
template <auto value> constexpr ValueSource flow {
    .group = QuoteColumn::fundFlow, .flow = [] (const FundFlow& f, const Dyna&) { return double (f.*value); } };
// The value may be a data member (eps), a member function (MainIncome) or a free function that
// takes a Financial (operatingMargin), because std::invoke calls all three alike. A figure that
// needs an argument of its own has to be wrapped first, as in profitGrowth.
template <auto value> constexpr ValueSource finance {
    .group = QuoteColumn::financial, .finance = [] (const Financial& f) { return std::invoke (value, f); } };
// Borrows the functions of the two templates, so that this one source can be read from a Dyna or
// from a FundFlow. The initialisers go by position, so the line depends on group, quote and flow
// being the first three members of ValueSource, in that order.
constexpr ValueSource mainNet { QuoteColumn::fundFlow, quote<&Dyna::mainNet>.quote, flow<&FundFlow::mainNet>.flow };   // in both
// Has no function to read the value, but names the slot in which the figure is found. owner below
// has the same group and names no slot.
template <Slot::Id slot> constexpr ValueSource result { .group = QuoteColumn::result, .slot = slot };

// These name a group without a function that reads a number. The group still matters: valueOf
// takes a nonzero one as the sign that a column has its own value. So unknown, which reads
// nothing, gets its column past the check at compile time. leader points to the code of another
// instrument instead of a figure.
constexpr ValueSource basic { QuoteColumn::basic }, owner { QuoteColumn::result }, northbound { QuoteColumn::northbound },
                      margin { QuoteColumn::margin }, hotWheel { QuoteColumn::hotWheel },
                      leader { .group = QuoteColumn::quote, .instrument = &Dyna::leadingCode },
                      unknown { QuoteColumn::quote };                    // the market does not have it

// The money that came by orders of one size.
template <auto size, auto figure> constexpr ValueSource orders {
    .group = QuoteColumn::fundFlow, .flow = [] (const FundFlow& f, const Dyna& d) { return figure (f.*size, d); } };

// The figures given to orders share this signature, though only tradedShare reads from the Dyna. A
// new figure has to keep it, because orders calls each one with the flow of one size and the
// quote.
double in (const OrderFlow& o, const Dyna&)           { return double (o.in); }
double out (const OrderFlow& o, const Dyna&)          { return double (o.out); }
// Keeps the sign: 70 in and 100 out give -30.
double net (const OrderFlow& o, const Dyna&)          { return double (o.in - o.out); }
double traded (const OrderFlow& o, const Dyna&)       { return double (o.buyTotal + o.sellTotal); }
// In percent: 30 of 120 gives 25. A whole that is 0, negative or NaN fails the comparison and
// gives NaN, so there is no division by zero.
double shareOf (double part, double all)              { return all > 0 ? part / all * 100 : std::nan (""); }
// Sets the net against everything that moved: 60 in and 40 out give 20 of 100, so 20. With neither
// in nor out the whole is 0 and the result NaN. While in and out are not negative, it stays
// between -100 and 100.
double netShare (const OrderFlow& o, const Dyna& d)   { return shareOf (net (o, d), double (o.in + o.out)); }
// The whole is the amount of the quote, not a figure of the flow, which is why flow functions get
// a Dyna too. The column therefore depends on both sources: while the quote's amount is 0, the
// result is NaN.
double tradedShare (const OrderFlow& o, const Dyna& d) { return shareOf (traded (o, d), d.amount); }

// In percent: a profit of 15 on an income of 60 gives 25. NaN in either figure passes through, so
// missing figures stay missing.
double operatingMargin (const Financial& f)           { return f.MainIncomeProfit() / f.MainIncome() * 100; }
// figure has to be told which supplement is wanted, while finance passes nothing but the
// Financial, so the argument is fixed here.
double profitGrowth (const Financial& f)              { return f.figure (mdlink::FinSupplement::profitGrowth); }

//==============================================================================
// how they read

constexpr QuoteValue::Form asItIs = nullptr;

// The decimals come from the instrument and are kept within 0 to 5: -1 becomes 0 and 7 becomes 5.
// Ratios such as LiangBi, ZhenFu and ShiYingLv use this form too, so their decimals also vary with
// the instrument.
juce::String price (double v, const ObjInfo& info)    { return formatDecimals (v, std::clamp (info.decimals, 0, 5)); }
// Ignores the instrument but keeps the parameter, since the forms in the table share one
// signature. hands and positive build on it.
juce::String count (double v, const ObjInfo&)         { return formatDecimals (v, 0); }
// For a value that is already in percent, such as a result of shareOf. percent multiplies by 100
// before it calls this; taking the wrong one of the two makes a figure a hundred times too large
// or too small.
juce::String twoDecimals (double v, const ObjInfo&)   { return formatDecimals (v, 2); }
// Adds the sign but does not multiply, so the value must already be in percent. It serves columns
// whose captions do not show the sign, such as ccassHoldingChg.
juce::String percentSign (double v, const ObjInfo&)   { return formatDecimals (v, 2) + "%"; }
// units and hands pass their results through this form, so a change here alters volumes as well as
// money.
juce::String amount (double v, const ObjInfo&)        { return formatAmountText (v, 2, false); }
// 25000 shares at a unit of 100 are passed on as 250. A unit of 0 or less counts as 1, which
// avoids a division by zero and a change of sign.
juce::String units (double v, const ObjInfo& info)    { return amount (v / std::max (1, info.volumeUnit), info); }
juce::String heat (double v, const ObjInfo&)          { return formatAmountText (v, 4, false); }
// The decimals are a template argument because a form is called with just the value and the
// instrument. number<2>, number<3> and number<4> in the table are thus three separate functions.
// The last argument is true here, while amount and heat pass false.
template <int decimals> juce::String number (double v, const ObjInfo&) { return formatAmountText (v, decimals, true); }

// Reckons 100 shares to a hand whatever the volumeUnit of the instrument; units is the form that
// goes by that.
juce::String hands (double shares, const ObjInfo& info)
{
    // A part of a hand is dropped, not rounded: 1999 shares are 19 hands, and 99 shares are 0.
    const auto number = std::floor (shares / 100);
    // Up to 10000 hands the number is written out in full; more go through amount. The test comes
    // after the floor, so 1000099 shares still count as 10000, and 1000100 are the first to be
    // shortened.
    return number <= 10000 ? count (number, info) : amount (number, info);
}

// These come as a fraction.
juce::String percent (double v, const ObjInfo& info)        { return twoDecimals (v * 100, info); }
// Multiplies first and then takes the instrument's decimals: 0.0523 reads 5.23 with 2 decimals and
// 5.230 with 3.
juce::String percentAsPrice (double v, const ObjInfo& info) { return price (v * 100, info); }
// Passes 0.875 on as 87.5, so the source has to deliver a fraction and not percent.
juce::String hundredfold (double v, const ObjInfo& info)    { return number<2> (v * 100, info); }
// 0.85 gives 85 with the suffix behind it. The suffix is a wide literal because juce::String takes
// a plain char literal to be ASCII, which these characters are not.
juce::String positive (double v, const ObjInfo& info)       { return count (v * 100, info) + juce::String (L"%正面"); }

//==============================================================================

enum Style { right = 0, left = 1, centred = 2,   // where the text stands
             // Each flag is a bit of its own and is added to a position with |: left | unsorted is
             // 5, centred | fixed is 10. right is 0 and cannot be tested with &, so it applies
             // when neither left nor centred is set. A new flag needs the next free bit, 64.
             unsorted = 4, fixed = 8,            // fixed: the row number, neither sorted nor resized
             // Both reach the catalogue as booleans and do not affect the numbers made from the
             // other styles, so they go with any position: MarketPK is left | unsorted | button.
             marked = 16, button = 32 };

struct Look
{
    // Must stay without explicit, because rows rely on the conversion: a bare 75 becomes a Look 75
    // wide, right-aligned, with a minimum of 30. In braces a row can add the style, as in { 72,
    // marked }, and then the minimum, as in { 80, marked, 50 }.
    constexpr Look (int w, int s = right, int least = 30) : width (w), style (s), minimumWidth (least) {}

    int width, style, minimumWidth;
};

// The last two members may be left out: valueOf then looks for a value by fieldId, and the tooltip
// stays empty. A row with fieldId 0 needs its own value, because the search would end at
// ChaoDaDanLiuRu, the first row with field 0 and a form, and the check at compile time would not
// notice. A key must not contain a space, since the sets are split there.
struct Column { const char* key; const char* caption; int fieldId; Look look; QuoteValue value = {}; const char* tooltip = ""; };

// A new column is one row here and its key in the lists below that show it; the market ranks by its field. A column
// without a value of its own shows that of its field. The order counts: the first with a key or a field is found.
constexpr Column columns[]
{
    { "XuHao", "序号", F::rowNumber, { 50, centred | fixed }, basic },
    { "DaiMa", "代码", F::code, { 70, left }, basic },
    { "MingCheng", "名称", F::name, { 80, left }, basic },
    { "LingZhangGu", "领涨股", F::volumeRatio, { 100, unsorted }, leader },
    { "ZuiXin", "最新", F::lastPrice, { 72, marked }, { quote<&Dyna::lastPrice>, price, againstClose, notPositive } },
    { "XianJia", "现价", F::lastPrice, { 80, marked, 50 } },
    { "ZhangDie", "涨跌", F::change, 75, { quote<&Dyna::change>, price, bySign } },
    { "DieSu", "跌速", F::riseSpeed, 80, { quote<&Dyna::IncreaseSpeed>, percent, bySign } },
    { "DieSu%", "跌速%", F::riseSpeed, 80 },
    { "ZongShou", "总手", F::volume, 80, { quote<&Dyna::volume>, hands } },
    { "ChengJiaoLiang", "成交量", F::volume, 80 },
    { "HuanShouLv", "换手率%", F::turnoverRate, 80, { quote<&Dyna::turnoverRate>, twoDecimals, plain, notPositive } },
    { "XianShou", "现手", F::lastVolume, 70, { quote<&Dyna::lastVolume>, hands } },
    { "ZuoShou", "昨收", F::previousClose, 80, { quote<&Dyna::preClose>, price, plain, notPositive } },
    { "ZongJinE", "总金额", F::amount, 90, { quote<&Dyna::amount>, amount, amountColour } },
    { "ZongE", "总额", F::amount, 80 },
    { "JinE", "金额", F::amount, 80 },
    { "JunJia", "均价", F::averagePrice, 75, { quote<&Dyna::averagePrice>, price, plain, notPositive } },
    { "ChengJiaoE", "成交额", F::amount, 80, { quote<&Dyna::amount>, amount } },
    { "KaiPanJai", "开盘价", F::openPrice, 80, { quote<&Dyna::openPrice>, price, againstClose, notPositive } },
    { "JinKai", "今开", F::openPrice, 75 },
    { "ZuiGaoJia", "最高价", F::highPrice, 80, { quote<&Dyna::highPrice>, price, againstClose, notPositive } },
    { "ZuiGao", "最高", F::highPrice, 80 },
    { "ZuiDiJia", "最低价", F::lowPrice, 80, { quote<&Dyna::lowPrice>, price, againstClose, notPositive } },
    { "ZuiDi", "最低", F::lowPrice, 80 },
    { "LiangBi", "量比", F::volumeRatio, 80, { quote<&Dyna::volumeRatio>, price } },
    { "LiangBi%", "量比%", F::volumeRatio, 80 },
    { "LiDu", "力度", F::volumeRatio, 50 },
    { "ZhenFu", "振幅", F::amplitude, 80, { quote<&Dyna::amplitude>, price } },
    { "ZhenFu%", "振幅%", F::amplitude, 80 },
    { "ZhangTing", "涨停", F::limitUpPrice, 80, { quote<&Dyna::limitUpPrice>, price, rise } },
    { "DieTing", "跌停", F::limitDownPrice, 80, { quote<&Dyna::limitDownPrice>, price, fall } },
    { "ShiYingLv", "市盈率", F::peDynamic, 80, { quote<&Dyna::peDynamic>, price, plain, zero } },
    { "ShiYingLvDong", "动态市盈率", F::peDynamic, 80 },
    { "ShiJingLv", "市净率", F::pbRatio, 80, { quote<&Dyna::pbRatio>, price, plain, zero } },
    { "ZongShiZhi", "总市值", F::totalMarketValue, 90, { quote<&Dyna::totalMarketValue>, amount, plain, notPositive } },
    { "LiuTongShiZhi", "流通市值", F::floatMarketValue, 90, { quote<&Dyna::floatMarketValue>, amount } },
    { "WaiPan", "外盘", F::outerVolume, 90, { quote<&Dyna::outerVolume>, units } },
    { "WeiBi", "委比%", F::orderRatio, 65, { quote<&Dyna::orderRatio>, twoDecimals, asPrice } },
    { "NeiPan", "内盘", F::innerVolume, 90, { quote<&Dyna::innerVolume>, units } },
    { "ZhangSu", "涨速", F::riseSpeed, 60 },
    { "ZhangSu%", "涨速%", F::riseSpeed, 60 },
    { "SuDu%", "速度%", F::riseSpeed, 60 },
    { "QiangDu", "强度", F::changeRatio, 65, { quote<&Dyna::changeRatio>, twoDecimals, bySign } },
    { "ZhangJiaShu", "涨家数", F::risingCount, 100, { quote<&Dyna::risingCount>, count } },
    { "DieJiaShu", "跌家数", F::fallingCount, 100, { quote<&Dyna::fallingCount>, count } },
    { "DieFu%", "跌幅%", F::changeRatio, 65 },
    { "DieFu_1_min%", "跌幅%", F::change1Min, 65, { quote<&Dyna::change1Min>, percent, bySign } },
    { "DieFu_5_min%", "跌幅%", F::change5Min, 65, { quote<&Dyna::change5Min>, percent, bySign } },
    { "ZhangFu", "涨幅", F::changeRatio, 65 },
    { "ZhangFu%", "涨幅%", F::changeRatio, 65 },
    { "ZhangFu_1_min%", "涨幅%", F::change1Min, 65 },
    { "ZhangFu_5_min%", "涨幅%", F::change5Min, 65 },
    { "ZhangFu_3", "3日涨幅%", F::change3Day, 90, { quote<&Dyna::change3Day>, percentAsPrice, bySign } },
    { "ZhangFu_5", "5日涨幅%", F::change5Day, 90, { quote<&Dyna::change5Day>, percentAsPrice, bySign } },
    { "ZhangFu_10%", "10日涨幅%", F::change10Day, 90, { quote<&Dyna::change10Day>, percentAsPrice, bySign } },
    { "ZhangFu_20%", "20日涨幅%", F::change20Day, 90, { quote<&Dyna::change20Day>, percentAsPrice, bySign } },
    { "ZhangSu%", "涨速%", F::change5Min, 55 },
    { "JieduanZiJiLiJingE", "阶段资金净额", 1004, 100, unknown },
    { "ZiJinJingE", "主力净额", F::mainNetToday, 90, { flow<&FundFlow::mainNet>, amount, bySign } },
    { "ZiJinJingLiuRu", "主力净额", F::mainNet, 90, { mainNet, amount, bySign } },
    { "ZhuLiJingE_3_Day", "3日主力净额", F::mainNet3Day, 100, { flow<&FundFlow::mainNet3Day>, amount, bySign } },
    { "ZhuLiJingE_5_Day", "5日主力净额", F::mainNet5Day, 100, { flow<&FundFlow::mainNet5Day>, amount, bySign } },
    { "ZhuLiJingE_10_Day", "10日主力净额", F::mainNet10Day, 100, { flow<&FundFlow::mainNet10Day>, amount, bySign } },
    { "ChaoDaDanLiuRu", "流入", 0, 80, { orders<&FundFlow::superLarge, in>, amount, rise } },
    { "ChaoDaDanLiuChu", "流出", 0, 100, { orders<&FundFlow::superLarge, out>, amount, fall } },
    { "ChaoDaDanJingE", "净额", 0, 100, { orders<&FundFlow::superLarge, net>, amount, bySign } },
    { "ChaoDaDanJingEZhanBi%", "净额占比%", 0, 80, { orders<&FundFlow::superLarge, netShare>, twoDecimals, asPrice } },
    { "ChaoDaDanZongE", "总额", 0, 80, { orders<&FundFlow::superLarge, traded>, amount } },
    { "ChaoDaDanZongEZhanBi%", "总额占比%", 0, 80, { orders<&FundFlow::superLarge, tradedShare>, twoDecimals } },
    { "DaDanLiuRu", "流入", 0, 80, { orders<&FundFlow::large, in>, amount, rise } },
    { "DaDanLiuChu", "流出", 0, 100, { orders<&FundFlow::large, out>, amount, fall } },
    { "DaDanJingE", "净额", 0, 100, { orders<&FundFlow::large, net>, amount, bySign } },
    { "DaDanJingE1", "大单净额", 0, { 100, unsorted }, { orders<&FundFlow::large, net>, amount, bySign } },
    { "DaDanJingEZhanBi%", "净额占比%", 0, 80, { orders<&FundFlow::large, netShare>, twoDecimals, asPrice } },
    { "DaDanZongE", "总额", 0, 80, { orders<&FundFlow::large, traded>, amount } },
    { "DaDanZongEZhanBi%", "总额占比%", 0, 80, { orders<&FundFlow::large, tradedShare>, twoDecimals } },
    { "ZhongDanLiuRu", "流入", 0, 80, { orders<&FundFlow::middle, in>, amount, rise } },
    { "ZhongDanLiuChu", "流出", 0, 100, { orders<&FundFlow::middle, out>, amount, fall } },
    { "ZhongDanJingE", "净额", 0, 100, { orders<&FundFlow::middle, net>, amount, bySign } },
    { "ZhongDanJingEZhanBi%", "净额占比%", 0, 80, { orders<&FundFlow::middle, netShare>, twoDecimals, bySign } },
    { "ZhongDanZongE", "总额", 0, 80, { orders<&FundFlow::middle, traded>, amount } },
    { "ZhongDanZongEZhanBi%", "总额占比%", 0, 80, { orders<&FundFlow::middle, tradedShare>, twoDecimals } },
    { "XiaoDanLiuRu", "流入", 0, 80, { orders<&FundFlow::small, in>, amount, rise } },
    { "XiaoDanLiuChu", "流出", 0, 100, { orders<&FundFlow::small, out>, amount, fall } },
    { "XiaoDanJingE", "净额", 0, 100, { orders<&FundFlow::small, net>, amount, bySign } },
    { "XiaoDanJingEZhanBi%", "净额占比%", 0, 80, { orders<&FundFlow::small, netShare>, twoDecimals, bySign } },
    { "XiaoDanZongE", "总额", 0, 80, { orders<&FundFlow::small, traded>, amount } },
    { "XiaoDanZongEZhanBi%", "总额占比%", 0, 80, { orders<&FundFlow::small, tradedShare>, twoDecimals } },
    { "JieRuQiangDu%", "介入强度%", F::strength, 100, { flow<&FundFlow::strength>, number<3>, bySign, forNewStocks },
      "介入强度：主力净额占流通市值比例，用于判断主力资金介入程度" },
    { "JieRuQiangDu3%", "3日介入强度%", F::strength3Day, 120, { flow<&FundFlow::strength3Day>, number<3>, bySign, forNewStocks },
      "3日介入强度：3日主力净额占流通市值比例，用于判断主力资金介入程度" },
    { "JieRuQiangDu5%", "5日介入强度%", F::strength5Day, 120, { flow<&FundFlow::strength5Day>, number<3>, bySign, forNewStocks },
      "5日介入强度：5日主力净额占流通市值比例，用于判断主力资金介入程度" },
    { "JieRuQiangDu10%", "10日介入强度%", F::strength10Day, 130, { flow<&FundFlow::strength10Day>, number<3>, bySign, forNewStocks },
      "10日介入强度：10日主力净额占流通市值比例，用于判断主力资金介入程度" },
    { "StrategyName", "策略名称", 0, { 140, left | unsorted }, owner },
    { "StrategyType", "策略类型", 0, { 100, left }, owner },
    { "JinRiShouYi", "今日收益", F::yieldToday, 100, owner },
    { "LeiJiShouYi", "累计收益", F::yieldInAll, 100, owner },
    { "ZuiDaHuiChe", "最大回撤", F::worstLoss, 100, owner },
    { "ChuangJianRiQi", "创建日期", F::createdAt, 100, owner },
    { "MyStrategyOperation", "操作", 0, { 120, centred | unsorted }, owner },
    { "ChengBen", "成本", 312, 80, result<Slot::cost> },
    { "JianCangShiJian", "建仓时间", F::openedAt, 80, result<Slot::openedAt> },
    { "QingCangShiJian", "清仓时间", F::closedAt, 80, result<Slot::closedAt> },
    { "YingKui", "盈亏", 300, 80, result<Slot::profit> },
    { "MaiRuJunJia", "买入均价", 301, 80, result<Slot::buyPrice> },
    { "MaiChuJunJia", "卖出均价", 302, 80, result<Slot::sellPrice> },
    { "ChengJiaoRiQi", "成交日期", F::matchedAt, { 80, left }, result<Slot::matchedAt> },
    { "ChengJiaoShuLiang", "成交数量", 303, 80, result<Slot::matchVolume> },
    { "ChengJiaoJunJia", "成交均价", 304, 80, result<Slot::matchPrice> },
    { "JiaoYiMingCheng", "交易名称", 0, { 120, left | unsorted }, owner },
    { "YeWuLeiXing", "业务类型", 0, { 80, left | unsorted }, owner },
    { "YunXingZhuangTai", "运行状态", 0, { 100, left | unsorted }, owner },
    { "PinLv", "频率", 0, { 70, left | unsorted }, owner },
    { "ChiCangShiZhi", "持仓市值", F::positionValue, 120, owner },
    { "ChiCangZhanBi", "持仓占比", F::positionShare, 100, owner },
    { "FuDongYingKui", "浮动盈亏", F::floatingProfit, 150, owner },
    { "ChuangJianShiJian", "创建时间", F::createdAt, 150, owner },
    { "YunXingShiJian", "运行时间", F::runSince, 150, owner },
    { "JiaoYiCaoZuo", "操作", 0, { 200, centred | unsorted }, owner },
    { "MaiRuChengBen", "买入成本", 294, 120, result<Slot::cost> },
    { "YingKuiBiLi%", "盈亏比例%", 295, 120, result<Slot::yield> },
    { "ChiGuTianShu", "持股天数", 296, 120, result<Slot::daysHeld> },
    { "CangWeiZhanBi%", "仓位占比%", 297, 120, result<Slot::shareOfMoney> },
    { "XiWeiZiJin", "龙虎资金", 500, 80, { result<Slot::seatFunds>, number<2>, amountColour } },
    { "JiGouZiZin", "机构资金", 518, 80, { owner, number<2>, amountColour } },
    { "GaoGuanZijin", "高管资金", 502, 80, { owner, number<2>, amountColour } },
    { "ZhuLiZiJin", "5日主力净额", 501, 80, { result<Slot::mainFunds>, number<2>, amountColour } },
    { "QiangChouLongHu", "龙虎资金", 0, { 80, unsorted }, result<Slot::seatBought> },
    { "QiangChouJiGou", "机构资金", 0, { 80, unsorted }, result<Slot::institutionBought> },
    { "QiangChouZhuLi", "主力资金", 0, { 80, unsorted }, result<Slot::mainForceBought> },
    { "YanBaoBiaoTi", "研报标题", 504, { 120, left | unsorted }, owner },
    { "YanJiuYuan", "研究员", 0, { 80, left | unsorted }, result<Slot::researcher> },
    { "YanBaoRiQi", "研报日期", 503, { 80, left }, result<Slot::reportDay> },
    { "LeiXing", "类型", 505, { 80, left }, result<Slot::side> },
    { "HoldingAll", "期末持股总数", 506, 100, { owner, number<2>, amountColour } },
    { "ZhanLiuTongBi%", "占流通股比例%", 507, 100, { owner, number<2>, amountColour } },
    { "ZengJianGuShu", "增减股数", 508, 80, { owner, number<2>, amountColour } },
    { "YuQiYingShou", "预期营收", 509, 80, { result<Slot::expectedRevenue>, number<2>, amountColour } },
    { "YuQiJingLi", "预期净利", 510, 80, { result<Slot::expectedProfit>, number<2>, amountColour } },
    { "YuQiMeiGuShouYi", "预期每股收益", 511, 80, { result<Slot::expectedEarnings>, number<4>, amountColour } },
    { "YuQiShiYingLv", "预期市盈率", 512, 80, { result<Slot::expectedPe>, number<2>, amountColour } },
    { "TouZiPingJi", "投资评级", 513, { 80, left | unsorted }, result<Slot::rating> },
    { "News", "最新消息", 514, { 250, left | unsorted }, result<Slot::news> },
    { "DriveEvent", "驱动事件", 515, { 250, left | unsorted }, result<Slot::event> },
    { "YuQing", "舆情", 516, { 80, left }, { result<Slot::opinion>, positive, rise },
      "舆情：当前股票24小时、48小时关联的最新利好新闻分值" },
    { "ReDu", "热度", 517, 80, { result<Slot::heat>, heat, rise },
      "当前概念板块的热度值" },
    { "StrengthStatus", "强弱状态", 550, 80, { result<Slot::strengthState>, asItIs, whenLeading },
      "行业强弱状态：根据该行业指数涨幅与全市场CY指数涨幅比较判断强弱状态。分为3种状态：启动、领跑、跟随" },
    { "StrengthRadio%", "强弱系数%", 551, 80, { result<Slot::strengthFactor>, hundredfold },
      "行业强弱系数：衡量行业涨幅强弱的系数" },
    { "StartTime", "启动时间", 552, 80, result<Slot::daysSinceStart>,
      "启动时间：最近一次启动到当前时间的交易日天数" },
    { "ToggleComponent", "全选", 554, { 40, left | unsorted }, owner },
    { "CheckBoxComponent", "_CheckBoxComponent", 0, { 25, unsorted, 40 }, owner },
    { "MarketPK", "PK市场", 555, { 80, left | unsorted | button }, { result<Slot::againstMarket>, asItIs, whenLeading },
      "PK市场：指个股与所属市场指数涨幅做比较，判断强弱状态。分为3种状态：启动、领跑、跟随" },
    { "HangYePK", "PK行业", 556, { 80, left | unsorted | button }, { result<Slot::againstIndustry>, asItIs, whenLeading },
      "PK行业：指个股与所属行业指数涨幅做比较，判断强弱状态。分为3种状态：启动、领跑、跟随" },
    { "HangYe", "所属行业", 558, { 80, left | unsorted }, basic },
    { "Market", "所属市场", 557, { 100, left | unsorted }, owner },
    { "ChiGuJiGou", "持股机构", 0, { 50, left | unsorted }, owner },
    { "YuQiJingLiRunZengZhangLv%", "预期净利润增长率%", 1032, 100, { result<Slot::expectedGrowth>, number<2>, amountColour } },
    { "HotWheel", "empty", 553, { 50, left | unsorted }, hotWheel },
    { "ccassHolding", "本期持股", 1040, 80, { owner, amount } },
    { "LastCcassHolding", "上期持股", 1041, 80, { owner, amount } },
    { "ccassHoldingChg", "变动", 1042, 80, { owner, percentSign, bySign } },
    { "marketCapitalization", "持股市值", 1043, 80, { owner, amount } },
    { "floatShareholdRatio", "占流通股比", 1044, 80, { owner, percentSign, rise } },
    { "totalShareholdRatio", "占总股本比", 1045, 80, { owner, percentSign, rise } },
    { "TiaoRuTiaoChuShiJian", "调入/调出时间", 310, { 100, right, 50 }, result<Slot::changedAt> },
    { "CaoZuo", "操作", 311, { 50, centred | unsorted }, result<Slot::side> },
    { "LiChangJia", "离场价", 313, 80, result<Slot::exitPrice> },
    { "LeiJiZhangFu", "累计涨幅%", 314, 80, { result<Slot::riseSince>, asItIs, gain } },
    { "ChiCangYingKui%", "持仓盈亏%", 315, 80, { result<Slot::profit>, asItIs, gain } },
    { "CeLueBiaoDi", "策略标的", 0, { 230, left | unsorted }, owner },
    { "CeLueStatus", "策略状态", 0, { 80, left | unsorted }, owner },
    { "JiaGeQuJian", "价格区间", 0, { 135, left | unsorted, 100 }, owner },
    { "JiZhunJia", "基准价", 0, { 80, unsorted }, owner },
    { "MaiMaiWeiTuo", "买卖委托", 0, { 290, left | unsorted }, owner },
    { "ZhangDieLeiXing", "涨跌类型", 0, { 250, left | unsorted }, owner },
    { "CeLueShouYi%", "策略收益%", 0, { 80, unsorted }, owner },
    { "BiaoDiTongQiZhangFu", "同期涨幅%", 0, { 90, unsorted }, owner },
    { "MaiRuCiShu", "买入次数", 0, { 80, unsorted }, owner },
    { "MaiChuCiShu", "卖出次数", 0, { 80, unsorted }, owner },
    { "YouXiaoQi", "有效期", 0, { 130, left | unsorted }, owner },
    { "CeLueCaoZuo", "操作", 0, { 200, left | unsorted }, owner },
    { "Time", "时间", 32, { 135, left }, owner },
    { "XinHaoTip", "信号提示", 1019, { 176, left | unsorted }, owner },
    { "Style", "风格", 1020, { 50, left | unsorted }, owner },
    { "Source", "来源", 1021, { 192, left | unsorted }, owner },
    { "ZuiGaoZhangFu%", "最高涨幅%", 1022, 80, { owner, asItIs, gain } },
    { "QuJianZhangFu%", "区间涨幅%", 1023, 80, { owner, asItIs, gain } },
    { "TiaoRuJiaGe", "调入价格", 1025, 80, owner },
    { "TiaoRuShiJian", "调入时间", 1024, 80, owner },
    { "TiaoChuJiaGe", "调出价格", 1027, 80, owner },
    { "TiaoChuShiJian", "调出时间", 1026, 80, owner },
    { "RuChiJiaGe", "入池价格", 1029, 80, owner },
    { "RuChiShiJian", "入池时间", 1028, 80, owner },
    { "CangWei", "仓位%", 1030, 80, result<Slot::weight> },
    { "ZhuangTai", "状态", 1031, 80, owner },
    { "JiHuiXinHao", "机会信号", 0, { 125, left | unsorted }, owner },
    { "FengXianXinHao", "风险信号", 0, { 125, left | unsorted }, owner },
    { "JiGouZengChi", "机构增持金额", 559, 125, result<Slot::institutionFunds>,
      "该资金是以机构持股期末股票价格的移动平均价格*股数进行计算的" },
    { "HuiCeShouYi", "回测收益%", 560, { 80, centred }, result<Slot::testedYield> },
    { "ShangBangLiYou", "上榜理由", 561, { 140, left }, result<Slot::reason> },
    { "HuiCei", "回测", 0, { 50, left | unsorted }, result<Slot::testedModel> },
    { "SignalTip", "信号提醒", 0, { 80, centred | unsorted }, owner },
    { "ShangZhengTongQi_", "上证同期%", 562, 80, { owner, asItIs, gain } },
    { "BianDongRiQi", "变动日期", 563, 80, owner },
    { "BianDongGuShu", "变动股数", 564, 80, { owner, asItIs, gain } },
    { "BianDongJunJia", "变动均价", 565, 80, owner },
    { "BianDongJinE", "变动金额", 566, 80, { owner, asItIs, gain } },
    { "BianDongYuanYin", "变动原因", 567, { 80, left }, owner },
    { "BianDongLeiXing", "变动类型", 568, { 80, left }, owner },
    { "empty", "", 0, { 20, left | unsorted, 20 }, owner },
    { "CeLueMoXing", "策略模型", 0, { 150, left | unsorted, 50 }, owner },
    { "JieTao", "解套", 0, { 50, centred | unsorted, 50 }, owner },
    { "BuyPrice", "买入价格", 0, { 80, unsorted }, owner },
    { "AddTime", "添加时间", 570, 120, owner },
    { "BuyTime", "买入时间", 571, 80, owner },
    { "SellTime", "卖出时间", 572, 80, owner },
    { "BuyPrice2", "买入价", 573, 80, owner },
    { "SellPrice2", "卖出价", 574, 80, owner },
    { "OnceProfit", "单次收益率", 575, 80, { owner, asItIs, gain } },
    { "ChanceRiskSignal", "机会信号/风险信号", 0, { 250, left | unsorted }, owner },
    { "MarginTradingBalance", "融资余额", 520, 80, { margin, amount } },
    { "MarginTradingSellAmt", "融资买入额", 521, 80, margin },
    { "MarginTradingPayAmt", "融资偿还额", 522, 80, margin },
    { "NetMarginTradingSellAmt", "融资净买入额", 523, 100, { margin, amount, bySign } },
    { "MarginTradingSellAmtRatio", "净买入额占成交额%", 524, 130, { margin, twoDecimals, bySign } },
    { "NetMarginTradingSellAmt5", "5日净买入额", 525, 100, { margin, amount, bySign } },
    { "NetMarginTradingSellAmt10", "10日净买入额", 526, 100, { margin, amount, bySign } },
    { "NetMarginTradingSellAmt20", "20日净买入额", 527, 100, { margin, amount, bySign } },
    { "NetMarginTradingSellAmt30", "30日净买入额", 528, 100, { margin, amount, bySign } },
    { "ShortSellingAmtBalance", "融券余额", 529, 80, { margin, amount } },
    { "ShortSellingSellVol", "融券卖出量", 530, 80, margin },
    { "ShortSellingPaymentVol", "融券偿还量", 531, 100, margin },
    { "NetShortSellingSellVol", "融券净卖出量", 532, 100, { margin, amount, bySign } },
    { "ShortSellingSellVolRatio", "净卖出量占成交量%", 533, 130, { margin, twoDecimals, bySign } },
    { "MeiGuShouYi", "每股收益", 0, { 80, unsorted }, { finance<&Financial::eps>, price } },
    { "ZhuYingShouRu", "主营收入", 0, { 80, unsorted }, { finance<&Financial::MainIncome>, amount } },
    { "JingLiRunLv", "净利润率", 0, 80, { finance<&Financial::jlrl>, twoDecimals } },
    { "JingZiChanShouYiLv", "净资产收益率（最新一周）", 0, 180, { finance<&Financial::roe>, twoDecimals } },
    { "XiaoShouMaoLiLv", "销售毛利率", 0, 80, { finance<&Financial::grossMargin>, twoDecimals } },
    { "YingYeShouRuZengZhangLv", "营业收入增长率", 0, { 120, right, 50 }, { finance<&Financial::yysrzzl>, twoDecimals } },
    { "YingYeLiRunLv", "营业利润率", 0, { 120, right, 50 }, { finance<operatingMargin>, twoDecimals } },
    { "YingYeLiRunZengZhangLv", "营业利润增长率", 0, { 120, right, 50 }, { finance<profitGrowth>, twoDecimals } },
    { "net_buy_vol", "昨日净买入量", 1010, 120, northbound },
    { "ccass_holding", "陆股通持股量", 1011, 90, northbound },
    { "holding_ratio", "占流通A股%", 1012, 90, northbound },
    { "holding_ratio2", "占总股本%", 1013, 90, northbound },
    { "lidu1", "昨日力度", 1014, 80, northbound },
    { "lidu5", "5日力度", 1015, 80, northbound },
    { "lidu10", "10日力度", 1016, 80, northbound },
    { "lidu20", "20日力度", 1017, 80, northbound },
    { "lidu30", "30日力度", 1018, 80, northbound },
};

// Returns the column's own value if its source has a group, and otherwise that of the first row
// with the same field and a form. XianJia has none and gets that of ZuiXin, the first with
// lastPrice; ZhangFu% gets that of QiangDu. The pointer leads into columns and stays valid as long
// as the program runs.
constexpr const QuoteValue* valueOf (const Column& column)
{
    // The group decides, not the form: MarginTradingSellAmt has no form, yet keeps its own value
    // and borrows nothing.
    if (column.value.source.group != 0)
        return &column.value;
    // The test for a form matters. The first row with volumeRatio is LingZhangGu, which names a
    // leading stock and has no form; the search for LiDu passes over it and ends at LiangBi, which
    // has a number to show.
    for (auto& c : columns)
        if (c.fieldId == column.fieldId && c.value.form != nullptr)
            return &c.value;
    // No row with a form has the field. The static_assert below keeps such a column from
    // compiling.
    return nullptr;
}

// buildDefaultTables dereferences the result of valueOf without a test and relies on this. The
// check needs columns and valueOf to stay constexpr. It proves that a value is found, not that a
// borrowed one suits the column, and it does not look at the keys in the sets.
static_assert (std::all_of (std::begin (columns), std::end (columns), [] (auto& c) { return valueOf (c) != nullptr; }),
               "a column needs a value, or the field of another one that has it");

// tableType is a label and not an index: 28 and 42 have no set, and 100 follows 72. keys is one
// string with a single space between the keys.
struct Set { int tableType; const char* keys; };

// The literals of one set are joined with nothing between them, so each but the last must end with
// a space; otherwise two keys become one that no column has. Nothing here compares the keys with
// columns. A key may come more than once: type 5 names DaiMa, MingCheng and ZuiXin nine times,
// once for each ranking. Two rows with the same tableType would run together into one list.
const Set sets[]
{
    // the standard list
    { 0, "XuHao DaiMa MingCheng XianJia ZhangFu% ZhangDie ZongShou XianShou HuanShouLv KaiPanJai ZuiGaoJia "
         "ZuiDiJia ZuoShou ZhangSu% LiangBi ShiYingLv HangYe ZhenFu%" },
    // sectors
    { 1, "XuHao DaiMa MingCheng XianJia ZhangFu% ZhangDie ZhangSu% LiangBi ZhangJiaShu DieJiaShu ZhangFu_5 "
         "ZhangFu_10% ZhangFu_20%" },
    { 2, "XuHao DaiMa MingCheng ZuiXin ZhangFu% ZhangDie JinE XianShou ZongShou ZuiGao ZuiDi JinKai ZuoShou "
         "ZhenFu%" },
    // recently browsed
    { 3, "XuHao DaiMa MingCheng XianJia ZhangFu% ZhangDie ZongShou XianShou HuanShouLv KaiPanJai ZuiGaoJia "
         "ZuiDiJia ZuoShou ZhangSu% LiangBi ShiYingLv HangYe ZhenFu%" },
    // the user's selection strategies
    { 4, "XuHao CheckBoxComponent StrategyName JinRiShouYi LeiJiShouYi ZuiDaHuiChe ChuangJianRiQi "
         "MyStrategyOperation" },
    // nine rankings side by side
    { 5, "DaiMa MingCheng ZuiXin ZhangFu% DaiMa MingCheng ZuiXin DieFu% DaiMa MingCheng ZuiXin ZhenFu% DaiMa "
         "MingCheng ZuiXin ZhangFu_5_min% DaiMa MingCheng ZuiXin DieFu_5_min% DaiMa MingCheng ZuiXin LiangBi "
         "DaiMa MingCheng ZuiXin WeiBi DaiMa MingCheng ZuiXin WeiBi DaiMa MingCheng ZuiXin ChengJiaoE" },
    // sectors of a stock
    { 6, "XuHao MingCheng ZhangFu% ZhangSu% ZiJinJingE" },
    // stocks of such a sector
    { 7, "XuHao DaiMa MingCheng ZuiXin ZhangFu% ZhangDie ZhangSu% HuanShouLv ZongShou" },
    { 8, "MingCheng ZuiXin ZhangFu%" },
    { 9, "MingCheng ZuiXin ZhangSu%" },
    // finance
    { 10, "XuHao DaiMa MingCheng ZuiXin ZhangFu% ShiYingLv ShiJingLv YingYeShouRuZengZhangLv "
          "YingYeLiRunZengZhangLv JingZiChanShouYiLv XiaoShouMaoLiLv YingYeLiRunLv JingLiRunLv MeiGuShouYi "
          "ZongShiZhi" },
    // hot stocks
    { 11, "XuHao DaiMa MingCheng HotWheel ZhangFu% XianJia ChengJiaoLiang LiangBi HuanShouLv ZongShiZhi" },
    // money flow by order size
    { 12, "XuHao DaiMa MingCheng ZhangFu% HuanShouLv XianJia ZiJinJingLiuRu ChaoDaDanLiuRu ChaoDaDanLiuChu "
          "ChaoDaDanJingE ChaoDaDanJingEZhanBi% DaDanLiuRu DaDanLiuChu DaDanJingE DaDanJingEZhanBi% "
          "ZhongDanLiuRu ZhongDanLiuChu ZhongDanJingE ZhongDanJingEZhanBi% XiaoDanLiuRu XiaoDanLiuChu "
          "XiaoDanJingE XiaoDanJingEZhanBi%" },
    // strength of the main force
    { 13, "XuHao DaiMa MingCheng XianJia ZhangFu% JieRuQiangDu% ZiJinJingE JieRuQiangDu3% ZhuLiJingE_3_Day "
          "JieRuQiangDu5% ZhuLiJingE_5_Day JieRuQiangDu10% ZhuLiJingE_10_Day ZongE LiangBi JieduanZiJiLiJingE" },
    { 14, "XuHao DaiMa MingCheng XianJia ZhangFu% JieRuQiangDu% ZiJinJingE JieRuQiangDu3% ZhuLiJingE_3_Day "
          "JieRuQiangDu5% ZhuLiJingE_5_Day JieRuQiangDu10% ZhuLiJingE_10_Day HuanShouLv ZongE LiangBi "
          "JieduanZiJiLiJingE" },
    // money flow, short
    { 15, "XuHao DaiMa MingCheng ZhangFu% XianJia ZiJinJingE" },
    // sector ranking
    { 16, "XuHao MingCheng ZuiXin QiangDu LiDu SuDu% LingZhangGu ZhangJiaShu DieJiaShu XianShou ZhangFu_3 "
          "ZhangFu_5 ZiJinJingE ZongShou ZongJinE" },
    { 17, "XuHao DaiMa MingCheng XiWeiZiJin XianJia ZhangFu% ZhenFu% KaiPanJai ZuiGaoJia ZuiDiJia JunJia "
          "LiangBi ZhangTing ZongShiZhi" },
    { 18, "XuHao DaiMa MingCheng ZhuLiZiJin XianJia ZhangFu% ZhenFu% KaiPanJai ZuiGaoJia ZuiDiJia JunJia "
          "LiangBi ZhangTing ZongShiZhi" },
    { 19, "XuHao DaiMa MingCheng GaoGuanZijin XianJia ZhangFu% ZhenFu% KaiPanJai ZuiGaoJia ZuiDiJia JunJia "
          "LiangBi ZhangTing" },
    { 20, "XuHao DaiMa MingCheng ZhangFu% XianJia QiangChouLongHu QiangChouJiGou QiangChouZhuLi" },
    // research reports
    { 21, "XuHao DaiMa MingCheng XianJia ZhangFu% ZiJinJingE ZongE ShiYingLv ShiJingLv ZongShiZhi YanJiuYuan "
          "YanBaoRiQi" },
    { 22, "XuHao DaiMa MingCheng XianJia ZhangFu% ZiJinJingE ZhuLiJingE_3_Day ZhuLiJingE_5_Day ZongE ShiYingLv "
          "ShiJingLv ZongShiZhi" },
    // signals
    { 23, "XuHao DaiMa MingCheng XianJia ZhangFu% ZiJinJingE ZongE ShiYingLv ShiJingLv ZongShiZhi SignalTip "
          "LeiXing" },
    { 24, "XuHao DaiMa MingCheng XianJia ZhangFu% ChengJiaoLiang ChengJiaoE ShiYingLv ShiJingLv" },
    // northbound holdings
    { 25, "XuHao DaiMa MingCheng XianJia ZhangFu% ZongE LiangBi net_buy_vol ccass_holding holding_ratio "
          "holding_ratio2 lidu1 lidu5 lidu10 lidu20" },
    { 26, "XuHao DaiMa MingCheng XianJia ZhangFu% ZhangDie ZongShou XianShou HuanShouLv KaiPanJai ZuiGaoJia "
          "ZuiDiJia ZuoShou ZhangSu% LiangBi ShiYingLv HangYe ZhenFu%" },
    // the standard list, extended
    { 27, "XuHao DaiMa MingCheng XianJia ZhangFu% ZhangDie ZongShou XianShou HuanShouLv KaiPanJai ZuiGaoJia "
          "ZuiDiJia ZuoShou ZhangSu% LiangBi ShiYingLv HangYe ZhenFu% JunJia NeiPan WaiPan MeiGuShouYi ZongJinE "
          "ZongShiZhi LiuTongShiZhi" },
    // holdings
    { 29, "XuHao DaiMa MingCheng XianJia ZhangFu% ZiJinJingE ZhuLiJingE_5_Day HoldingAll ZhanLiuTongBi% "
          "ZengJianGuShu ShiYingLv ShiJingLv ZongShiZhi" },
    // forecasts and ratings
    { 30, "XuHao DaiMa MingCheng XianJia ZhangFu% YuQiYingShou YuQiJingLi YuQiMeiGuShouYi "
          "YuQiJingLiRunZengZhangLv% YuQiShiYingLv TouZiPingJi" },
    { 31, "XuHao DaiMa MingCheng XianJia ZhangFu% ZiJinJingE ZongE ShiYingLv ShiJingLv ZongShiZhi "
          "YuQiMeiGuShouYi TouZiPingJi" },
    // margin trading
    { 32, "XuHao DaiMa MingCheng XianJia ZhangFu% MarginTradingBalance NetMarginTradingSellAmt "
          "MarginTradingSellAmtRatio NetMarginTradingSellAmt5 NetMarginTradingSellAmt10 "
          "NetMarginTradingSellAmt20 ShortSellingAmtBalance NetShortSellingSellVol ShortSellingSellVolRatio" },
    { 33, "XuHao DaiMa MingCheng XianJia ZhangFu% MarginTradingBalance NetMarginTradingSellAmt "
          "MarginTradingSellAmtRatio NetMarginTradingSellAmt5 NetMarginTradingSellAmt10 "
          "NetMarginTradingSellAmt20 ShortSellingAmtBalance NetShortSellingSellVol ShortSellingSellVolRatio" },
    { 34, "XuHao DaiMa MingCheng XianJia ZhangFu% NetMarginTradingSellAmt MarginTradingSellAmtRatio "
          "NetMarginTradingSellAmt5 NetMarginTradingSellAmt10 NetMarginTradingSellAmt30 HuanShouLv ShiYingLv "
          "ShiJingLv" },
    // public opinion
    { 35, "XuHao DaiMa MingCheng XianJia ZhangFu% YuQing JieRuQiangDu% News" },
    // events that drive a sector
    { 36, "XuHao MingCheng DriveEvent ReDu ZhangFu% JieRuQiangDu%" },
    { 37, "XuHao DaiMa MingCheng XianJia JieRuQiangDu% ZhangFu% ZhenFu% KaiPanJai ZuiGaoJia ZuiDiJia" },
    // strength of industries
    { 38, "XuHao ToggleComponent MingCheng StrengthStatus StrengthRadio% StartTime JieRuQiangDu% XianJia "
          "ZhangFu% ZhangFu_5 ZhangFu_10% ZhangFu_20%" },
    // against market and industry
    { 39, "XuHao DaiMa MingCheng HotWheel MarketPK HangYePK Market HangYe ZongShiZhi ShiYingLvDong XianJia "
          "ZhangFu% ZiJinJingE HuanShouLv StartTime" },
    // the full list
    { 40, "XuHao DaiMa MingCheng HotWheel ZuiXin ZhangFu% ZhangDie ZongShou XianShou ZongE ZuoShou KaiPanJai "
          "ZuiGaoJia ZuiDiJia JunJia LiangBi HuanShouLv ZhenFu% ZhangTing DieTing WaiPan NeiPan MeiGuShouYi "
          "ShiYingLv ShiJingLv ZongShiZhi LiuTongShiZhi ZhuYingShouRu" },
    { 41, "XuHao DaiMa MingCheng HotWheel XianJia ZhangFu% JieRuQiangDu% ZhenFu% KaiPanJai ZuiGaoJia ZuiDiJia "
          "JunJia LiangBi ZhangTing" },
    { 43, "XuHao DaiMa MingCheng HotWheel XianJia ZhangFu% ZiJinJingE ZhuLiJingE_3_Day ZhuLiJingE_5_Day ZongE "
          "ShiYingLv ShiJingLv ZongShiZhi" },
    // stock pools
    { 44, "XuHao DaiMa MingCheng XianJia ZhangFu% ZuiGaoZhangFu% QuJianZhangFu% ZiJinJingE DaDanJingE1 "
          "TiaoRuJiaGe TiaoRuShiJian HangYe CangWei ZhuangTai" },
    { 45, "XuHao DaiMa MingCheng XianJia ZhangFu% ZuiGaoZhangFu% RuChiShiJian RuChiJiaGe ChengJiaoE DaDanJingE1 "
          "ShiYingLv ZongShiZhi" },
    { 46, "XuHao DaiMa MingCheng ZuiGaoZhangFu% QuJianZhangFu% TiaoRuJiaGe TiaoRuShiJian TiaoChuJiaGe "
          "TiaoChuShiJian ZhuangTai" },
    { 47, "XuHao DaiMa MingCheng QuJianZhangFu% ZuiGaoZhangFu% TiaoRuJiaGe TiaoRuShiJian TiaoChuJiaGe "
          "TiaoChuShiJian ZhuangTai" },
    { 48, "XuHao DaiMa MingCheng ChiGuJiGou XianJia ZhangFu% ZiJinJingE ZhuLiJingE_3_Day ZhuLiJingE_5_Day ZongE "
          "ShiYingLv ShiJingLv ZongShiZhi" },
    { 49, "XuHao DaiMa MingCheng XianJia ZhangFu% ZuiGaoZhangFu% QuJianZhangFu% TiaoRuJiaGe TiaoRuShiJian "
          "HangYe CangWei ZhuangTai" },
    // changes of holdings
    { 50, "XuHao DaiMa MingCheng XianJia ZhangFu% RuChiShiJian BianDongRiQi BianDongGuShu BianDongJunJia "
          "BianDongJinE ZhanLiuTongBi% BianDongYuanYin BianDongLeiXing" },
    { 51, "XuHao DaiMa MingCheng QuJianZhangFu% ZuiGaoZhangFu% ShangZhengTongQi_ TiaoRuJiaGe TiaoRuShiJian "
          "TiaoChuJiaGe TiaoChuShiJian ZhuangTai" },
    // strategy models
    { 52, "DaiMa MingCheng XianJia ZhangFu% empty CeLueMoXing JieTao" },
    // added stocks
    { 53, "DaiMa MingCheng XianJia ZhangFu% BuyPrice AddTime" },
    { 54, "XuHao DaiMa MingCheng QuJianZhangFu% ZuiGaoZhangFu% ShangZhengTongQi_ TiaoRuShiJian" },
    { 55, "XuHao DaiMa MingCheng XianJia ZhangFu% JiGouZengChi ZiJinJingE ZongE ShiYingLv ShiJingLv ZongShiZhi "
          "SignalTip LeiXing" },
    { 56, "XuHao DaiMa MingCheng XianJia ZhangFu% LiangBi ZuiGaoJia ZuiDiJia" },
    // single trades
    { 57, "XuHao DaiMa MingCheng BuyTime SellTime BuyPrice2 SellPrice2 OnceProfit" },
    { 58, "XuHao DaiMa MingCheng TiaoRuShiJian TiaoChuShiJian QuJianZhangFu% ZuiGaoZhangFu% ShangZhengTongQi_" },
    // reasons of a ranking
    { 59, "XuHao DaiMa MingCheng ShangBangLiYou HuiCei HuiCeShouYi XianJia ZhangFu% ZuiGaoJia ZuiDiJia ZhangDie "
          "HuanShouLv ZongShiZhi" },
    { 60, "XuHao DaiMa MingCheng ZhangFu% XianJia ChengJiaoLiang LiangBi HuanShouLv ZongShiZhi" },
    // northbound holdings of a period
    { 61, "XuHao DaiMa MingCheng ccassHolding LastCcassHolding ccassHoldingChg marketCapitalization "
          "floatShareholdRatio totalShareholdRatio" },
    { 62, "DaiMa MingCheng ChanceRiskSignal" },
    { 63, "XuHao DaiMa MingCheng ChiGuJiGou XianJia ZhangFu% ZiJinJingE ZhuLiJingE_3_Day ZhuLiJingE_5_Day ZongE "
          "ShiYingLv ShiJingLv ZongShiZhi" },
    // institutions
    { 64, "XuHao DaiMa MingCheng ChiGuJiGou ZiJinJingE XianJia ZhangFu% ZhenFu% KaiPanJai ZuiGaoJia ZuiDiJia "
          "JunJia LiangBi ZhangTing ZongShiZhi" },
    { 65, "XuHao DaiMa MingCheng XianJia ZhangFu% ChengJiaoLiang ChengJiaoE" },
    // changes of positions
    { 66, "XuHao TiaoRuTiaoChuShiJian CaoZuo DaiMa MingCheng ChengBen CangWei LiChangJia LeiJiZhangFu "
          "ChiCangYingKui% HangYe" },
    // positions
    { 67, "XuHao DaiMa MingCheng XianJia ZhangFu% MaiRuChengBen YingKuiBiLi% ChiGuTianShu CangWeiZhanBi%" },
    // closed trades
    { 68, "XuHao DaiMa MingCheng JianCangShiJian QingCangShiJian ChiGuTianShu YingKui YingKuiBiLi% MaiRuJunJia "
          "MaiChuJunJia" },
    // matches
    { 69, "XuHao ChengJiaoRiQi DaiMa MingCheng CaoZuo ChengJiaoShuLiang ChengJiaoJunJia" },
    { 70, "XuHao DaiMa MingCheng XianJia ZhangFu%" },
    { 71, "XuHao CheckBoxComponent DaiMa MingCheng XianJia ZhangFu% CaoZuo empty" },
    // trading strategies
    { 72, "XuHao CheckBoxComponent JiaoYiMingCheng YeWuLeiXing YunXingZhuangTai PinLv ChiCangShiZhi "
          "ChiCangZhanBi FuDongYingKui ChuangJianShiJian YunXingShiJian JiaoYiCaoZuo" },
    // signals, with check boxes
    { 100, "XuHao CheckBoxComponent DaiMa MingCheng XianJia ZhangFu% JiHuiXinHao FengXianXinHao" },
};

}


// Finds how a field is read and written when only its number is known: for F::amount that is the
// value of ZongJinE, the first row with the field. A field gets an entry through a quote function,
// a flow function or a result slot; without one of these the answer is null, and the caller has to
// expect it.
const QuoteValue* valueOfField (int fieldId)
{
    using namespace quote_columns;
    // Built at the first call and constant afterwards; the language makes sure that this happens
    // once, even with several threads. The pointers in it lead into columns, which has static
    // storage, so they do not go stale.
    static const auto values = []
    {
        std::unordered_map<int, const QuoteValue*> found;
        // Looks at the value a row has itself and not at valueOf, so a row that borrows adds
        // nothing. Field 0 is left out because the columns by order size share it and would
        // compete for one entry. emplace keeps the first of several: ChengJiaoE does not displace
        // ZongJinE. LingZhangGu comes first with volumeRatio, but has neither function nor slot,
        // so the entry goes to LiangBi.
        for (auto& c : columns)
            if (auto& s = c.value.source; c.fieldId > 0 && (s.quote != nullptr || s.flow != nullptr || s.slot != Slot::none))
                found.emplace (c.fieldId, &c.value);
        // No column has currentPrice, so it becomes a second name for lastPrice. at throws if that
        // is missing, so the ZuiXin row has to keep its quote function. The reference from at
        // survives the insertion, since an unordered_map does not move its elements when it grows.
        found[F::currentPrice] = found.at (F::lastPrice);
        return found;
    }();
    // find and not [], because the map is const and an unknown id must not add an entry.
    const auto value = values.find (fieldId);
    return value == values.end() ? nullptr : value->second;
}

// Turns the constant tables into the members of the manager. The order counts in two places:
// places is made from the finished catalogue, and userSets is a copy of the finished defaultSets.
// Each member is emptied or replaced, so a second call gives the same state again, and what
// userSets and overrides held before is lost.
void CQuotationTitleMgr::buildDefaultTables()
{
    using namespace quote_columns;
    // Captions and tooltips hold Chinese characters as UTF-8, which have to be decoded explicitly.
    // The keys are plain ASCII and go in without this.
    const auto text = [] (const char* utf8) { return juce::String::fromUTF8 (utf8); };

    catalogue.clear();
    // Makes one entry for each row in the same order, even for a key that comes twice, so an index
    // into catalogue is also one into columns.
    for (auto& c : columns)
    {
        // A column without its own value gets the lender's whole value, so XianJia takes over the
        // group of ZuiXin along with its form.
        const auto& value = *valueOf (c);
        const auto style = c.look.style;
        // Translates the style bits: centred | fixed gives 36 and 5, left | unsorted gives 33 and
        // 7, and a bare width gives 34 and 23. fixed is tested before unsorted and wins if both
        // are set, as left does over centred. The values go by position and several neighbours are
        // ints, so two of them swapped would still compile.
        catalogue.push_back ({ c.key, c.fieldId, text (c.caption), value.source.group, c.look.width,
                               style & left ? 33 : style & centred ? 36 : 34, style & fixed ? 5 : style & unsorted ? 7 : 23,
                               c.look.minimumWidth, -1, (style & marked) != 0, text (c.tooltip), (style & button) != 0,
                               value });
    }

    // Holds indices into catalogue, so it has to be rebuilt whenever that is, and after it.
    places.clear();
    // emplace leaves a key that is already there alone. ZhangSu% comes twice in columns and stays
    // with its first row, which has riseSpeed and is 60 wide, not with the later one for
    // change5Min.
    for (size_t i = 0; i < catalogue.size(); ++i)
        places.emplace (catalogue[i].key, i);

    // The loop below appends, so a second call would otherwise list the columns of a set twice.
    defaultSets.clear();
    // fromTokens splits at whitespace, and false makes quotation marks ordinary characters. Two
    // spaces in a row would give an empty key. The list of a type comes into being with its first
    // key, and the order in the string becomes the order of the columns.
    for (auto& s : sets)
        for (auto& key : juce::StringArray::fromTokens (s.keys, false))
            defaultSets[s.tableType].push_back (key);
    // A copy, so later changes to the user's sets leave the defaults alone. It has to follow the
    // loop that fills them.
    userSets = defaultSets;

    overrides.clear();
    // Repeats what the loop above makes of the MingCheng row, 33 and 23 with a minimum of 30 and
    // no mark, and differs in the width alone, 110 instead of 80. Nothing is derived from that
    // row, so a change to its caption or style has to be made here too.
    for (int sectorList : { 1, 16 })             // names of sectors are longer
        overrides[sectorList] = { { "MingCheng", text ("名称"), 110, 30, -1, 33, 23, false } };
}
