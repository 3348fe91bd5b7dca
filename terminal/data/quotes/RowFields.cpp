#include "data/quotes/RowFields.h"

#include <limits>
#include <unordered_map>

#include "data/quotes/Numbers.h"
#include "data/quotes/QuoteField.h"

namespace {

using F = QuoteField;

struct Slot { int fieldId, slot; };
const Slot slots[]
{
    { 310, 66 }, { 312, 68 }, { 313, 70 }, { 314, 71 }, { 315, 72 }, { 500, 26 }, { 501, 1 }, { 509, 28 },
    { 510, 29 }, { 511, 30 },
    { 512, 31 }, { 513, 33 }, { 517, 37 }, { 551, 43 }, { 559, 27 }, { 560, 48 }, { 1030, 69 }, { 1032, 32 }
};

}

double getDynaField (const v1::Dyna& dyna, int fieldId)
{
    switch (fieldId)
    {
        case F::lastPrice: case F::currentPrice: return dyna.lastPrice;
        case F::previousClose: return dyna.preClose;
        case F::openPrice: return dyna.openPrice;
        case F::highPrice: return dyna.highPrice;
        case F::lowPrice: return dyna.lowPrice;
        case F::volume: return double (dyna.volume);
        case F::amount: return dyna.amount;
        case F::lastVolume: return double (dyna.lastVolume);
        case F::innerVolume: return dyna.innerVolume;
        case F::outerVolume: return dyna.outerVolume;
        case F::change: return dyna.change;
        case F::changeRatio: return dyna.changeRatio;
        case F::riseSpeed: return dyna.IncreaseSpeed();
        case F::amplitude: return dyna.amplitude;
        case F::averagePrice: return dyna.averagePrice;
        case F::orderRatio: return dyna.orderRatio;
        case F::volumeRatio: return dyna.volumeRatio;
        case F::risingCount: return dyna.risingCount;
        case F::fallingCount: return dyna.fallingCount;
        case F::limitUpPrice: return dyna.limitUpPrice;
        case F::limitDownPrice: return dyna.limitDownPrice;
        case F::change3Day: return dyna.change3Day;
        case F::change5Day: return dyna.change5Day;
        case F::change10Day: return dyna.change10Day;
        case F::change1Min: return dyna.change1Min;
        case F::change5Min: return dyna.change5Min;
        case F::change20Day: return dyna.change20Day;
        case F::turnoverRate: return dyna.turnoverRate;
        case F::peDynamic: return dyna.peDynamic;
        case F::pbRatio: return dyna.pbRatio;
        case F::floatMarketValue: return dyna.floatMarketValue;
        case F::totalMarketValue: return dyna.totalMarketValue;
        case F::mainNet: return double (dyna.mainNet);
        default:  return 0;
    }
}

double getFundFlowField (const v1::FundFlow& flow, int fieldId)
{
    switch (fieldId)
    {
        case F::mainNet: case F::mainNetToday: return double (flow.mainNet);
        case F::mainNet3Day: return double (flow.mainNet3Day);
        case F::mainNet5Day: return double (flow.mainNet5Day);
        case F::mainNet10Day: return double (flow.mainNet10Day);
        case F::strength: return flow.strength;
        case F::strength3Day: return flow.strength3Day;
        case F::strength5Day: return flow.strength5Day;
        case F::strength10Day: return flow.strength10Day;
        default:   return 0;
    }
}

double getHotWheelValue (const quote_data::stFullQuote::Signal& signal, int fieldId)
{
    return fieldId == 553 ? signal.status : 0;
}

double getExtraFieldValue (const quote_data::stUserDefineOfTitleData& extra, int fieldId)
{
    if (fieldId == 503)                          // the day of a research report
        return double (juce::Time::fromISO8601 (extra.text (24)).toMilliseconds());
    if (fieldId == 552)                          // days since an industry took off; "-" = never, behind all others
        return extra.text (41) == "-" ? std::numeric_limits<double>::max() : readAmountText (extra.text (41));

    for (auto& s : slots)
        if (s.fieldId == fieldId)
            return readAmountText (extra.text (s.slot));
    return 0;
}

juce::String getExtraFieldText (const quote_data::stUserDefineOfTitleData& extra, int fieldId)
{
    return fieldId == 561 ? extra.text (49) : juce::String();
}

int slotOfColumn (const juce::String& columnKey)
{
    static const std::unordered_map<juce::String, int> slotOfKey
    {
        { "ZhuLiZiJin", 1 }, { "QiangChouJiGou", 2 }, { "QiangChouZhuLi", 3 }, { "QiangChouLongHu", 4 },
        { "ChiGuTianShu", 12 },
        { "CangWeiZhanBi%", 13 }, { "JianCangShiJian", 14 }, { "QingCangShiJian", 15 }, { "YingKuiBiLi%", 16 },
        { "MaiRuJunJia", 17 },
        { "MaiChuJunJia", 18 }, { "ChengJiaoJunJia", 19 }, { "ChengJiaoShuLiang", 20 }, { "ChengJiaoRiQi", 21 },
        { "YanJiuYuan", 22 },
        { "YanBaoRiQi", 24 }, { "XiWeiZiJin", 26 }, { "JiGouZengChi", 27 }, { "YuQiYingShou", 28 },
        { "YuQiJingLi", 29 },
        { "YuQiMeiGuShouYi", 30 }, { "YuQiShiYingLv", 31 }, { "YuQiJingLiRunZengZhangLv%", 32 },
        { "TouZiPingJi", 33 }, { "YuQing", 34 },
        { "News", 35 }, { "DriveEvent", 36 }, { "ReDu", 37 }, { "StartTime", 41 }, { "StrengthStatus", 42 },
        { "StrengthRadio%", 43 },
        { "HangYePK", 44 }, { "MarketPK", 45 }, { "HuiCeShouYi", 48 }, { "ShangBangLiYou", 49 }, { "HuiCei", 50 },
        { "TiaoRuTiaoChuShiJian", 66 }, { "CaoZuo", 67 }, { "LeiXing", 67 }, { "ChengBen", 68 },
        { "MaiRuChengBen", 68 }, { "CangWei", 69 },
        { "LiChangJia", 70 }, { "LeiJiZhangFu", 71 }, { "YingKui", 72 }, { "ChiCangYingKui%", 72 }
    };
    const auto found = slotOfKey.find (columnKey);
    return found == slotOfKey.end() ? -1 : found->second;
}
