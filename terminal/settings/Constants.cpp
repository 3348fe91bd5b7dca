/*
 * Builds the column masks, the lists of column keys and the default group name, and stops the
 * program at its start when the kline record of the library differs in size from the one compiled
 * here. The masks come from maskOf, which turns stretches of bit numbers into a Title. Masks,
 * lists and the size check are all worked out while static objects are initialised, in the order
 * in which they stand here.
 */
#include "settings/Constants.h"

#include <stdexcept>

#include "mdlink/records.h"

// Shifts a single bit: 1 gives bit 0, 3 gives bit 2. `characters` must be at least 1, as 0 would
// turn into a huge shift once -1 is cast to an unsigned type.
Title titleMask (int characters)
{
    return Title (1) << static_cast<std::size_t> (characters - 1);
}

// Both ends belong to a stretch: { 15, 17 } sets bits 15, 16 and 17, and { 10, 10 } sets bit 10
// alone. A stretch whose last bit is below its first sets nothing, and stretches that overlap do
// no harm.
static Title maskOf (std::initializer_list<std::pair<int, int>> bits)       // first and last bit of each stretch
{
    Title mask;
    for (const auto& [first, last] : bits)
        for (int bit = first; bit <= last; ++bit)
            mask.set (static_cast<std::size_t> (bit));
    return mask;
}

// The numbers are bits counted from 0, unlike the argument of titleMask: bit 10 here is titleMask
// (11). The stretches set 66 bits, up to bit 160, so the mask does not fit into a 64-bit integer.
const Title QuoteRequestMask = maskOf ({
    { 10, 10 }, { 13, 13 }, { 15, 17 }, { 19, 21 }, { 25, 26 }, { 28, 32 }, { 38, 42 }, { 48, 52 }, { 58, 62 },
    { 94, 105 }, { 113, 117 }, { 120, 120 }, { 122, 122 }, { 127, 127 }, { 130, 131 }, { 135, 135 }, { 143, 143 },
    { 145, 148 }, { 152, 153 }, { 155, 160 } });

// Fourteen bits from 164 to 206, all above the last one of QuoteRequestMask, so the two masks
// share none and can be joined or told apart without loss. Title needs room for at least 207 bits.
const Title TitleMaskGroup2 = maskOf ({
    { 164, 164 }, { 168, 168 }, { 172, 173 }, { 178, 179 }, { 184, 185 }, { 190, 191 }, { 203, 206 } });

// A library built with another layout would hand over records that read as nonsense: better not to start at all.
static const bool klineSizeCheck = []
{
    // The left side is the size that the library was compiled with, the right side the size that
    // this build takes from the header. The exception leaves a static initialiser, where no
    // handler can catch it, so the program terminates.
    if (v1::getSizeOfKline() != sizeof (v1::Kline))
        throw std::logic_error ("v1::Kline is different from the one in mdlink.dll, you should check _GLUE__ of datedef.h");
    // The value itself tells nothing; the variable needs an initialiser, and that is what runs the
    // check.
    return true;
}();

// A wide literal, because juce::String expects plain char literals to be ASCII.
juce::String defaultGroupName()
{
    return L"默认";
}

// Case and underscores count: "ccass_holding" and "ccassHolding" are two keys. A changed letter
// cuts the tie to whatever was saved under the old spelling. "ZhangSu%" stands in the list twice,
// so a search from the front gives the first position, and the size of the list is not the number
// of different keys.
const std::vector<std::string> COLUMN_KEYS {
    "ChengJiaoE", "ChengJiaoLiang", "DieFu%", "DieFu_1_min%", "DieFu_5_min%", "DieJiaShu", "DieSu", "DieSu%",
    "DaiMa", "DieTing", "GaoGuanZijin", "HuanShouLv", "JinE", "JinKai", "JunJia", "JingLiRunLv",
    "JingZiChanShouYiLv", "KaiPanJai", "LiangBi", "LiDu", "LiangBi%", "LingZhangGu", "LiuTongShiZhi", "MeiGuShouYi",
    "MingCheng", "NeiPan", "ShiYingLv", "ShiYingLvDong", "ShiJingLv", "WaiPan", "WeiBi", "XianShou",
    "XiaoShouMaoLiLv", "XiWeiZiJin", "JiGouZiZin", "XuHao", "XianJia", "YingYeShouRuZengZhangLv", "YingYeLiRunLv",
    "YingYeLiRunZengZhangLv", "ZuiXin", "ZhangDie", "ZhangFu", "ZhangFu%", "QiangDu", "ZhangFu_1_min%",
    "ZhangFu_5_min%", "ZhangFu_3", "ZhangFu_5", "ZhangFu_10%", "ZhangFu_20%", "ZhangTing", "ZhangJiaShu", "ZhangSu",
    "ZhangSu%", "SuDu%", "ZhangSu%", "ZhangSuMin1%", "ZhangSuMin5%", "DieSuMin1%", "DieSuMin5%", "ZhenFu", "ZhenFu%",
    "ZhuLiZiJin", "ZhuYingShouRu", "ZhuLiJingE_3_Day", "ZhuLiJingE_5_Day", "ZhuLiJingE_10_Day", "JieduanZiJiLiJingE",
    "HangYe", "Market", "ZiJinJingE", "ZiJinJingLiuRu", "JieRuQiangDu%", "JieRuQiangDu3%", "JieRuQiangDu5%",
    "JieRuQiangDu10%", "ZongShou", "ZongE", "ZongJinE", "ZongShiZhi", "ZuoShou", "ZuiGaoJia", "ZuiGao", "ZuiDiJia",
    "ZuiDi", "StrategyName", "StrategyType", "JinRiShouYi", "LeiJiShouYi", "ZuiDaHuiChe", "ChuangJianRiQi",
    "MyStrategyOperation", "JiaoYiMingCheng", "YeWuLeiXing", "YunXingZhuangTai", "PinLv", "ChiCangShiZhi",
    "ChiCangZhanBi", "FuDongYingKui", "ChuangJianShiJian", "YunXingShiJian", "JiaoYiCaoZuo", "MaiRuChengBen",
    "YingKuiBiLi%", "ChiGuTianShu", "CangWeiZhanBi%", "JianCangShiJian", "QingCangShiJian", "YingKui", "MaiRuJunJia",
    "MaiChuJunJia", "ChengJiaoRiQi", "ChengJiaoShuLiang", "ChengJiaoJunJia", "YanBaoBiaoTi", "YanJiuYuan",
    "YanBaoRiQi", "LeiXing", "HoldingAll", "ZhanLiuTongBi%", "ZengJianGuShu", "YuQiYingShou", "YuQiJingLi",
    "YuQiMeiGuShouYi", "YuQiShiYingLv", "TouZiPingJi", "News", "DriveEvent", "YuQing", "ReDu", "StrengthStatus",
    "StrengthRadio%", "StartTime", "MarketPK", "HangYePK", "ChiGuJiGou", "YuQiJingLiRunZengZhangLv%", "HotWheel",
    "ToggleComponent", "CheckBoxComponent", "Time", "XinHaoTip", "Style", "Source", "JieTao", "empty", "CeLueMoXing",
    "BuyPrice", "AddTime", "BuyPrice2", "SellPrice2", "BuyTime", "SellTime", "OnceProfit", "ChanceRiskSignal",
    "MarginTradingBalance", "MarginTradingSellAmt", "MarginTradingPayAmt", "NetMarginTradingSellAmt",
    "MarginTradingSellAmtRatio", "NetMarginTradingSellAmt5", "NetMarginTradingSellAmt10",
    "NetMarginTradingSellAmt20", "NetMarginTradingSellAmt30", "ShortSellingAmtBalance", "ShortSellingSellVol",
    "ShortSellingPaymentVol", "NetShortSellingSellVol", "ShortSellingSellVolRatio", "JiHuiXinHao", "FengXianXinHao",
    "JiGouZengChi", "HuiCeShouYi", "ShangBangLiYou", "HuiCei", "SignalTip", "ZuiGaoZhangFu%", "QuJianZhangFu%",
    "TiaoRuJiaGe", "TiaoRuShiJian", "TiaoChuJiaGe", "TiaoChuShiJian", "RuChiJiaGe", "RuChiShiJian", "CangWei",
    "ZhuangTai", "ShangZhengTongQi_", "BianDongRiQi", "BianDongGuShu", "BianDongJunJia", "BianDongJinE",
    "BianDongYuanYin", "BianDongLeiXing", "QiangChouJiGou", "QiangChouLongHu", "QiangChouZhuLi", "ChaoDaDanLiuRu",
    "ChaoDaDanLiuChu", "ChaoDaDanJingE", "ChaoDaDanJingEZhanBi%", "ChaoDaDanZongE", "ChaoDaDanZongEZhanBi%",
    "DaDanLiuRu", "DaDanLiuChu", "DaDanJingE", "DaDanJingE1", "DaDanJingEZhanBi%", "DaDanZongE", "DaDanZongEZhanBi%",
    "ZhongDanLiuRu", "ZhongDanLiuChu", "ZhongDanJingE", "ZhongDanJingEZhanBi%", "ZhongDanZongE",
    "ZhongDanZongEZhanBi%", "XiaoDanLiuRu", "XiaoDanLiuChu", "XiaoDanJingE", "XiaoDanJingEZhanBi%", "XiaoDanZongE",
    "XiaoDanZongEZhanBi%", "net_buy_vol", "ccass_holding", "holding_ratio", "holding_ratio2", "lidu1", "lidu5",
    "lidu10", "lidu20", "lidu30", "ccassHolding", "LastCcassHolding", "ccassHoldingChg", "marketCapitalization",
    "floatShareholdRatio", "totalShareholdRatio", "TiaoRuTiaoChuShiJian", "CaoZuo", "ChengBen", "LiChangJia",
    "LeiJiZhangFu", "ChiCangYingKui%", "CeLueBiaoDi", "CeLueStatus", "JiaGeQuJian", "JiZhunJia", "MaiMaiWeiTuo",
    "ZhangDieLeiXing", "CeLueShouYi%", "BiaoDiTongQiZhangFu", "MaiRuCiShu", "MaiChuCiShu", "YouXiaoQi",
    "CeLueCaoZuo" };

// 37 keys, each of them also in COLUMN_KEYS but in an order of their own: "ZuoShou" is fourth
// here. A position in one list therefore means nothing in the other.
const std::vector<std::string> COLUMN_KEYS_37 {
    "XuHao", "DaiMa", "MingCheng", "ZuoShou", "DriveEvent", "ReDu", "YuQing", "News", "HangYe", "QuJianZhangFu%",
    "ZuiGaoZhangFu%", "CangWei", "ZhuangTai", "TiaoRuJiaGe", "TiaoChuJiaGe", "TiaoRuShiJian", "TiaoChuShiJian",
    "RuChiJiaGe", "RuChiShiJian", "CheckBoxComponent", "BuyPrice", "AddTime", "CeLueMoXing", "HuiCei",
    "ChanceRiskSignal", "SignalTip", "ccassHolding", "LastCcassHolding", "ccassHoldingChg", "marketCapitalization",
    "floatShareholdRatio", "totalShareholdRatio", "CaoZuo", "ChengBen", "LiChangJia", "LeiJiZhangFu",
    "ChiCangYingKui%" };
