/*
 * Keeps two copies of the options: the ones shown, changed at once, and the ones last confirmed by
 * the service, to fall back on. Loading and setting share one request counter, so a change makes
 * the answer to an earlier load void.
 */
#include "data/message/MsgOptionMgr.h"

#include "data/Background.h"
#include "data/account/CUserMgr.h"
#include "settings/ReadJson.h"

void MsgOptionMgr::load()
{
    auto* users = CUserMgr::getInstance();
    int request;

    {
        const std::lock_guard guard (optionsLock);
        request = ++lastRequest;

        // Another user must not see the options of the one before, so both copies are emptied
        // before the answer arrives.
        if (std::exchange (userId, users->getUserId()) != users->getUserId())
            accepted = options = {};
    }

    inBackground (aliveToken, [token = users->getToken()] { return xxzx::getMsgOption (token); }, [this, request] (const Options& known)
    {
        const std::lock_guard guard (optionsLock);

        if (request == lastRequest)                 // no other user, and nothing that this one has changed meanwhile
            accepted = options = known;
    });
}

void MsgOptionMgr::getOptions (Options& out) const
{
    const std::lock_guard guard (optionsLock);
    out = options;
}

static bool isAccepted (const std::string& answer, mdlink::getter_indicator indicator)
{
    const auto reply = parseJson (juce::String::fromUTF8 (answer.c_str()));
    // "code" has to be there: a missing one would convert to 0 and look like success.
    return indicator == mdlink::indicatorDone && reply.hasProperty ("code") && int (reply["code"]) == 0;
}

void MsgOptionMgr::setOptions (const Options& wanted, std::function<void (bool)> onDone)
{
    int request;

    {
        const std::lock_guard guard (optionsLock);
        options = wanted;
        request = ++lastRequest;
    }

    xxzx::setMsgOption (CUserMgr::getInstance()->getToken(), wanted, bindReplyToMessageThread (aliveToken,
        [this, request, wanted, onDone] (const std::string& answer, const std::string&, mdlink::getter_indicator indicator)
        {
            const bool done = isAccepted (answer, indicator);

            {
                const std::lock_guard guard (optionsLock);

                // A confirmation counts even when it is late, but only the latest request may roll
                // back: if A is refused after B was set, B stays shown.
                if (done)
                    accepted = wanted;
                else if (request == lastRequest)
                    options = accepted;
            }

            // Called after the lock is released, since onDone may call getOptions, which takes the
            // same mutex.
            if (onDone)
                onDone (done);
        }));
}
