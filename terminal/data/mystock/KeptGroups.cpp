/*
 * Keeps an accepted list of stock groups and a queue of changes that wait to be accepted, and
 * builds from both the groups to be shown. add queues a change; the caller then takes getNext and
 * getListWithNext and reports back through acceptNext or refuseNext. takeList replaces the
 * accepted list and fits the waiting changes to it. After each of these steps apply rebuilds
 * groups from list, so pointers into groups do not survive them. getNext must not be null when the
 * other calls about the next change are made.
 */
#include "data/mystock/KeptGroups.h"

#include <algorithm>

#include "settings/Constants.h"

namespace
{
    bool holds (const CodeList& codes, const juce::String& code)        { return findCode (codes, code) != codes.end(); }

    int placeOf (const CodeList& codes, const juce::String& code)
    {
        return holds (codes, code) ? int (findCode (codes, code) - codes.begin()) : -1;
    }

    int placeOf (const MyStockGroups& groups, const MyStockGroup* group)
    {
        // The pointer must lead into this very list, as the place is its distance from the start.
        return group != nullptr ? int (group - groups.data()) : -1;
    }

    CodeList without (CodeList codes, const CodeList& others)
    {
        std::erase_if (codes, [&] (const auto& code) { return holds (others, code); });
        return codes;
    }

    // What has gone meanwhile is not moved, and nothing is moved behind it.
    template <class List>
    void move (List& all, int from, int behind, bool toTop)
    {
        if (from < 0 || (behind < 0 && ! toTop))
            return;
        // In A B C D, moving A behind C turns the first three and gives B C A D; moving D behind A
        // turns the last three and gives A D B C.
        const auto moved = all.begin() + from, target = all.begin() + (toTop ? 0 : behind + 1);
        if (moved < target)
            std::rotate (moved, moved + 1, target);
        else
            std::rotate (target, moved, moved + 1);
    }

    // Added codes go to the front in reverse, so that they end up in their given order: X and Y
    // added to A give X Y A. A code that is there already keeps its place.
    void changeCodes (CodeList& codes, const GroupChange& change)
    {
        if (change.what == GroupChange::removed)
            codes = without (codes, change.codes);
        else if (change.what == GroupChange::moved)
            for (const auto& code : change.codes)
                move (codes, placeOf (codes, code), placeOf (codes, change.behind), change.behind.isEmpty());
        else
            for (auto code = change.codes.rbegin(); code != change.codes.rend(); ++code)
                if (! holds (codes, *code))
                    codes.insert (codes.begin(), *code);
    }

    void applyTo (MyStockGroups& groups, const GroupChange& change)
    {
        // Both places are found before anything changes, and as numbers with -1 for none, so they
        // can be tested after the list has been searched twice.
        const int place = placeOf (groups, findGroup (groups, change.group)), namesake = placeOf (groups, findGroup (groups, change.name));
        if (change.what == GroupChange::made && namesake < 0)
            groups.push_back ({ .id = change.group, .name = change.name });
        else if (change.what == GroupChange::made)
            groups[size_t (namesake)].id = change.group;                // made elsewhere, too: it is the same one
        else if (place >= 0)
        {
            auto& group = groups[size_t (place)];
            switch (change.what)
            {
                case GroupChange::renamed:
                    // A name that is already in use is not given a second time, since groups are
                    // also found by name.
                    group.name = namesake < 0 ? change.name : group.name;
                    break;
                case GroupChange::ordered:
                    // For groups, behind holds the id of another group as text; empty means the
                    // top.
                    move (groups, place, placeOf (groups, findGroup (groups, change.behind.getIntValue())), change.behind.isEmpty());
                    break;
                case GroupChange::deleted:
                    // If the deletion knew A and B and the group now holds A, B and C, then C is
                    // left over and the whole group remains.
                    if (without (group.codes, change.codes).empty())    // what he never saw stays
                        groups.erase (groups.begin() + place);
                    break;
                default:
                    changeCodes (group.codes, change);
            }
        }
    }

    void putDefaultFirst (MyStockGroups& groups)
    {
        // Without a default group the place is -1 and nothing moves.
        move (groups, placeOf (groups, findGroup (groups, defaultGroupName())), -1, true);
    }

    juce::var writeChange (const GroupChange& change)
    {
        auto* entry = new juce::DynamicObject;
        // The kind is stored as its number, so the order of the enumerators is part of the stored
        // form.
        entry->setProperty ("what", int (change.what));
        entry->setProperty ("group", change.group);
        entry->setProperty ("name", change.name);
        entry->setProperty ("codes", joined (change.codes));
        entry->setProperty ("behind", change.behind);
        return entry;
    }

    // A restored change counts as one that has waited. Whether it was parked is not stored, so it
    // is tried again.
    GroupChange readChange (const juce::var& entry)
    {
        // The number is limited to the known kinds before the cast, so a damaged entry still
        // yields a valid one.
        return { .what = GroupChange::What (juce::jlimit (int (GroupChange::made), int (GroupChange::moved), int (entry["what"]))),
                 .group = entry["group"], .name = entry["name"].toString(), .codes = codesOf (entry["codes"].toString()),
                 .behind = entry["behind"].toString(), .hasWaited = true };
    }
}

//==============================================================================
KeptGroups::KeptGroups (MyStockGroups first) : list (std::move (first))
{
    complete();
}

KeptGroups::KeptGroups (const juce::var& kept) : list (readGroups (kept["groups"]))
{
    for (int i = 0; i < kept["changes"].size(); ++i)
        changes.push_back (readChange (kept["changes"][i]));
    complete();
}

juce::var KeptGroups::toVar() const
{
    // The shown groups are not stored, because the constructor builds them again from the list and
    // the changes.
    juce::Array<juce::var> waiting;
    for (const auto& change : changes)
        waiting.add (writeChange (change));
    auto* kept = new juce::DynamicObject;
    kept->setProperty ("groups", writeGroups (list));
    kept->setProperty ("changes", waiting);
    return kept;
}

// Ids given here lie below zero and below every id in the list or the queue: with 5 and -2 in the
// list and -3 waiting, the next is -4.
int KeptGroups::newId() const
{
    int lowest = 0;
    for (const auto& group : list)
        lowest = std::min (lowest, group.id);
    for (const auto& change : changes)
        lowest = std::min (lowest, change.group);
    return lowest - 1;
}

void KeptGroups::complete()
{
    // Each new id is written before the next is asked for, so two groups without one do not get
    // the same.
    for (auto& group : list)
        if (group.id == 0)
            group.id = newId();
    const auto isIt = [] (const auto& change) { return change.what == GroupChange::made && change.name == defaultGroupName(); };
    // A missing default group is made by a waiting change like any other. It stands at the front,
    // so that changes for that group come after it.
    if (findGroup (list, defaultGroupName()) == nullptr && std::none_of (changes.begin(), changes.end(), isIt))
        changes.insert (changes.begin(), { .what = GroupChange::made, .group = newId(), .name = defaultGroupName(), .hasWaited = true });
    apply();
}

void KeptGroups::apply()
{
    groups = list;
    for (const auto& change : changes)
        applyTo (groups, change);
    putDefaultFirst (groups);
}

void KeptGroups::add (GroupChange change)
{
    // A refused group has to go out first, though not before what is on its way now.
    const bool isUnknown = findGroup (list, change.group) == nullptr;
    // The order within both parts is kept: with a parked making P1, another group's Q and a parked
    // addition P2, the queue becomes Q, P1, P2 and then the new change.
    auto again = std::stable_partition (changes.begin(), changes.end(), [&] (const auto& other)
    {
        return ! (isUnknown && other.isParked && other.group == change.group);
    });
    for (; again != changes.end(); ++again)
        again->isParked = false;
    changes.push_back (std::move (change));
    // A deletion notes the stocks of both the accepted and the shown group, against which applyTo
    // later checks for unseen ones. This must happen before apply, which may take the group out of
    // groups.
    if (auto& last = changes.back(); last.what == GroupChange::deleted)
        for (const auto* seen : { findGroup (list, last.group), findGroup (groups, last.group) })
            if (seen != nullptr)
                last.codes.insert (last.codes.end(), seen->codes.begin(), seen->codes.end());
    apply();
}

//==============================================================================
bool KeptGroups::isKnown (int group, size_t changesBefore) const
{
    // A group counts as known if it is accepted, or if a change ahead of the given place makes it.
    return findGroup (list, group) != nullptr
        || std::any_of (changes.begin(), changes.begin() + std::ptrdiff_t (changesBefore), [&] (const auto& change)
           {
               return change.what == GroupChange::made && change.group == group;
           });
}

bool KeptGroups::stocksWaitFor (int group) const
{
    const auto waits = [&] (GroupChange::What what)
    {
        return std::any_of (changes.begin(), changes.end(), [&] (const auto& change) { return change.what == what && change.group == group; });
    };
    return waits (GroupChange::added) && ! waits (GroupChange::deleted);
}

// An id stands in the list, in the changes and, as text, in the behind of an ordered change, and
// all must change together. In other changes behind is left alone, as it names a stock. The shown
// groups keep the old id until apply runs.
void KeptGroups::renumber (int from, int to)
{
    for (auto& group : list)
        group.id = group.id == from ? to : group.id;
    for (auto& change : changes)
    {
        change.group = change.group == from ? to : change.group;
        if (change.what == GroupChange::ordered && change.behind == juce::String (from))
            change.behind = juce::String (to);
    }
}

void KeptGroups::takeList (MyStockGroups newest)
{
    // Changes refer to groups by id, so they are carried over to the new list by name: a group
    // known here as -2 that arrives as 17 takes its changes along. The loop runs over a copy
    // because renumber writes to list.
    for (const auto& old : MyStockGroups (list))
        if (const auto* same = findGroup (newest, old.name); same != nullptr && (old.id < 0 || old.name == defaultGroupName()))
            renumber (old.id, same->id);
    list = std::move (newest);
    putDefaultFirst (list);

    // Leading changes that make a group are dropped once the list holds that name. It stops at the
    // first one still missing, so what follows keeps its order.
    while (! changes.empty() && changes.front().what == GroupChange::made)
    {
        const auto* made = findGroup (list, changes.front().name);      // the answer was lost, or it was made elsewhere
        if (made == nullptr)
            break;
        renumber (changes.front().group, made->id);
        changes.erase (changes.begin());
    }

    // A group that was deleted elsewhere is made again for the stocks that wait to come into it. All else has gone with it.
    for (size_t i = 0; i < changes.size(); ++i)
    {
        // These are copies, because renumber and erase below alter the entry they come from.
        const auto [what, group, name] = std::tuple (changes[i].what, changes[i].group, changes[i].name);
        if (what == GroupChange::made || isKnown (group, i))
            continue;
        const auto place = changes.begin() + std::ptrdiff_t (i);
        if (stocksWaitFor (group))
        {
            // All waiting changes of the lost group take the new id before the making is put ahead
            // of them, so the next rounds find the group known.
            const int id = newId();
            renumber (group, id);
            changes.insert (place, { .what = GroupChange::made, .group = id, .name = name, .hasWaited = true });
        }
        else
        {
            changes.erase (place);
            // At 0 this wraps round, and the loop's increment brings it back to 0, so the entry
            // that has moved up is looked at, too.
            --i;
        }
    }
    complete();
}

//==============================================================================
const GroupChange* KeptGroups::getNext() const
{
    // Parked changes are passed over here, yet apply still uses them, so the user goes on seeing
    // their effect.
    const auto next = std::find_if (changes.begin(), changes.end(), [] (const auto& change) { return ! change.isParked; });
    return next == changes.end() ? nullptr : &*next;
}

MyStockGroups KeptGroups::getListWithNext() const
{
    auto result = list;
    applyTo (result, *getNext());
    putDefaultFirst (result);
    return result;
}

bool KeptGroups::isNextOverruled() const
{
    // The deletion is tried out: if the group is still there afterwards, it holds stocks that the
    // deletion did not know.
    return getNext()->what == GroupChange::deleted && findGroup (getListWithNext(), getNext()->group) != nullptr;
}

void KeptGroups::acceptNext (int id, const juce::String& version)
{
    // The copy is needed after the erase, and the list has to be built before it, since both
    // helpers look at the change while it is queued.
    const auto change = *getNext();
    list = getListWithNext();
    changes.erase (changes.begin() + (getNext() - changes.data()));

    // What was refused before must not come back once it has been taken away.
    for (auto& other : changes)
        if (other.isParked && other.group == change.group && change.what == GroupChange::removed)
            other.codes = without (other.codes, change.codes);
    if (change.what == GroupChange::deleted)
        std::erase_if (changes, [&] (const auto& other) { return other.isParked && other.group == change.group; });

    // Kinds up to renamed set version and the later ones fullVersion, so this too depends on the
    // order of the enumerators.
    const bool isOfGroup = change.what <= GroupChange::renamed;
    for (auto& group : list)
        if (group.id == change.group)
            (isOfGroup ? group.version : group.fullVersion) = version;
    // The id given here is replaced last, because the version above is still matched by the old
    // one: a group made as -1 and accepted as 42 is 42 in all waiting changes from here on.
    if (change.what == GroupChange::made && id > 0)
        renumber (change.group, id);
    apply();
}

GroupChange KeptGroups::refuseNext()
{
    auto refused = *getNext();
    const auto place = changes.begin() + (getNext() - changes.data());
    const auto isOfGroup = [group = refused.group] (const auto& change) { return change.group == group; };
    // Refusing to make a group concerns all its changes. They are parked together if stocks wait
    // for it or it is the default group, and dropped together otherwise. The returned change
    // collects the waiting stocks, so the caller learns which are affected. Outside this case, a
    // refused addition that has waited is parked and anything else is dropped.
    if (refused.what == GroupChange::made)
    {
        refused.isParked = stocksWaitFor (refused.group) || refused.name == defaultGroupName();
        for (auto& change : changes)
            if (isOfGroup (change))
            {
                change.isParked = refused.isParked;
                if (change.what == GroupChange::added)
                    refused.codes.insert (refused.codes.end(), change.codes.begin(), change.codes.end());
            }
        if (! refused.isParked)
            std::erase_if (changes, isOfGroup);
    }
    else if (refused.what == GroupChange::added && refused.hasWaited)
        place->isParked = refused.isParked = true;
    else
        changes.erase (place);
    apply();
    return refused;
}

std::vector<GroupChange> KeptGroups::letAllWait()
{
    std::vector<GroupChange> all;
    // Each change is handed out once: the flag is set while it is read, so a second call returns
    // just what was added in between.
    for (auto& change : changes)
        if (! std::exchange (change.hasWaited, true))
            all.push_back (change);
    return all;
}
