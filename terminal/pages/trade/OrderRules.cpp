#include "pages/trade/OrderRules.h"

#include <regex>

namespace trade {

const juce::String limitOrder (L"限价委托");

static const PriceType priceTypes[] {
    { limitOrder, "0", "" }, { L"五档即成剩撤", "1", "MTK" }, { L"五档即成转限价", "1", "MTL" }, { L"全额成交或撤销", "1", "FOK" },
    { L"对手方最优价格", "1", "CPM" }, { L"本方最优价格", "1", "SMO" }, { L"即时成交剩余撤销", "1", "FAK" } };

Board boardOf (const v1::ObjInfo& info)             { return info.isSciTechInno() ? Board::star : info.isGem() ? Board::gem : Board::main; }
bool isShanghai (const juce::String& code)          { return code.startsWithIgnoreCase ("SH"); }

juce::StringArray priceTypesFor (const juce::String& code)
{
    if (code.startsWithIgnoreCase ("SZ"))
        return { limitOrder, L"全额成交或撤销", L"对手方最优价格", L"本方最优价格", L"即时成交剩余撤销", L"五档即成剩撤" };
    return { limitOrder, L"对手方最优价格", L"本方最优价格", L"五档即成剩撤", L"五档即成转限价" };
}

const PriceType& priceTypeOf (const juce::String& name)
{
    static const PriceType none;
    for (const auto& type : priceTypes)
        if (type.name == name) return type;
    return none;
}

juce::String priceTypeText (const std::string& marketCode)
{
    if (marketCode == "LIM") return limitOrder;
    for (const auto& type : priceTypes)
        if (type.marketCode == marketCode) return type.name;
    return {};
}

Steps stepsOf (Board board)                         { return board == Board::star ? Steps { 200, 0, 1, true } : Steps(); }

juce::int64 mostInOneOrder (Board board, bool isLimit)
{
    return board == Board::star ? (isLimit ? 100000 : 50000) : board == Board::gem ? (isLimit ? 300000 : 150000) : 1000000;
}

juce::int64 largestPurchase (double funds, double price)
{
    return price > 0 ? juce::int64 (juce::jlimit (0.0, 1e12, funds / (price * 1.03 + 0.0001))) / 100 * 100 : -1;
}

juce::int64 quantityOfPart (Board board, juce::int64 most, int divisor)
{
    const auto part = most / juce::jmax (1, divisor);
    return divisor <= 1 ? most : board != Board::star ? part / 100 * 100 : part > 199 ? part : 0;
}

//==============================================================================
// Prices have two or three decimals; as doubles, a limit of 9.01 would refuse 9.01.
static juce::int64 thousandths (double price)       { return juce::int64 (std::llround (price * 1000)); }

static juce::String refusalOfSale (const OrderDraft& d)
{
    if (d.held > 0 && d.held < 100 && d.quantity != d.held) return L"剩余不足100股时，需一次性申报卖出";
    if (d.held >= 100 && d.quantity % 100 != 0 && d.quantity != d.held && d.quantity % 100 != d.held % 100)
        return L"卖出数量需为100股整数倍，或一次性卖出所有零股";
    return {};
}

juce::String refusalOfPrice (const OrderDraft& d)
{
    if (d.hasPrice && (thousandths (d.price) > thousandths (d.limitUp) || thousandths (d.price) < thousandths (d.limitDown)))
        return L"委托失败！\n原因：委托价格超出涨跌停范围";
    return {};
}

juce::String refusalOfQuantity (const OrderDraft& d)
{
    const bool isPurchase = d.side == EOperateSimTradeType::buy;
    const bool tooMany = d.quantity > mostInOneOrder (d.board, d.isLimit);
    switch (d.board)
    {
        case Board::star:
            if (tooMany)                                         return d.isLimit ? L"科创板限价委托单笔上限100000股" : L"科创板市价委托单笔上限50000股";
            if (isPurchase && d.quantity < 200)                  return L"科创板委托起点为200股，超过部分可按1股增加";
            if (! isPurchase && d.held >= 200 && d.quantity < 200) return L"科创板委托申报数量应不小于200股，超过200股部分可按1股递增";
            if (! isPurchase && d.held < 200 && d.quantity != d.held) return L"剩余不足200股时，需一次性申报卖出";
            return {};

        case Board::gem:
            if (tooMany)                                         return d.isLimit ? L"创业板限价委托单笔上限300000股" : L"创业板市价委托单笔上限150000股";
            if (isPurchase && d.quantity % 100 != 0)             return L"创业板委托申报数量必须是100股或其整数倍";
            break;

        case Board::main:
            if (tooMany)                                         return L"沪深主板单笔委托数量上限1000000股";
            if (isPurchase && d.quantity % 100 != 0)             return L"沪深主板委托申报数量必须是100股或其整数倍";
            break;
    }
    return isPurchase ? juce::String() : refusalOfSale (d);
}

// The code, and no part of an amount.
static bool names (const juce::String& message, const std::string& code)
{
    return std::regex_search (message.toStdString(), std::regex ("(^|[^0-9.])" + code + "(?!\\.?[0-9])"));
}

juce::String rejectionText (const juce::String& message)
{
    static const std::pair<const char*, const wchar_t*> reasons[] {
        { "120158", L"原因：委托数量必须是每手股数的整数倍" }, { "251150", L"原因：委托数量必须是每手股数的整数倍" }, { "251259", L"原因：账户无交易权限" } };
    for (const auto& [code, reason] : reasons)
        if (names (message, code)) return juce::String (L"委托失败！\n") + reason;
    return L"委托失败！\n" + message;
}

}
