// The columns that quotation lists know, and which of them each kind of list shows.

#include "data/quotes/CQuotationTitleMgr.h"
#include "data/quotes/QuoteField.h"

namespace {

using F = QuoteField;

enum Group { basic = 1, quote = 2, financial = 4, fundFlow = 8, result = 16, northbound = 32, margin = 64, hotWheel = 128 };

enum Style { plain = 0, left = 1, centred = 2,   // else the text stands right
             unsorted = 4, fixed = 8,            // fixed: the row number, neither sorted nor resized
             marked = 16, button = 32 };

struct Column { const char* key; const char* caption; int fieldId, group, width, style = plain, minimumWidth = 30; const char* tooltip = ""; };

// The order counts: the first column with a key or a field is the one that is found.
const Column columns[]
{
    { "XuHao", "序号", F::rowNumber, basic, 50, centred | fixed },
    { "DaiMa", "代码", F::code, basic, 70, left },
    { "MingCheng", "名称", F::name, basic, 80, left },
    { "LingZhangGu", "领涨股", F::volumeRatio, quote, 100, unsorted },
    { "ZuiXin", "最新", F::lastPrice, quote, 72, marked },
    { "XianJia", "现价", F::lastPrice, quote, 80, marked, 50 },
    { "ZhangDie", "涨跌", F::change, quote, 75 },
    { "DieSu", "跌速", F::riseSpeed, quote, 80 },
    { "DieSu%", "跌速%", F::riseSpeed, quote, 80 },
    { "ZongShou", "总手", F::volume, quote, 80 },
    { "ChengJiaoLiang", "成交量", F::volume, quote, 80 },
    { "HuanShouLv", "换手率%", F::turnoverRate, quote, 80 },
    { "XianShou", "现手", F::lastVolume, quote, 70 },
    { "ZuoShou", "昨收", F::previousClose, quote, 80 },
    { "ZongJinE", "总金额", F::amount, quote, 90 },
    { "ZongE", "总额", F::amount, quote, 80 },
    { "JinE", "金额", F::amount, quote, 80 },
    { "JunJia", "均价", F::averagePrice, quote, 75 },
    { "ChengJiaoE", "成交额", F::amount, quote, 80 },
    { "KaiPanJai", "开盘价", F::openPrice, quote, 80 },
    { "JinKai", "今开", F::openPrice, quote, 75 },
    { "ZuiGaoJia", "最高价", F::highPrice, quote, 80 },
    { "ZuiGao", "最高", F::highPrice, quote, 80 },
    { "ZuiDiJia", "最低价", F::lowPrice, quote, 80 },
    { "ZuiDi", "最低", F::lowPrice, quote, 80 },
    { "LiangBi", "量比", F::volumeRatio, quote, 80 },
    { "LiangBi%", "量比%", F::volumeRatio, quote, 80 },
    { "LiDu", "力度", F::volumeRatio, quote, 50 },
    { "ZhenFu", "振幅", F::amplitude, quote, 80 },
    { "ZhenFu%", "振幅%", F::amplitude, quote, 80 },
    { "ZhangTing", "涨停", F::limitUpPrice, quote, 80 },
    { "DieTing", "跌停", F::limitDownPrice, quote, 80 },
    { "ShiYingLv", "市盈率", F::peDynamic, quote, 80 },
    { "ShiYingLvDong", "动态市盈率", F::peDynamic, quote, 80 },
    { "ShiJingLv", "市净率", F::pbRatio, quote, 80 },
    { "ZongShiZhi", "总市值", F::totalMarketValue, quote, 90 },
    { "LiuTongShiZhi", "流通市值", F::floatMarketValue, quote, 90 },
    { "WaiPan", "外盘", F::outerVolume, quote, 90 },
    { "WeiBi", "委比%", F::orderRatio, quote, 65 },
    { "NeiPan", "内盘", F::innerVolume, quote, 90 },
    { "ZhangSu", "涨速", F::riseSpeed, quote, 60 },
    { "ZhangSu%", "涨速%", F::riseSpeed, quote, 60 },
    { "SuDu%", "速度%", F::riseSpeed, quote, 60 },
    { "QiangDu", "强度", F::changeRatio, quote, 65 },
    { "ZhangJiaShu", "涨家数", F::risingCount, quote, 100 },
    { "DieJiaShu", "跌家数", F::fallingCount, quote, 100 },
    { "DieFu%", "跌幅%", F::changeRatio, quote, 65 },
    { "DieFu_1_min%", "跌幅%", F::change1Min, quote, 65 },
    { "DieFu_5_min%", "跌幅%", F::change5Min, quote, 65 },
    { "ZhangFu", "涨幅", F::changeRatio, quote, 65 },
    { "ZhangFu%", "涨幅%", F::changeRatio, quote, 65 },
    { "ZhangFu_1_min%", "涨幅%", F::change1Min, quote, 65 },
    { "ZhangFu_5_min%", "涨幅%", F::change5Min, quote, 65 },
    { "ZhangFu_3", "3日涨幅%", F::change3Day, quote, 90 },
    { "ZhangFu_5", "5日涨幅%", F::change5Day, quote, 90 },
    { "ZhangFu_10%", "10日涨幅%", F::change10Day, quote, 90 },
    { "ZhangFu_20%", "20日涨幅%", F::change20Day, quote, 90 },
    { "ZhangSu%", "涨速%", F::change5Min, quote, 55 },
    { "JieduanZiJiLiJingE", "阶段资金净额", 1004, quote, 100 },
    { "ZiJinJingE", "主力净额", F::mainNetToday, fundFlow, 90 },
    { "ZiJinJingLiuRu", "主力净额", F::mainNet, fundFlow, 90 },
    { "ZhuLiJingE_3_Day", "3日主力净额", F::mainNet3Day, fundFlow, 100 },
    { "ZhuLiJingE_5_Day", "5日主力净额", F::mainNet5Day, fundFlow, 100 },
    { "ZhuLiJingE_10_Day", "10日主力净额", F::mainNet10Day, fundFlow, 100 },
    { "ChaoDaDanLiuRu", "流入", 0, fundFlow, 80 },
    { "ChaoDaDanLiuChu", "流出", 0, fundFlow, 100 },
    { "ChaoDaDanJingE", "净额", 0, fundFlow, 100 },
    { "ChaoDaDanJingEZhanBi%", "净额占比%", 0, fundFlow, 80 },
    { "ChaoDaDanZongE", "总额", 0, fundFlow, 80 },
    { "ChaoDaDanZongEZhanBi%", "总额占比%", 0, fundFlow, 80 },
    { "DaDanLiuRu", "流入", 0, fundFlow, 80 },
    { "DaDanLiuChu", "流出", 0, fundFlow, 100 },
    { "DaDanJingE", "净额", 0, fundFlow, 100 },
    { "DaDanJingE1", "大单净额", 0, fundFlow, 100, unsorted },
    { "DaDanJingEZhanBi%", "净额占比%", 0, fundFlow, 80 },
    { "DaDanZongE", "总额", 0, fundFlow, 80 },
    { "DaDanZongEZhanBi%", "总额占比%", 0, fundFlow, 80 },
    { "ZhongDanLiuRu", "流入", 0, fundFlow, 80 },
    { "ZhongDanLiuChu", "流出", 0, fundFlow, 100 },
    { "ZhongDanJingE", "净额", 0, fundFlow, 100 },
    { "ZhongDanJingEZhanBi%", "净额占比%", 0, fundFlow, 80 },
    { "ZhongDanZongE", "总额", 0, fundFlow, 80 },
    { "ZhongDanZongEZhanBi%", "总额占比%", 0, fundFlow, 80 },
    { "XiaoDanLiuRu", "流入", 0, fundFlow, 80 },
    { "XiaoDanLiuChu", "流出", 0, fundFlow, 100 },
    { "XiaoDanJingE", "净额", 0, fundFlow, 100 },
    { "XiaoDanJingEZhanBi%", "净额占比%", 0, fundFlow, 80 },
    { "XiaoDanZongE", "总额", 0, fundFlow, 80 },
    { "XiaoDanZongEZhanBi%", "总额占比%", 0, fundFlow, 80 },
    { "JieRuQiangDu%", "介入强度%", F::strength, fundFlow, 100, plain, 30,
      "介入强度：主力净额占流通市值比例，用于判断主力资金介入程度" },
    { "JieRuQiangDu3%", "3日介入强度%", F::strength3Day, fundFlow, 120, plain, 30,
      "3日介入强度：3日主力净额占流通市值比例，用于判断主力资金介入程度" },
    { "JieRuQiangDu5%", "5日介入强度%", F::strength5Day, fundFlow, 120, plain, 30,
      "5日介入强度：5日主力净额占流通市值比例，用于判断主力资金介入程度" },
    { "JieRuQiangDu10%", "10日介入强度%", F::strength10Day, fundFlow, 130, plain, 30,
      "10日介入强度：10日主力净额占流通市值比例，用于判断主力资金介入程度" },
    { "StrategyName", "策略名称", 0, result, 140, left | unsorted },
    { "StrategyType", "策略类型", 0, result, 100, left },
    { "JinRiShouYi", "今日收益", 290, result, 100 },
    { "LeiJiShouYi", "累计收益", 291, result, 100 },
    { "ZuiDaHuiChe", "最大回撤", 292, result, 100 },
    { "ChuangJianRiQi", "创建日期", 293, result, 100 },
    { "MyStrategyOperation", "操作", 0, result, 120, centred | unsorted },
    { "ChengBen", "成本", 312, result, 80 },
    { "JianCangShiJian", "建仓时间", 298, result, 80 },
    { "QingCangShiJian", "清仓时间", 299, result, 80 },
    { "YingKui", "盈亏", 300, result, 80 },
    { "MaiRuJunJia", "买入均价", 301, result, 80 },
    { "MaiChuJunJia", "卖出均价", 302, result, 80 },
    { "ChengJiaoRiQi", "成交日期", 308, result, 80, left },
    { "ChengJiaoShuLiang", "成交数量", 303, result, 80 },
    { "ChengJiaoJunJia", "成交均价", 304, result, 80 },
    { "JiaoYiMingCheng", "交易名称", 0, result, 120, left | unsorted },
    { "YeWuLeiXing", "业务类型", 0, result, 80, left | unsorted },
    { "YunXingZhuangTai", "运行状态", 0, result, 100, left | unsorted },
    { "PinLv", "频率", 0, result, 70, left | unsorted },
    { "ChiCangShiZhi", "持仓市值", 305, result, 120 },
    { "ChiCangZhanBi", "持仓占比", 307, result, 100 },
    { "FuDongYingKui", "浮动盈亏", 306, result, 150 },
    { "ChuangJianShiJian", "创建时间", 293, result, 150 },
    { "YunXingShiJian", "运行时间", 309, result, 150 },
    { "JiaoYiCaoZuo", "操作", 0, result, 200, centred | unsorted },
    { "MaiRuChengBen", "买入成本", 294, result, 120 },
    { "YingKuiBiLi%", "盈亏比例%", 295, result, 120 },
    { "ChiGuTianShu", "持股天数", 296, result, 120 },
    { "CangWeiZhanBi%", "仓位占比%", 297, result, 120 },
    { "XiWeiZiJin", "龙虎资金", 500, result, 80 },
    { "JiGouZiZin", "机构资金", 518, result, 80 },
    { "GaoGuanZijin", "高管资金", 502, result, 80 },
    { "ZhuLiZiJin", "5日主力净额", 501, result, 80 },
    { "QiangChouLongHu", "龙虎资金", 0, result, 80, unsorted },
    { "QiangChouJiGou", "机构资金", 0, result, 80, unsorted },
    { "QiangChouZhuLi", "主力资金", 0, result, 80, unsorted },
    { "YanBaoBiaoTi", "研报标题", 504, result, 120, left | unsorted },
    { "YanJiuYuan", "研究员", 0, result, 80, left | unsorted },
    { "YanBaoRiQi", "研报日期", 503, result, 80, left },
    { "LeiXing", "类型", 505, result, 80, left },
    { "HoldingAll", "期末持股总数", 506, result, 100 },
    { "ZhanLiuTongBi%", "占流通股比例%", 507, result, 100 },
    { "ZengJianGuShu", "增减股数", 508, result, 80 },
    { "YuQiYingShou", "预期营收", 509, result, 80 },
    { "YuQiJingLi", "预期净利", 510, result, 80 },
    { "YuQiMeiGuShouYi", "预期每股收益", 511, result, 80 },
    { "YuQiShiYingLv", "预期市盈率", 512, result, 80 },
    { "TouZiPingJi", "投资评级", 513, result, 80, left | unsorted },
    { "News", "最新消息", 514, result, 250, left | unsorted },
    { "DriveEvent", "驱动事件", 515, result, 250, left | unsorted },
    { "YuQing", "舆情", 516, result, 80, left, 30,
      "舆情：当前股票24小时、48小时关联的最新利好新闻分值" },
    { "ReDu", "热度", 517, result, 80, plain, 30,
      "当前概念板块的热度值" },
    { "StrengthStatus", "强弱状态", 550, result, 80, plain, 30,
      "行业强弱状态：根据该行业指数涨幅与全市场CY指数涨幅比较判断强弱状态。分为3种状态：启动、领跑、跟随" },
    { "StrengthRadio%", "强弱系数%", 551, result, 80, plain, 30,
      "行业强弱系数：衡量行业涨幅强弱的系数" },
    { "StartTime", "启动时间", 552, result, 80, plain, 30,
      "启动时间：最近一次启动到当前时间的交易日天数" },
    { "ToggleComponent", "全选", 554, result, 40, left | unsorted },
    { "CheckBoxComponent", "_CheckBoxComponent", 0, result, 25, unsorted, 40 },
    { "MarketPK", "PK市场", 555, result, 80, left | unsorted | button, 30,
      "PK市场：指个股与所属市场指数涨幅做比较，判断强弱状态。分为3种状态：启动、领跑、跟随" },
    { "HangYePK", "PK行业", 556, result, 80, left | unsorted | button, 30,
      "PK行业：指个股与所属行业指数涨幅做比较，判断强弱状态。分为3种状态：启动、领跑、跟随" },
    { "HangYe", "所属行业", 558, basic, 80, left | unsorted },
    { "Market", "所属市场", 557, result, 100, left | unsorted },
    { "ChiGuJiGou", "持股机构", 0, result, 50, left | unsorted },
    { "YuQiJingLiRunZengZhangLv%", "预期净利润增长率%", 1032, result, 100 },
    { "HotWheel", "empty", 553, hotWheel, 50, left | unsorted },
    { "ccassHolding", "本期持股", 1040, result, 80 },
    { "LastCcassHolding", "上期持股", 1041, result, 80 },
    { "ccassHoldingChg", "变动", 1042, result, 80 },
    { "marketCapitalization", "持股市值", 1043, result, 80 },
    { "floatShareholdRatio", "占流通股比", 1044, result, 80 },
    { "totalShareholdRatio", "占总股本比", 1045, result, 80 },
    { "TiaoRuTiaoChuShiJian", "调入/调出时间", 310, result, 100, plain, 50 },
    { "CaoZuo", "操作", 311, result, 50, centred | unsorted },
    { "LiChangJia", "离场价", 313, result, 80 },
    { "LeiJiZhangFu", "累计涨幅%", 314, result, 80 },
    { "ChiCangYingKui%", "持仓盈亏%", 315, result, 80 },
    { "CeLueBiaoDi", "策略标的", 0, result, 230, left | unsorted },
    { "CeLueStatus", "策略状态", 0, result, 80, left | unsorted },
    { "JiaGeQuJian", "价格区间", 0, result, 135, left | unsorted, 100 },
    { "JiZhunJia", "基准价", 0, result, 80, unsorted },
    { "MaiMaiWeiTuo", "买卖委托", 0, result, 290, left | unsorted },
    { "ZhangDieLeiXing", "涨跌类型", 0, result, 250, left | unsorted },
    { "CeLueShouYi%", "策略收益%", 0, result, 80, unsorted },
    { "BiaoDiTongQiZhangFu", "同期涨幅%", 0, result, 90, unsorted },
    { "MaiRuCiShu", "买入次数", 0, result, 80, unsorted },
    { "MaiChuCiShu", "卖出次数", 0, result, 80, unsorted },
    { "YouXiaoQi", "有效期", 0, result, 130, left | unsorted },
    { "CeLueCaoZuo", "操作", 0, result, 200, left | unsorted },
    { "Time", "时间", 32, result, 135, left },
    { "XinHaoTip", "信号提示", 1019, result, 176, left | unsorted },
    { "Style", "风格", 1020, result, 50, left | unsorted },
    { "Source", "来源", 1021, result, 192, left | unsorted },
    { "ZuiGaoZhangFu%", "最高涨幅%", 1022, result, 80 },
    { "QuJianZhangFu%", "区间涨幅%", 1023, result, 80 },
    { "TiaoRuJiaGe", "调入价格", 1025, result, 80 },
    { "TiaoRuShiJian", "调入时间", 1024, result, 80 },
    { "TiaoChuJiaGe", "调出价格", 1027, result, 80 },
    { "TiaoChuShiJian", "调出时间", 1026, result, 80 },
    { "RuChiJiaGe", "入池价格", 1029, result, 80 },
    { "RuChiShiJian", "入池时间", 1028, result, 80 },
    { "CangWei", "仓位%", 1030, result, 80 },
    { "ZhuangTai", "状态", 1031, result, 80 },
    { "JiHuiXinHao", "机会信号", 0, result, 125, left | unsorted },
    { "FengXianXinHao", "风险信号", 0, result, 125, left | unsorted },
    { "JiGouZengChi", "机构增持金额", 559, result, 125, plain, 30,
      "该资金是以机构持股期末股票价格的移动平均价格*股数进行计算的" },
    { "HuiCeShouYi", "回测收益%", 560, result, 80, centred },
    { "ShangBangLiYou", "上榜理由", 561, result, 140, left },
    { "HuiCei", "回测", 0, result, 50, left | unsorted },
    { "SignalTip", "信号提醒", 0, result, 80, centred | unsorted },
    { "ShangZhengTongQi_", "上证同期%", 562, result, 80 },
    { "BianDongRiQi", "变动日期", 563, result, 80 },
    { "BianDongGuShu", "变动股数", 564, result, 80 },
    { "BianDongJunJia", "变动均价", 565, result, 80 },
    { "BianDongJinE", "变动金额", 566, result, 80 },
    { "BianDongYuanYin", "变动原因", 567, result, 80, left },
    { "BianDongLeiXing", "变动类型", 568, result, 80, left },
    { "empty", "", 0, result, 20, left | unsorted, 20 },
    { "CeLueMoXing", "策略模型", 0, result, 150, left | unsorted, 50 },
    { "JieTao", "解套", 0, result, 50, centred | unsorted, 50 },
    { "BuyPrice", "买入价格", 0, result, 80, unsorted },
    { "AddTime", "添加时间", 570, result, 120 },
    { "BuyTime", "买入时间", 571, result, 80 },
    { "SellTime", "卖出时间", 572, result, 80 },
    { "BuyPrice2", "买入价", 573, result, 80 },
    { "SellPrice2", "卖出价", 574, result, 80 },
    { "OnceProfit", "单次收益率", 575, result, 80 },
    { "ChanceRiskSignal", "机会信号/风险信号", 0, result, 250, left | unsorted },
    { "MarginTradingBalance", "融资余额", 520, margin, 80 },
    { "MarginTradingSellAmt", "融资买入额", 521, margin, 80 },
    { "MarginTradingPayAmt", "融资偿还额", 522, margin, 80 },
    { "NetMarginTradingSellAmt", "融资净买入额", 523, margin, 100 },
    { "MarginTradingSellAmtRatio", "净买入额占成交额%", 524, margin, 130 },
    { "NetMarginTradingSellAmt5", "5日净买入额", 525, margin, 100 },
    { "NetMarginTradingSellAmt10", "10日净买入额", 526, margin, 100 },
    { "NetMarginTradingSellAmt20", "20日净买入额", 527, margin, 100 },
    { "NetMarginTradingSellAmt30", "30日净买入额", 528, margin, 100 },
    { "ShortSellingAmtBalance", "融券余额", 529, margin, 80 },
    { "ShortSellingSellVol", "融券卖出量", 530, margin, 80 },
    { "ShortSellingPaymentVol", "融券偿还量", 531, margin, 100 },
    { "NetShortSellingSellVol", "融券净卖出量", 532, margin, 100 },
    { "ShortSellingSellVolRatio", "净卖出量占成交量%", 533, margin, 130 },
    { "MeiGuShouYi", "每股收益", 0, financial, 80, unsorted },
    { "ZhuYingShouRu", "主营收入", 0, financial, 80, unsorted },
    { "JingLiRunLv", "净利润率", 0, financial, 80 },
    { "JingZiChanShouYiLv", "净资产收益率（最新一周）", 0, financial, 180 },
    { "XiaoShouMaoLiLv", "销售毛利率", 0, financial, 80 },
    { "YingYeShouRuZengZhangLv", "营业收入增长率", 0, financial, 120, plain, 50 },
    { "YingYeLiRunLv", "营业利润率", 0, financial, 120, plain, 50 },
    { "YingYeLiRunZengZhangLv", "营业利润增长率", 0, financial, 120, plain, 50 },
    { "net_buy_vol", "昨日净买入量", 1010, northbound, 120 },
    { "ccass_holding", "陆股通持股量", 1011, northbound, 90 },
    { "holding_ratio", "占流通A股%", 1012, northbound, 90 },
    { "holding_ratio2", "占总股本%", 1013, northbound, 90 },
    { "lidu1", "昨日力度", 1014, northbound, 80 },
    { "lidu5", "5日力度", 1015, northbound, 80 },
    { "lidu10", "10日力度", 1016, northbound, 80 },
    { "lidu20", "20日力度", 1017, northbound, 80 },
    { "lidu30", "30日力度", 1018, northbound, 80 },
};

struct Set { int tableType; const char* keys; };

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

void CQuotationTitleMgr::buildDefaultTables()
{
    const auto text = [] (const char* utf8) { return juce::String::fromUTF8 (utf8); };

    catalogue.clear();
    for (auto& c : columns)
        catalogue.push_back ({ c.key, c.fieldId, text (c.caption), c.group, c.width,
                               c.style & left ? 33 : c.style & centred ? 36 : 34,
                               c.style & fixed ? 5 : c.style & unsorted ? 7 : 23,
                               c.minimumWidth, -1, (c.style & marked) != 0, text (c.tooltip), (c.style & button) != 0 });

    places.clear();
    for (size_t i = 0; i < catalogue.size(); ++i)
        places.emplace (catalogue[i].key, i);

    defaultSets.clear();
    for (auto& s : sets)
        for (auto& key : juce::StringArray::fromTokens (s.keys, false))
            defaultSets[s.tableType].push_back (key);
    userSets = defaultSets;

    overrides.clear();
    for (int sectorList : { 1, 16 })             // names of sectors are longer
        overrides[sectorList] = { { "MingCheng", text ("名称"), 110, 30, -1, 33, 23, false } };
}
