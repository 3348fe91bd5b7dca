#pragma once

// Waits until the market-data service is reachable; when it is not, tries the other of its two ways, named by the setting
// "net_type_name". Message thread.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "settings/SingleInstance.h"

class MarketLinkWaiter final : public SingleInstance<MarketLinkWaiter>
{
public:
    using Done = std::function<void (bool connected)>;                  // called once, later

    void connect (const std::string& token, const std::string& product, Done);
    void connectWithRetries (const std::string& token, const std::string& product, Done, int retries);

    // The service's own wait: mdlink::WaitForConnected2, or a test's.
    using Wait = std::function<void (const std::string& token, const std::string& product, const Done&, std::int64_t seconds, bool networkType)>;
    void useWait (Wait newWait)  { wait = std::move (newWait); }

private:
    friend class SingleInstance<MarketLinkWaiter>;
    MarketLinkWaiter();
    ~MarketLinkWaiter() = default;

    Wait wait;
    std::shared_ptr<void> alive = std::make_shared<int>();
};
