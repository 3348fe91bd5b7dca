#pragma once

// Who wants to hear of changes in the sites: functions that take the number of an event.

#include "data/CallbackList.h"

class Monitor
{
public:
    virtual ~Monitor() = default;

    int addListener (std::function<void (int event)> listener)  { return listeners.add (std::move (listener)); }
    void removeListener (int id)                                { listeners.remove (id); }
    void notifyListeners (int event)                            { listeners.call (event); }

private:
    CallbackList<int> listeners;
};
