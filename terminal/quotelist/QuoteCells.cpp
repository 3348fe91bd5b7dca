#include "quotelist/QuoteCells.h"

#include <cmath>

#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"
#include "data/quotes/QuoteField.h"
#include "data/quotes/RowFields.h"

namespace {

using F = QuoteField;

enum Form
{
    price, twoDecimals, percentOfFraction, priceOfFraction,      // a fraction is shown times 100
    amount, hands, unitsOfTheInstrument, count, strength
};
enum Colour { plain, sign, againstClose, alwaysRise, alwaysFall };

enum Missing { never, zero, notPositive };       // values that stand for none

struct Rule { int fieldId; Form form; Colour colour = plain; Missing missing = never; };

const Rule rules[]
{
    { F::lastPrice, price, againstClose, notPositive }, { F::previousClose, price, plain, notPositive },
    { F::openPrice, price, againstClose, notPositive }, { F::highPrice, price, againstClose, notPositive },
    { F::lowPrice, price, againstClose, notPositive }, { F::averagePrice, price, plain, notPositive },
    { F::limitUpPrice, price, alwaysRise }, { F::limitDownPrice, price, alwaysFall },
    { F::change, price, sign }, { F::changeRatio, twoDecimals, sign }, { F::riseSpeed, percentOfFraction, sign },
    { F::change1Min, percentOfFraction, sign }, { F::change5Min, percentOfFraction, sign },
    { F::change3Day, priceOfFraction, sign }, { F::change5Day, priceOfFraction, sign },
    { F::change10Day, priceOfFraction, sign }, { F::change20Day, priceOfFraction, sign },
    { F::volume, hands }, { F::lastVolume, hands }, { F::amount, amount },
    { F::innerVolume, unitsOfTheInstrument }, { F::outerVolume, unitsOfTheInstrument },
    { F::amplitude, price }, { F::volumeRatio, price }, { F::orderRatio, twoDecimals, againstClose },
    { F::turnoverRate, twoDecimals, plain, notPositive }, { F::peDynamic, price, plain, zero },
    { F::pbRatio, price, plain, zero },
    { F::floatMarketValue, amount }, { F::totalMarketValue, amount, plain, notPositive },
    { F::risingCount, count }, { F::fallingCount, count },
    { F::mainNet, amount, sign }, { F::mainNetToday, amount, sign }, { F::mainNet3Day, amount, sign },
    { F::mainNet5Day, amount, sign }, { F::mainNet10Day, amount, sign }, { F::strength, strength, sign },
    { F::strength3Day, strength, sign }, { F::strength5Day, strength, sign }, { F::strength10Day, strength, sign }
};

struct OrderSize { const char* key; const v1::OrderFlow v1::FundFlow::* flow; bool followsPrice; };
const OrderSize orderSizes[]
{
    { "ChaoDaDan", &v1::FundFlow::superLarge, true }, { "DaDan", &v1::FundFlow::large, true },
    { "ZhongDan", &v1::FundFlow::middle, false }, { "XiaoDan", &v1::FundFlow::small, false }
};

juce::String textOf (Form form, double value, const v1::ObjInfo& info)
{
    switch (form)
    {
        case price:                return priceText (value, info);
        case twoDecimals:          return formatDecimals (value, 2);
        case percentOfFraction:    return formatDecimals (value * 100, 2);
        case priceOfFraction:      return priceText (value * 100, info);
        case amount:               return formatAmountText (value, 2, false);
        case unitsOfTheInstrument: return formatAmountText (value / std::max (1, info.volumeUnit), 2, false);
        case count:                return formatDecimals (value, 0);
        case strength:             return formatAmountText (value, 3, true);
        case hands:
        {
            const auto number = std::floor (value / 100);
            return number <= 10000 ? formatDecimals (number, 0) : formatAmountText (number, 2, false);
        }
    }
    return {};
}

}

Tone toneOfSign (double value)                               { return toneAgainst (value, 0); }

Tone toneAgainst (double value, double reference)
{
    return value > reference ? Tone::rise : value < reference ? Tone::fall : Tone::unchanged;
}

juce::String priceText (double value, const v1::ObjInfo& info)
{
    return formatDecimals (value, std::clamp (info.decimals, 0, 5));
}

QuoteCell cellOfValue (const QuoteColumn& column, double value, double previousClose, const v1::ObjInfo& info)
{
    for (auto& rule : rules)
        if (rule.fieldId == column.fieldId)
        {
            if (! hasValue (value) || (rule.missing == notPositive && value <= 0)
                || (rule.missing == zero && value == 0))
                return {};

            QuoteCell cell { textOf (rule.form, value, info) };
            switch (rule.colour)
            {
                case plain:        break;
                case sign:         cell.tone = toneOfSign (value); break;
                case againstClose: cell.tone = toneAgainst (value, previousClose); break;
                case alwaysRise:   cell.tone = Tone::rise; break;
                case alwaysFall:   cell.tone = Tone::fall; break;
            }
            if (rule.fieldId == F::amount && column.key != "ChengJiaoE")
                cell.tone = Tone::amount;
            return cell;
        }
    return {};
}

QuoteCell quoteCell (const QuoteColumn& column, const v1::Dyna& dyna, const v1::ObjInfo& info)
{
    if (info.name.empty())
        return {};
    if (column.key == "LingZhangGu")
        return { juce::String::fromUTF8 (goodsInfoOf (dyna.leadingCode).name.c_str()) };

    auto cell = cellOfValue (column, getDynaField (dyna, column.fieldId), dyna.preClose, info);
    if (column.fieldId == F::orderRatio)         // more buyers than sellers or not: the price says what came of it
        cell.tone = toneAgainst (dyna.lastPrice, dyna.preClose);
    return cell;
}

QuoteCell fundFlowCell (const QuoteColumn& column, const v1::FundFlow& flow, const v1::Dyna& dyna,
                        const v1::ObjInfo& info)
{
    if (column.fieldId != F::none)               // a new stock has no days to compare with
        return column.fieldId >= F::strength && info.isNewStock()
                   ? QuoteCell()
                   : cellOfValue (column, getFundFlowField (flow, column.fieldId), 0, info);

    for (auto& size : orderSizes)
        if (column.key.startsWith (size.key))
        {
            const auto what = column.key.substring (int (std::strlen (size.key)));
            const auto& orders = flow.*size.flow;
            const auto net = double (orders.in - orders.out), total = double (orders.in + orders.out);
            const auto traded = double (orders.buyTotal + orders.sellTotal);

            if (what == "LiuRu")   return { formatAmountText (double (orders.in), 2, false), Tone::rise };
            if (what == "LiuChu")  return { formatAmountText (double (orders.out), 2, false), Tone::fall };
            if (what == "ZongE")   return { formatAmountText (traded, 2, false) };
            if (what == "JingE" || what == "JingE1")
                return { formatAmountText (net, 2, false), toneOfSign (net) };
            if (what == "JingEZhanBi%" && total > 0)
                return { formatDecimals (net / total * 100, 2),
                         size.followsPrice ? toneAgainst (dyna.lastPrice, dyna.preClose) : toneOfSign (net) };
            if (what == "ZongEZhanBi%" && dyna.amount > 0)
                return { formatDecimals (traded / dyna.amount * 100, 2) };
            return {};
        }
    return {};
}

QuoteCell financialCell (const QuoteColumn& column, const v1::Financial& record, const v1::ObjInfo& info)
{
    const auto& key = column.key;
    const auto percent = [] (double value)
    { return QuoteCell{ std::isnan (value) ? juce::String() : formatDecimals (value, 2) }; };

    if (key == "MeiGuShouYi")
        return { std::isnan (record.eps) ? juce::String() : priceText (record.eps, info) };
    if (key == "ZhuYingShouRu")
        return { std::isnan (record.MainIncome()) ? juce::String() : formatAmountText (record.MainIncome(), 2, false) };
    if (key == "YingYeShouRuZengZhangLv") return percent (record.yysrzzl());
    if (key == "YingYeLiRunZengZhangLv")  return percent (record.figure (mdlink::FinSupplement::profitGrowth));
    if (key == "JingZiChanShouYiLv")      return percent (record.roe);
    if (key == "XiaoShouMaoLiLv")         return percent (record.grossMargin);
    if (key == "YingYeLiRunLv")           return percent (record.MainIncomeProfit() / record.MainIncome() * 100);
    if (key == "JingLiRunLv")             return percent (record.jlrl());
    return {};
}
