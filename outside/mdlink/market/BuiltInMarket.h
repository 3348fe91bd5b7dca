#pragma once

// The layer itself: its start and end, the clock, the market of the day, the queue of answers and all live streams.
// One for the process; it is never destroyed, only stopped.

#include <future>
#include <list>
#include <set>
#include <string>

#include "mdlink/market.h"
#include "mdlink/market/Clock.h"
#include "mdlink/market/Deliveries.h"
#include "mdlink/market/Live.h"

namespace mdlink::market {

class Subscription                                    // one subscribe of one stream
{
public:
    virtual ~Subscription () = default;
    virtual void advance (const Moment&) = 0;         // pushes what is new
    virtual std::type_index kind () const = 0;
    virtual void push (const void* record, getter_indicator) = 0;   // record of its kind

    std::string id, code;
    Alive alive = std::make_shared<std::atomic<bool>> (true);
};

class BuiltInMarket
{
public:
    static BuiltInMarket& get ();                     // started by the first who asks, unless it was ended
    static BuiltInMarket& unstarted ();               // as it is

    void setOptions (const Options&);
    const Options& options () const                   { return chosen; }
    void start ();                                    // after an end too
    void end ();
    bool running () const                             { return state == State::running; }

    Moment moment ();                                 // now. After the end: a market that knows nothing
    std::shared_ptr<const World> worldAsOf (int day); // made for this call: takes a moment
    std::int64_t now () const                         { return clock.now(); }
    int starts () const                               { return startCount; }
    void setClock (std::int64_t);
    void runClock ();

    // An answer to a request: made on the thread of the queue.
    template <class R> void answer (Delivery info, typename WaitingFor<R>::Callback callback,
                                    std::function<typename WaitingFor<R>::Answer()> make)
    {
        if (callback == nullptr)
            return;
        auto item = std::make_shared<WaitingFor<R>> (std::move (callback), std::move (make));
        item->info = std::move (info);
        deliveries.add (std::move (item));
    }

    std::string add (std::shared_ptr<Subscription>);
    void remove (const std::string& id);
    std::vector<std::shared_ptr<Subscription>> subscriptions ();

    void refuse (const std::string& operation, const std::string& code, bool on);
    bool refused (const std::string& operation, const std::string& code);

    std::string file (const std::string& name) const; // in the folder that is kept between runs; "" = nothing is kept

    Deliveries deliveries;

private:
    enum class State { fresh, running, ended };

    BuiltInMarket () = default;
    void begin ();                                    // with the lock of starting held
    Deliveries::Time tick ();
    void advance ();
    std::shared_ptr<const World> worldOf (int day);
    void keepTime ();

    std::mutex starting, advancing, making, mutex;    // taken in this order; making: of a world
    std::atomic<State> state { State::fresh };
    Options chosen;
    Clock clock;
    std::int64_t keptTime = 0;
    std::future<void> keeping;                        // of the time: there is one from the start on
    std::shared_ptr<const Prices> prices;
    std::shared_ptr<const World> world, nothing = std::make_shared<const World>();
    Moment last;                                      // up to which the streams have been served
    std::list<std::shared_ptr<Subscription>> streams;
    std::set<std::pair<std::string, std::string>> refusals;
    std::uint64_t lastStream = 0;
    std::atomic<int> startCount { 0 };
};

}
