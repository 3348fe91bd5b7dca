/*
 * Runs queued steps one after another on a single thread, and between them a tick that says when
 * it wants its next turn. An added answer goes to the queue at once, to `waiting` while a test
 * holds answers, or to `later` if its operation is set to be slow. One mutex guards the queues and
 * counters; it is released while a step or the tick runs, so these may call back in here. The
 * counters let settle know when the work so far is done. Before start and after stop, answers and
 * jobs are dropped.
 */
#include "mdlink/market/Deliveries.h"

#include <algorithm>

namespace mdlink::market {

// Looks at the flag when the turn comes, not when the item is queued, so an owner that leaves in
// between is no longer called.
static void callUnlessGone (Waiting& item)
{
    if (item.alive == nullptr || *item.alive)
        item.call();
}

void Deliveries::start (std::function<Time()> t)
{
    std::lock_guard lock (mutex);
    if (running)
        return;
    running = true;
    tick = std::move (t);
    // After a stop from a callback the old thread may still be in its loop when a new start sets
    // `running` again. Its number then differs from `starts`, and it ends instead of serving the
    // queue beside the new thread.
    thread = std::thread ([this, number = ++starts] { loop (number); });
}

void Deliveries::stop ()
{
    std::thread ending;
    decltype (steps) dropped;
    decltype (waiting) droppedHeld;
    decltype (later) droppedLate;
    {
        std::lock_guard lock (mutex);
        running = holding = false;
        dropped.swap (steps);                       // their captures may end objects that call the layer: not under the lock
        droppedHeld.swap (waiting);
        droppedLate.swap (later);
        // The dropped steps count as handled, or settle would wait for them after the next start.
        handled = queued;
        ending = std::move (thread);
        late.clear();
        failed.clear();
    }
    changed.notify_all();
    settled.notify_all();
    if (ending.joinable())
    {
        if (isOwnThread())
            ending.detach();                        // ended from a callback: nothing comes after it
        else
            ending.join();
    }
}

void Deliveries::queue (Item item, void (*how) (Waiting&))
{
    queue ([item = std::move (item), how] { how (*item); });
}

// The caller holds the mutex. `queued` numbers the steps, and settle compares it with `handled`.
void Deliveries::queue (std::function<void()> step)
{
    steps.push_back (std::move (step));
    ++queued;
    changed.notify_one();
}

// Holding goes before both faults, and a failure before a delay.
void Deliveries::add (Item item)
{
    std::lock_guard lock (mutex);
    if (! running)
        return;
    item->info.id = ++lastId;
    if (holding)
        waiting.push_back (std::move (item));
    else if (failed.contains (item->info.operation))
        queue (std::move (item), [] (Waiting& w) { w.fail(); });
    else if (const auto delay = late.find (item->info.operation); delay != late.end())
    {
        // Not counted in `queued` until the loop moves it to the steps, so settle does not wait
        // out the delay.
        later.emplace (std::chrono::steady_clock::now() + delay->second, std::move (item));
        changed.notify_one();
    }
    else
        queue (std::move (item), callUnlessGone);
}

void Deliveries::run (std::function<void()> job)
{
    std::lock_guard lock (mutex);
    if (running)
        queue (std::move (job));
}

void Deliveries::expect ()
{
    std::lock_guard lock (mutex);
    ++expected;
}

void Deliveries::fulfilled ()
{
    std::lock_guard lock (mutex);
    --expected;
    // A settle that began with 5 steps queued must also wait for the answer that became step 6
    // meanwhile; this 6 tells it so.
    lastOfWork = queued;
    settled.notify_all();
}

void Deliveries::wake ()
{
    std::lock_guard lock (mutex);
    woken = true;
    changed.notify_one();
}

void Deliveries::setFaults (std::map<std::string, std::chrono::milliseconds> l, std::set<std::string> f)
{
    std::lock_guard lock (mutex);
    late = std::move (l);
    failed = std::move (f);
}

// Switching off releases the items in the order they came, without looking at the faults again.
void Deliveries::hold (bool on)
{
    std::lock_guard lock (mutex);
    holding = on;
    if (! on)
        for (; ! waiting.empty(); waiting.pop_front())
            queue (waiting.front(), callUnlessGone);
}

std::vector<Delivery> Deliveries::held ()
{
    std::unique_lock lock (mutex);
    settled.wait (lock, [&] { return ! running || expected == 0; });        // some are still under way to here
    std::vector<Delivery> found;
    for (const auto& item : waiting)
        found.push_back (item->info);
    return found;
}

void Deliveries::letGo (std::uint64_t id, bool keep, std::function<void (Waiting&)> how)
{
    std::lock_guard lock (mutex);
    const auto found = std::find_if (waiting.begin(), waiting.end(),
                                     [id] (const Item& item) { return item->info.id == id; });
    if (found == waiting.end())
        return;
    // A copy of the shared pointer, since the erase below ends the element that `found` refers to.
    const auto item = *found;
    if (! keep)
        waiting.erase (found);
    if (how != nullptr)
        queue ([item, how = std::move (how)] { how (*item); });
}

void Deliveries::settle ()
{
    // On the queue's own thread it would wait for the step it is called from.
    if (isOwnThread())
        return;
    std::unique_lock lock (mutex);
    const auto last = queued;
    settled.wait (lock, [&] { return ! running || (expected == 0 && handled >= std::max (last, lastOfWork)); });
}

void Deliveries::loop (int start)
{
    own = std::this_thread::get_id();
    auto nextTick = tick();
    std::unique_lock lock (mutex);
    while (running && start == starts)
    {
        const auto now = std::chrono::steady_clock::now();
        for (; ! later.empty() && later.begin()->first <= now; later.erase (later.begin()))
            queue (later.begin()->second, callUnlessGone);

        // Comes before the steps, so that a long queue cannot keep the tick from its turn.
        if (woken || now >= nextTick)
        {
            woken = false;
            lock.unlock();
            nextTick = tick();
            lock.lock();
            continue;
        }
        if (steps.empty())
        {
            const auto until = later.empty() ? nextTick : std::min (nextTick, later.begin()->first);
            changed.wait_until (lock, until);
            continue;
        }
        auto step = std::move (steps.front());
        steps.pop_front();
        lock.unlock();
        step();
        step = nullptr;                             // what it held ends here, without the lock
        lock.lock();
        // A stop during the step has already counted it.
        if (running && start == starts)
            ++handled;
        settled.notify_all();
    }
}

}
