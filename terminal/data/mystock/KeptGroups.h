#pragma once

// The user's stock groups as he sees them: the service's last list, with those of his changes applied that it has not
// confirmed. A new list replaces the old one, never the changes. Knows neither service nor file; owned by
// MyStockInterFaceBase.

#include "data/mystock/MyStockGroup.h"

// What the user did, and never a whole list: another computer may have changed the rest.
struct GroupChange
{
    enum What { made, renamed, deleted, ordered, added, removed, moved };       // the numbers stand in the users' files

    What what = made;
    int group = 0;
    juce::String name {};               // the group's; of a renamed one the new one
    CodeList codes {};                  // added on top, removed or moved; of a deleted group all that stood in it
    juce::String behind {};             // which code or group, by its id, a moved one follows now; empty: it is the first
    int tag = -1;                       // the asking caller's; not kept
    bool hasWaited = false;             // for a service that did not answer, or since the last run
    bool isParked = false;              // refused after that: goes out again in the next run
};

class KeptGroups final
{
public:
    explicit KeptGroups (MyStockGroups list = {});      // whose ids are not known
    explicit KeptGroups (const juce::var& kept);
    juce::var toVar() const;

    const MyStockGroups& getGroups() const noexcept     { return groups; }      // the default group first

    void add (GroupChange);
    int newId() const;                                  // for a group that the service has not numbered

    //==============================================================================
    // The service: it is told of one change at a time.

    void takeList (MyStockGroups);
    const MyStockGroups& getList() const noexcept       { return list; }

    const GroupChange* getNext() const;                 // null: none has to go out
    MyStockGroups getListWithNext() const;              // what the service is to have then
    bool isNextOverruled() const;                       // it would delete stocks that came from elsewhere
    void acceptNext (int id, const juce::String& version);      // 0: it told no id
    GroupChange refuseNext();                           // a refused group comes with the stocks that waited for it
    std::vector<GroupChange> letAllWait();              // those that did not before

private:
    bool isKnown (int group, size_t changesBefore) const;
    bool stocksWaitFor (int group) const;
    void renumber (int from, int to);
    void complete();                                    // a new list: with numbers and the default group
    void apply();

    MyStockGroups list, groups;
    std::vector<GroupChange> changes;                   // in their order
};
