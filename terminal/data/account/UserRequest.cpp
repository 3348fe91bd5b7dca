#include "data/account/UserRequest.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "settings/ReadJson.h"

bool askForUser (std::weak_ptr<void> owner, const UserRequest& request, std::function<void (const juce::var&, mdlink::getter_indicator)> take)
{
    auto* users = CUserMgr::getInstance();
    if (users->getCurrentUser() == nullptr)
        return false;
    const auto userId = users->getUserId();
    request (userId, users->getUserName().toStdString(), users->getToken(), bindReplyToMessageThread (owner,
        [userId, take, isTaken = std::make_shared<bool> (false)] (const std::string& text, const std::string&, mdlink::getter_indicator indicator)
        {
            if (CUserMgr::getInstance()->getUserId() != userId || std::exchange (*isTaken, true))
                return;
            const auto reply = parseJson (juce::String::fromUTF8 (text.c_str()));
            take (reply.isVoid() && ! text.empty() ? juce::var::undefined() : reply, indicator);
        }));
    return true;
}
