/*
 * Turns requests that name a group or a stock into GroupChanges and passes them through change(),
 * which records them in `kept`, has them stored, drives the exchange with the service and tells
 * the listeners. The editing methods first look the group up in the live list; they refuse with a
 * Result before anything is touched, while the moves just return. Queries read that same list, so
 * they show changes that the service has not confirmed yet.
 */
#include "data/mystock/MyStockInterFaceBase.h"

#include <algorithm>

#include "settings/Constants.h"
#include "sys/Text.h"

namespace
{
    std::function<float (const juce::String&)>& groupNameMeasure()
    {
        static std::function<float (const juce::String&)> measure;
        return measure;
    }

    // Means something only against another width: checkGroupName compares it with ten times that
    // of one Chinese character. Without a measure ASCII counts 0.5 and the rest 1, so 20 letters
    // pass (10.0) and 21 do not (10.5).
    float widthOf (const juce::String& text)
    {
        if (const auto& measure = groupNameMeasure())
            return measure (text);
        float width = 0;
        for (auto p = text.getCharPointer(); ! p.isEmpty();)
            width += p.getAndAdvance() < 0x80 ? 0.5f : 1.0f;
        return width;
    }
}

void setGroupNameMeasure (std::function<float (const juce::String&)> measure)   { groupNameMeasure() = std::move (measure); }

// Goes by whole code points, not bytes. An empty text passes here; checkGroupName turns it down
// earlier.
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
const MyStockGroup& MyStockInterFaceBase::getGroup (const juce::String& name) const
{
    // One lasting empty record, so that the reference stays valid for an unknown name. It has no
    // codes, which spares the queries below a null check.
    static const MyStockGroup none;
    const auto* group = find (name);
    return group != nullptr ? *group : none;
}

const CodeList& MyStockInterFaceBase::getStockList (const juce::String& groupName) const
{
    return getGroup (groupName).codes;
}

// The first test that fails decides: a name that is taken and too long gives limitReached. One
// that differs from an existing name only in capitals is taken.
int MyStockInterFaceBase::checkGroupName (const juce::String& name) const
{
    if (name.isEmpty())                                                          return nameEmpty;
    if (widthOf (name) > 10 * widthOf (juce::String::fromUTF8 ("测")))            return limitReached;
    if (find (name) != nullptr)                                                  return groupExists;
    if (! isValidGroupNameText (name))                                           return nameHasBadCharacter;
    return done;
}

// The names come as copies: a caller's may belong to the group that changes.
void MyStockInterFaceBase::change (const GroupChange& what, Change notice, juce::String name, juce::String groupName)
{
    // Asked before the add, since the new change would itself be waiting afterwards.
    if (underway == 0 && kept.getNext() == nullptr)
        hasNewList = false;                             // another computer may have changed the group that goes out whole
    // Pointers and references into getGroups() may be stale from here on, so callers put copies
    // into the GroupChange beforehand.
    kept.add (what);
    keep();
    goOn();
    // Comes last, so that a listener who reads getGroups() meets the change he is told of.
    listeners.call (notice, name, groupName, what.tag);
}

int MyStockInterFaceBase::createGroup (MyStockGroup& wanted, bool add, int tag)
{
    // The default group counts towards the limit too.
    if (int (getGroups().size()) >= maxGroups)
        return limitReached;
    const auto name = wanted.name.isEmpty() ? juce::String::fromUTF8 ("新建组") : wanted.name;
    if (const int refusal = checkGroupName (name))
        return refusal;
    // Filled in even if `add` is false: the caller then has an id and the final name, but nothing
    // is recorded. Codes that came in `wanted` are dropped.
    wanted = { .id = kept.newId(), .name = name };
    if (add)
        change ({ .what = GroupChange::made, .group = wanted.id, .name = name, .tag = tag }, groupAdded, name, name);
    return done;
}

int MyStockInterFaceBase::deleteGroup (const juce::String& name)
{
    const auto* group = find (name);
    if (group == nullptr)
        return noSuchGroup;
    // Tests the stored name, as the lookup also accepts `name` in other capitals.
    if (group->name == defaultGroupName())
        return nameIsDefault;
    change ({ .what = GroupChange::deleted, .group = group->id, .name = group->name }, groupDeleted, group->name, group->name);
    return done;
}

int MyStockInterFaceBase::renameGroup (const juce::String& oldName, const juce::String& newName)
{
    if (const int refusal = checkGroupName (newName))
        return refusal;
    const auto* group = find (oldName);
    if (group == nullptr)
        return noSuchGroup;
    if (group->name == defaultGroupName())
        return nameIsDefault;
    // Here the notice carries the new name first and the old one second.
    change ({ .what = GroupChange::renamed, .group = group->id, .name = newName }, groupChanged, newName, group->name);
    return done;
}

// Two groups change places; the default group stays first.
void MyStockInterFaceBase::moveGroup (const juce::String& name, int mode)
{
    const auto& all = getGroups();
    const auto* group = find (name);
    if (group == nullptr)
        return;
    const int place = int (group - all.data()), last = int (all.size()) - 1;
    // Place 0 belongs to the default group, so the top is 1. Up from place 1 gives 0 and down from
    // the last place gives last + 1; the range test below turns both away.
    const int target = mode == 0 ? 1 : mode == 1 ? place - 1 : mode == 2 ? place + 1 : last;
    const auto [upper, lower] = std::minmax (place, target);
    if (upper < 1 || lower > last || upper == lower)
        return;

    const auto moved = [&] (int from, int behind) -> GroupChange
    {
        return { .what = GroupChange::ordered, .group = all[size_t (from)].id, .name = all[size_t (from)].name,
                 .behind = juce::String (all[size_t (behind)].id) };
    };
    // Both are built before anything is added, because `all` is the live list. To swap A and C in
    // D, A, B, C, `down` puts A behind B (D, B, A, C), then `up` puts C behind D (D, C, B, A). For
    // neighbours `up` alone does it, and `down` would put a group behind itself.
    const auto up = moved (lower, upper - 1), down = moved (upper, lower - 1);
    if (lower > upper + 1)
        kept.add (down);
    change (up, orderChanged, {}, {});
}

//==============================================================================
int MyStockInterFaceBase::addStocks (const juce::String&, const CodeList& codes, const juce::String& groupName, int tag)
{
    const auto* group = find (groupName);
    if (group == nullptr)
        return noSuchGroup;
    // All given codes count, even those already in the group: 199 there and 2 given are refused.
    if (int (group->codes.size() + codes.size()) > maxStocks)
        return limitReached;
    change ({ .what = GroupChange::added, .group = group->id, .name = group->name, .codes = codes, .tag = tag },
            codesChanged, groupName, group->name);
    return done;
}

int MyStockInterFaceBase::removeStocks (const CodeList& codes, const juce::String& groupName, int tag)
{
    const auto* group = find (groupName);
    if (group == nullptr)
        return noSuchGroup;
    CodeList present;
    // Codes that are not in the group are left out, so the change names only what goes.
    std::copy_if (codes.begin(), codes.end(), std::back_inserter (present), [&] (const auto& code) { return isInGroup (groupName, code); });
    change ({ .what = GroupChange::removed, .group = group->id, .name = group->name, .codes = present, .tag = tag },
            codesChanged, groupName, group->name);
    return done;
}

void MyStockInterFaceBase::moveStockTo (const juce::String& groupName, const juce::String& code, int target)
{
    const auto* group = find (groupName);
    if (group == nullptr)
        return;
    const auto& codes = group->codes;
    const int place = int (findCode (codes, code) - codes.begin()), count = int (codes.size());
    // A place equal to the count means that the code was not found.
    if (place == count || place == target || ! juce::isPositiveAndBelow (target, count))
        return;
    // Moving down, the code leaves a gap above the target, so it follows the one now standing
    // there. In A, B, C, D, moving A to 2 puts it behind C (B, C, A, D); moving D to 1 puts it
    // behind A (A, D, B, C).
    const int behind = target < place ? target - 1 : target;
    change ({ .what = GroupChange::moved, .group = group->id, .name = group->name, .codes = { codes[size_t (place)] },
              .behind = behind < 0 ? juce::String() : codes[size_t (behind)] }, codesChanged, groupName, group->name);
}

void MyStockInterFaceBase::moveStock (const juce::String& groupName, const juce::String& code, int mode)
{
    const auto& codes = getStockList (groupName);
    // Needs no checks of its own: moveStockTo ignores unknown groups and codes, and targets such
    // as -1 above the top.
    const int place = int (findCode (codes, code) - codes.begin());
    switch (mode)
    {
        case 0:  return moveStockTo (groupName, code, 0);
        case 3:  return moveStockTo (groupName, code, int (codes.size()) - 1);
        case 4:  return moveStockTo (groupName, code, place - 1);
        case 5:  return moveStockTo (groupName, code, place + 1);
        default: return;
    }
}

bool MyStockInterFaceBase::isMyStock (const juce::String& code) const
{
    return code.isNotEmpty() && std::any_of (getGroups().begin(), getGroups().end(), [&] (const auto& group)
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
    // A step longer than the list, or a code that is not in it, gives the code back unchanged.
    // This also covers the empty list, for which back() and front() below would be undefined.
    if (int (codes.size()) < std::abs (step) || found == codes.end())
        return code;
    const auto place = (found - codes.begin()) + step;
    // Wraps to the end of the list, however far the step went beyond it: in A, B, C, a step of -2
    // from A gives C, not B.
    if (place < 0)
        return codes.back();
    return place >= std::ssize (codes) ? codes.front() : codes[size_t (place)];
}
