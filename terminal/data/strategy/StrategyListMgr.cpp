/*
 * Keeps the selection strategies in a deque, which is changed at once, and tells the service
 * afterwards when send is true. A change goes to sendChange with a request, a handler for the
 * answer and an undo step that puts the old state back. An added strategy has an empty id until
 * takeSaved fills it in from the answer, so until then it is recognised by its name. What is known
 * about trading is not part of the service's list: followTrades copies it from
 * TradeStrategyListMgr, which calls back here when its trades change.
 */
#include "data/strategy/StrategyListMgr.h"

#include <algorithm>

#include "data/strategy/TradeStrategyListMgr.h"
#include "mdlink/strategy.h"

namespace {

// Lookups return this by reference when nothing matches, so it lives as long as the program does.
const XgStrategyRecord noStrategy;

// The reference points into the records themselves and holds only until a strategy is erased or
// the list is taken anew.
template <class Records, class Test>
const XgStrategyRecord& firstStrategy (const Records& records, Test test)
{
    const auto found = std::find_if (records.begin(), records.end(), test);
    return found != records.end() ? *found : noStrategy;
}

}

StrategyListMgr::StrategyListMgr() : StrategyList ("strategy") {}

// Erasing or adding makes the iterator invalid, which is why the undo steps keep an id or a name
// and search again.
std::deque<XgStrategyRecord>::iterator StrategyListMgr::find (const juce::String& id)
{
    return std::find_if (strategies.begin(), strategies.end(), [&] (auto& s) { return s.id == id; });
}

const XgStrategyRecord& StrategyListMgr::getStrategyById (const juce::String& id) const
{
    return firstStrategy (strategies, [&] (auto& s) { return s.id == id; });
}

const XgStrategyRecord& StrategyListMgr::findUnsavedByName (const juce::String& name) const
{
    // The empty id is part of the test, so a strategy that the service already knows is not found
    // by its name here.
    return firstStrategy (strategies, [&] (auto& s) { return s.name == name && s.id.isEmpty(); });
}

void StrategyListMgr::getStrategyIdNames (std::vector<IdName>& all) const
{
    all.clear();

    // Unsaved strategies are included too, with an empty first half.
    for (auto& strategy : strategies)
        all.emplace_back (strategy.id, strategy.name);
}

bool StrategyListMgr::nameExists (const juce::String& name) const
{
    // Unsaved strategies count as well, so a name is already taken while the answer to its first
    // save is awaited.
    return std::any_of (strategies.begin(), strategies.end(), [&] (auto& s) { return s.name == name; });
}

bool StrategyListMgr::isStrategyRunning (const XgStrategyRecord& strategy) const
{
    // Trades refer to a strategy by its id, so one without an id has nothing to be looked up by.
    return strategy.id.isNotEmpty() && TradeStrategyListMgr::getInstance()->isTradeRunning (strategy.id);
}

int StrategyListMgr::validateName (const juce::String& name) const                  { return checkName (name, nameExists (name)); }
int StrategyListMgr::validateStrategy (const XgStrategyRecord& strategy) const      { return validateName (strategy.name); }

//==============================================================================
int StrategyListMgr::addStrategy (const XgStrategyRecord& strategy, bool send)
{
    // Relies on a passed check being 0. The name is checked before the limit, so a caller who
    // breaks both rules hears about the name.
    if (const int fault = validateStrategy (strategy))
        return fault;

    if (strategies.size() >= maxStrategies)
        return limitReached;

    strategies.push_back (strategy);

    if (send)
        sendSave (strategyAdded, strategy, [this, name = strategy.name]
        {
            // Searched again by name, for the deque may have changed since the request. If the
            // list was taken anew or the strategy has got its id meanwhile, nothing is found and
            // nothing is erased.
            const auto added = std::find_if (strategies.begin(), strategies.end(), [&] (auto& s) { return s.name == name && s.id.isEmpty(); });

            if (added != strategies.end())
                strategies.erase (added);
        });

    return done;
}

void StrategyListMgr::updateStrategy (const XgStrategyRecord& strategy, bool send)
{
    const auto stored = find (strategy.id);

    if (stored == strategies.end())
        return;

    // The whole record is replaced, tradeId and running included, and the old one is kept for the
    // undo.
    const auto before = std::exchange (*stored, strategy);

    if (send)
        sendSave (strategyChanged, strategy, [this, before]
        {
            if (const auto now = find (before.id); now != strategies.end())
                *now = before;

            // The restored record carries the tradeId and running of the moment of the change, and
            // the trade may have been started or stopped since.
            followTrades();
        });
}

// The service knows the strategy by its name, so a change goes the same way as a new one.
void StrategyListMgr::sendSave (eType_Operator operation, const XgStrategyRecord& strategy, std::function<void()> undo)
{
    // The request holds its own copy of the strategy, so it does not depend on the caller's
    // record.
    sendChange ({ operation, [strategy] (const StrategyUser& user, const std::string& mac, const mdlink::ServiceCallback& reply)
    {
        strategy_mgr::saveStrategy (user.id, user.name, user.token, strategy.name.toStdString(), unsigned (strategy.kind),
                                    strategy.tiaoJianTree.toStdString(), strategy.huiCeTree.toStdString(),
                                    strategy.tiaoJianSelectTree.toStdString(), strategy.standardLine.toStdString(), mac, reply);
    }, [this] (const juce::var& data) { return takeSaved (data); }, std::move (undo), {} });
}

// Serves added and changed strategies alike. Say the answer has id 7 and name A: an unsaved A
// becomes number 7; with no unsaved A, a stored 7 means that this was a change or that the list
// came first; with neither, the list is needed.
StrategyList::Accepted StrategyListMgr::takeSaved (const juce::var& data)
{
    const auto id = data["id"].toString(), name = data["name"].toString();

    if (id.isEmpty() || name.isEmpty())
        return Accepted::listNeeded;

    const auto unsaved = std::find_if (strategies.begin(), strategies.end(), [&] (auto& s) { return s.name == name && s.id.isEmpty(); });

    if (unsaved == strategies.end())
        return find (id) != strategies.end() ? Accepted::known : Accepted::listNeeded;

    // The trees and the standard line stay as they were added; only these fields are taken from
    // the answer.
    unsaved->id = id;
    unsaved->createTime = data["createTime"];
    unsaved->shenHeStatus = data["shenHeStatus"];
    unsaved->reportId = data["reportId"].toString();
    unsaved->userId = data["userId"].toString();
    return Accepted::known;
}

void StrategyListMgr::removeStrategy (const juce::String& id, bool send)
{
    const auto stored = find (id);

    // The running flag is a copy made by followTrades, so the trades themselves are asked too;
    // either one is enough to keep the strategy.
    if (stored == strategies.end() || stored->running || isStrategyRunning (*stored))
        return;

    // Copied before the erase, which destroys the stored record that the undo has to bring back.
    const auto removed = *stored;
    strategies.erase (stored);

    if (send)
        sendChange ({ strategyDeleted, [id] (const StrategyUser& user, const std::string& mac, const mdlink::ServiceCallback& reply)
        {
            strategy_mgr::delStrategy (user.id, user.name, user.token, id.toStdString(), mac, reply);
        }, [] (auto&) { return Accepted::known; }, [this, removed]
        {
            // A list that came in the meantime may hold the strategy already, and it must not
            // appear twice.
            if (find (removed.id) == strategies.end())
                strategies.push_back (removed);

            followTrades();
        }, {} });
}

void StrategyListMgr::removeStrategies (const std::vector<juce::String>& ids)
{
    // One request for each strategy, so one that fails is put back without touching the others.
    for (auto& id : ids)
        removeStrategy (id, true);
}

//==============================================================================
void StrategyListMgr::askForList (const StrategyUser& user, const mdlink::ServiceCallback& reply)
{
    strategy_mgr::getStrategyList (user.id, user.name, user.token, reply);
}

void StrategyListMgr::takeList (const juce::Array<juce::var>& list)
{
    // Unsaved strategies go as well, and references handed out earlier are no longer valid.
    strategies.clear();

    for (auto& entry : list)
    {
        XgStrategyRecord strategy;
        strategy.id = entry["id"].toString();
        strategy.name = entry["name"].toString();
        strategy.createTime = entry["createTime"];
        strategy.updateTime = entry["updateTime"];
        strategy.userId = entry["userId"].toString();
        strategy.shenHeStatus = entry["shenHeStatus"];
        // When the service leaves this out, the record's own default stays instead of an empty
        // text.
        strategy.standardLine = entry.getProperty ("standardLine", strategy.standardLine).toString();
        strategy.tiaoJianTree = entry["tiaoJianTree"].toString();
        strategy.huiCeTree = entry["huiCeTree"].toString();
        strategy.tiaoJianSelectTree = entry["tiaoJianSelectTree"].toString();
        strategy.reportId = entry["reportId"].toString();
        strategies.push_back (std::move (strategy));
    }

    // The new records know nothing of trades yet, so tradeId and running have to be filled in
    // again.
    followTrades();
}

void StrategyListMgr::followTrades()
{
    for (auto& strategy : strategies)
    {
        // With no trade for the strategy this is the empty record, which clears the id of a trade
        // that has been deleted.
        const auto& trade = TradeStrategyListMgr::getInstance()->findStrategy (strategy.id);
        strategy.tradeId = trade.id;
        strategy.running = trade.isRunning();
    }
}

juce::String StrategyListMgr::failureText (eType_Operator operation) const
{
    return operation == strategyDeleted ? L"策略删除失败，请稍后重试！" : L"策略保存失败，请稍后重试！";
}
