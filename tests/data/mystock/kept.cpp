#include <gtest/gtest.h>

#include "data/mystock/KeptGroups.h"
#include "settings/Constants.h"

using juce::String;

namespace {

// A computer of the user's, and a service that holds what it is sent. Groups are named by letters, stocks by digits.
struct Computer
{
    KeptGroups kept;
    MyStockGroups service { { .id = 1, .name = defaultGroupName() } };
    int nextId = 2;
    String told;

    static String nameOf (const String& word)       { return word == "-" ? defaultGroupName() : word; }

    static CodeList codes (const String& digits)
    {
        CodeList all;
        for (int i = 0; i < digits.length(); ++i)
            all.push_back ("SH60000" + digits.substring (i, i + 1));
        return all;
    }

    static String text (const MyStockGroups& groups)                    // "默认=12 A=3"
    {
        juce::StringArray all;
        for (const auto& group : groups)
        {
            auto& one = all.strings.getReference ((all.add (group.name + "="), all.size() - 1));
            for (const auto& code : group.codes)
                one << code.getLastCharacters (1);
        }
        return all.joinIntoString (" ");
    }

    void setService (const String& groups)
    {
        MyStockGroups wanted;
        for (const auto& part : juce::StringArray::fromTokens (groups, " ", {}))
        {
            const auto name = part.upToFirstOccurrenceOf ("=", false, false);
            const auto* known = findGroup (service, name);
            wanted.push_back ({ .id = known != nullptr ? known->id : nextId++, .name = name, .codes = codes (part.fromFirstOccurrenceOf ("=", false, false)) });
        }
        service = wanted;
    }

    // What a request brings about: its group alone, whatever else has changed at the service.
    int carryOut()
    {
        const auto change = *kept.getNext();
        const auto list = kept.getListWithNext();
        const auto* known = findGroup (service, change.group);
        const auto place = known != nullptr ? service.begin() + (known - service.data()) : service.end();
        const auto* namesake = findGroup (service, change.name);
        if (change.what == GroupChange::made && namesake == nullptr)
            service.push_back ({ .id = nextId, .name = change.name });
        else if (change.what == GroupChange::deleted && place != service.end())
            service.erase (place);
        else if (change.what == GroupChange::renamed)
            place->name = change.name;
        else if (change.what == GroupChange::ordered)
            service = list;
        else if (change.what != GroupChange::made)
            place->codes = findGroup (list, change.group)->codes;
        return change.what != GroupChange::made ? 0 : namesake != nullptr ? namesake->id : nextId++;
    }

    void answer()
    {
        const int id = carryOut();
        kept.acceptNext (id, "2");
    }

    void synchronise()
    {
        for (kept.takeList (service); kept.getNext() != nullptr;)
        {
            if (kept.isNextOverruled())
                kept.refuseNext();
            else
                answer();
        }
    }

    void run (const String& step)
    {
        const auto words = juce::StringArray::fromTokens (step, " ", {});
        const auto verb = words[0], name = nameOf (words[1]);
        const auto* group = findGroup (kept.getGroups(), name);
        const auto change = [&] (GroupChange::What what, const CodeList& all = {}, const String& behind = {})
        {
            kept.add ({ .what = what, .group = group->id, .name = name, .codes = all, .behind = behind });
        };
        if (verb == "make")             kept.add ({ .what = GroupChange::made, .group = kept.newId(), .name = name });
        else if (verb == "rename")      kept.add ({ .what = GroupChange::renamed, .group = group->id, .name = words[2] });
        else if (verb == "delete")      change (GroupChange::deleted);
        else if (verb == "add")         change (GroupChange::added, codes (words[2]));
        else if (verb == "remove")      change (GroupChange::removed, codes (words[2]));
        else if (verb == "top")         change (GroupChange::moved, codes (words[2]));
        else if (verb == "behind")      change (GroupChange::moved, codes (words[2]), codes (words[3]).front());
        else if (verb == "after")       change (GroupChange::ordered, {}, String (findGroup (kept.getGroups(), nameOf (words[2]))->id));
        else if (verb == "elsewhere")   setService (step.fromFirstOccurrenceOf (" ", false, false).replace ("-=", defaultGroupName() + "="));
        else if (verb == "list")        kept.takeList (service);
        else if (verb == "answer")      answer();
        else if (verb == "unanswered")  { carryOut(); kept.letAllWait(); }
        else if (verb == "away")        kept.letAllWait();
        else if (verb == "refused")     kept.refuseNext();
        else if (verb == "restart")     kept = KeptGroups (juce::JSON::parse (juce::JSON::toString (kept.toVar())));
        else                            FAIL() << step;
    }
};

struct Case
{
    const char *name, *steps, *shown;
    const char* service = nullptr;                                      // after all has gone out; null: as shown
};

const Case cases[] {
    { "the service's order, the default group first", "elsewhere A=12 -=3; list", "-=3 A=12", "A=12 -=3" },
    { "a late list takes nothing back", "add - 1; make A; add A 2; elsewhere -=3 B=4; list", "-=13 B=4 A=2" },
    { "changes are differences", "elsewhere -=1234; list; top - 3; remove - 2; elsewhere -=91234; list", "-=3914" },
    { "a moved one whose neighbour went", "elsewhere -=1234; list; behind - 1 3; elsewhere -=124; list", "-=124" },
    { "removed here and there", "elsewhere -=12; list; remove - 1; elsewhere -=2; list", "-=2" },
    { "moved here, removed there", "elsewhere -=123; list; top - 3; elsewhere -=12; list", "-=12" },

    { "killed before it was sent", "list; make A; add A 12; restart; list", "-= A=12" },
    { "killed before the answer to a new group", "list; make A; add A 12; unanswered; restart; list", "-= A=12" },
    { "killed before the answer to its stocks", "list; make A; add A 12; answer; list; unanswered; restart; list", "-= A=12" },
    { "killed before the answer to a deletion", "elsewhere -= A=1; list; delete A; unanswered; restart; list", "-=" },
    { "killed before the answer to a removal", "elsewhere -=12; list; remove - 1; unanswered; restart; list", "-=2" },

    { "made, deleted, made again", "list; make A; add A 1; delete A; make A; add A 2", "-= A=2" },
    { "the same with the first one unanswered", "list; make A; unanswered; delete A; make A; add A 2; restart; list", "-= A=2" },
    { "renamed, and its name given to another", "elsewhere -= A=1; list; rename A B; make A; add A 2", "-= B=1 A=2" },
    { "renamed and renamed back", "elsewhere -= A=1 B=2; list; rename A C; rename B A; rename C B; restart; list", "-= B=1 A=2" },
    { "made here and there", "list; make A; add A 1; elsewhere -= A=2; list", "-= A=12" },

    { "one of several deleted", "elsewhere -= A=1 B=2; list; delete A", "-= B=2" },
    { "deleted there with stocks that wait", "elsewhere -= A=12; list; add A 3; elsewhere -=; list", "-= A=3" },
    { "deleted there, only moved here", "elsewhere -= A=12; list; top A 2; elsewhere -=; list", "-=" },
    { "deleted there and here", "elsewhere -= A=12; list; add A 3; delete A; elsewhere -=; list", "-=" },
    { "deleted here without what came there", "elsewhere -= A=1; list; delete A; elsewhere -= A=12; list", "-= A=12" },
    { "deleted here after a removal", "elsewhere -= A=12; list; remove A 1; delete A; list", "-=" },

    { "the order of groups", "elsewhere -= A= B= C=; list; after C -; elsewhere -= A= D= B= C=; list", "-= C= A= D= B=" },
    { "the order of a new group", "elsewhere -= A= B=; list; make C; after C -; restart; list", "-= C= A= B=" },

    { "refused at once", "elsewhere -=1; list; add - 2; refused", "-=1" },
    { "refused after it had waited", "elsewhere -=1; list; add - 2; away; refused; list", "-=21", "-=1" },
    { "the same, after a restart", "elsewhere -=1; list; add - 2; away; refused; restart; list", "-=21" },
    { "refused, then taken away", "elsewhere -=1; list; add - 2; away; refused; remove - 2; answer", "-=1" },
    { "taken away, then refused", "elsewhere -=1; list; add - 2; remove - 2; away; refused; answer", "-=1" },
    { "refused in a group that goes", "elsewhere -= A=1; list; add A 2; away; refused; delete A; answer; list", "-=" },
    { "a refused group without stocks", "list; make A; refused", "-=" },
    { "a refused group with stocks", "list; make A; add A 1; refused; list", "-= A=1", "-=" },
    { "the same, changed again", "list; make A; add A 1; refused; add A 2", "-= A=21" },
    { "the same, deleted", "list; make A; add A 1; refused; delete A; refused", "-=" },
};

}

TEST (KeptGroups, loseNothingDoubleNothingAndResurrectNothing)
{
    for (const auto& [name, steps, shown, service] : cases)
    {
        SCOPED_TRACE (name);
        const auto full = [] (const char* text) { return String (text).replace ("-=", defaultGroupName() + "="); };
        Computer computer;
        for (const auto& step : juce::StringArray::fromTokens (steps, ";", {}))
            computer.run (step.trim());
        EXPECT_EQ (Computer::text (computer.kept.getGroups()), full (shown));
        computer.synchronise();
        EXPECT_EQ (Computer::text (computer.kept.getGroups()), full (shown)) << "after all has gone out";
        EXPECT_EQ (Computer::text (computer.service), full (service != nullptr ? service : shown)) << "the service";
    }
}
