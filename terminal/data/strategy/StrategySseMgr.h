#pragma once

// What the strategy and the message service push about the signed-in user, handed to everybody who listens, in the order in
// which they came. Message thread.

#include <memory>
#include <optional>
#include <string>

#include "data/CallbackList.h"
#include "settings/SingleInstance.h"

class StrategySseMgr final : public SingleInstance<StrategySseMgr>
{
public:
    int addListener (std::function<void (const std::string& notice)>);     // an id; -1 for an empty function
    void removeListener (int id);
    void notifyListeners (const std::string& notice);

    void followUser();                                          // subscribes anew when somebody else is signed in

private:
    friend class SingleInstance<StrategySseMgr>;
    StrategySseMgr();
    ~StrategySseMgr();

    void subscribe (const std::string& id);
    void unsubscribe();

    CallbackList<const std::string&> listeners;
    std::optional<std::string> subscribedUser;
    std::shared_ptr<void> alive;                                // of one subscription
};
