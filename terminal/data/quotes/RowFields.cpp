#include "data/quotes/RowFields.h"

#include <limits>
#include <unordered_map>

#include "data/quotes/Numbers.h"

namespace {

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
        case 33: case 40: return dyna.lastPrice;
        case 34:  return dyna.preClose;
        case 36:  return dyna.openPrice;
        case 37:  return dyna.highPrice;
        case 38:  return dyna.lowPrice;
        case 42:  return double (dyna.volume);
        case 43:  return dyna.amount;
        case 195: return double (dyna.lastVolume);
        case 196: return dyna.innerVolume;
        case 197: return dyna.outerVolume;
        case 198: return dyna.change;
        case 199: return dyna.changeRatio;
        case 200: return dyna.IncreaseSpeed();
        case 201: return dyna.amplitude;
        case 202: return dyna.averagePrice;
        case 203: return dyna.orderRatio;
        case 205: return dyna.volumeRatio;
        case 213: return dyna.risingCount;
        case 214: return dyna.fallingCount;
        case 216: return dyna.limitUpPrice;
        case 217: return dyna.limitDownPrice;
        case 220: return dyna.change3Day;
        case 222: return dyna.change5Day;
        case 227: return dyna.change10Day;
        case 230: return dyna.change1Min;
        case 231: return dyna.change5Min;
        case 235: return dyna.change20Day;
        case 256: return dyna.turnoverRate;
        case 258: return dyna.peDynamic;
        case 259: return dyna.pbRatio;
        case 260: return dyna.floatMarketValue;
        case 261: return dyna.totalMarketValue;
        case 289: return double (dyna.mainNet);
        default:  return 0;
    }
}

double getFundFlowField (const v1::FundFlow& flow, int fieldId)
{
    switch (fieldId)
    {
        case 289: case 1000: return double (flow.mainNet);
        case 1001: return double (flow.mainNet3Day);
        case 1002: return double (flow.mainNet5Day);
        case 1003: return double (flow.mainNet10Day);
        case 1035: return flow.strength;
        case 1036: return flow.strength3Day;
        case 1037: return flow.strength5Day;
        case 1038: return flow.strength10Day;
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
