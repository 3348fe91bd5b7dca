#include "data/mystock/MyStockInterFaceBase.h"

#include <algorithm>

#include "data/account/CUserMgr.h"
#include "data/quotes/GoodsInfo.h"
#include "mdlink/my_stocks.h"
#include "settings/Constants.h"
#include "sys/Log.h"
#include "sys/Text.h"

namespace
{
    const juce::String oldDefaultName = "__default";    // what earlier local copies call the default group
    constexpr int manyGroups = 10;

    std::function<float (const juce::String&)>& groupNameMeasure()
    {
        static std::function<float (const juce::String&)> measure;
        return measure;
    }

    float widthOf (const juce::String& text)
    {
        if (const auto& measure = groupNameMeasure())
            return measure (text);
        float width = 0;
        for (auto p = text.getCharPointer(); ! p.isEmpty();)
            width += p.getAndAdvance() < 0x80 ? 0.5f : 1.0f;
        return width;
    }

    CodeList::const_iterator findCode (const CodeList& codes, const juce::String& code)
    {
        return std::find_if (codes.begin(), codes.end(), [&] (const auto& c) { return c.equalsIgnoreCase (code); });
    }
}

void setGroupNameMeasure (std::function<float (const juce::String&)> measure)   { groupNameMeasure() = std::move (measure); }

bool isValidGroupNameText (const juce::String& text)
{
    static const juce::String others (juce::CharPointer_UTF8 ("#$-@_\xe2\x80\x94\xef\xbf\xa5"));
    for (auto p = text.getCharPointer(); ! p.isEmpty();)
    {
        const auto c = p.getAndAdvance();
        if (! (c >= 0x4e00 && c <= 0x9fff) && ! sys::isLetterOrDigit (char32_t (c)) && ! others.containsChar (c))
            return false;
    }
    return true;
}

//==============================================================================
MyStockInterFaceBase::MyStockInterFaceBase() = default;

MyStockInterFaceBase::~MyStockInterFaceBase()
{
    alive.reset();
    if (! subscriptionKey.empty())
        zxg::unsubscribe (subscriptionKey);
}

MyStockInterFaceBase::User MyStockInterFaceBase::signedInUser()
{
    if (const auto* current = CUserMgr::getInstance()->getCurrentUser())
        return { current->name, CUserMgr::getInstance()->getUserId(), CUserMgr::getInstance()->getToken() };
    return {};
}

//==============================================================================
void MyStockInterFaceBase::load_mystock()
{
    const auto now = signedInUser();
    if (! user.name.isEmpty())
        save_mystock();                                 // what is in memory is newer than the local copy read below
    if (isSameUser (now))
        refuseReplaced();
    else
        unsubscribe();
    user = now;
    waiting.clear();
    orderWaits = defaultGroupSent = serverUnreadable = false;

    groups.clear();
    groups.push_back ({ .name = defaultGroupName() });

    const auto key = user.name.toStdString();
    std::vector<std::string> names;
    v1::QNdata_getMyStockGroups (key, names);
    if (int (names.size()) > manyGroups)
        sys::logInfo ("group out of count > 10, " + std::to_string (names.size()));

    // With no instrument known at all, an unknown code says nothing about the code.
    v1::ObjInfo anyStock;
    getCachedGoodsInfo (juce::String (DEFAULT_STOCK_CODE), anyStock);
    const bool marketKnown = ! anyStock.name.empty();

    for (const auto& name : names)
    {
        if (name.empty())
            continue;
        MyStockGroup group { .name = juce::String (name) };
        if (group.name == oldDefaultName)
            group.name = defaultGroupName();

        std::vector<v1::ObjInfo> infos;
        v1::QNdata_getMyStockInfoWithName (key, name, maxStocks, infos);
        for (const auto& info : infos)
        {
            v1::ObjInfo known;
            const juce::String code (info.code);
            getCachedGoodsInfo (code, known);
            if (code.isNotEmpty() && (! known.name.empty() || ! marketKnown))
                group.codes.push_back (code);
        }
        updateGroup (group, tellNobody);
    }
    if (int (groups.size()) > manyGroups)
        sys::logInfo ("group count > 10, " + std::to_string (groups.size()));

    notifyListeners (groupChanged, defaultGroupName(), { .name = defaultGroupName() }, tellListeners, -1);
    requestAll();
}

void MyStockInterFaceBase::save_mystock()
{
    std::map<std::string, std::vector<v1::Minimal>> all;
    for (const auto& group : groups)
    {
        auto& codes = all[group.name.toStdString()];
        for (const auto& code : group.codes)
            codes.push_back ({ code.toStdString(), {} });
    }
    v1::QNdata_putMyStock (user.name.toStdString(), all);
}

//==============================================================================
MyStockGroup* MyStockInterFaceBase::find (const juce::String& name)
{
    const auto found = std::find_if (groups.begin(), groups.end(), [&] (const auto& g) { return g.name.equalsIgnoreCase (name); });
    return found == groups.end() ? nullptr : &*found;
}

const MyStockGroup* MyStockInterFaceBase::find (const juce::String& name) const
{
    return const_cast<MyStockInterFaceBase*> (this)->find (name);
}

MyStockGroup& MyStockInterFaceBase::getGroup (const juce::String& name)
{
    static MyStockGroup none;
    if (auto* group = find (name))
        return *group;
    return none = {};
}

const CodeList& MyStockInterFaceBase::getStockList (const juce::String& groupName) const
{
    static const CodeList none;
    const auto* group = find (groupName);
    return group != nullptr ? group->codes : none;
}

const std::vector<MyStockGroup>& MyStockInterFaceBase::getFirstGroups()
{
    firstGroups.assign (groups.begin(), groups.begin() + std::min<std::ptrdiff_t> (maxGroups, std::ssize (groups)));
    return firstGroups;
}

int MyStockInterFaceBase::checkGroupName (const juce::String& name) const
{
    if (name.isEmpty())                                                          return nameEmpty;
    if (widthOf (name) > 10 * widthOf (juce::String::fromUTF8 ("测")))            return limitReached;
    if (find (name) != nullptr)                                                  return groupExists;
    if (name.equalsIgnoreCase (defaultGroupName()))                              return nameIsDefault;
    if (! isValidGroupNameText (name))                                           return nameHasBadCharacter;
    return done;
}

int MyStockInterFaceBase::createGroup (MyStockGroup& wanted, bool add, int tag)
{
    if (int (groups.size()) >= maxGroups)
        return limitReached;
    const auto name = wanted.name.isEmpty() ? juce::String::fromUTF8 ("新建组") : wanted.name;
    if (const int refusal = checkGroupName (name))
        return refusal;
    wanted = { .name = name };
    if (add)
    {
        groups.push_back (wanted);
        notifyListeners (groupAdded, name, wanted, tellAll, tag);
    }
    return done;
}

int MyStockInterFaceBase::deleteGroup (const juce::String& name, int flags)
{
    const auto* group = find (name);
    if (group == nullptr)
        return noSuchGroup;
    const auto removed = *group;
    groups.erase (groups.begin() + (group - groups.data()));
    notifyListeners (groupDeleted, removed.name, removed, flags, -1);
    return done;
}

int MyStockInterFaceBase::renameGroup (const juce::String& oldName, const juce::String& newName)
{
    if (const int refusal = checkGroupName (newName))
        return refusal;
    auto* group = find (oldName);
    if (group == nullptr)
        return noSuchGroup;
    const auto before = *group;                         // listeners find their tab by the old name
    group->name = newName;
    notifyListeners (groupChanged, newName, before, tellAll, -1);
    return done;
}

int MyStockInterFaceBase::updateGroup (const MyStockGroup& record, int flags)
{
    auto* group = find (record.name);
    if (group == nullptr)
    {
        if (int (groups.size()) >= maxGroups)
            return limitReached;
        groups.push_back (record);
        notifyListeners (groupAdded, record.name, MyStockGroup (record), flags, -1);
        return done;
    }
    if (group != &record)
    {
        group->version = record.version;
        group->codes = record.codes;
    }
    notifyListeners (groupChanged, group->name, MyStockGroup (*group), flags, -1);
    return done;
}

void MyStockInterFaceBase::moveGroup (const juce::String& name, int mode)
{
    const auto found = std::find_if (groups.begin(), groups.end(), [&] (const auto& g) { return g.name == name; });
    if (found == groups.end())
        return;
    const auto last = groups.end() - 1;
    if (mode == 0 && groups.size() > 1)                 std::iter_swap (found, groups.begin() + 1);    // the default group stays first
    else if (mode == 1 && found != groups.begin())      std::iter_swap (found, found - 1);
    else if (mode == 2 && found != last)                std::iter_swap (found, found + 1);
    else if (mode == 3 && found != last)                std::iter_swap (found, last);
    notifyListeners (orderChanged, {}, {}, tellAll, -1);
}

//==============================================================================
int MyStockInterFaceBase::insertOnTop (const CodeList& codes, MyStockGroup* group) const
{
    if (group == nullptr)
        return noSuchGroup;
    if (int (group->codes.size() + codes.size()) > maxStocks)
        return limitReached;
    for (auto code = codes.rbegin(); code != codes.rend(); ++code)
        if (findCode (group->codes, *code) == group->codes.end())
            group->codes.insert (group->codes.begin(), *code);
    return done;
}

int MyStockInterFaceBase::addStocks (const juce::String&, const CodeList& codes, const juce::String& groupName, int tag)
{
    auto* group = find (groupName);
    if (const int refusal = insertOnTop (codes, group))
        return refusal;
    notifyListeners (codesChanged, groupName, MyStockGroup (*group), tellAll, tag);
    return done;
}

int MyStockInterFaceBase::removeStocks (const CodeList& codes, const juce::String& groupName, int tag)
{
    auto* group = find (groupName);
    if (group == nullptr)
        return noSuchGroup;
    for (const auto& code : codes)
        if (const auto found = findCode (group->codes, code); found != group->codes.end())
            group->codes.erase (found);
    notifyListeners (codesChanged, groupName, MyStockGroup (*group), tellAll, tag);
    return done;
}

int MyStockInterFaceBase::setGroupStocks (const juce::String& groupName, const CodeList& codes, int flags)
{
    auto* group = find (groupName);
    if (group == nullptr)
        return noSuchGroup;
    group->codes = codes;
    notifyListeners (codesChanged, groupName, MyStockGroup (*group), flags, -1);
    return done;
}

void MyStockInterFaceBase::moveStock (const juce::String& groupName, const juce::String& code, int mode)
{
    auto* group = find (groupName);
    if (group == nullptr)
        return;
    auto& codes = group->codes;
    const auto from = codes.begin() + (findCode (codes, code) - codes.cbegin());
    if (from == codes.end())
        return;
    if (mode == 0)                                      std::rotate (codes.begin(), from, from + 1);
    else if (mode == 3)                                 std::rotate (from, from + 1, codes.end());
    else if (mode == 4 && from != codes.begin())        std::iter_swap (from, from - 1);
    else if (mode == 5 && from + 1 != codes.end())      std::iter_swap (from, from + 1);
    notifyListeners (codesChanged, groupName, MyStockGroup (*group), tellAll, -1);
}

bool MyStockInterFaceBase::isMyStock (const juce::String& code) const
{
    return code.isNotEmpty() && std::any_of (groups.begin(), groups.end(), [&] (const auto& group)
    {
        return findCode (group.codes, code) != group.codes.end();
    });
}

bool MyStockInterFaceBase::isInGroup (const juce::String& groupName, const juce::String& code) const
{
    const auto& codes = getStockList (groupName);
    return groupName.isNotEmpty() && code.isNotEmpty() && findCode (codes, code) != codes.end();
}

juce::String MyStockInterFaceBase::getAdjacentStock (const juce::String& groupName, const juce::String& code, int step) const
{
    const auto& codes = getStockList (groupName);
    const auto found = findCode (codes, code);
    if (int (codes.size()) < std::abs (step) || found == codes.end())
        return code;
    const auto place = (found - codes.begin()) + step;
    if (place < 0)
        return codes.back();
    return place >= std::ssize (codes) ? codes.front() : codes[size_t (place)];
}

//==============================================================================
bool MyStockInterFaceBase::notifyListeners (int change, const juce::String& name, const MyStockGroup& group, int flags, int tag)
{
    if (flags == tellNobody)
        return false;
    if (flags & upload)
        releaseModify (change, name, group, tag);
    if (flags & tellListeners)
        listeners.call (change, juce::String (name), juce::String (group.name), tag);
    return true;
}
