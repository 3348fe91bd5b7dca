#include "pages/stock/StockFigures.h"

#include <cmath>
#include <map>

#include "data/quotes/Global_QuoteDataMgr.h"
#include "data/quotes/Numbers.h"
#include "pages/stock/StockPanel.h"

juce::String formatAmount (double value)
{
    const double size = std::abs (value);
    return size > 1e8 ? formatDecimals (size / 1e8, 2) + juce::String (L"亿")
         : size > 1e4 ? formatDecimals (size / 1e4, 2) + juce::String (L"万") : formatDecimals (size, 2);
}

namespace {

// What the makers of texts below read: one quote, and how its numbers are written.
struct Figures
{
    explicit Figures (const CStockInfoData& data)
        : info (data.getObjInfo()), q (data.getQuote()), f (data.getFinancial()), decimals (data.getDecimals()), unit (data.getVolumeUnit()) {}

    StockFigure price (double x) const          { return { priceText (x), hasValue (x) && x > 0 ? riseColour (x, q.preClose) : colours::unchanged }; }
    StockFigure price (double x, int colour) const    { return { priceText (x), colour }; }
    StockFigure plain (double x, const char* after = "") const     { return { hasValue (x) ? formatDecimals (x, decimals) + after : nothing, colours::unchanged }; }
    StockFigure large (double x, int colour = colours::unchanged, bool keep = false) const
    {
        return { hasValue (x) ? formatAmountText (x, decimals, keep) : nothing, colour };
    }
    StockFigure hands (double shares) const     { return large (shares / unit); }
    StockFigure some (double x, double shown) const  { return hasValue (x) && x > 0 ? large (shown) : StockFigure { nothing, colours::unchanged }; }
    StockFigure amount (double x, int colour = colours::stockValue) const   { return { hasValue (x) ? formatAmount (x) : nothing, colour }; }
    StockFigure change (const juce::String& text) const                     { return { signedText (q.change, text), riseColour (q.change, 0) }; }
    static StockFigure count (int x, int colour)                            { return { juce::String (x), colour }; }

    juce::String priceText (double x) const     { return hasValue (x) && x > 0 ? formatDecimals (x + 1e-7, decimals) : nothing; }

    const v1::ObjInfo& info;
    const v1::Dyna& q;
    const v1::Financial& f;
    const int decimals, unit;
};

double indexAmount (const char* code)
{
    IndexQuote quote;
    Global_QuoteDataMgr::getInstance()->getQuote (code, quote);
    return quote.value5;
}

// Listed by registration: both young boards, and every share since the main boards do it, too.
bool isRegistered (const v1::ObjInfo& stock)
{
    static constexpr int everywhere = 20230410;
    return stock.isSciTechInno() || stock.isGem() || stock.listDay >= everywhere;
}

using Maker = StockFigure (*) (const Figures&);

const std::map<juce::String, Maker>& makers()
{
    static const std::map<juce::String, Maker> all = []
    {
        // Several captions may stand for one figure.
        const std::pair<const wchar_t*, Maker> rows[] {
            { L"最新", [] (auto& x) { return x.price (x.q.lastPrice); } },
            { L"均价", [] (auto& x) { return x.price (x.q.averagePrice); } },
            { L"今开 开盘", [] (auto& x) { return x.price (x.q.openPrice); } },
            { L"最高", [] (auto& x) { return x.price (x.q.highPrice); } },
            { L"最低", [] (auto& x) { return x.price (x.q.lowPrice); } },
            { L"昨收", [] (auto& x) { return x.price (x.q.preClose, colours::unchanged); } },
            { L"涨跌", [] (auto& x) { return x.change (formatDecimals (x.q.change, x.decimals)); } },
            { L"涨幅", [] (auto& x) { return std::abs (x.q.preClose) < 1e-9 ? StockFigure { nothing, riseColour (x.q.change, 0) }
                                                                            : x.change (formatDecimals (x.q.change / x.q.preClose * 100, 2) + "%"); } },
            { L"换手", [] (auto& x) { return x.plain (x.q.turnoverRate, "%"); } },
            { L"振幅", [] (auto& x) { return x.plain (x.q.amplitude, "%"); } },
            { L"量比", [] (auto& x) { return x.plain (x.q.volumeRatio); } },
            { L"总手 总量", [] (auto& x) { return x.hands (double (x.q.volume)); } },
            { L"现手 现量", [] (auto& x) { return x.hands (double (x.q.lastVolume)); } },
            { L"总额", [] (auto& x) { return x.amount (x.q.amount); } },
            { L"总笔", [] (auto& x) { return x.q.tradeCount < 0 ? StockFigure { nothing, colours::unchanged } : x.large (double (x.q.tradeCount)); } },
            { L"每笔", [] (auto& x) { return x.q.volumePerTrade < 0 ? StockFigure { nothing, colours::stockValue }
                                                                    : x.large (double (x.q.volumePerTrade) / x.unit, colours::stockValue, true); } },
            { L"内盘", [] (auto& x) { return x.amount (x.q.innerVolume / x.unit, colours::fall); } },
            { L"外盘", [] (auto& x) { return x.amount (x.q.outerVolume / x.unit, colours::rise); } },
            { L"涨停", [] (auto& x) { return x.price (x.q.limitUpPrice, colours::rise); } },
            { L"跌停", [] (auto& x) { return x.price (x.q.limitDownPrice, colours::fall); } },
            { L"上涨家数", [] (auto& x) { return x.count (x.q.risingCount, colours::rise); } },
            { L"下跌家数", [] (auto& x) { return x.count (x.q.fallingCount, colours::fall); } },
            { L"平盘家数", [] (auto& x) { return x.count (x.q.flatCount, colours::unchanged); } },
            { L"市盈率(动) 市盈(动)", [] (auto& x) { return x.plain (x.q.peDynamic); } },
            { L"市盈率(静)", [] (auto& x) { return x.plain (x.q.totalMarketValue / x.f.netProfit); } },
            { L"市销率", [] (auto& x) { return x.plain (x.q.totalMarketValue / x.f.revenue); } },
            { L"市净率", [] (auto& x) { return x.plain (x.q.pbRatio); } },
            { L"总股本 股本", [] (auto& x) { return x.large (x.q.totalShares); } },
            { L"流通股本 流通", [] (auto& x) { return x.large (x.q.floatShares); } },
            { L"总市值 市值", [] (auto& x) { return x.large (x.q.totalMarketValue, colours::stockValue); } },
            { L"流通市值", [] (auto& x) { return x.large (x.q.floatMarketValue, colours::stockValue); } },
            { L"盘后手", [] (auto& x) { return x.some (double (x.q.afterHoursVolume), double (x.q.afterHoursVolume) / x.unit); } },
            { L"盘后额", [] (auto& x) { return x.some (x.q.afterHoursAmount, x.q.afterHoursAmount); } },
            { L"沪市成交额", [] (auto& x) { return x.amount (indexAmount ("SH000001")); } },
            { L"深市成交额", [] (auto& x) { return x.amount (indexAmount ("SZ399001")); } },
            { L"两市成交额", [] (auto& x) { return x.amount (indexAmount ("SH000001") + indexAmount ("SZ399001")); } },
            { L"每股收益 收益(三)", [] (auto& x) { return x.plain (x.f.eps); } },
            { L"每股净资产 净资", [] (auto& x) { return x.plain (x.f.navPerShare); } },
            { L"净资产收益率", [] (auto& x) { return x.plain (x.f.roe, "%"); } },
            { L"资产负债率", [] (auto& x) { return x.plain (x.f.debtRatio, "%"); } },
            { L"注册制", [] (auto& x) { return StockFigure { isRegistered (x.info) ? L"是" : L"否", colours::unchanged }; } } };

        std::map<juce::String, Maker> table;
        for (const auto& [captions, make] : rows)
            for (const auto& caption : juce::StringArray::fromTokens (juce::String (captions), " ", {}))
                table[caption] = make;
        return table;
    }();
    return all;
}

}

StockFigure stockFigure (const juce::String& caption, const CStockInfoData& data)
{
    if (caption.isEmpty())
        return { {}, colours::unchanged };
    // Before the opening yesterday's figures are gone, but for the price they are measured by.
    if (data.isTimeToClear() && caption != juce::String (L"昨收"))
        return { nothing, colours::unchanged };
    const auto found = makers().find (caption);
    return found != makers().end() ? found->second (Figures (data)) : StockFigure { {}, colours::unchanged };
}
