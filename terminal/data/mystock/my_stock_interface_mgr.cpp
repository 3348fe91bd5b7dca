/*
 * Passes calls on to a store that exists only once a user is there, and answers for it until then:
 * noStore for changes that return a result, false or something empty for questions, nothing for
 * moves. Creating a group and adding or removing stocks are also refused to visitors here, before
 * the store sees them. Notices take the opposite way: the store calls the one listener that init()
 * gave it, and that calls all listeners registered here. load() has to run after each change of
 * user, since the store is not replaced but reads the other user's groups itself.
 */
#include "data/mystock/my_stock_interface_mgr.h"

#include "data/account/CUserMgr.h"
#include "data/mystock/MyStockInterfaceFactory.h"

using Store = MyStockInterFaceBase;

// May be called repeatedly: it does nothing while nobody is there or once a store stands, so the
// forwarding listener is added once and no notice arrives twice.
void my_stock_interface_mgr::init()
{
    if (store != nullptr || CUserMgr::getInstance()->getCurrentUser() == nullptr)
        return;
    store = MyStockInterfaceFactory::create();
    // Listeners register with this class and not with the store, so those that came before the
    // first user hear of everything too.
    store->addListener ([this] (int change, const juce::String& name, const juce::String& groupName, int tag)
    {
        listeners.call (change, name, groupName, tag);
    });
}

// Tries init() first, so that the first load after signing in also makes the store. With nobody
// there and no store yet it does nothing.
void my_stock_interface_mgr::load()
{
    init();
    if (store != nullptr)
        store->load_mystock();
}

//==============================================================================
int my_stock_interface_mgr::getMaxStockCount() const    { return Store::maxStocks; }

int my_stock_interface_mgr::checkGroupName (const juce::String& name) const
{
    // Without a store every name gets noStore, whatever it looks like; callers have to tell that
    // from a verdict on the name.
    return store ? store->checkGroupName (name) : Store::noStore;
}

int my_stock_interface_mgr::createGroup (MyStockGroup& wanted, bool add, int tag)
{
    // The order matters: the missing store is reported before the visitor, so a visitor without a
    // store gets noStore and not signInFirst.
    if (store == nullptr)
        return Store::noStore;
    return CUserMgr::getInstance()->isVisitor() ? int (Store::signInFirst) : store->createGroup (wanted, add, tag);
}

int my_stock_interface_mgr::deleteGroup (const juce::String& name)
{
    return store ? store->deleteGroup (name) : Store::noStore;
}

int my_stock_interface_mgr::renameGroup (const juce::String& oldName, const juce::String& newName)
{
    return store ? store->renameGroup (oldName, newName) : Store::noStore;
}

//==============================================================================
int my_stock_interface_mgr::addStock (const juce::String& source, const juce::String& code, const juce::String& groupName, int tag)
{
    // The forms for one stock and for a StringArray all end in the addStocks that takes a
    // CodeList, so the checks for store and visitor stand in one place.
    return addStocks (source, CodeList { code }, groupName, tag);
}

int my_stock_interface_mgr::addStock (const juce::String& source, const std::string& code, const juce::String& groupName, int tag)
{
    return addStocks (source, CodeList { juce::String (code) }, groupName, tag);
}

int my_stock_interface_mgr::addStocks (const juce::String& source, const juce::StringArray& codes, const juce::String& groupName, int tag)
{
    return addStocks (source, CodeList (codes.begin(), codes.end()), groupName, tag);
}

int my_stock_interface_mgr::addStocks (const juce::String& source, const CodeList& codes, const juce::String& groupName, int tag)
{
    if (store == nullptr)
        return Store::noStore;
    return CUserMgr::getInstance()->isVisitor() ? int (Store::signInFirst) : store->addStocks (source, codes, groupName, tag);
}

int my_stock_interface_mgr::removeStock (const juce::String& code, const juce::String& groupName, int tag)
{
    // The braces make a list of one code; the checks are in removeStocks.
    return removeStocks ({ code }, groupName, tag);
}

int my_stock_interface_mgr::removeStocks (const CodeList& codes, const juce::String& groupName, int tag)
{
    if (store == nullptr)
        return Store::noStore;
    return CUserMgr::getInstance()->isVisitor() ? int (Store::signInFirst) : store->removeStocks (codes, groupName, tag);
}

void my_stock_interface_mgr::moveStock (const juce::String& groupName, const juce::String& code, int mode)
{
    // Moves have no result, so a caller does not learn that nothing was moved for lack of a store.
    if (store != nullptr)
        store->moveStock (groupName, code, mode);
}

void my_stock_interface_mgr::moveStockTo (const juce::String& groupName, const juce::String& code, int place)
{
    if (store != nullptr)
        store->moveStockTo (groupName, code, place);
}

void my_stock_interface_mgr::moveGroup (const juce::String& name, int mode)
{
    if (store != nullptr)
        store->moveGroup (name, mode);
}

//==============================================================================
bool my_stock_interface_mgr::isMyStock (const juce::String& code) const
{
    return store != nullptr && store->isMyStock (code);
}

bool my_stock_interface_mgr::isInGroup (const juce::String& groupName, const juce::String& code) const
{
    return store != nullptr && store->isInGroup (groupName, code);
}

const MyStockGroups& my_stock_interface_mgr::getGroups() const
{
    // The result is a reference, so the empty answer has to outlive the call; a local one would be
    // gone on return. The same holds for getGroup and getStockList.
    static const MyStockGroups none;
    return store ? store->getGroups() : none;
}

const MyStockGroup& my_stock_interface_mgr::getGroup (const juce::String& name) const
{
    static const MyStockGroup none;
    return store ? store->getGroup (name) : none;
}

const CodeList& my_stock_interface_mgr::getStockList (const juce::String& groupName) const
{
    static const CodeList none;
    return store ? store->getStockList (groupName) : none;
}

juce::String my_stock_interface_mgr::getStockListString (const juce::String& groupName) const
{
    // Without a store, or for an empty group, this joins an empty list.
    return joined (getStockList (groupName));
}

juce::String my_stock_interface_mgr::getAdjacentStock (const juce::String& groupName, const juce::String& code, int step) const
{
    return store ? store->getAdjacentStock (groupName, code, step) : juce::String();
}

int my_stock_interface_mgr::addListener (Store::Listener listener)
{
    // The id belongs to this class's own list and stays valid when the store is made later.
    return listeners.add (std::move (listener));
}

void my_stock_interface_mgr::removeListener (int id)
{
    listeners.remove (id);
}
