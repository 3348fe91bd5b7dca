/*
 * Numbers the requests of one asker and passes an answer on only if no later one was taken and the
 * user is still the one who was signed in when asking.
 */
#include "data/strategy/StrategyRequests.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"

mdlink::ServiceCallback StrategyRequests::latest (std::function<void (const std::string&)> take)
{
    forget();
    return next (std::move (take));
}

mdlink::ServiceCallback StrategyRequests::next (std::function<void (const std::string&)> take)
{
    return bindReplyToMessageThread (alive, [this, take = std::move (take), number = ++asked, user = CUserMgr::getInstance()->getUserId()]
                                            (const std::string& answer, auto&&, mdlink::getter_indicator status)
    {
        // If request 2 is answered before request 1, taken is 2 and the late answer 1 is dropped.
        if (number <= taken || user != CUserMgr::getInstance()->getUserId())
            return;

        taken = number;
        take (status == mdlink::indicatorFailed ? std::string() : answer);
    });
}
