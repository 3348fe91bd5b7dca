#include "pages/strategy/TradeCells.h"

#include <map>

#include "data/strategy/StrategyFigures.h"
#include "widgets/looks/Palette.h"

namespace {

using Item = quote_data::stUserDefineItem;

juce::String timeText (juce::int64 milliseconds)
{
    return milliseconds > 0 ? juce::Time (milliseconds).formatted ("%Y-%m-%d %H:%M:%S") : juce::String();
}

void show (Item& item, const juce::String& text, std::uint32_t colour = 0)
{
    item.texts = { text };
    item.colour = colour;
}

void showState (const TradeListRow& row, Item& item)
{
    const auto& trade = row.record;

    if (trade.isWaiting || trade.id.isEmpty())                  // asked for, and not yet confirmed by the service
        show (item, trade.id.isEmpty() ? L"● 创建中" : trade.isRunning() ? L"● 启动中" : L"● 停止中", 0xffff7700);
    else
        show (item, trade.isRunning() ? L"● 运行中" : L"● 未运行", trade.isRunning() ? palette::blue : 0xff999999);
}

void showMoney (const juce::String& amount, Item& item, bool bySign)
{
    if (amount.isNotEmpty())
        show (item, formatStrategyValue (amount.getDoubleValue(), false, true), bySign ? riseFallColour (amount.getDoubleValue()) : 0);
}

const std::map<juce::String, void (*) (const TradeListRow&, Item&)> columns {
    { "CheckBoxComponent", [] (auto& row, auto& item) { show (item, row.selected ? "1" : "0"); } },
    { "JiaoYiMingCheng",   [] (auto& row, auto& item) { item.parts = { { 0, row.record.jymc }, { 1, juce::String (row.record.xzlj) } }; } },
    { "YeWuLeiXing",       [] (auto& row, auto& item) { show (item, businessTypeName (row.record.ywlx)); } },
    { "YunXingZhuangTai",  &showState },
    { "PinLv",             [] (auto& row, auto& item) { show (item, row.record.rateRun); } },
    { "ChiCangShiZhi",     [] (auto& row, auto& item) { showMoney (row.positionAmount, item, false); } },
    { "ChiCangZhanBi",     [] (auto& row, auto& item)
        {
            if (row.positionRatio.isNotEmpty())
                show (item, row.positionRatio == "--" ? row.positionRatio : formatStrategyValue (row.positionRatio.getDoubleValue(), true, false));
        } },
    { "FuDongYingKui",     [] (auto& row, auto& item) { showMoney (row.rowFloatProfit, item, true); } },
    { "ChuangJianShiJian", [] (auto& row, auto& item) { show (item, timeText (row.record.createTime)); } },
    { "YunXingShiJian",    [] (auto& row, auto& item) { show (item, timeText (row.record.runTime)); } },
    { "JiaoYiCaoZuo",      [] (auto& row, auto& item) { show (item, row.record.isRunning() ? "1" : "0"); } } };

}

void fillTradeCell (const TradeListRow& row, const juce::String& columnKey, quote_data::stUserDefineItem& item)
{
    if (const auto column = columns.find (columnKey); column != columns.end())
        column->second (row, item);
}

juce::String businessTypeName (int code)
{
    static constexpr const wchar_t* names[] { L"无", L"股票", L"期货", L"基金", L"债券", L"股指期货" };
    return juce::isPositiveAndBelow (code, int (std::size (names))) ? juce::String (names[code]) : juce::String();
}
