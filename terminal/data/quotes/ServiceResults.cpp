/*
 * Turns two kinds of JSON answers into quote rows. Each parser clears the caller's rows, finds the
 * array of items, takes a code from each item and builds a row only if there is one. The tables
 * pair members with the names that the answers use, and the small readers at the top take a value
 * whatever type it was sent as. So a missing or unreadable figure becomes 0 rather than an error.
 */
#include "data/quotes/ServiceResults.h"

#include <charconv>
#include <cmath>

#include "data/quotes/Numbers.h"
#include "mdlink/instruments.h"
#include "settings/ReadJson.h"

namespace {

//==============================================================================
// values: the services send numbers as numbers or as texts

using Keys = const char* [7];                    // the names of one figure, ended by null

// The order of the names decides: the first one present wins, even if its value is 0 or an empty
// text. Keys has seven places and the loop stops at null, so a figure can have six names at most.
juce::var firstOf (const juce::var& item, const Keys& keys)
{
    for (auto* key = keys; *key != nullptr; ++key)
        if (const auto& value = item[*key]; ! value.isVoid())
            return value;
    return {};
}

juce::String textOf (const juce::var& value)
{
    if (! value.isDouble())
        return value.toString();

    // to_chars writes the shortest digits that read back as the same number: 12345678.0 gives
    // "12345678". 400 characters hold even the longest double in this form, so the error code is
    // not looked at.
    char text[400];                              // a juce text would turn to "1.2345678e7"
    const auto end = std::to_chars (text, text + sizeof text, double (value), std::chars_format::fixed).ptr;
    return juce::String (std::string (text, end));
}

// A text counts as far as its leading number goes, so "12.5%" is 12.5 and "abc" is 0. Objects,
// arrays and what hasValue refuses are 0 as well, so no NaN leaves here.
double numberOf (const juce::var& value)
{
    const auto number = value.isString()                      ? value.toString().getDoubleValue()
                        : value.isObject() || value.isArray() ? 0
                                                              : double (value);
    return hasValue (number) ? number : 0;
}

std::int64_t wholeOf (const juce::var& value)
{
    const auto number = numberOf (value);
    // Casting a double beyond the range of int64 is undefined, hence the limit just below 2^63. A
    // fraction is cut off: -2.7 becomes -2. The lowest result is INT64_MIN + 1, whose negative
    // still fits.
    return std::abs (number) < 9e18 ? std::int64_t (number) : number > 0 ? INT64_MAX : INT64_MIN + 1;
}

int integerOf (const juce::var& value)
{
    // Clamped, not wrapped: 3000000000 becomes INT_MAX.
    return int (std::clamp<std::int64_t> (wholeOf (value), INT_MIN, INT_MAX));
}

//==============================================================================
// figures of a quote

struct ResultFigure { double v1::Dyna::* member; Keys keys; };
struct Count { std::int64_t v1::Dyna::* member; Keys keys; };

// The names of a figure stand in order of preference: an item with both "zhangfu" and "upDown"
// gives the first. An item with none of them gets 0.
const ResultFigure poolFigures[]
{
    { &v1::Dyna::lastPrice, { "presentPrice", "guJia", "xianjia" } },
    { &v1::Dyna::highPrice, { "highestPrice", "zuiGaoJia", "zuigaojia" } },
    { &v1::Dyna::lowPrice, { "lowestPrice", "zuiDiJia", "zuidijia" } },
    { &v1::Dyna::openPrice, { "openPrice" } },
    { &v1::Dyna::amplitude, { "amplitude", "zhenfu" } },
    { &v1::Dyna::averagePrice, { "averagePrice" } },
    { &v1::Dyna::limitUpPrice, { "zhangting" } },
    { &v1::Dyna::amount, { "total", "turnover" } },
    { &v1::Dyna::totalMarketValue, { "TotalMarketValue", "totalMarketValue", "zongshizhi" } },
    { &v1::Dyna::peDynamic, { "peRatio", "shiyinglv" } },
    { &v1::Dyna::pbRatio, { "pbRatio" } },
    { &v1::Dyna::volumeRatio, { "liangBi", "volumeRatio", "liangbi" } },
    { &v1::Dyna::turnoverRate, { "turnoverRate", "huanshoulv" } },
    { &v1::Dyna::change, { "zhangdie" } },
    { &v1::Dyna::changeRatio, { "zhangfu", "upDown", "zhangDieFu", "zhangdiefu" } },
    { &v1::Dyna::change5Day, { "stock5" } },
    { &v1::Dyna::change10Day, { "stock10" } },
    { &v1::Dyna::change20Day, { "stock20" } }
};

// Keys of the text that compactRow finds under "object", not of the item itself.
const ResultFigure compactFigures[]
{
    { &v1::Dyna::lastPrice, { "k" } }, { &v1::Dyna::preClose, { "e" } }, { &v1::Dyna::openPrice, { "h" } },
    { &v1::Dyna::highPrice, { "i" } }, { &v1::Dyna::lowPrice, { "j" } }, { &v1::Dyna::amount, { "g" } },
    { &v1::Dyna::innerVolume, { "v" } }, { &v1::Dyna::outerVolume, { "w" } }, { &v1::Dyna::change, { "x" } },
    { &v1::Dyna::changeRatio, { "y" } }, { &v1::Dyna::amplitude, { "aa" } }, { &v1::Dyna::averagePrice, { "z" } },
    { &v1::Dyna::volumeRatio, { "af" } }, { &v1::Dyna::limitUpPrice, { "ac" } },
    { &v1::Dyna::limitDownPrice, { "ad" } },
    { &v1::Dyna::change3Day, { "ag" } }, { &v1::Dyna::change5Day, { "ah" } }, { &v1::Dyna::turnoverRate, { "ak" } },
    { &v1::Dyna::peDynamic, { "al" } }, { &v1::Dyna::pbRatio, { "am" } }, { &v1::Dyna::floatMarketValue, { "an" } },
    { &v1::Dyna::totalMarketValue, { "ao" } }, { &v1::Dyna::carried, { "ab" } }
};

const Count compactCounts[] { { &v1::Dyna::volume, { "f" } }, { &v1::Dyna::lastVolume, { "u" } } };

struct Flow { std::int64_t v1::FundFlow::* member; const char* key; };
const Flow poolFlows[]
{
    { &v1::FundFlow::mainNet, "hugeNet1Day" }, { &v1::FundFlow::mainNet3Day, "hugeNet3Day" },
    { &v1::FundFlow::mainNet5Day, "hugeNet5Day" }
};

//==============================================================================
// extra columns

enum Form
{
    text, state, amount, percent,                // as it is; a state's name; 1.23万; a fraction as percent
    amountIfAny, appended, yesOrNo               // nothing stays nothing; added to the texts; "1" or "-1"
};
using Slot = ResultSlot;
struct Extra { Slot::Id slot; Form form; Keys keys; };

// Every entry is written for each pool row, whether or not the item has its key. One key may feed
// several slots: "status" goes to daysSinceStart, status and signalStatus.
const Extra poolExtras[]
{
    { Slot::mainFunds, appended, { "daDanFouds" } },
    { Slot::institutionBought, yesOrNo, { "gaoguan" } },
    { Slot::mainForceBought, yesOrNo, { "zhuli" } },
    { Slot::seatBought, yesOrNo, { "longhu" } },
    { Slot::daysHeld, text, { "holdingDays" } },
    { Slot::shareOfMoney, text, { "positionRatio" } },
    { Slot::openedAt, text, { "buyTime" } },
    { Slot::closedAt, text, { "sellTime" } },
    { Slot::yield, percent, { "incomeRatio" } },
    { Slot::buyPrice, amount, { "buyPrice" } },
    { Slot::sellPrice, amount, { "sellPrice" } },
    { Slot::matchPrice, amount, { "execAvgPrice" } },
    { Slot::matchVolume, text, { "execVolume" } },
    { Slot::matchedAt, text, { "execTime" } },
    { Slot::researcher, text, { "researcher_name" } },
    { Slot::reportDay, text, { "research_create_date" } },
    { Slot::seatFunds, text, { "seatFouds" } },
    { Slot::institutionFunds, text, { "totalNum" } },
    { Slot::expectedRevenue, text, { "erevenue" } },
    { Slot::expectedProfit, text, { "enet" } },
    { Slot::expectedEarnings, text, { "eps" } },
    { Slot::expectedPe, text, { "epe" } },
    { Slot::expectedGrowth, text, { "netRatio" } },
    { Slot::rating, text, { "compreRatingCn" } },
    { Slot::opinion, text, { "yuQinBi" } },
    { Slot::news, text, { "newsTitle" } },
    { Slot::event, text, { "newsTitle" } },
    { Slot::heat, text, { "sectorRidu" } },
    { Slot::daysSinceStart, text, { "status" } },
    { Slot::strengthState, state, { "strengthStatus" } },
    { Slot::strengthFactor, text, { "strength" } },
    { Slot::againstIndustry, state, { "pkHangYe" } },
    { Slot::againstMarket, state, { "pkShiChang" } },
    { Slot::testedYield, percent, { "shouyilv" } },
    { Slot::reason, text, { "shangbangliyou" } },
    { Slot::testedModel, text, { "model_id" } },
    { Slot::changedAt, text, { "time_stamp" } },
    { Slot::side, text, { "type", "direction" } },
    { Slot::cost, amount, { "cost_price", "costPrice" } },
    { Slot::weight, amount, { "cangwei" } },
    { Slot::exitPrice, amountIfAny, { "leave_price" } },
    { Slot::riseSince, percent, { "leiji_zhangfu" } },
    { Slot::profit, amount, { "yingkui", "profit" } },
    { Slot::status, text, { "status" } },
    { Slot::soldAfterRise, text, { "upAndSold" } },
    { Slot::signalDays, text, { "sslDays" } },
    { Slot::signalStatus, text, { "status" } }
};

// How a missing value reads depends on the form: text, state and amountIfAny give an empty text,
// amount and percent are formatted from 0, appended adds nothing, and yesOrNo adds "-1".
void write (const Extra& extra, const juce::var& value, TitleCell& cell)
{
    switch (extra.form)
    {
        case text:    cell = textOf (value); break;
        case state:   cell = stockPoolStateText (integerOf (value)); break;
        case amount:  cell = formatAmountText (numberOf (value), 2, true); break;
        // A fraction of 0.0523 is shown as "5.23".
        case percent: cell = formatAmountText (numberOf (value) * 100, 2, true); break;
        case amountIfAny:
            cell = textOf (value).isEmpty() ? juce::String() : formatAmountText (numberOf (value), 2, true);
            break;
        case appended:
            if (const auto added = textOf (value); added.isNotEmpty())
                cell.texts.push_back (added);
            break;
        case yesOrNo:
            cell.tag = 1;
            cell.texts.push_back (integerOf (value) == 1 ? "1" : "-1");
            break;
    }
}

//==============================================================================

juce::var itemsOf (const juce::var& root)
{
    // The array may lie at the root, under one of these names, or one level deeper:
    // {"data":{"list":[...]}} gives the inner list. If no array is found, what is returned has
    // size 0 and the parser adds no rows.
    auto list = firstOf (root, { "stockList", "sectorList", "data" });
    if (list.isVoid())
        list = root;
    for (auto* key : { "dataList", "list", "results" })
        if (! list.isArray() && list[key].isArray())
            return list[key];
    return list;
}

std::string codeOf (const juce::var& item)
{
    // Only a code of eight characters is accepted from the first pair of names. "600000" makes the
    // second group decide, and its result replaces the short code even if none of its names is
    // there. The length of the second group's code is not tested.
    auto code = firstOf (item, { "secCode", "sec_code" });
    if (textOf (code).length() != 8)             // "SH600000"
        code = firstOf (item, { "marketCode", "market_code", "indexCode", "indexId", "stock_code", "stockCode" });
    if (! code.isVoid())
        return textOf (code).toStdString();

    // Without a code, the sector's id is used to look up its block, whose code is taken. An empty
    // result makes parseStockPoolResult leave the item out.
    const auto sector = textOf (firstOf (item, { "sectorId", "id" })).toStdString();
    v1::stBlock block;
    if (! sector.empty())
        v1::QNdata_GetBlockInfo (sector, block);
    return block.blockCode;
}

std::shared_ptr<quote_data::stFullQuote> poolRow (const std::string& code, const juce::var& item)
{
    auto row = std::make_shared<quote_data::stFullQuote>();
    // Each part carries the code itself, as a money flow, for one, is also stored and found apart
    // from its row.
    row->dyna.code = row->fundFlow.code = row->signal.code = row->extra.code = code;

    auto& dyna = row->dyna;
    for (auto& figure : poolFigures)
        dyna.*figure.member = numberOf (firstOf (item, figure.keys));
    dyna.volume = wholeOf (firstOf (item, { "volume", "chengjiaoliang" }));

    // Needs lastPrice and changeRatio, so it follows the loop over the figures. Without a
    // closePrice the previous close is reckoned back: a last price of 11 at +10 % gives 11 / 1.1 =
    // 10. A fall of 100 % or more makes growth 0 or less, and 0 is taken instead of dividing.
    const auto closed = item["closePrice"];
    const auto growth = dyna.changeRatio / 100 + 1;
    dyna.preClose = ! closed.isVoid() ? numberOf (closed) : growth > 0 ? dyna.lastPrice / growth : 0;

    for (auto& flow : poolFlows)
        row->fundFlow.*flow.member = wholeOf (item[flow.key]);
    row->fundFlow.strength = numberOf (firstOf (item, { "sectorStrength", "strength", "jieRuQiangDu1" }));
    row->signal.status = integerOf (item["flag"]);

    for (auto& extra : poolExtras)
        write (extra, firstOf (item, extra.keys), row->extra.cell (extra.slot));
    return row;
}

// An item holds JSON within JSON: "object" and "financialData" are texts that have to be parsed
// once more, while the money flow and the status lie in the item itself.
std::shared_ptr<quote_data::stFullQuote> compactRow (const std::string& code, const juce::var& item)
{
    auto row = std::make_shared<quote_data::stFullQuote>();
    row->dyna.code = row->fundFlow.code = row->financial.code = row->signal.code = code;

    auto& dyna = row->dyna;
    const auto quote = parseJson (item["object"].toString());
    for (auto& figure : compactFigures)
        dyna.*figure.member = numberOf (firstOf (quote, figure.keys));
    for (auto& count : compactCounts)
        dyna.*count.member = wholeOf (firstOf (quote, count.keys));
    dyna.risingCount = integerOf (quote["ai"]);
    dyna.fallingCount = integerOf (quote["aj"]);
    dyna.leadingCode = textOf (quote["aq"]).toStdString();

    const auto finance = parseJson (item["financialData"].toString());
    auto supplement = std::make_shared<mdlink::FinSupplement>();
    supplement->figures[mdlink::FinSupplement::mainIncome] = numberOf (finance["primeOperationIncome"]);
    row->financial.eps = numberOf (finance["basicEps"]);
    row->financial.supplement (supplement);

    row->fundFlow.mainNet = wholeOf (item["hugeNetData"]);
    row->signal.status = integerOf (item["fenghuolunStatus"]);
    return row;
}

}

// A number outside 1 to 3, and so also a missing or unreadable one, gives an empty text.
juce::String stockPoolStateText (int stateNumber)
{
    switch (stateNumber)
    {
        case 1:  return L"启动";
        case 2:  return L"领跑";
        case 3:  return L"跟随";
        default: return {};
    }
}

// Rows keep the order of the answer, and a code that comes twice is added twice. They are cleared
// first, so an answer without items leaves none rather than the old ones.
void parseStockPoolResult (const std::string& answer, quote_data::QuoteRows& rows)
{
    rows.clear();
    const auto items = itemsOf (parseJson (juce::String::fromUTF8 (answer.c_str())));
    for (int i = 0; i < items.size(); ++i)
        if (const auto code = codeOf (items[i]); ! code.empty())
            rows.emplace_back (code, poolRow (code, items[i]));
}

void parseFinancialResult (const std::string& answer, quote_data::QuoteRows& rows)
{
    rows.clear();
    const auto root = parseJson (juce::String::fromUTF8 (answer.c_str()));
    const auto items = root["object"];
    // The status may come as 200 or "200", since integerOf reads both. Any other one, or an
    // "object" that is not an array, leaves rows empty.
    if (integerOf (root["code"]) != 200 || ! items.isArray())
        return;

    for (int i = 0; i < items.size(); ++i)
        if (const auto code = textOf (items[i]["stockCode"]).toStdString(); ! code.empty())
            rows.emplace_back (code, compactRow (code, items[i]));
}
