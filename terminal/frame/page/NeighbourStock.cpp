#include "frame/page/NeighbourStock.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/page/ReadJson.h"
#include "mdlink/instruments.h"

void readOrigin (PageParams& page, const juce::var& message)
{
    page.typeLinkage = readInt (message["TypeLinkage"], -1, 1000);
    page.sourceLinkage = message["SourceLinkage"].toString();

    if (auto* codes = message["StockList"].getArray())
    {
        page.stockList.clear();

        for (auto& code : *codes)
            page.stockList.add (code.toString());

        page.stockList.removeEmptyStrings();                    // web pages may end their lists with a separator

        if (page.stockList.size() == 1)                         // as many pages send it: no way on from there
            page.stockList.clear();
    }
}

static juce::String nextInList (const juce::StringArray& codes, const juce::String& code, int step)
{
    const int at = codes.indexOf (code);
    return at < 0 ? juce::String() : codes[(at + step + codes.size()) % codes.size()];
}

juce::String neighbourStock (const PageParams& page, int step)
{
    if (page.typeLinkage != 1)
    {
        if (page.stockList.contains (page.code))
            return nextInList (page.stockList, page.code, step);

        v1::ObjInfo stock;
        v1::QNdata_GetGoodsinfo (stock, page.code.toStdString(), step);
        return juce::String (stock.code);
    }

    auto* groups = my_stock_interface_mgr::getInstance();

    if (groups->isInGroup (page.sourceLinkage, page.code))
        return groups->getAdjacentStock (page.sourceLinkage, page.code, step);

    auto code = page.code;

    for (int i = 0; i < page.stockList.size(); ++i)
        if (code = nextInList (page.stockList, code, step); code.isEmpty() || groups->isInGroup (page.sourceLinkage, code))
            return code;

    return {};
}
