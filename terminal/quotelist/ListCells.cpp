#include "quotelist/ListCells.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"
#include "data/quotes/RowFields.h"
#include "settings/Constants.h"
#include "widgets/looks/Colours.h"
#include "widgets/table/BaseCellComponent.h"

namespace {

const juce::String nothing (L"一");

juce::String utf8 (const std::string& text)      { return juce::String::fromUTF8 (text.c_str()); }

//==============================================================================
// results of services

enum ResultForm { asItIs, wholeAmount, amountOfMargin, percentSign, asDecimals, hundredfold, positive, heat };
enum ResultColour { uncoloured, bySign, rise, riseWhenLeading, amountColour, tradeSide, gain };

struct ResultColumn { const char* key; ResultForm form; ResultColour colour = uncoloured; };
const ResultColumn resultColumns[]
{
    { "XiWeiZiJin", wholeAmount, amountColour }, { "ZhuLiZiJin", wholeAmount, amountColour },
    { "GaoGuanZijin", wholeAmount, amountColour },
    { "JiGouZiZin", wholeAmount, amountColour }, { "HoldingAll", wholeAmount, amountColour },
    { "ZhanLiuTongBi%", wholeAmount, amountColour },
    { "ZengJianGuShu", wholeAmount, amountColour }, { "YuQiYingShou", wholeAmount, amountColour },
    { "YuQiJingLi", wholeAmount, amountColour },
    { "YuQiMeiGuShouYi", wholeAmount, amountColour }, { "YuQiShiYingLv", wholeAmount, amountColour },
    { "YuQiJingLiRunZengZhangLv%", wholeAmount, amountColour }, { "ReDu", heat, rise }, { "YuQing", positive, rise },
    { "StrengthRadio%", hundredfold }, { "StrengthStatus", asItIs, riseWhenLeading },
    { "MarketPK", asItIs, riseWhenLeading },
    { "HangYePK", asItIs, riseWhenLeading }, { "CaoZuo", asItIs, tradeSide },
    { "NetMarginTradingSellAmt", amountOfMargin, bySign }, { "NetMarginTradingSellAmt5", amountOfMargin, bySign },
    { "NetMarginTradingSellAmt10", amountOfMargin, bySign }, { "NetMarginTradingSellAmt20", amountOfMargin, bySign },
    { "NetMarginTradingSellAmt30", amountOfMargin, bySign }, { "NetShortSellingSellVol", amountOfMargin, bySign },
    { "MarginTradingBalance", amountOfMargin }, { "ShortSellingAmtBalance", amountOfMargin },
    { "MarginTradingSellAmtRatio", asDecimals, bySign }, { "ShortSellingSellVolRatio", asDecimals, bySign },
    { "ccassHolding", amountOfMargin }, { "LastCcassHolding", amountOfMargin },
    { "marketCapitalization", amountOfMargin },
    { "floatShareholdRatio", percentSign, rise }, { "totalShareholdRatio", percentSign, rise },
    { "ccassHoldingChg", percentSign, bySign },
    { "ZuiGaoZhangFu%", asItIs, gain }, { "QuJianZhangFu%", asItIs, gain }, { "BianDongGuShu", asItIs, gain },
    { "BianDongJinE", asItIs, gain }, { "ShangZhengTongQi_", asItIs, gain }, { "OnceProfit", asItIs, gain },
    { "LeiJiZhangFu", asItIs, gain }, { "ChiCangYingKui%", asItIs, gain }
};

const ResultColumn& formOf (const juce::String& key)
{
    static const ResultColumn other { "", asItIs };
    for (auto& column : resultColumns)
        if (key == column.key)
            return column;
    return other;
}

juce::String formatted (const ResultColumn& column, const juce::String& text)
{
    const auto number = readAmountText (text);
    switch (column.form)
    {
        case asItIs:         return text;
        case wholeAmount: return formatAmountText (number, juce::String (column.key) == "YuQiMeiGuShouYi" ? 4 : 2, true);
        case amountOfMargin: return formatAmountText (number, 2, false);
        case percentSign:    return formatDecimals (number, 2) + "%";
        case asDecimals:    return formatDecimals (number, 2);
        case hundredfold:    return formatAmountText (number * 100, 2, true);
        case heat:           return formatAmountText (number, 4, false);
        case positive:       return formatDecimals (number * 100, 0) + juce::String (L"%正面");
    }
    return {};
}

Tone toneOf (const ResultColumn& column, const juce::String& text)
{
    const auto number = readAmountText (text);
    switch (column.colour)
    {
        case bySign:            return toneOfSign (number);
        case rise:            return Tone::rise;
        case amountColour:    return Tone::amount;
        case gain:            return number < 0 ? Tone::fall : Tone::rise;
        case riseWhenLeading:
            return text == juce::String (L"领跑") || text == juce::String (L"启动") ? Tone::rise : Tone::text;
        default:              return Tone::text;
    }
}

struct Tag { const wchar_t* word; juce::uint32 colour; };
const Tag tags[]{ { L"研报", 0xff77a7ff },
                  { L"基础", 0xffff5d64 },
                  { L"白马", 0xffff9900 },
                  { L"预期", 0xffff2bad },
                  { L"优选", 0xfff4ca1d } };

std::shared_ptr<CCellBase> tagCell (const std::vector<juce::String>& words, juce::Colour textColour)
{
    auto cell = std::make_shared<CCellMultiText>();
    for (auto& word : words)
    {
        auto item = std::make_shared<CCellBase>();
        item->text = word;
        item->textColour = textColour;
        for (auto& tag : tags)
            if (word == juce::String (tag.word))
            {
                item->markKind = CCellBase::roundedBackground;
                item->markColour = juce::Colour (tag.colour);
            }
        cell->items.push_back (item);
    }
    return cell;
}

}

//==============================================================================

bool waitsForTrade (const ns_quote::CQuotationData& quotes, const juce::String& key)
{
    static const std::set<std::string> others (COLUMN_KEYS_37.begin(), COLUMN_KEYS_37.end());      // say something all the same
    return quotes.isTimeToClear() && CQuotationTitleMgr::getInstance()->getColumnGroup (key) != QuoteColumn::result
        && ! others.contains (key.toStdString());
}

ListCells::ListCells (ns_quote::CQuotationData& q, const ListColumns& c, const ListCellHooks& h)
    : quotes (q), columns (c), hooks (h)
{
}

void ListCells::readColours (const juce::Component& list)
{
    const colours::Id ids[] { colours::quoteText, colours::rise, colours::fall, colours::unchanged, colours::quoteName,
                              colours::quoteAmount, colours::quoteMyStock };
    for (size_t i = 0; i < colours.size(); ++i)
        colours[i] = list.getLookAndFeel().findColour (ids[i]);
}

QuoteCell ListCells::describe (const std::string& code, const juce::String& key, int rowNumber)
{
    const auto& info = goodsInfoOf (code);
    const auto* column = CQuotationTitleMgr::getInstance()->columnOf (key);
    if (column == nullptr)
        return {};

    if (key == "XuHao")
        return { juce::String (rowNumber) };
    if (key == "DaiMa" || key == "MingCheng")
    {
        const auto mine = marksMyStocks && my_stock_interface_mgr::getInstance()->isMyStock (code);
        return { key == "DaiMa" ? juce::String (code).substring (2) : utf8 (info.name),
                 mine ? Tone::myStock : Tone::name };
    }
    if (key == "HangYe" || key == "Market")
    {
        v1::stBlock block;
        key == "HangYe" ? quotes.getIndustryBlock (code, block) : quotes.getMarketBlock (code, block);
        return { utf8 (block.blockName) };
    }

    static const v1::Dyna noDyna;
    const auto* dyna = quotes.dynaOf (code);
    switch (column->group)
    {
        case QuoteColumn::quote:
            return dyna == nullptr ? QuoteCell() : quoteCell (*column, *dyna, info);
        case QuoteColumn::fundFlow:
            if (const auto* flow = quotes.fundFlowOf (code))
                return fundFlowCell (*column, *flow, dyna == nullptr ? noDyna : *dyna, info);
            return {};
        case QuoteColumn::financial:
            if (const auto* record = quotes.financialOf (code))
                return financialCell (*column, *record, info);
            return {};
        default:
            return resultCell (code, key);
    }
}

QuoteCell ListCells::resultCell (const std::string& code, const juce::String& key) const
{
    if (key == "ChiGuJiGou") return { L"详情" };
    if (key == "SignalTip")  return { L"去设置" };

    juce::String text;
    const auto position = CQuotationTitleMgr::getInstance()->indexAmongResultColumns (columns.tableType, key);
    if (const auto record = quotes.findTitleData (code, 0))             // in the order of the owner's columns
        text = record->text (position);
    else if (const auto* row = quotes.rowOf (code); row != nullptr && slotOfColumn (key) >= 0)
        text = row->extra.text (slotOfColumn (key));
    if (text.isEmpty())
        return {};

    const auto& column = formOf (key);
    return { formatted (column, text), toneOf (column, text) };
}

std::shared_ptr<CCellBase> ListCells::make (const std::string& code, const juce::String& key, int rowNumber)
{
    auto cell = std::make_shared<CCellBase>();
    cell->text = nothing;
    cell->textColour = colourOf (Tone::text);

    const auto group = CQuotationTitleMgr::getInstance()->getColumnGroup (key);
    if (waitsForTrade (quotes, key))
        return cell;

    if (group == QuoteColumn::hotWheel)
    {
        const auto* row = quotes.rowOf (code);
        cell->text.clear();
        cell->iconFlags = row == nullptr ? 0 : row->signal.status;
        return cell;
    }
    if (group == QuoteColumn::result || group == QuoteColumn::margin)
    {
        if (fillUserCell (cell, code, key, rowNumber))
            return cell;
        if (const auto* row = quotes.rowOf (code); key == "LeiXing" && row != nullptr)
            return tagCell (row->extra.cell (slotOfColumn (key)).texts, colourOf (Tone::text));
    }

    const auto described = describe (code, key, rowNumber);
    if (described.text.isNotEmpty())
    {
        cell->text = described.text;
        cell->textColour = colourOf (described.tone);
        if (key == "CaoZuo")
            cell->textColour = described.text == juce::String (L"买入") ? juce::Colour (0xfff04848)
                             : described.text == juce::String (L"卖出") ? juce::Colour (0xff22a875) : cell->textColour;
    }

    const auto ownersChoice = key == "DaiMa" || key == "MingCheng" || key == "ZhangFu%" || key == "DieFu%"
                              || key == "QiangDu";
    if (ownersChoice && hooks.onCodeCell)
        if (auto colour = cell->textColour; hooks.onCodeCell (rowNumber, key, code, colour) || group == QuoteColumn::basic)
            cell->textColour = colour;
    return cell;
}

// Columns that only the list's owner can fill. False: he has nothing for this one.
bool ListCells::fillUserCell (std::shared_ptr<CCellBase>& cell, const std::string& code, const juce::String& key,
                              int rowNumber)
{
    quote_data::stUserDefineItem item;
    if (hooks.onUserCellById)
        hooks.onUserCellById (rowNumber - 1, CQuotationTitleMgr::getInstance()->indexAmongResultColumns (columns.tableType, key),
                              item);
    else if (hooks.onUserCell)
        hooks.onUserCell (rowNumber - 1, key, item);

    const auto own = juce::Colour (item.colour);
    const auto paint = [&] (juce::Colour otherwise)
    {
        auto colour = own;
        const auto chosen = hooks.onCodeCell && hooks.onCodeCell (rowNumber, key, code, colour);
        return chosen || ! colour.isTransparent() ? colour : otherwise;
    };

    if (! item.parts.empty())
    {
        auto parts = std::make_shared<CCellMultiText>();
        for (auto& part : item.parts)
        {
            auto shown = std::make_shared<CCellBase>();
            shown->tag = part.id;
            shown->text = part.text;
            shown->textColour = paint (colourOf (Tone::text));
            parts->items.push_back (shown);
        }
        cell = parts;
        return true;
    }
    if (item.texts.empty())
        return false;

    const auto& text = item.texts.front();
    if (item.kind == quote_data::stUserDefineItem::checkBox)
    {
        cell->text = findCellType (key) != nullptr ? text : juce::String();     // a cell with a box of its own reads it there
        cell->markKind = text.getDoubleValue() > 0 ? CCellBase::tick : CCellBase::noMark;
        return true;
    }
    if (text.isNotEmpty())
    {
        cell->text = text;
        cell->textColour = paint (colourOf (toneOf (formOf (key), text)));
    }
    return true;
}
