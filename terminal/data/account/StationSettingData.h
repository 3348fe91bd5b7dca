#pragma once

// Who wants to know whether the program chooses the sites by itself. Message thread.

#include <juce_events/juce_events.h>

#include "settings/SingleInstance.h"

class StationSettingData final : public SingleInstance<StationSettingData>, private juce::DeletedAtShutdown
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void autoSelectChanged (bool) = 0;
    };

    void addListener (Listener* listener)       { if (listener != nullptr) listeners.add (listener); }
    void removeListener (Listener* listener)    { if (listener != nullptr) listeners.remove (listener); }
    void notifyListeners (bool autoSelect)      { listeners.call ([=] (Listener& l) { l.autoSelectChanged (autoSelect); }); }

private:
    friend class SingleInstance<StationSettingData>;
    StationSettingData() = default;
    juce::ListenerList<Listener> listeners;
};
