#pragma once

// The stock groups that the built-in service keeps for a user, read and changed as another computer of his would.

#include "data/mystock/MyStockGroup.h"
#include "harness/BuiltInMarket.h"
#include "mdlink/my_stocks.h"

namespace test {

inline juce::String textOf (const MyStockGroups& groups)            // "默认:SH600000,SZ000001 观察:"
{
    juce::StringArray all;
    for (const auto& group : groups)
        all.add (group.name + ":" + joined (group.codes));
    return all.joinIntoString (" ");
}

inline MyStockGroups groupsOf (const juce::String& text)
{
    MyStockGroups groups;
    for (const auto& part : juce::StringArray::fromTokens (text, " ", {}))
        groups.push_back ({ .name = part.upToFirstOccurrenceOf (":", false, false), .codes = codesOf (part.fromFirstOccurrenceOf (":", false, false)) });
    return groups;
}

inline MyStockGroups serviceGroups (const std::string& user = "10001")
{
    return readGroups (juce::JSON::parse (juce::String (text ([&] (auto& reply) { zxg::getAll (user, {}, reply); })))["data"]);
}

inline void setServiceGroups (const juce::String& wanted, const std::string& user = "10001")
{
    const auto groups = groupsOf (wanted);
    for (const auto& group : serviceGroups (user))
        if (findGroup (groups, group.name) == nullptr)
            zxg::uploadGroup (user, {}, zxg::groupDeleted, group.id, {}, {}, {});
    for (const auto& group : groups)
        zxg::uploadGroup (user, {}, zxg::groupAdded, 0, group.name.toStdString(), {}, {});      // one that is there stays

    std::vector<int> ids;
    const auto there = serviceGroups (user);
    for (const auto& group : groups)
    {
        ids.push_back (findGroup (there, group.name)->id);
        zxg::uploadStockList (user, {}, ids.back(), "," + joined (group.codes).toStdString(), {});
    }
    zxg::setGroupSort (user, {}, ids, {});
}

}
