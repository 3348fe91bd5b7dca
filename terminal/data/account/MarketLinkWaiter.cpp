#include "data/account/MarketLinkWaiter.h"

#include "data/Answer.h"
#include "mdlink/account.h"
#include "settings/AppConfig.h"
#include "sys/Log.h"

static constexpr std::int64_t waitSeconds = 20;
static const juce::String networkType ("net_type_name");

static int storedNetworkType()  { return AppConfig::getInstance()->getValue (networkType).toString().getIntValue(); }

MarketLinkWaiter::MarketLinkWaiter() : wait (mdlink::WaitForConnected2)
{
}

// From either setting, the last try is made the ordinary way (0).
void MarketLinkWaiter::connect (const std::string& token, const std::string& product, Done done)
{
    connectWithRetries (token, product, std::move (done), storedNetworkType() != 0 ? 1 : 2);
}

void MarketLinkWaiter::connectWithRetries (const std::string& token, const std::string& product, Done done, int retries)
{
    sys::logInfo ("rpc connecting...");
    wait (token, product, [=, this, owner = std::weak_ptr<void> (alive)] (bool connected)
    {
        callOwner (owner, [=, this]
        {
            sys::logInfo (std::string ("rpc connecting... ") + (connected ? "true" : "false"));
            if (connected || retries <= 0)
                return done (connected);
            AppConfig::getInstance()->setValue (networkType, storedNetworkType() == 0 ? 1 : 0);
            connectWithRetries (token, product, done, retries - 1);
        });
    }, waitSeconds, storedNetworkType() != 0);
}
