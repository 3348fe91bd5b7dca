#pragma once

// Which kinds of messages the signed-in user wants to hear of, kept by the message service. Any thread.

#include <functional>
#include <memory>
#include <mutex>

#include "mdlink/messages.h"
#include "settings/SingleInstance.h"

class MsgOptionMgr final : public SingleInstance<MsgOptionMgr>
{
public:
    using Options = xxzx::Options;                              // (identifier, name shown, not 0 = on)

    // After a sign-in: what the service knows of this user, when it has answered; nothing of another one meanwhile.
    // Message thread.
    void load();
    void getOptions (Options& out) const;

    // Valid at once; `onDone` comes on the message thread. False: the service refused, the earlier options hold again.
    void setOptions (const Options&, std::function<void (bool accepted)> onDone);

private:
    friend class SingleInstance<MsgOptionMgr>;
    MsgOptionMgr() = default;

    mutable std::mutex optionsLock;
    Options options, accepted;                                  // as shown; as the service has them
    std::string userId;                                         // whose they are
    int lastRequest = 0;                                        // an answer to an earlier one changes nothing any more
    std::shared_ptr<void> aliveToken = std::make_shared<char>();
};
