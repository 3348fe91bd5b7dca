#pragma once

// The one door to the user's stock groups. Owns their store, made once a user is there; until then every call has a
// neutral answer. Message thread.

#include <memory>

#include "data/mystock/MyStockInterFaceBase.h"
#include "settings/SingleInstance.h"

class my_stock_interface_mgr final : public SingleInstance<my_stock_interface_mgr>
{
public:
    void init();                                        // makes the store when a user is there and none stands yet
    void load();                                        // the groups of the user who is signed in now

    int getMaxStockCount() const;
    int checkGroupName (const juce::String&) const;
    int createGroup (MyStockGroup& wanted, bool add, int tag);
    int deleteGroup (const juce::String& name);
    int renameGroup (const juce::String& oldName, const juce::String& newName);

    // `source` names the panel or dialog that asks. A visitor is told to sign in first (MyStockInterFaceBase::signInFirst).
    int addStock (const juce::String& source, const juce::String& code, const juce::String& groupName, int tag);
    int addStock (const juce::String& source, const std::string& code, const juce::String& groupName, int tag);
    int addStocks (const juce::String& source, const CodeList&, const juce::String& groupName, int tag);
    int addStocks (const juce::String& source, const juce::StringArray&, const juce::String& groupName, int tag);
    int removeStock (const juce::String& code, const juce::String& groupName, int tag);
    int removeStocks (const CodeList&, const juce::String& groupName, int tag);

    void moveStock (const juce::String& groupName, const juce::String& code, int mode);
    void moveStockTo (const juce::String& groupName, const juce::String& code, int place);
    void moveGroup (const juce::String& name, int mode);

    bool isMyStock (const juce::String& code) const;
    bool isInGroup (const juce::String& groupName, const juce::String& code) const;

    // References into the store, good until its next change.
    const MyStockGroups& getGroups() const;
    const MyStockGroup& getGroup (const juce::String& name) const;
    const CodeList& getStockList (const juce::String& groupName) const;
    juce::String getStockListString (const juce::String& groupName) const;       // joined by ","
    juce::String getAdjacentStock (const juce::String& groupName, const juce::String& code, int step) const;

    int addListener (MyStockInterFaceBase::Listener);   // also before a user is there
    void removeListener (int id);

private:
    friend class SingleInstance<my_stock_interface_mgr>;
    my_stock_interface_mgr() = default;

    CallbackList<int, const juce::String&, const juce::String&, int> listeners { 2 };
    std::shared_ptr<MyStockInterFaceBase> store;
};
