#include "mdlink/market/BuiltInMarket.h"

#include <malloc.h>

#include <charconv>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "mdlink/market/Configuration.h"
#include "mdlink/market/Feeds.h"
#include "mdlink/market/TradingDays.h"
#include "sys/Clock.h"
#include "sys/Files.h"

namespace mdlink::market {

namespace {

constexpr auto timeFile = "clock";

// What a program started by a test finds beside it counts more than what the program says itself.
void readOptions (Options& options)
{
    const auto number = [] (const char* key, auto& value)
    {
        const auto text = configured ("market", key);
        std::from_chars (text.data(), text.data() + text.size(), value);
    };
    number ("stocks", options.stocks);
    number ("seed", options.seed);
    options.stocks = std::clamp (options.stocks, 200, 5000);
    if (! options.folder.empty() && std::filesystem::path (options.folder).is_relative())
        options.folder = sys::programFile (options.folder).string();       // a file dialog changes the working folder
}

}

BuiltInMarket& BuiltInMarket::unstarted ()
{
    static auto* const market = []
    {
        std::atexit ([] { unstarted().end(); });       // nothing is called while the process takes itself apart
        return new BuiltInMarket;
    }();
    return *market;
}

BuiltInMarket& BuiltInMarket::get ()
{
    auto& market = unstarted();
    if (market.state == State::fresh)
    {
        std::lock_guard lock (market.starting);
        if (market.state == State::fresh)
            market.begin();
    }
    return market;
}

void BuiltInMarket::setOptions (const Options& options)  { chosen = options; }

void BuiltInMarket::start ()
{
    std::lock_guard lock (starting);
    if (state != State::running)
        begin();
}

void BuiltInMarket::begin ()
{
    mallopt (M_ARENA_MAX, 2);                         // every loop on several threads would leave freed memory in arenas of its own
    readOptions (chosen);
    if (auto time = configured ("market", "clock"); timeFrom (time) != 0)
        time.ends_with ("stopped") ? clock.stopAt (timeFrom (time)) : clock.startAt (timeFrom (time));
    else if (! clock.stopped())                       // a test may have set it before the start
    {
        const auto kept = sys::readFile (file (timeFile));
        clock.startAt (Clock::chooseStart (std::time (nullptr), kept ? std::atoll (kept->c_str()) : 0));
    }
    {
        std::lock_guard lock (making);
        world = nullptr;
    }
    ++startCount;
    state = State::running;
    last = { nullptr, days::phase (now()) };
    keepTime();
    sys::useClock ([this] { return now(); });
    deliveries.start ([this] { return tick(); });
    setConfiguredFaults (deliveries);
}

void BuiltInMarket::end ()
{
    std::lock_guard lock (starting);
    const bool ran = state == State::running;
    state = State::ended;
    deliveries.stop();
    if (! ran)
        return;
    sys::useClock ({});
    keeping.wait();
    keepTime();
    keeping.wait();
    clock.run();
    decltype (streams) ended;
    std::lock_guard lists (mutex);
    ended.swap (streams);
    for (auto& stream : ended)
        *stream->alive = false;
    refusals.clear();
}

std::shared_ptr<const World> BuiltInMarket::worldOf (int day)
{
    std::lock_guard lock (making);
    if (world == nullptr || world->dataDay() != day)
        world = worldAsOf (day);
    return world;
}

std::shared_ptr<const World> BuiltInMarket::worldAsOf (int day)
{
    std::unique_lock lock (mutex);
    if (prices == nullptr || prices->getSeed() != chosen.seed)
        prices = std::make_shared<const Prices> (chosen.seed);
    const auto model = prices;
    lock.unlock();
    return std::make_shared<const World> (model, chosen.stocks, day);
}

Moment BuiltInMarket::moment ()
{
    if (! running())
        return { nothing, {} };
    const auto phase = days::phase (now());
    return { worldOf (phase.day), phase };
}

void BuiltInMarket::setClock (std::int64_t time)
{
    clock.stopAt (time);
    get();                                            // starts at that time when nothing has started it yet
    if (running())
        advance();
}

void BuiltInMarket::runClock ()
{
    clock.run();
    deliveries.wake();
}

Deliveries::Time BuiltInMarket::tick ()
{
    using namespace std::chrono;
    const auto now = steady_clock::now();
    if (clock.stopped())
        return now + hours (1);
    advance();
    if (clock.now() - keptTime >= 60 && keeping.wait_for (seconds (0)) != std::future_status::timeout)
    {
        keepTime();
        malloc_trim (0);                              // what market and services have let go stays with the process otherwise
    }
    return now + milliseconds (clock.untilNextSecond() + 1);
}

// When the clock has jumped into another day, the streams see the end of the old one and the beginning of the new one.
void BuiltInMarket::advance ()
{
    std::lock_guard lock (advancing);
    if (last.world == nullptr)                        // the first one: whoever started the market does not wait for it
        last.world = worldOf (last.phase.day);
    const auto to = moment();
    if (sameState (last.phase, to.phase))
        return;
    std::vector<Moment> moments;
    if (last.phase.day < to.phase.day)
    {
        moments.push_back ({ last.world, days::endOf (last.phase.day) });
        moments.push_back ({ to.world, days::phase (days::midnight (to.phase.day) + market::clock (9, 0)) });
    }
    moments.push_back (to);
    for (const auto& moment : moments)
        for (const auto& stream : subscriptions())
            if (*stream->alive)
                stream->advance (moment);
    last = to;
}

// On a thread of its own: quotes do not wait for a disk. When the system gives none, the next minute tries again.
void BuiltInMarket::keepTime ()
{
    keptTime = clock.now();
    const auto path = clock.stopped() ? std::string() : file (timeFile);
    keeping = std::async (std::launch::async | std::launch::deferred, [path, time = std::to_string (keptTime)]
    {
        if (! path.empty())
            sys::replaceFile (path, time);
    });
}

std::string BuiltInMarket::file (const std::string& name) const
{
    return chosen.folder.empty() ? std::string() : chosen.folder + "/" + name;
}

std::string BuiltInMarket::add (std::shared_ptr<Subscription> stream)
{
    std::lock_guard lock (mutex);
    stream->id = "stream" + std::to_string (++lastStream);
    if (running())
        streams.push_back (stream);
    return stream->id;
}

void BuiltInMarket::remove (const std::string& id)
{
    std::shared_ptr<Subscription> gone;               // what its callback holds ends after the lock
    std::lock_guard lock (mutex);
    const auto found = std::find_if (streams.begin(), streams.end(), [&] (const auto& s) { return s->id == id; });
    if (found == streams.end())
        return;
    gone = std::move (*found);
    *gone->alive = false;
    streams.erase (found);
}

std::vector<std::shared_ptr<Subscription>> BuiltInMarket::subscriptions ()
{
    std::lock_guard lock (mutex);
    return { streams.begin(), streams.end() };
}

void BuiltInMarket::refuse (const std::string& operation, const std::string& code, bool on)
{
    std::lock_guard lock (mutex);
    on ? void (refusals.emplace (operation, code)) : void (refusals.erase ({ operation, code }));
}

bool BuiltInMarket::refused (const std::string& operation, const std::string& code)
{
    std::lock_guard lock (mutex);
    return refusals.contains ({ operation, code });
}

}
