/*
 * Asks on behalf of the user and turns the reply into a ChangeRemind; if "data" is no object,
 * `show` is not called.
 */
#include "data/message/ChangeRemind.h"

#include "data/account/UserRequest.h"
#include "mdlink/messages.h"

void requestChangeRemind (std::weak_ptr<void> owner, std::function<void (const ChangeRemind&)> show)
{
    askForUser (owner, zp_xxzx::requestChangeRemind, [show] (const juce::var& reply, auto)
    {
        if (const auto data = reply["data"]; data.isObject())
            show ({ data["content"].toString(), data["companyName"].toString(), data["dateStr"].toString() });
    });
}
