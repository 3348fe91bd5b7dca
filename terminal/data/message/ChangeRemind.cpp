#include "data/message/ChangeRemind.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "mdlink/messages.h"

void requestChangeRemind (std::weak_ptr<void> owner, std::function<void (const ChangeRemind&)> show)
{
    auto* users = CUserMgr::getInstance();

    if (users->getCurrentUser() == nullptr)
        return;

    const auto userId = users->getUserId();
    zp_xxzx::requestChangeRemind (userId, users->getUserName().toStdString(), users->getToken(), bindReplyToMessageThread (owner,
        [userId, show] (const std::string& answer, const std::string&, mdlink::getter_indicator)
        {
            const auto data = juce::JSON::parse (juce::String::fromUTF8 (answer.c_str()))["data"];

            if (data.isObject() && CUserMgr::getInstance()->getUserId() == userId)
                show ({ data["content"].toString(), data["companyName"].toString(), data["dateStr"].toString() });
        }));
}
