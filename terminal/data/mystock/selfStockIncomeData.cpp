/*
 * Asks for one stock's history statistics in the constructor and fills the fields from the first
 * record of the answer, then calls onChange. An answer that is refused, empty or about another
 * stock leaves the fields at their defaults and calls nothing.
 */
#include "data/mystock/selfStockIncomeData.h"

#include "data/Answer.h"
#include "data/quotes/GoodsInfo.h"
#include "mdlink/my_stocks.h"
#include "settings/ReadJson.h"

selfStockIncomeData::selfStockIncomeData (const juce::String& code, std::function<void()> tell) : onChange (std::move (tell))
{
    // Without a code nothing is asked, and onChange is not called.
    if (code.isEmpty())
        return;
    stock = goodsInfoOf (code.toStdString());
    mdlink::QNdata_getLiShiShouYiTongJi (code.toStdString(), bindReplyToMessageThread (alive, [this] (const std::string& answer, auto&&...)
    {
        take (answer);
    }));
}

void selfStockIncomeData::take (const std::string& answer)
{
    const auto reply = parseJson (juce::String::fromUTF8 (answer.c_str()));
    const auto* list = reply["data"]["list"].getArray();
    if (reply["msg"].toString() != juce::String (L"成功") || ! bool (reply["state"]) || list == nullptr || list->isEmpty())
        return;
    const auto& first = list->getReference (0);
    // Compared with the code that goodsInfoOf gave, not with the one passed in, so a stock unknown
    // there takes no values.
    if (first["secCode"].toString().toStdString() != stock.code)
        return;

    firstDate = first["firstDate"].toString();
    latestDate = first["latestDate"].toString();
    days = first["days"];
    totalEarning = first["totalEarning"];
    // Filled by position, in the order of Stage: times, successRate, largest, average. The two
    // stages have differently named fields in the answer.
    rising = { first["attackTimes"], first["winRatio"].toString(), first["maxEarning"], first["avgEarningRatio"] };
    falling = { first["avoidTimes"], first["avoidRatio"].toString(), first["maxAvoidLoss"], first["avgAvoidLoss"] };
    if (onChange)
        onChange();
}
