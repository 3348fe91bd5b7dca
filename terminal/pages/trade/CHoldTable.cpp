#include "pages/trade/CHoldTable.h"

#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"
#include "data/trade/CTradeData.h"
#include "pages/trade/TradeRows.h"
#include "pages/trade/TradeStyle.h"

static juce::String orDashes (const juce::String& text)          { return text.isEmpty() ? juce::String ("--") : text; }
static juce::String price (double value)                         { return value < 0 ? juce::String ("--") : trade::fixed (value); }
static juce::String keyOf (const PositionRow& p)                 { return p.secuCode.empty() ? juce::String() : CTradeData::makeQuoteCode (p.exchCode, p.secuCode); }

static juce::String nameOf (const PositionRow& p)
{
    return p.secuCode.empty() || p.exchCode.empty() ? juce::String ("--") : juce::String (goodsInfoOf (keyOf (p).toStdString()).name);
}

static const trade::Table<PositionRow>& heldTable()
{
    const auto left = juce::Justification::centredLeft, centre = juce::Justification::centred, right = juce::Justification::centredRight;
    static const trade::Table<PositionRow> table {
        { { centre, 74, L"证券代码" }, [] (auto& p) { return orDashes (p.secuCode); } },
        { { left, 100, L"证券名称" }, nameOf },
        { { right, 82, L"证券数量" }, [] (auto& p) { return trade::wholeNumber (p.posiQty); } },
        { { right, 82, L"库存数量" }, [] (auto& p) { return trade::wholeNumber (p.unfrozenQty); } },
        { { right, 82, L"可卖数量" }, [] (auto& p) { return trade::wholeNumber (p.sellableQty); } },
        { { right, 82, L"成本价" }, [] (auto& p) { return price (p.costPrice); } },
        { { right, 82, L"当前价" }, [] (auto& p) { return price (p.lastPrice); } },
        { { right, 100, L"最新市值" }, [] (auto& p) { return trade::fixed (p.lastPrice < 0 || p.posiQty < 0 ? mdlink::invalidDouble : p.posiQty * p.lastPrice); } },
        { { right, 90, L"浮动盈亏" }, [] (auto& p) { return trade::fixed (p.profitAmt); } },
        { { right, 98, L"盈亏比例%" }, [] (auto& p) { return p.profitRatio < -1e14 ? juce::String ("--") : trade::fixed (p.profitRatio); } },
        { { right, 82, L"今买数量" }, [] (auto& p) { return trade::wholeNumber (p.boughtTodayQty); } },
        { { right, 82, L"冻结数量" }, [] (auto& p) { return trade::wholeNumber (p.posiAvailableFrzQty); } },
        { { centre, 120, L"股东帐号" }, [] (auto& p) { return orDashes (p.secuAcctCode); } },
        { { left, 60, L"交易所" }, [] (auto& p) { return p.exchCode == "SSE" ? L"沪A" : p.exchCode == "SZSE" ? L"深A" : L""; } } };
    return table;
}

CHoldTable::CHoldTable()
{
    setColumns (trade::columnsOf (heldTable()));
    if (auto* session = CTradeData::getInstance())
        positionsCallback = session->onPositionsChanged.add ([this] { updateRows(); });
}

CHoldTable::~CHoldTable()
{
    if (auto* session = CTradeData::getInstance()) session->onPositionsChanged.remove (positionsCallback);
}

void CHoldTable::updateRows()
{
    const auto* session = CTradeData::getInstance();
    if (session == nullptr) return;

    std::vector<Row> shown;
    for (const auto& position : session->getPositionRows())
    {
        auto row = trade::makeRow (heldTable(), position, position.profitAmt < 0 && hasValue (position.profitAmt) ? trade::loss : trade::gain);
        row.front().value = keyOf (position);
        row.id = keyOf (position) + position.secuAcctCode;
        shown.push_back (std::move (row));
    }
    setRows (shown);
}
