#pragma once

// What each user picked in a search today, the latest first. One instance; each pick is saved.

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include <juce_core/juce_core.h>

#include "mdlink/records.h"
#include "settings/SingleInstance.h"

struct SRecordObjInfo : v1::ObjInfo
{
    int recordKind = 0;
};

class SpiritRecordMgr final : public SingleInstance<SpiritRecordMgr>
{
public:
    enum Kind { statusBarAndTrade = 1, myStockList = 2, stockPicker = 4 };               // which search box
    enum TypeMask { all = 0, stocks = 1, blocks = 2, indicators = 4, indices = 8, functions = 16 };

    static void useUserName (std::function<juce::String()>);             // who is signed in; empty: nothing is kept

    void getRecords (std::vector<v1::ObjInfo>& out, int typeMask, int kind);             // appends
    void addRecord (const v1::ObjInfo&, int kind);

private:
    friend class SingleInstance<SpiritRecordMgr>;
    SpiritRecordMgr();
    void save() const;

    using List = std::pair<std::int64_t, std::list<SRecordObjInfo>>;     // begun at; a list lives for one day
    std::map<std::string, List> lists;
    bool mayWrite = false;
};
