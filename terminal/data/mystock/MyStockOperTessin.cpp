/*
 * Adapts the base class to a service that holds one flat stock list, which stands for the default
 * group. Changes to other groups, and to groups as such, are marked as kept here.
 */
#include "data/mystock/MyStockOperTessin.h"

#include "mdlink/my_stocks.h"
#include "settings/Constants.h"

static constexpr const char* channelId = "tessIn";

void MyStockOperTessin::askForList (const mdlink::Reply& reply)
{
    zxg::getStockList (user.id, user.token, 0, channelId, reply);
}

bool MyStockOperTessin::readList (const juce::var& answer, MyStockGroups& list) const
{
    const auto& items = answer["data"]["items"];
    // The answer has no other groups, so these come from the list already held; only the default
    // group's codes are replaced.
    list = kept.getList();
    for (auto& group : list)
        if (group.name == defaultGroupName())
        {
            group.codes.clear();
            for (int i = 0; i < items.size(); ++i)
                if (int (items[i]["status"]) > 0)
                    group.codes.push_back ((int (items[i]["marketid"]) == 1 ? "SH" : "SZ") + items[i]["scode"].toString());
        }
    return items.isArray();
}

bool MyStockOperTessin::isKeptHere (const GroupChange& change) const
{
    // Relies on the order of GroupChange::What: the values below `added` concern whole groups.
    return change.what < GroupChange::added || change.name != defaultGroupName();
}

// The whole list in its order, or what goes from it.
void MyStockOperTessin::send (const GroupChange& change, const MyStockGroups& list, const mdlink::Reply& reply)
{
    const bool goes = change.what == GroupChange::removed;
    std::vector<std::string> codes;
    // Removed codes come from the change, as `list` is already without them.
    for (const auto& code : goes ? change.codes : findGroup (list, change.group)->codes)
        codes.push_back (code.toStdString());
    (goes ? zxg::removeStock : zxg::addStock) (user.id, user.token, codes, 0, channelId, reply);
}
