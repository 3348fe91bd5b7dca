/*
 * Subscribes to two push services for one user at a time and hands their notices to the listeners.
 * followUser compares the signed-in user with subscribedUser and ends the old subscription before
 * it starts another. Events pass through callOwner with a weak token of alive, which ties them to
 * the subscription they came from.
 */
#include "data/strategy/StrategySseMgr.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "mdlink/messages.h"
#include "mdlink/strategy.h"
#include "sys/Log.h"

StrategySseMgr::StrategySseMgr()
{
    followUser();
}

StrategySseMgr::~StrategySseMgr()
{
    unsubscribe();
}

int StrategySseMgr::addListener (std::function<void (const std::string&)> listener)     { return listeners.add (std::move (listener)); }
void StrategySseMgr::removeListener (int id)                                            { listeners.remove (id); }

void StrategySseMgr::notifyListeners (const std::string& notice)
{
    sys::logInfo ("sse notify: " + notice);
    listeners.call (notice);
}

void StrategySseMgr::followUser()
{
    // An unset subscribedUser differs even from an empty id, so the first call subscribes when
    // nobody is signed in too.
    if (const auto id = CUserMgr::getInstance()->getUserId(); subscribedUser != id)
    {
        unsubscribe();
        subscribe (id);
    }
}

void StrategySseMgr::subscribe (const std::string& id)
{
    subscribedUser = id;
    alive = std::make_shared<int>();

    const auto take = [this, token = std::weak_ptr<void> (alive)] (const std::string& event)
    {
        sys::logInfo ("sse data: " + event);

        // Only what follows the mark is passed on: "data:abc" gives "abc". An event without the
        // mark is logged and dropped.
        if (const auto at = event.find ("data:"); at != std::string::npos)
            callOwner (token, [this, notice = event.substr (at + 5)] { notifyListeners (notice); });
    };

    const auto mac = CUserMgr::getInstance()->getMacAddress();

    // Without a user only the second service is subscribed to; unsubscribe makes the same
    // distinction.
    if (! id.empty())
        xgcl::subSSE (id, mac, take);

    zp_xxzx::subSSE (id, mac, take);
}

void StrategySseMgr::unsubscribe()
{
    alive.reset();                                              // notices on their way are dropped

    if (! subscribedUser)
        return;

    const auto mac = CUserMgr::getInstance()->getMacAddress();

    if (! subscribedUser->empty())
        xgcl::unsubSE (*subscribedUser, mac, {});

    zp_xxzx::unsubSE (*subscribedUser, mac, {});
    // Reset last, since both calls above still need the id.
    subscribedUser.reset();
}
