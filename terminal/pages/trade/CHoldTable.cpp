#include "pages/trade/CHoldTable.h"

#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"
#include "data/trade/CTradeData.h"
#include "pages/trade/TradeStyle.h"

static const auto left = juce::Justification::centredLeft, centre = juce::Justification::centred, right = juce::Justification::centredRight;

CHoldTable::CHoldTable()
{
    setColumns ({ { centre, 74, L"证券代码" }, { left, 100, L"证券名称" }, { right, 82, L"证券数量" }, { right, 82, L"库存数量" },
                  { right, 82, L"可卖数量" }, { right, 82, L"成本价" }, { right, 82, L"当前价" }, { right, 100, L"最新市值" },
                  { right, 90, L"浮动盈亏" }, { right, 98, L"盈亏比例%" }, { right, 82, L"今买数量" }, { right, 82, L"冻结数量" },
                  { centre, 120, L"股东帐号" }, { left, 60, L"交易所" } });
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
    const auto orDashes = [] (const juce::String& text) { return text.isEmpty() ? juce::String ("--") : text; };
    const auto price = [] (double value) { return value < 0 ? juce::String ("--") : trade::fixed (value); };

    std::vector<Row> shown;
    for (const auto& position : session->getPositionRows())
    {
        const juce::String code (position.secuCode), exchange (position.exchCode);
        const auto key = code.isEmpty() ? juce::String() : CTradeData::makeQuoteCode (exchange, code);
        const auto name = code.isEmpty() || exchange.isEmpty() ? juce::String ("--") : juce::String (goodsInfoOf (key.toStdString()).name);
        const auto value = position.lastPrice < 0 || position.posiQty < 0 ? mdlink::invalidDouble : position.posiQty * position.lastPrice;
        const juce::String texts[] = {
            orDashes (code), name, trade::wholeNumber (position.posiQty), trade::wholeNumber (position.unfrozenQty),
            trade::wholeNumber (position.sellableQty), price (position.costPrice), price (position.lastPrice), trade::fixed (value),
            trade::fixed (position.profitAmt), position.profitRatio < -1e14 ? juce::String ("--") : trade::fixed (position.profitRatio),
            trade::wholeNumber (position.boughtTodayQty), trade::wholeNumber (position.posiAvailableFrzQty),
            orDashes (position.secuAcctCode), exchange == "SSE" ? juce::String (L"沪A") : exchange == "SZSE" ? juce::String (L"深A") : juce::String() };

        Row row;
        for (const auto& text : texts)
            row.push_back ({ text, position.profitAmt < 0 && hasValue (position.profitAmt) ? trade::loss : trade::gain, {} });
        row.front().value = key;
        row.id = key + position.secuAcctCode;
        shown.push_back (std::move (row));
    }
    setRows (shown);
}
