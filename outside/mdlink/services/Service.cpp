#include "mdlink/services/Service.h"

#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "mdlink/broker/Cipher.h"
#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/Configuration.h"
#include "mdlink/market/Requests.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/mdlink.h"
#include "mdlink/services/FirstState.h"

namespace mdlink::services {

using market::BuiltInMarket;

json refused (int code, const char* message)  { return { { "code", code }, { "msg", message } }; }

// Each operation has its own word for the reason.
static Answer notKept (const std::string& why)
{
    return json { { "code", 9 }, { "success", false }, { "state", false }, { "msg", why }, { "message", why }, { "data", why } };
}

Reply replyTo (const Event& event)
{
    return event == nullptr ? Reply() : [event] (In text, In, getter_indicator) { event (text); };
}

Service& Service::get ()
{
    static auto* const service = []
    {
        BuiltInMarket::unstarted();                                // its own end comes after this one
        std::atexit ([] { get().end(); });
        return new Service;
    }();
    return *service;
}

void Service::setOptions (const Options& o)  { options = o; }

bool Service::begin ()
{
    auto& layer = BuiltInMarket::get();
    std::lock_guard lock (starting);
    if (! layer.running() || endedAt == layer.starts())
        return false;
    if (begunAt == layer.starts())
        return true;
    begunAt = layer.starts();

    complete = options.market;
    if (! complete.now)   complete.now = market::now;
    if (! complete.quote) complete.quote = market::quote;
    if (! complete.bars)  complete.bars = market::dayBars;
    if (! complete.flows) complete.flows = market::dayFlows;
    if (! complete.price && ! options.market.bars)
    {
        complete.price = market::priceAt;
        complete.timeBelow = market::timeBelow;
    }
    keeper.start();
    {
        std::lock_guard guard (state);
        documents.open (layer.file ("services"));
        lastUser.clear();
        reminded.clear();
        downloads.clear();
    }
    tradeBooks = std::make_unique<TradeBooks> (options.market, keepsFiles() ? folder() : std::string(), &keeper);
    tradeBooks->onMatch ([this] (const std::string& account, const std::string& notice)
    {
        addNotice ([&] { return userNamed (account); }, "2", notice);
    });
    working = true;
    ending = false;
    worker = std::thread ([this] { work(); });
    slowWorker = std::thread ([this] { workSlowly(); });
    return true;
}

void Service::end ()
{
    std::lock_guard lock (starting);
    endedAt = BuiltInMarket::unstarted().starts();
    if (begunAt == 0)
        return;
    begunAt = 0;
    ending = true;
    {
        std::lock_guard guard (workLock);
        working = false;
        for (std::size_t i = 0; i < jobs.size() + slowJobs.size(); ++i)
            BuiltInMarket::get().deliveries.fulfilled();
        jobs.clear();
        slowJobs.clear();
        timed.clear();
    }
    workCame.notify_all();
    slowWorkCame.notify_all();
    worker.join();
    slowWorker.join();
    {
        std::lock_guard guard (siteLock);
        tradeServer = nullptr;
        knownSites.clear();
    }
    keeper.finish();
    tradeBooks = nullptr;
    {
        std::lock_guard guard (state);
        documents.close();
    }
    std::lock_guard guard (listenerLock);
    for (auto& listener : listeners)
        *listener.alive = false;
    listeners.clear();
}

void Service::work ()
{
    using namespace std::chrono_literals;
    std::unique_lock lock (workLock);
    while (working)
    {
        if (jobs.empty() && timed.empty())
            workCame.wait (lock);
        else if (jobs.empty())
            workCame.wait_for (lock, 1s);
        if (! working)
            return;
        if (! jobs.empty())
        {
            auto job = std::move (jobs.front());
            jobs.pop_front();
            lock.unlock();
            job();
            job = nullptr;                          // what it held ends here, without the lock
            lock.lock();
            continue;
        }
        if (! timed.empty() && timed.begin()->first <= now())
        {
            const auto job = std::move (timed.begin()->second);
            timed.erase (timed.begin());
            lock.unlock();
            job();
            lock.lock();
        }
    }
}

// The threads that it starts for a loop are as modest as it is.
void Service::workSlowly ()
{
    setpriority (PRIO_PROCESS, id_t (gettid()), 10);
    std::unique_lock lock (workLock);
    while (working)
    {
        if (slowJobs.empty())
        {
            slowWorkCame.wait (lock);
            continue;
        }
        auto job = std::move (slowJobs.front());
        slowJobs.pop_front();
        lock.unlock();
        job();
        job = nullptr;
        lock.lock();
    }
}

void Service::after (int seconds, std::function<void()> job)
{
    std::lock_guard lock (workLock);
    timed.emplace (now() + seconds, std::move (job));
    workCame.notify_one();
}

std::int64_t Service::now () const  { return complete.now(); }
TradeBooks& Service::books ()       { return *tradeBooks; }

//==============================================================================
void Service::deliver (const char* operation, const Reply& reply, Answer answer)
{
    market::answerText (operation, "", reply,
                        [answer = std::move (answer)] { return std::pair (answer.text, answer.indicator); });
}

// A stored document may not be readable.
Answer Service::guarded (const CarryOut& carryOut)
{
    try
    {
        return carryOut (*this);
    }
    catch (const std::exception& why)
    {
        return notKept (why.what());
    }
}

void Service::ask (const char* operation, Arguments arguments, const Reply& reply, const CarryOut& carryOut)
{
    if (! begin())
        return;
    std::lock_guard lock (state);
    auto answer = failed;
    if (! note (operation, std::move (arguments), answer))
        answer = guarded (carryOut);
    auto& deliveries = BuiltInMarket::get().deliveries;
    deliveries.expect();
    keeper.answer ([this, operation, reply, answer = std::move (answer), jobs = std::exchange (following, {}), &deliveries] (const std::string& refusal)
    {
        deliver (operation, reply, refusal.empty() ? answer : notKept (refusal));
        if (refusal.empty())
            for (const auto& job : jobs)
                job();
        deliveries.fulfilled();
    });
}

void Service::askLater (const char* operation, Arguments arguments, const Reply& reply, CarryOut carryOut, Lane lane)
{
    if (! begin())
        return;
    auto answer = failed;
    if (note (operation, std::move (arguments), answer))
        return deliver (operation, reply, std::move (answer));
    later (lane, [operation, reply, carryOut = std::move (carryOut)] (Service& s)
    {
        auto answer = s.guarded (carryOut);
        if (! s.ending)
            s.deliver (operation, reply, std::move (answer));
    });
}

void Service::later (Lane lane, std::function<void (Service&)> job)
{
    auto& deliveries = BuiltInMarket::get().deliveries;
    std::lock_guard lock (workLock);
    if (! working)
        return;
    deliveries.expect();
    (lane == slow ? slowJobs : jobs).push_back ([this, job = std::move (job), &deliveries]
    {
        job (*this);
        deliveries.fulfilled();
    });
    (lane == slow ? slowWorkCame : workCame).notify_one();
}

void Service::tell (const char* operation, Arguments arguments, const std::function<void (Service&)>& carryOut)
{
    ask (operation, std::move (arguments), nullptr, [&] (Service& service)
    {
        carryOut (service);
        return failed;
    });
}

//==============================================================================
// Where the list of users was lost, a new one must not get what belonged to somebody of the old.
json& Service::users ()
{
    return documents.get ("users", usersPattern(), [this]
    {
        auto first = firstUsers();
        std::error_code error;
        if (! folder().empty())
            for (const auto& file : std::filesystem::directory_iterator (folder() + "/user", error))
                first["nextId"] = std::max (first["nextId"].get<int>(), std::atoi (file.path().filename().c_str()) + 1);
        return first;
    });
}

User Service::user (const std::string& id)
{
    if (! id.empty())
        for (auto& account : users()["users"])
            if (account["id"] == id)
                return { &account, &documents.get ("user/" + id, userPattern(), [&] { return firstData (id, now()); }) };
    return {};
}

User Service::userNamed (const std::string& name)
{
    if (! name.empty())
        for (auto& account : users()["users"])
            if (account["name"] == name || account["phone"] == name)
                return user (account["id"]);
    return {};
}

User Service::addUser (const std::string& name, const std::string& phone, const std::string& password)
{
    auto& all = users();
    const auto id = std::to_string (all["nextId"].get<int>());
    all["nextId"] = all["nextId"].get<int>() + 1;
    all["users"].push_back ({ { "id", id }, { "name", name }, { "phone", phone }, { "nickname", name },
                              { "trades", false } });
    const auto added = user (id);
    setPassword (added, password);
    return added;
}

// Who has a trade account signs in with its password everywhere.
bool Service::fits (const User& u, const std::string& password)
{
    if (! u)
        return false;
    const auto& account = *u.account;
    if (account["trades"])
        return books().fits (u.name(), password);
    return broker::hashPassword (password, account.value ("salt", "")) == account.value ("password", "");
}

void Service::setPassword (const User& u, const std::string& password)
{
    auto& account = *u.account;
    if (account["trades"])
        return books().setPassword (u.name(), password);
    account["salt"] = broker::newSalt();
    account["password"] = broker::hashPassword (password, account["salt"]);
}

void Service::changeWhenQuiet (const std::function<void()>& change)
{
    keeper.whenQuiet ([&]
    {
        guarded ([&] (Service&)
        {
            change();
            return failed;
        });
    });
}

void Service::addNotice (const std::function<User()>& whose, const std::string& kind, const std::string& content)
{
    constexpr std::size_t most = 1000;
    changeWhenQuiet ([&]
    {
        if (const auto user = whose())
        {
            auto& notices = (*user.data)["notices"];
            notices.push_back ({ { "noticeTime", market::timeText (now()) }, { "content", content }, { "kind", kind } });
            if (notices.size() > most)
                notices.erase (notices.begin());
        }
    });
}

void Service::keepFile (const std::string& name, std::optional<std::string> text)
{
    if (keepsFiles())
        keeper.write ({ folder() + "/" + name, std::move (text) });
}

//==============================================================================
void Service::subscribe (const char* stream, const std::string& user, const std::string& mac, const Reply& reply)
{
    if (! begin())
        return;
    unsubscribe (stream, user, mac);
    std::lock_guard lock (listenerLock);
    listeners.push_back ({ stream, user, mac, reply, std::make_shared<std::atomic<bool>> (true) });
}

void Service::unsubscribe (const char* stream, const std::string& user, const std::string& mac)
{
    std::vector<Listener> gone;                                    // what their callbacks hold ends after the lock
    std::lock_guard lock (listenerLock);
    for (auto l = listeners.begin(); l != listeners.end();)
        if (l->stream == stream && l->user == user && l->mac == mac)
        {
            *l->alive = false;
            gone.push_back (std::move (*l));
            l = listeners.erase (l);
        }
        else
            ++l;
}

void Service::push (const char* stream, const std::string& user, const std::string& text, getter_indicator indicator)
{
    std::lock_guard lock (listenerLock);
    for (const auto& l : listeners)
        if (l.stream == stream && l.user == user && l.reply != nullptr)
        {
            auto item = std::make_shared<market::WaitingFor<std::string>> (
                [reply = l.reply] (const std::string& t, getter_indicator i) { reply (t, {}, i); },
                [text, indicator] { return std::pair (text, indicator); });
            item->info.operation = l.stream + (l.stream == "zxg" ? "::subscribe" : "::subSSE");
            item->alive = l.alive;
            BuiltInMarket::get().deliveries.add (std::move (item));
        }
}

//==============================================================================
// The program keeps the chosen site by address and port, so the port is the same in every run where it is free.
void Service::startSites ()
{
    std::string address;
    int port = 0;
    if (! market::configured ("servers", "tradeServer").empty())
    {
        std::tie (address, port, std::ignore) = readCfg ("servers", "tradeServer");
        knownSites = { { "交易站点", address, port } };
        return;
    }
    const auto chosen = market::configured ("trade", "port");
    const bool any = options.tradePort == -1 || chosen == "0";
    if (options.tradePort == -2)
        return;
    tradeServer = std::make_unique<TradeServer> (complete, *tradeBooks, options.tradePasswordKey, false);
    port = any ? 0 : ! chosen.empty() ? std::atoi (chosen.c_str())
         : options.tradePort > 0 ? options.tradePort : 20000 + int (getuid() % 10000);
    for (int tries = 0; tries < 100; ++tries)
    {
        const int found = tradeServer->start ("127.0.0.1", port);
        if (found != 0 && tradeServer->start ("127.0.0.2", found) == found)
        {
            knownSites = { { "演示站点一", "127.0.0.1", found }, { "演示站点二", "127.0.0.2", found } };
            return;
        }
        tradeServer->stop();
        port += ! any;
    }
    tradeServer = nullptr;
}

std::vector<Service::Site> Service::sites ()
{
    if (! begin())
        return {};
    std::lock_guard lock (siteLock);
    if (knownSites.empty())
        startSites();
    return knownSites;
}

//==============================================================================
bool Service::note (const char* operation, Arguments arguments, Answer& answer)
{
    std::lock_guard lock (testLock);
    ++lastCall;
    if (recording)
    {
        recorded.push_back ({ lastCall, operation, std::move (arguments) });
        called.notify_all();
    }
    const auto found = prepared.find (operation);
    if (found == prepared.end())
        return false;
    answer = found->second.answer;
    if (--found->second.times == 0)
        prepared.erase (found);
    return true;
}

void Service::record (bool on)
{
    std::lock_guard lock (testLock);
    recording = on;
    if (! on)
        recorded.clear();
}

std::vector<Call> Service::calls (const std::string& operation)
{
    std::lock_guard lock (testLock);
    auto found = recorded;
    if (! operation.empty())
        std::erase_if (found, [&] (const Call& c) { return c.operation != operation; });
    return found;
}

Call Service::waitForCall (const std::string& operation, std::uint64_t after, int milliseconds)
{
    std::unique_lock lock (testLock);
    Call found;
    called.wait_for (lock, std::chrono::milliseconds (milliseconds), [&]
    {
        for (const auto& call : recorded)
            if (call.number > after && call.operation == operation)
            {
                found = call;
                return true;
            }
        return false;
    });
    return found;
}

void Service::answerNext (const std::string& operation, const Answer& answer, int times)
{
    std::lock_guard lock (testLock);
    prepared.insert_or_assign (operation, Prepared { answer, times });
}

//==============================================================================
void setOptions (const Options& options)                          { Service::get().setOptions (options); }
void record (bool on)                                             { Service::get().record (on); }
std::vector<Call> calls (const std::string& operation)            { return Service::get().calls (operation); }
Call waitForCall (const std::string& operation, std::uint64_t after, int milliseconds)
{
    return Service::get().waitForCall (operation, after, milliseconds);
}

void answerNext (const std::string& operation, const std::string& text, getter_indicator indicator, int times)
{
    Service::get().answerNext (operation, { text, indicator }, times);
}

void pushEvent (const std::string& userId, const std::string& text, bool messageStream)
{
    Service::get().push (messageStream ? "zp_xxzx" : "xgcl", userId, "data:" + text);
}

void pushStocks (const std::string& userId, const std::string& text)  { Service::get().push ("zxg", userId, text); }
void breakStocks (const std::string& userId)
{
    Service::get().push ("zxg", userId, "", indicatorBroken);
}

}
