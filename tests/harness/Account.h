#pragma once

// Built-in services, one trade session, and no user remembered from an earlier test.

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/account/MarketLinkWaiter.h"
#include "data/account/SiteData.h"
#include "data/session/LoginData.h"
#include "data/trade/CTradeData.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/Saved.h"
#include "mdlink/account.h"
#include "mdlink/services.h"
#include "settings/AppConfig.h"
#include "settings/CustomMgr.h"
#include "sys/Files.h"

// The trade session can be made once a run.
struct TradeSession : testing::Environment
{
    void TearDown() override  { CTradeData::deleteInstance(); }
};
inline const auto* const tradeSession = testing::AddGlobalTestEnvironment (new TradeSession);

struct Heard : LoginData::Listener
{
    void loginFinished (bool ok, const std::string& message) override  { results.push_back ({ ok, message }); }
    void marketConnectionChanged (bool connected) override              { connections.push_back (connected); }

    std::vector<std::pair<bool, std::string>> results;
    std::vector<bool> connections;
};

struct Account : testing::Test
{
    explicit Account (int tradePort = -1) : services (tradePort)       // -2: without a broker
    {
        mdlink::services::record (true);
        login->setListener (&heard);
    }

    ~Account() override
    {
        login.reset();
        MarketLinkWaiter::releaseInstance();
        trade.logout ({});
        CustomMgr::releaseInstance();
        SiteData::releaseInstance();
        AppConfig::releaseInstance();
        CUserMgr::releaseInstance();
        mdlink::services::record (false);
        test::forgetSaved();
        sys::fs::remove ("set.xml");
    }

    std::pair<bool, std::string> result()                      // of the sign-in under way; told once
    {
        EXPECT_TRUE (test::waitFor ([this] { return ! heard.results.empty(); }, 15000));
        test::runLoop (50);
        EXPECT_EQ (heard.results.size(), 1u);
        const auto last = heard.results.empty() ? std::pair<bool, std::string>() : heard.results.back();
        heard.results.clear();
        return last;
    }

    void connectBroker()
    {
        const auto connected = std::make_shared<bool> (false);          // told with every new connection
        ASSERT_TRUE (test::waitFor ([] { return ! SiteData::getInstance()->getCurrentSite (SiteData::tradeSites).host.empty(); }));
        trade.makeStationText = [] (bool) { return std::string ("PC;test"); };
        trade.start ([connected] (bool ok) { *connected = ok; });
        ASSERT_TRUE (test::waitFor ([&] { return *connected; }));
    }

    static UserInfo user (const char* name, const char* password)
    {
        UserInfo user;
        user.name = name;
        user.password = password;
        user.remember_psw = true;
        return user;
    }

    struct Services : test::BuiltInMarket
    {
        explicit Services (int tradePort)
        {
            mdlink::services::Options options;
            options.tradePort = tradePort;
            mdlink::services::setOptions (options);
        }
    } services;
    CUserMgr& users = *CUserMgr::getInstance();
    CTradeData& trade = *CTradeData::getInstance();             // one for the whole run
    std::shared_ptr<LoginData> login = makeLoginData();
    Heard heard;
};
