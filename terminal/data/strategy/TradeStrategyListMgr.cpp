/*
 * Holds the user's trades, each tied to a selection strategy by zxfa. Adding, changing, deleting,
 * starting and stopping a trade take effect here first, with an undo step for the request; only
 * stopAllStrategies waits for the answer. StrategyListMgr keeps copies of trade ids and running
 * states, so followTrades is called there when trades are confirmed, removed, started, stopped or
 * listed anew. A new list replaces everything, and it is also where the outcome of stopping all
 * trades is checked.
 */
#include "data/strategy/TradeStrategyListMgr.h"

#include <algorithm>

#include "data/Answer.h"
#include "data/strategy/StrategyListMgr.h"
#include "mdlink/strategy.h"
#include "sys/Log.h"

namespace {

// Stands for "no such trade". The undo of addStrategy recognises it by its empty name.
const TradeStrategyRecord noTradeStrategy;

// The reference points at the stored trade. Sorting moves records about, so it may show another
// trade afterwards.
template <class Records, class Test>
const TradeStrategyRecord& first (const Records& records, Test test)
{
    const auto found = std::find_if (records.begin(), records.end(), test);
    return found != records.end() ? *found : noTradeStrategy;
}

}

TradeStrategyListMgr::TradeStrategyListMgr() : StrategyList ("change") {}

TradeStrategyListMgr::Place TradeStrategyListMgr::find (const juce::String& id)
{
    // An empty id finds nothing, so a trade that still waits for its id cannot be changed, started
    // or deleted by mistake for another.
    return id.isEmpty() ? trades.end() : std::find_if (trades.begin(), trades.end(), [&] (auto& t) { return t.id == id; });
}

const TradeStrategyRecord& TradeStrategyListMgr::getStrategyById (const juce::String& id) const
{
    // Unlike the lookup in StrategyListMgr, an empty id does not find the first unsaved trade.
    return first (trades, [&] (auto& t) { return t.id == id && id.isNotEmpty(); });
}

const TradeStrategyRecord& TradeStrategyListMgr::findStrategy (const juce::String& planId) const
{
    // validateStrategy keeps a second trade of the same plan from being added, so the first match
    // stands for the plan.
    return first (trades, [&] (auto& t) { return t.zxfa == planId && planId.isNotEmpty(); });
}

const TradeStrategyRecord& TradeStrategyListMgr::findUnsavedByName (const juce::String& name) const
{
    return first (trades, [&] (auto& t) { return t.jymc == name && t.id.isEmpty(); });
}

std::pair<juce::String, juce::String> TradeStrategyListMgr::getStrategyPlan (const juce::String& id) const
{
    const auto& trade = getStrategyById (id);
    return { trade.zxfa, trade.planName };
}

bool TradeStrategyListMgr::nameExists (const juce::String& name) const
{
    return std::any_of (trades.begin(), trades.end(), [&] (auto& t) { return t.jymc == name; });
}

bool TradeStrategyListMgr::planInUse (const juce::String& planId) const
{
    return std::any_of (trades.begin(), trades.end(), [&] (auto& t) { return t.zxfa == planId; });
}

int TradeStrategyListMgr::countRunning() const
{
    return int (std::count_if (trades.begin(), trades.end(), [] (auto& t) { return t.isRunning(); }));
}

// The ids of plans and trades are counted apart, so one of each may be the same.
bool TradeStrategyListMgr::isTradeRunning (const juce::String& planIdOrId) const
{
    // The plan goes first: if plan 5 has a stopped trade while a trade of another plan has the id
    // 5 and runs, the answer for 5 is false.
    return planInUse (planIdOrId) ? findStrategy (planIdOrId).isRunning() : getStrategyById (planIdOrId).isRunning();
}

int TradeStrategyListMgr::validateName (const juce::String& name) const     { return checkName (name, nameExists (name)); }

int TradeStrategyListMgr::validateStrategy (const TradeStrategyRecord& trade) const
{
    const int fault = validateName (trade.jymc);
    // A plan that is already traded is reported with the same result as a taken name. A fault in
    // the name itself comes first.
    return fault != done ? fault : planInUse (trade.zxfa) ? int (nameTaken) : int (done);
}

//==============================================================================
// Adding and changing

int TradeStrategyListMgr::addStrategy (const TradeStrategyRecord& trade, bool send)
{
    if (const int fault = validateStrategy (trade))
        return fault;

    if (trades.size() >= maxStrategies)
        return limitReached;

    trade.isNew ? trades.push_front (trade) : trades.push_back (trade);

    if (send)
        sendChange ({ strategyAdded, [trade] (const StrategyUser& user, const std::string& mac, const mdlink::ServiceCallback& reply)
        {
            tradeStrategy_mgr::addStrategy (user.id, user.name, user.token, trade.jymc.toStdString(), unsigned (trade.xzlj),
                                            unsigned (trade.ywlx), trade.zxfa.toStdString(), mac, reply);
        }, [this] (const juce::var& data) { return takeAdded (data); }, [this, name = trade.jymc]
        {
            // Acts only while the trade has no id. It is taken out without a request, because it
            // is the adding that is being undone.
            if (findUnsavedByName (name).jymc.isNotEmpty())
                removeStrategyByName (name, false);
        }, {} });

    return done;
}

// Gives the unsaved trade of that name its id. If there is none, a list may have brought the trade
// already, and then its id is known; otherwise the list is needed.
StrategyList::Accepted TradeStrategyListMgr::takeAdded (const juce::var& data)
{
    const auto id = data["id"].toString(), name = data["jymc"].toString();

    if (id.isEmpty() || name.isEmpty())
        return Accepted::listNeeded;

    const auto unsaved = std::find_if (trades.begin(), trades.end(), [&] (auto& t) { return t.jymc == name && t.id.isEmpty(); });

    if (unsaved == trades.end())
        return find (id) != trades.end() ? Accepted::known : Accepted::listNeeded;

    unsaved->id = id;
    unsaved->createTime = data["createTime"];
    unsaved->userid = data["userId"].toString();
    // The id has to be in place by now, since followTrades copies it into the tradeId of the
    // strategy.
    StrategyListMgr::getInstance()->followTrades();
    return Accepted::known;
}

void TradeStrategyListMgr::updateStrategy (const TradeStrategyRecord& trade, bool send)
{
    const auto stored = find (trade.id);

    if (stored == trades.end())
        return;

    const auto before = std::exchange (*stored, trade);

    if (send)
        sendUpdate (trade, before);
}

int TradeStrategyListMgr::renameStrategy (const juce::String& id, const juce::String& name, bool send)
{
    // Only the name is checked: validateStrategy would find the trade's own plan in use and refuse
    // every rename.
    if (const int fault = validateName (name))
        return fault;

    const auto stored = find (id);

    if (stored == trades.end())
        return noSuchStrategy;

    // Changed in a copy, because updateStrategy still needs the stored record with the old name
    // for its undo.
    auto renamed = *stored;
    renamed.jymc = name;
    updateStrategy (renamed, send);
    return done;
}

void TradeStrategyListMgr::sendUpdate (const TradeStrategyRecord& now, const TradeStrategyRecord& before)
{
    sendChange ({ strategyChanged, [now] (const StrategyUser& user, const std::string& mac, const mdlink::ServiceCallback& reply)
    {
        // The running state is not sent here; sendRun has a request of its own for that.
        tradeStrategy_mgr::modifyStrategy (user.id, user.name, user.token, now.id.toStdString(), now.jymc.toStdString(),
                                           unsigned (now.xzlj), unsigned (now.ywlx), now.zxfa.toStdString(), mac, reply);
    }, [] (auto&) { return Accepted::known; }, [this, before]
    {
        const auto stored = find (before.id);

        if (stored == trades.end())
            return;

        const auto current = std::exchange (*stored, before);       // it may have been started or stopped meanwhile
        // Say a stopped trade was renamed and then started before the rename failed: it gets its
        // old name back but keeps yxzt at 1.
        stored->yxzt = current.yxzt;
        stored->runTime = current.runTime;
        stored->isNew = current.isNew;
        stored->isWaiting = current.isWaiting;
    }, {} });
}

//==============================================================================
// Deleting

void TradeStrategyListMgr::removeStrategyByName (const juce::String& name, bool send)
{
    const auto named = std::find_if (trades.begin(), trades.end(), [&] (auto& t) { return t.jymc == name; });

    if (named == trades.end())
        return;

    // With send the deletion goes by id; without it the entry just leaves the local list, which
    // also works for one that has no id yet.
    if (send)
        return removeStrategy (named->id);

    trades.erase (named);
    StrategyListMgr::getInstance()->followTrades();
}

void TradeStrategyListMgr::removeStrategies (const std::vector<juce::String>& ids)
{
    std::vector<TradeStrategyRecord> removed;

    // Each id is searched afresh, since an erase makes earlier iterators invalid. An unknown id,
    // or the second of two equal ones, finds nothing and is skipped.
    for (auto& id : ids)
        if (const auto stored = find (id); stored != trades.end())
        {
            removed.push_back (*stored);
            trades.erase (stored);
        }

    // Without this a request with no trades in it would go out.
    if (removed.empty())
        return;

    StrategyListMgr::getInstance()->followTrades();

    sendChange ({ strategyDeleted, [removed] (const StrategyUser& user, const std::string& mac, const mdlink::ServiceCallback& reply)
    {
        // Built from the copies, for the trades have left the list by the time the request is
        // made.
        std::vector<std::pair<std::string, std::string>> pairs;

        for (auto& trade : removed)
            pairs.emplace_back (trade.id.toStdString(), trade.zxfa.toStdString());

        tradeStrategy_mgr::delStrategy (user.id, user.name, user.token, pairs, mac, reply);
    }, [] (auto&) { return Accepted::known; }, [this, removed]
    {
        // A list taken in the meantime may contain the trade again, and it must not be doubled.
        for (auto& trade : removed)
            if (find (trade.id) == trades.end())
                trades.push_back (trade);

        // The trades were put back at the end, so the order has to be made anew.
        sortStrategies();
        StrategyListMgr::getInstance()->followTrades();
    }, {} });
}

//==============================================================================
// Running

void TradeStrategyListMgr::setWaiting (const juce::String& id, bool waiting)
{
    // An answer can arrive after its trade has been removed; then there is nothing to mark.
    if (const auto trade = find (id); trade != trades.end())
        trade->isWaiting = waiting;
}

void TradeStrategyListMgr::setRunning (const juce::String& id, bool running)
{
    const auto trade = find (id);

    if (trade == trades.end())
        return;

    // Also ends the waiting, so whoever wants the trade to wait must call setWaiting afterwards.
    // The iterator is not used after the sort, which may have put another trade in its place.
    trade->yxzt = running ? 1 : 0;
    trade->isWaiting = false;
    sortStrategies();
    StrategyListMgr::getInstance()->followTrades();
}

int TradeStrategyListMgr::startStrategy (const juce::String& id)
{
    // A start counts as running as soon as it is sent, so those still unanswered use up the limit
    // too. This test comes before the others and applies even to a trade that already runs.
    if (countRunning() >= maxRunning)
        return limitReached;

    const auto trade = find (id);

    if (trade == trades.end() || trade->isRunning())
        return done;

    // A trade started on purpose after all were told to stop would otherwise be reported by
    // checkStopped as one that failed to stop.
    toldToStop.erase (id);
    // Cleared before sendRun, because the sort in setRunning goes by this flag first.
    trade->isNew = false;
    sendRun (*trade, true);
    return done;
}

void TradeStrategyListMgr::stopStrategy (const juce::String& id)
{
    if (const auto trade = find (id); trade != trades.end() && trade->isRunning())
        sendRun (*trade, false);
}

// Shows the new state at once and marks the trade as waiting for the service. The undo turns the
// state round again, and setRunning ends the waiting along with it.
void TradeStrategyListMgr::sendRun (const TradeStrategyRecord& trade, bool start)
{
    // A copy is needed: trade refers to an element of the list, and the sort in setRunning may
    // move another trade into its place.
    const auto id = trade.id;
    setRunning (id, start);
    // Has to follow setRunning, which clears the flag.
    setWaiting (id, true);

    // If sendChange returns false, the waiting ends right here and does not stay set.
    if (! sendChange ({ start ? strategyStarted : strategyStopped,
                  [id, start] (const StrategyUser& user, const std::string& mac, const mdlink::ServiceCallback& reply)
    {
        tradeStrategy_mgr::oprStrategy (user.id, user.name, user.token, id.toStdString(), start ? 1 : 0, mac, reply);
    }, [this, id, start] (const juce::var& data)
    {
        if (start)
            setRunTime (id, data["runTime"]);

        setWaiting (id, false);                                 // its state may have been changed again since
        return Accepted::known;
    }, [this, id, start] { setRunning (id, ! start); }, {} }))
        setWaiting (id, false);
}

// Nothing changes here before the service has agreed.
void TradeStrategyListMgr::stopAllStrategies()
{
    // Taken down when asking, so a trade started before the answer comes is not marked as stopped
    // with the others.
    std::set<juce::String> running;

    for (auto& trade : trades)
        if (trade.isRunning())
            running.insert (trade.id);

    sendChange ({ strategyStopped, [] (const StrategyUser& user, const std::string&, const mdlink::ServiceCallback& reply)
    {
        // Wrapped only to log the answer, which is then passed on unchanged.
        tradeStrategy_mgr::stopAllStrategy (user.id, user.name, user.token, [reply] (auto& answer, auto& second, auto status)
        {
            sys::logInfo ("tradeStrategy_mgr::stopAllStrategy: " + answer);
            reply (answer, second, status);
        });
    }, [this, running] (auto&)
    {
        // Goes through the ids and not through the trades, whose order setRunning changes at each
        // step.
        for (auto& id : running)
            setRunning (id, false);

        // Kept until the list asked for by listNeeded arrives, when checkStopped compares the two.
        toldToStop = running;
        return Accepted::listNeeded;
    }, [] {}, [this] { return runningNames(); } });
}

// Without among all trades are considered. Running trades A and B give a new line, the heading and
// "A、B", ready to follow a message; none running gives an empty text, which checkStopped uses as
// its test.
juce::String TradeStrategyListMgr::runningNames (const std::set<juce::String>* among) const
{
    juce::StringArray names;

    for (auto& trade : trades)
        if (trade.isRunning() && (among == nullptr || among->count (trade.id) > 0))
            names.add (trade.jymc);

    return names.isEmpty() ? juce::String() : juce::String (L"\n仍在运行：") + names.joinIntoString (juce::String (L"、"));
}

// The service has agreed to stop them all: does its list say so too?
void TradeStrategyListMgr::checkStopped()
{
    // Emptied while being read, so one order to stop is checked against one list only. With
    // nothing told to stop, no name is found and nothing is reported.
    const auto told = std::exchange (toldToStop, {});

    if (const auto names = runningNames (&told); names.isNotEmpty())
        callOwner (life(), [this, names] { onChanged.call (strategyStopped, failed, juce::String (L"部分交易未能停止！") + names); });
}

//==============================================================================
void TradeStrategyListMgr::setRunTime (const juce::String& id, juce::int64 time)
{
    if (const auto trade = find (id); trade != trades.end())
        trade->runTime = time;
}

void TradeStrategyListMgr::sortStrategies()
{
    std::stable_sort (trades.begin(), trades.end(), [] (auto& a, auto& b)
    {
        // The values are negated to put the larger first: a running trade has -1, which sorts
        // before the 0 of a stopped one. Within the same state the later createTime comes first,
        // and full ties keep their order.
        return std::make_tuple (a.isNew, -a.yxzt, -a.createTime) < std::make_tuple (b.isNew, -b.yxzt, -b.createTime);
    });
}

void TradeStrategyListMgr::clearNewFlags()
{
    for (auto& trade : trades)
        trade.isNew = false;

    // The flag is the first sort key, so clearing it can change the places.
    sortStrategies();
}

void TradeStrategyListMgr::askForList (const StrategyUser& user, const mdlink::ServiceCallback& reply)
{
    tradeStrategy_mgr::getStrategyList (user.id, user.name, user.token, reply);
}

void TradeStrategyListMgr::takeList (const juce::Array<juce::var>& list)
{
    // Trades that were still unsaved go too. isNew and isWaiting are not read from the entries and
    // start from the record's defaults.
    trades.clear();

    for (auto& entry : list)
    {
        TradeStrategyRecord trade;
        trade.id = entry["id"].toString();
        trade.jymc = entry["jymc"].toString();
        trade.xzlj = entry["xzlj"];
        trade.ywlx = entry["ywlx"];
        trade.yxzt = entry["yxzt"];
        trade.createTime = entry["createTime"];
        trade.runTime = entry["runTime"];
        trade.userid = entry["userid"].toString();
        trade.rateRun = entry.getProperty ("rateRun", trade.rateRun).toString();
        trade.zxfa = entry["zxfa"].toString();
        trades.push_back (std::move (trade));
    }

    sortStrategies();
    // The strategies must follow the new trades, as their copies still describe the old list.
    StrategyListMgr::getInstance()->followTrades();
    // Comes after the new trades are in, since it judges by the running states that the service
    // has just given.
    checkStopped();
}

juce::String TradeStrategyListMgr::failureText (eType_Operator operation) const
{
    switch (operation)
    {
        case strategyAdded:     return L"交易添加失败，请稍后重试！";
        case strategyDeleted:   return L"交易删除失败，请稍后重试！";
        case strategyStarted:   return L"交易运行失败，请稍后重试！";
        // Differs from the others by asking the user to look at the running state, since some
        // trades may still be running.
        case strategyStopped:   return L"交易停止失败，请查看运行状态后重试！";
        default:                return L"交易修改失败，请稍后重试！";
    }
}
