#pragma once

// Tells everybody who listens, and forgets who has gone. Message thread.

#include <functional>
#include <memory>
#include <utility>
#include <vector>

class Notice
{
public:
    void add (std::weak_ptr<void> owner, std::function<void()> listener)
    {
        listeners.push_back ({ std::move (owner), std::move (listener) });
    }

    void operator()()
    {
        std::erase_if (listeners, [] (const Listener& l) { return l.owner.expired(); });
        for (const auto& [owner, listener] : std::vector<Listener> (listeners))     // one may add or end others
            if (const auto alive = owner.lock(); alive != nullptr && listener)
                listener();
    }

private:
    struct Listener { std::weak_ptr<void> owner; std::function<void()> listener; };
    std::vector<Listener> listeners;
};
