#include "data/quotes/SpiritRecordMgr.h"

#include <algorithm>
#include <sstream>

#include <boost/archive/binary_oarchive.hpp>
#include <boost/serialization/list.hpp>
#include <boost/serialization/map.hpp>
#include <boost/serialization/string.hpp>
#include <boost/serialization/utility.hpp>

#include "data/formula/BarTimes.h"
#include "sys/ArchiveReader.h"
#include "sys/Clock.h"
#include "sys/Files.h"
#include "sys/Writer.h"

// The order of the fields is that of the stored files.
namespace boost::serialization {

template <class Archive> void serialize (Archive& a, SRecordObjInfo& r, unsigned)
{
    a& r.code& r.name& r.shortCode& r.label& r.category& r.type& r.flags& r.volumeUnit& r.preClose& r.limitRatio& r
        .limitUp& r.limitDown& r.floatShares& r.decimals& r.listDay& r.reserved& r.recordKind;
}

}

namespace {

constexpr size_t longestList = 101;

std::function<juce::String()> userName;

std::string currentUser()
{
    return userName ? userName().toStdString() : std::string();
}

sys::fs::path recordFile()
{
    return sys::userFolder ({}) / "KeyboradSprirtRecord";
}

int bitOfCategory (int category)
{
    switch (category)
    {
        case 0:                  return SpiritRecordMgr::indices;
        case 1:                  return SpiritRecordMgr::stocks;
        case v1::objSector:      return SpiritRecordMgr::blocks;
        case v1::objFunctionKey: return SpiritRecordMgr::functions;
        case v1::objFormula:     return SpiritRecordMgr::indicators;
        default:                 return 0;
    }
}

}

void SpiritRecordMgr::useUserName (std::function<juce::String()> f)
{
    userName = std::move (f);
}

SpiritRecordMgr::SpiritRecordMgr()
{
    mayWrite = sys::readKept (recordFile(), "搜索记录", [this] (const std::string& stored)
    {
        try
        {
            std::istringstream bytes (stored);
            sys::ArchiveReader (bytes) >> lists;
            return true;
        }
        catch (const std::exception&)
        {
            lists.clear();
            return false;
        }
    });

    const auto now = sys::now();
    for (auto& [user, list] : lists)
        if (bar_times::dayOf (now) > bar_times::dayOf (list.first))
            list = { now, {} };
}

void SpiritRecordMgr::save() const
{
    if (! mayWrite)
        return;
    std::ostringstream bytes;
    {
        boost::archive::binary_oarchive archive (bytes);
        archive << std::as_const (lists);
    }
    sys::writeLater (recordFile(), bytes.str());
}

void SpiritRecordMgr::getRecords (std::vector<v1::ObjInfo>& out, int typeMask, int kind)
{
    const auto list = lists.find (currentUser());
    if (list == lists.end())
        return;
    for (auto& record : list->second.second)
        if (record.recordKind == kind && (typeMask == all || (typeMask & bitOfCategory (record.category)) != 0))
            out.push_back (record);
}

void SpiritRecordMgr::addRecord (const v1::ObjInfo& item, int kind)
{
    const auto user = currentUser();
    if (user.empty() || item.code.empty())
        return;

    auto& [begun, records] = lists[user];
    if (const auto same = std::find_if (records.begin(), records.end(), [&] (auto& r) { return r.code == item.code; });
        same != records.end())
        records.erase (same);
    if (records.empty())
        begun = sys::now();
    if (records.size() >= longestList)
        records.pop_back();
    records.push_front ({ item, kind });
    save();
}
