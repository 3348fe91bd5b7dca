/*
 * Makes the cells of a quotation list from a code, a column key and a row number. A cell starts as
 * a placeholder; the list's owner may fill it, otherwise the group of the column decides which
 * data describes it, and a tone is turned into a colour at the end. The colours must be read from
 * the look and feel before cells are made.
 */
#include "quotelist/ListCells.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/GoodsInfo.h"
#include "settings/Constants.h"
#include "widgets/looks/Colours.h"
#include "widgets/table/BaseCellComponent.h"

namespace {

const juce::String nothing (L"一");

juce::String utf8 (const std::string& text)      { return juce::String::fromUTF8 (text.c_str()); }

struct Tag { const wchar_t* word; juce::uint32 colour; };
const Tag tags[]{ { L"研报", 0xff77a7ff },
                  { L"基础", 0xffff5d64 },
                  { L"白马", 0xffff9900 },
                  { L"预期", 0xffff2bad },
                  { L"优选", 0xfff4ca1d } };

// One item for each word; a word found in the table gets a rounded background, others stay plain
// text.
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
    // Built once, at the first call, from the fixed list of keys.
    static const std::set<std::string> others (COLUMN_KEYS_37.begin(), COLUMN_KEYS_37.end());      // say something all the same
    return quotes.isTimeToClear() && CQuotationTitleMgr::getInstance()->getColumnGroup (key) != QuoteColumn::result
        && ! others.contains (key.toStdString());
}

// Keeps references only: all three must outlive this object, and later changes to the columns or
// hooks take effect at the next cell.
ListCells::ListCells (ns_quote::CQuotationData& q, const ListColumns& c, const ListCellHooks& h)
    : quotes (q), columns (c), hooks (h)
{
}

void ListCells::readColours (const juce::Component& list)
{
    // colourOf uses the tone as an index, so a new tone needs its id at the same position here and
    // a larger array.
    const colours::Id ids[] { colours::quoteText, colours::rise, colours::fall, colours::unchanged, colours::quoteName,
                              colours::quoteAmount, colours::quoteMyStock };
    for (size_t i = 0; i < colours.size(); ++i)
        colours[i] = list.getLookAndFeel().findColour (ids[i]);
}

// Fixed keys are answered first, since they need no market data; the rest goes by the group of the
// column. An unknown key gives an empty cell.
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
        // The code loses its two letters of the market: "SH600000" is shown as "600000".
        return { key == "DaiMa" ? juce::String (code).substring (2) : utf8 (info.name),
                 mine ? Tone::myStock : Tone::name };
    }
    if (key == "HangYe" || key == "Market")
    {
        v1::stBlock block;
        key == "HangYe" ? quotes.getIndustryBlock (code, block) : quotes.getMarketBlock (code, block);
        return { utf8 (block.blockName) };
    }

    // Stands in for a missing quote, because fundFlowCell takes a reference and fund flow can be
    // known without a quote.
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
            return resultCell (*column, resultOf (code, *column));
    }
}

juce::String ListCells::resultOf (const std::string& code, const QuoteColumn& column) const
{
    if (column.key == "ChiGuJiGou") return L"详情";
    if (column.key == "SignalTip")  return L"去设置";

    // A record for the code wins over the row's extra data, even if its text is empty. Its texts
    // are found by the column's position among the result columns of this table type, not by the
    // slot used below.
    if (const auto record = quotes.findTitleData (code, 0))             // in the order of the owner's columns
        return record->text (CQuotationTitleMgr::getInstance()->indexAmongResultColumns (columns.tableType, column.key));
    const auto* row = quotes.rowOf (code);
    return row == nullptr ? juce::String() : row->extra.text (column.value.source.slot);
}

// The order matters: waiting columns keep the placeholder, then icons, then the owner's content,
// then the market's. Each early return keeps later sources from overwriting the cell.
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
        // The icons replace the text, so the placeholder is cleared; a code without a row shows
        // neither.
        cell->iconFlags = row == nullptr ? 0 : row->signal.status;
        return cell;
    }
    if (group == QuoteColumn::result || group == QuoteColumn::margin)
    {
        // The cell is passed by reference to the pointer, as the owner's parts replace it with a
        // cell of another type.
        if (fillUserCell (cell, code, key, rowNumber))
            return cell;
        if (const auto* row = quotes.rowOf (code); key == "LeiXing" && row != nullptr)
            return tagCell (row->extra.cell (ResultSlot::side).texts, colourOf (Tone::text));
    }

    const auto described = describe (code, key, rowNumber);
    // An empty description leaves the placeholder and its colour.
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
    // The hook may change the colour it is given. For a basic column the change counts even if the
    // hook returns false, for the others only if it returns true.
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
    // The hook by id wins when both are set. These hooks count rows from 0, so row number 1 is
    // passed as 0.
    if (hooks.onUserCellById)
        hooks.onUserCellById (rowNumber - 1, CQuotationTitleMgr::getInstance()->indexAmongResultColumns (columns.tableType, key),
                              item);
    else if (hooks.onUserCell)
        hooks.onUserCell (rowNumber - 1, key, item);

    const auto own = juce::Colour (item.colour);
    // The colour is settled in steps: onCodeCell starts from the item's own colour and may replace
    // it. The default is used only if the hook declines and the colour is still transparent.
    const auto paint = [&] (juce::Colour otherwise)
    {
        auto colour = own;
        const auto chosen = hooks.onCodeCell && hooks.onCodeCell (rowNumber, key, code, colour);
        return chosen || ! colour.isTransparent() ? colour : otherwise;
    };

    // Parts win over texts. Each keeps its id as a tag on the cell.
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

    // Only the first text is used.
    const auto& text = item.texts.front();
    if (item.kind == quote_data::stUserDefineItem::checkBox)
    {
        cell->text = findCellType (key) != nullptr ? text : juce::String();     // a cell with a box of its own reads it there
        // "1" gives a tick, "0" and an empty text give none.
        cell->markKind = text.getDoubleValue() > 0 ? CCellBase::tick : CCellBase::noMark;
        return true;
    }
    // An empty text keeps the placeholder but still counts as filled, so make does not go on to
    // the market's data.
    if (text.isNotEmpty())
    {
        cell->text = text;
        cell->textColour = paint (colourOf (toneOfResult (*CQuotationTitleMgr::getInstance()->columnOf (key), text)));
    }
    return true;
}
