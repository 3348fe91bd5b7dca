#include "data/trade/TradeLock.h"

#include "data/trade/CTradeData.h"

TradeLock::TradeLock (std::function<void()> changed)
{
    auto* session = CTradeData::getInstance();
    if (session == nullptr) return;
    locked = session->isLocked();
    listener = session->onStateChanged.add ([this, session, changed = std::move (changed)]
    {
        if (locked == session->isLocked()) return;
        locked = ! locked;
        changed();
    });
}

TradeLock::~TradeLock()
{
    if (auto* session = CTradeData::getInstance()) session->onStateChanged.remove (listener);
}
