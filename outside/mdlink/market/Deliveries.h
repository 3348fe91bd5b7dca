#pragma once

// The one queue through which every callback of the layer goes, on one thread of the layer. Tests can hold answers there.

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <thread>
#include <typeindex>
#include <utility>

#include "mdlink/market.h"

namespace mdlink::market {

// False once its owner has unsubscribed: what still waits for it is not called.
using Alive = std::shared_ptr<std::atomic<bool>>;

class Waiting                                       // one callback with its answer
{
public:
    virtual ~Waiting () = default;
    virtual void call () = 0;
    virtual void fail () = 0;
    virtual bool answer (std::type_index, const void* record, getter_indicator) = 0;   // false: not of this type

    Delivery info;
    Alive alive;                                    // null: always
};

template <class R> class WaitingFor final : public Waiting
{
public:
    using Callback = std::function<void (const R&, getter_indicator)>;
    using Answer = std::pair<R, getter_indicator>;

    WaitingFor (Callback c, std::function<Answer()> m) : callback (std::move (c)), make (std::move (m)) {}

    void call () override
    {
        const auto [record, indicator] = make();
        callback (record, indicator);
    }
    void fail () override                           { callback (R {}, indicatorFailed); }
    bool answer (std::type_index type, const void* record, getter_indicator indicator) override
    {
        if (type != typeid (R))
            return false;
        callback (*static_cast<const R*> (record), indicator);
        return true;
    }

private:
    Callback callback;
    std::function<Answer()> make;                   // on the queue's thread, or again for a test that repeats an answer
};

class Deliveries
{
public:
    using Item = std::shared_ptr<Waiting>;
    using Time = std::chrono::steady_clock::time_point;

    // tick: called on the thread of the queue; gives the moment of its next call
    void start (std::function<Time()> tick);
    void stop ();                                   // waits for the callback under way, drops all others
    bool isOwnThread () const                       { return std::this_thread::get_id() == own.load(); }

    void add (Item);
    void wake ();                                   // the next tick is due earlier than it said
    void run (std::function<void()> job);           // work that a test waits for with settle, on the queue's thread

    // Work on another thread that ends with an answer: settle waits for both.
    void expect ();
    void fulfilled ();                              // after the answer has been added

    // What "system/mdlink.ini" asks for: operations whose answers come late, or fail.
    void setFaults (std::map<std::string, std::chrono::milliseconds> late, std::set<std::string> failed);

    void hold (bool on);
    std::vector<Delivery> held ();
    void letGo (std::uint64_t id, bool keep, std::function<void (Waiting&)> how);
    void settle ();

private:
    void loop (int start);
    void queue (std::function<void()>);
    void queue (Item, void (*how) (Waiting&));

    std::mutex mutex;
    std::condition_variable changed, settled;
    std::thread thread;
    std::atomic<std::thread::id> own {};
    std::function<Time()> tick;
    std::deque<std::function<void()>> steps;
    std::deque<Item> waiting;                       // held back by a test
    std::multimap<Time, Item> later;
    std::map<std::string, std::chrono::milliseconds> late;
    std::set<std::string> failed;
    std::uint64_t lastId = 0, queued = 0, handled = 0, lastOfWork = 0;
    int expected = 0;
    int starts = 0;
    bool running = false, holding = false, woken = false;
};

}
