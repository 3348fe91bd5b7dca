#pragma once

// The signed-in user's stock groups: the only place where they change. Tells its listeners, keeps every change in the user's
// own file and brings it to the service, one after the other. Owned by my_stock_interface_mgr; message thread.

#include <functional>
#include <memory>
#include <string>

#include <juce_events/juce_events.h>

#include "data/CallbackList.h"
#include "data/mystock/KeptGroups.h"
#include "mdlink/service.h"
#include "sys/Writer.h"

class MyStockInterFaceBase : private juce::Timer
{
public:
    enum Result { done = 0, noSuchGroup = 1, groupExists = 2, signInFirst = 3, limitReached = 5, nameEmpty = 6,
                  nameHasBadCharacter = 7, nameIsDefault = 9, noStore = 10 };

    // What a listener is told. Accepted and refused answer a change; then `name` carries what the user must know.
    enum Change { groupAdded = 0, groupDeleted = 1, groupChanged = 2, codesChanged = 5, accepted = 6, refused = 7, orderChanged = 8 };

    // `tag` is the caller's own number; it comes back with the change and with the service's answer to it.
    using Listener = std::function<void (int change, const juce::String& name, const juce::String& groupName, int tag)>;

    static constexpr int maxStocks = 200, maxGroups = 20;

    MyStockInterFaceBase() = default;
    ~MyStockInterFaceBase() override;

    //==============================================================================
    void load_mystock();                                // the current user's groups: what he kept first, then the service's list

    int createGroup (MyStockGroup& wanted, bool add, int tag);
    int deleteGroup (const juce::String& name);
    int renameGroup (const juce::String& oldName, const juce::String& newName);
    int checkGroupName (const juce::String&) const;
    void moveGroup (const juce::String& name, int mode);                 // 0 top, 1 up, 2 down, 3 bottom

    int addStocks (const juce::String& source, const CodeList&, const juce::String& groupName, int tag);
    int removeStocks (const CodeList&, const juce::String& groupName, int tag);
    void moveStock (const juce::String& groupName, const juce::String& code, int mode);   // 0 top, 3 bottom, 4 up, 5 down
    void moveStockTo (const juce::String& groupName, const juce::String& code, int place);

    bool isMyStock (const juce::String& code) const;
    bool isInGroup (const juce::String& groupName, const juce::String& code) const;
    const CodeList& getStockList (const juce::String& groupName) const;
    juce::String getAdjacentStock (const juce::String& groupName, const juce::String& code, int step) const;
    const MyStockGroup& getGroup (const juce::String& name) const;       // none: an empty record
    const MyStockGroups& getGroups() const noexcept     { return kept.getGroups(); }

    int addListener (Listener listener)                 { return listeners.add (std::move (listener)); }
    void removeListener (int id)                        { listeners.remove (id); }

protected:
    // What the service is asked. Each answer comes to `reply`, or none does.
    virtual void askForList (const mdlink::Reply& reply);
    virtual bool readList (const juce::var& answer, MyStockGroups& list) const;          // false: it is none
    virtual bool isKeptHere (const GroupChange&) const  { return false; }                // the service does not know such groups
    virtual void send (const GroupChange&, const MyStockGroups& list, const mdlink::Reply& reply);      // as it will be

    struct User { juce::String name; std::string id, token; };
    User user;                                          // whose groups these are
    KeptGroups kept;

private:
    static User signedInUser();
    bool isSameUser (const User& other) const           { return other.id == user.id && other.name == user.name; }
    const MyStockGroup* find (const juce::String& name) const           { return findGroup (kept.getGroups(), name); }
    void change (const GroupChange&, Change notice, juce::String name, juce::String groupName);
    void tell (int notice, int tag, const juce::String& text);
    void readKept();
    void keep (sys::Written written = {});

    void requestAll();                                  // the service's list: other computers change it
    void subscribe();
    void unsubscribe();
    void goOn();                                        // asks or sends what comes next
    mdlink::Reply answerTo (std::function<bool (const juce::var& answer)>);
    bool takeList (const juce::var& answer);
    bool takeAnswer (const juce::var& answer);
    void accept (int id, const juce::String& version);
    void refuse (const juce::String& reason);
    void waitForService();
    void askAgainLater();
    void timerCallback() override;

    static constexpr int longestAnswer = 30'000, shortestPause = 500, longestPause = 60'000;

    std::shared_ptr<int> alive = std::make_shared<int> (0);
    CallbackList<int, const juce::String&, const juce::String&, int> listeners { 2 };
    bool mayWrite = false, hasNewList = false;
    int requests = 0, underway = 0;                     // the request whose answer is awaited; 0: none
    int goneGroup = 0;                                  // which the service did not know
    int pause = shortestPause;                          // until the service is asked again
    juce::String loggedList;
    std::string subscriptionKey;                        // empty: nothing is pushed
};

bool isValidGroupNameText (const juce::String&);        // only letters, digits, Chinese characters and # $ - @ _ — ￥

// How wide a text is in the program's font. Set once by the program; without it a Chinese character counts two letters.
void setGroupNameMeasure (std::function<float (const juce::String&)>);
