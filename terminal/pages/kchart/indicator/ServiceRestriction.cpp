#include "pages/kchart/indicator/ServiceRestriction.h"

#include <initializer_list>

namespace {

enum Code { otherInstrument = 1, notConnected = 4, noIndex = 8, noAfterHours = 16, otherPeriod = 32, tooNew = 64, otherAdjustment = 128, noData = 1024 };

using Condition = bool (*) (const CK_Data&);
struct Rule { int code; std::initializer_list<const wchar_t*> names; Condition applies; };

bool isAfterHours (const CK_Data& s)                 { return s.getObjInfo().checkType (v1::objAfterHours); }
bool isBShare (const CK_Data& s)                     { return s.getObjInfo().checkType (v1::objBShare); }
bool isYoung (const CK_Data& s)                      { return s.getBarCount() > 0 && s.getBarCount() < 80; }
bool isBackward (const CK_Data& s)                   { return s.getExRight() == CK_Data::backwardAdjusted; }
bool isIndex (const CK_Data& s)                      { return s.getObjInfo().isIndex(); }
bool isNotDaily (const CK_Data& s)                   { return s.getPeriod() != dayPeriod; }
bool isWithinADay (const CK_Data& s)                 { return s.getPeriod() < dayPeriod; }
bool isNotHourly (const CK_Data& s)                  { return s.getPeriod() != hourPeriod; }
bool isNotConnected (const CK_Data& s)
{
    return ! s.getObjInfo().checkLuGuTong (3) && s.getCode() != "SH000001" && s.getCode() != "SZ399001";
}

// The first that applies counts.
const Rule rules[] = {
    { noAfterHours,    { L"逃顶策略", L"抄底策略" }, isAfterHours },
    { otherInstrument, { L"主力资金", L"资金博弈", L"资金雷达", L"估值顶底", L"估值方位", L"多空资金", L"预期业绩", L"预期同比", L"vado", L"技术策略",
                         L"融资净买", L"融资余额", L"火速增持", L"主导增持", L"逃顶策略", L"红绿箭头", L"多空博弈", L"抄底策略", L"DDE决策", L"AI估值",
                         L"BS操盘", L"资金异动", L"寻龙点金", L"彼得林奇成长" }, isBShare },
    { tooNew,          { L"AI估值", L"寻龙点金" }, isYoung },
    { otherAdjustment, { L"AI估值", L"寻龙点金" }, isBackward },
    { noIndex,         { L"多空资金", L"估值顶底", L"估值方位", L"资金雷达", L"预期业绩", L"预期同比", L"vado", L"技术策略", L"融资净买", L"融资余额",
                         L"红绿箭头", L"多空博弈", L"资金博弈", L"AI估值", L"寻龙点金", L"彼得林奇成长" }, isIndex },
    { otherPeriod,     { L"估值顶底", L"估值方位", L"北向净买", L"北向持股", L"预期业绩", L"预期同比", L"vado", L"技术策略", L"融资净买", L"融资余额",
                         L"火速增持", L"主导增持", L"红绿箭头", L"AI估值", L"寻龙点金", L"彼得林奇成长" }, isNotDaily },
    { otherPeriod,     { L"资金博弈" }, isWithinADay },
    { otherPeriod,     { L"小时策略" }, isNotHourly },
    { notConnected,    { L"北向净买", L"北向持股" }, isNotConnected }
};

}

int serviceRestriction (const juce::String& formulaName, const CK_Data& series)
{
    for (const auto& rule : rules)
        for (const auto* name : rule.names)
            if (formulaName == name && rule.applies (series))
                return rule.code;
    return series.isBlocked() ? noData : 0;
}

juce::String restrictionText (int code)
{
    static const struct { int code; const wchar_t* text; } texts[] = {
        { otherPeriod, L"本指标不适用于当前周期" }, { notConnected, L"本指标不适用于非沪股通（深股通）成分股" }, { tooNew, L"该指标不适用于新股及次新股" },
        { otherAdjustment, L"本指标不适用此复权数据" }, { noData, L"本指标无相关数据" } };
    for (const auto& one : texts)
        if (one.code == code)
            return one.text;
    return L"本指标不适用于当前品种";
}
