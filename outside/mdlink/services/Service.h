#pragma once

// The built-in service: users and what belongs to them, its test control, its work thread and the sites of the broker.
// One for the process; it begins with its first call and ends with the layer.

#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <set>
#include <thread>

#include "mdlink/market/Deliveries.h"
#include "mdlink/service.h"
#include "mdlink/services.h"
#include "mdlink/services/Documents.h"
#include "mdlink/trade_server.h"

namespace mdlink::services {

struct Answer
{
    Answer (std::string t, getter_indicator i = indicatorDone) : text (std::move (t)), indicator (i) {}
    Answer (const char* t) : text (t) {}
    Answer (const json& j) : text (j.dump (-1, ' ', false, json::error_handler_t::replace)) {}

    std::string text;
    getter_indicator indicator = indicatorDone;
};
inline const Answer failed { "", indicatorFailed };

// One user: who he is, and what he keeps here. Null without a user (a visitor).
struct User
{
    json* account = nullptr;                        // id, name, phone …
    json* data = nullptr;                           // groups, agreements, notices …

    explicit operator bool () const                 { return account != nullptr; }
    std::string id () const                         { return account == nullptr ? "" : account->at ("id").get<std::string>(); }
    std::string name () const                       { return account == nullptr ? "" : account->at ("name").get<std::string>(); }
};

class Service
{
public:
    using Arguments = std::vector<std::string>;
    using CarryOut = std::function<Answer (Service&)>;

    static Service& get ();
    void setOptions (const Options&);
    void end ();                                    // writes what has changed

    // Carries the request out at once, with the state locked. Its answer is queued once the state is on the disk. A test's
    // answer takes its place.
    void ask (const char* operation, Arguments, const Reply&, const CarryOut&);
    // The same on a work thread, without the lock: for what passes over many bars. What takes seconds has a thread of its own,
    // so that nothing else waits for it and the machine stays free for its user.
    enum Lane { quick, slow };
    void askLater (const char* operation, Arguments, const Reply&, CarryOut, Lane = quick);
    void later (Lane, std::function<void (Service&)> job);          // work without an answer, in its turn
    void afterwards (std::function<void()> job)     { following.push_back (std::move (job)); }      // from a request: once it is kept
    const std::atomic<bool>& isEnding () const      { return ending; }                     // long work looks and gives up
    // A question that is answered in place, and an order without an answer.
    void tell (const char* operation, Arguments, const std::function<void (Service&)>&);

    // With the state locked:
    json& users ();
    User user (const std::string& id);
    User userNamed (const std::string& nameOrPhone);
    User signedIn ()                                { return user (lastUser); }
    void signIn (const std::string& id)             { lastUser = id; }
    User addUser (const std::string& name, const std::string& phone, const std::string& password);
    bool fits (const User&, const std::string& password);
    void setPassword (const User&, const std::string& password);
    json& document (const std::string& name, const json& pattern,
                    const std::function<json()>& first)  { return documents.get (name, pattern, first); }
    const std::string& folder () const              { return documents.getFolder(); }
    bool keepsFiles () const                        { return documents.isWritable(); }
    void keepFile (const std::string& name, std::optional<std::string> text);      // beside the documents; none: it goes

    // Without the lock:
    void changeWhenQuiet (const std::function<void()>&);            // nobody waits for it: on a full disk nobody is refused
    void addNotice (const std::function<User()>& whose, const std::string& kind, const std::string& content);
    void after (int seconds, std::function<void()> job);            // by the market's clock, on the work thread

    std::set<std::string> reminded;                 // users who were asked for their report in this run
    std::map<std::string, std::string> downloads;   // address: file; "" = the model report

    Keeper keeper;
    std::recursive_mutex& state = keeper.state;
    std::int64_t now () const;
    const Market& market () const                   { return complete; }
    TradeBooks& books ();

    struct Site { std::string name, address; int port = 0; };
    std::vector<Site> sites ();                     // starts the trade server

    // Streams of events: "xgcl", "zp_xxzx", "zxg". A second subscription with the same user and address replaces the first.
    void subscribe (const char* stream, const std::string& user, const std::string& mac, const Reply&);
    void unsubscribe (const char* stream, const std::string& user, const std::string& mac);
    void push (const char* stream, const std::string& user, const std::string& text, getter_indicator = indicatorDone);

    // Test control
    void record (bool on);
    std::vector<Call> calls (const std::string& operation);
    Call waitForCall (const std::string& operation, std::uint64_t after, int milliseconds);
    void answerNext (const std::string& operation, const Answer&, int times);

private:
    struct Listener { std::string stream, user, mac; Reply reply; market::Alive alive; };
    struct Prepared { Answer answer; int times; };

    bool begin ();                                  // false when the layer has ended
    bool note (const char* operation, Arguments, Answer&);          // true: a test gives this answer
    void deliver (const char* operation, const Reply&, Answer);
    void work ();
    void workSlowly ();
    void startSites ();
    Answer guarded (const CarryOut&);

    Options options;
    Market complete;
    Documents documents { keeper };
    std::vector<std::function<void()>> following;
    std::string lastUser;

    std::mutex starting;
    int begunAt = 0, endedAt = 0;                   // starts of the layer: the one of this state, the last that is over
    std::unique_ptr<TradeBooks> tradeBooks;
    std::unique_ptr<TradeServer> tradeServer;
    std::vector<Site> knownSites;
    std::mutex siteLock;

    std::thread worker, slowWorker;
    std::atomic<bool> ending { false };
    std::mutex workLock;
    std::condition_variable workCame, slowWorkCame;
    std::deque<std::function<void()>> jobs, slowJobs;
    std::multimap<std::int64_t, std::function<void()>> timed;       // by market time
    bool working = false;

    std::mutex listenerLock;
    std::vector<Listener> listeners;

    std::mutex testLock;
    std::condition_variable called;
    bool recording = false;
    std::uint64_t lastCall = 0;
    std::vector<Call> recorded;
    std::map<std::string, Prepared> prepared;
};

Reply replyTo (const Event&);                       // for a listener that wants the text only
json refused (int code, const char* message);       // {"code":…,"msg":…}
inline json accepted ()                             { return { { "code", 0 }, { "msg", "" } }; }

}
