#pragma once

// Whether the trade account is locked, for whoever shows what it has traded: meanwhile that is nobody's business. Message thread.

#include <functional>

class TradeLock final
{
public:
    explicit TradeLock (std::function<void()> changed);
    ~TradeLock();
    TradeLock (const TradeLock&) = delete;

    bool isLocked() const       { return locked; }

private:
    bool locked = false;
    int listener = -1;
};
