#pragma once

// The signed-in user's stock groups: the only place where they change. Tells its listeners, keeps the local copy and the
// server in step. Owned by my_stock_interface_mgr; message thread.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include <juce_events/juce_events.h>

#include "data/CallbackList.h"
#include "data/mystock/MyStockGroup.h"

class MyStockInterFaceBase : public juce::MessageListener,
                             private juce::Timer
{
public:
    enum Result { done = 0, noSuchGroup = 1, groupExists = 2, signInFirst = 3, limitReached = 5, nameEmpty = 6,
                  nameHasBadCharacter = 7, nameIsDefault = 9, noStore = 10 };

    // What a listener is told. Accepted and refused answer an upload; then `name` carries the server's text.
    enum Change { groupAdded = 0, groupDeleted = 1, groupChanged = 2, codesAdded = 3, codesRemoved = 4, codesChanged = 5,
                  accepted = 6, refused = 7, orderChanged = 8 };

    enum Flags { tellNobody = 1, tellListeners = 2, upload = 4, tellAll = tellListeners | upload };

    // `tag` is the caller's own number; it comes back with the change and with the server's answer to it.
    using Listener = std::function<void (int change, const juce::String& name, const juce::String& groupName, int tag)>;

    static constexpr int maxStocks = 200, maxGroups = 20;

    MyStockInterFaceBase();
    ~MyStockInterFaceBase() override;

    //==============================================================================
    void load_mystock();                                // the current user's groups: local copy first, then the server's
    void save_mystock();

    virtual int createGroup (MyStockGroup& wanted, bool add, int tag);
    virtual MyStockGroup& getGroup (const juce::String& name);           // none: an empty record
    virtual int deleteGroup (const juce::String& name, int flags);
    int renameGroup (const juce::String& oldName, const juce::String& newName);
    int updateGroup (const MyStockGroup&, int flags);
    int checkGroupName (const juce::String&) const;
    void moveGroup (const juce::String& name, int mode);                 // 0 top, 1 up, 2 down, 3 bottom

    virtual int addStocks (const juce::String& source, const CodeList&, const juce::String& groupName, int tag);
    virtual int removeStocks (const CodeList&, const juce::String& groupName, int tag);
    int setGroupStocks (const juce::String& groupName, const CodeList&, int flags);
    void moveStock (const juce::String& groupName, const juce::String& code, int mode);   // 0 top, 3 bottom, 4 up, 5 down

    bool isMyStock (const juce::String& code) const;
    bool isInGroup (const juce::String& groupName, const juce::String& code) const;
    const CodeList& getStockList (const juce::String& groupName) const;
    juce::String getAdjacentStock (const juce::String& groupName, const juce::String& code, int step) const;
    const std::vector<MyStockGroup>& getGroups() const noexcept          { return groups; }
    virtual const std::vector<MyStockGroup>& getFirstGroups();

    int addListener (Listener listener)                 { return listeners.add (std::move (listener)); }
    void removeListener (int id)                        { listeners.remove (id); }

    //==============================================================================
    virtual void requestAll();
    void subscribe();
    virtual void unsubscribe();

protected:
    struct CommandMessage : juce::Message               // what came from the server, on its way into the store
    {
        enum Command { allGroups = 100, groupUploaded = 101, pushed = 102 };
        CommandMessage (int c, std::string t) : command (c), text (std::move (t)) {}
        int command;
        std::string text;
    };

    struct User { juce::String name; std::string id, token; };
    static User signedInUser();

    void handleMessage (const juce::Message&) override;
    virtual bool notifyListeners (int change, const juce::String& name, const MyStockGroup&, int flags, int tag);
    virtual void releaseModify (int change, const juce::String& name, const MyStockGroup&, int tag);

    MyStockGroup* find (const juce::String& name);
    const MyStockGroup* find (const juce::String& name) const;
    int insertOnTop (const CodeList&, MyStockGroup*) const;
    void acceptAllReply (const std::string& text, unsigned sentBefore);     // the answer to requestAll
    void reportUpload (int code, int tag, const juce::String& text);
    bool isSameUser (const User& asked) const           { return asked.id == user.id && asked.name == user.name; }

    std::shared_ptr<int> alive = std::make_shared<int> (0);
    std::vector<MyStockGroup> groups;
    juce::String loggedGroups;
    User user;                                          // whose groups these are
    juce::String channelId;
    bool serverUnreadable = false;                      // the last list was no list: nothing is sent until one is
    unsigned sentChanges = 0;                           // a list asked for before the latest of them lacks it

private:
    struct Waiting { int change; juce::String name; MyStockGroup group; int tag; };

    void mergeAll (const juce::var& reply);
    void takeUploadedGroup (const juce::var& reply);
    void takePush (const juce::var& notice);
    void sendGroup (int change, const juce::String& name, const MyStockGroup&, int tag);
    void sendCodes (const MyStockGroup&, int tag);
    void sendOrder();
    void refuseWaiting (const juce::String& groupName, const juce::String& text);    // no name: of all groups
    void refuseReplaced();                              // the server's list comes, without the changes that wait
    void askAgainLater();                               // for the list; with it comes the subscription
    void timerCallback() override;

    CallbackList<int, const juce::String&, const juce::String&, int> listeners { 2 };
    std::vector<MyStockGroup> firstGroups;
    std::vector<Waiting> waiting;                       // changes of groups whose id the server has not told yet
    bool orderWaits = false, defaultGroupSent = false;
    std::string subscriptionKey;                        // empty: nothing is pushed
    int pause = shortestPause;                          // until the service is asked again
    static constexpr int shortestPause = 500, longestPause = 60'000;
};

bool isValidGroupNameText (const juce::String&);        // only letters, digits, Chinese characters and # $ - @ _ — ￥

// How wide a text is in the program's font. Set once by the program; without it a Chinese character counts two letters.
void setGroupNameMeasure (std::function<float (const juce::String&)>);
