#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/network/CNetCheckComponent.h"
#include "pages/network/CNetErrorComponent.h"
#include "pages/network/NetProbe.h"
#include "pages/network/NetRepair.h"
#include "settings/AppConfig.h"
#include "settings/Constants.h"
#include "sys/Files.h"
#include "widgets/dialogs/QNBubble.h"

TEST (Diagnosis, TellsWhatItMeasuredAndCanBeStopped)
{
    const test::BuiltInMarket market;
    const test::Theme theme { 0 };
    NetDiagnosis::Options options;
    options.delay = 1;
    options.hosts = { "127.0.0.1", "no address" };
    options.domains = { "example.com" };
    options.dnsServer = "127.0.0.1";                            // nobody answers there
    CNetCheckComponent panel (options);
    test::show (panel, 720, 560);
    panel.startDiagnosis();
    EXPECT_FALSE (panel.copyButton.isEnabled());
    ASSERT_TRUE (test::waitFor ([&] { return panel.copyButton.isEnabled(); }, 30000));
    test::keepPicture (test::picture (panel), "diagnosis");

    const auto text = panel.text.getText();
    int at = 0;
    const juce::String parts[] { L"开始诊断", L"2024-01-05 10:30:00 时区：UTC+8", L"start ping 127.0.0.1", L"ping no address failed", L"Query:example.com",
                                 L"DNS request time out", L"用户ID:", juce::String (L"程序版本:") + PROGRAM_VERSION, L"诊断结束", L"检测号:" };
    for (auto& part : parts)
    {
        const int found = text.indexOf (at, part);
        EXPECT_GE (found, 0) << part;
        at = juce::jmax (at, found);
    }
    EXPECT_EQ (text.contains ("32 bytes from 127.0.0.1: icmp_seq=10 ttl="), NetProbe (true).isOpen()) << text;

    panel.startDiagnosis();                                     // the panel goes in the middle of it
    CUserMgr::releaseInstance();
}

struct Repair : testing::Test
{
    Repair()
    {
        netSystem().listCards = [] { return std::vector<NetCardInfo> { { .adapterName = "eth0", .primaryDns = "10.0.0.1", .secondaryDns = "10.0.0.2" },
                                                                       { .adapterName = "wlan0" } }; };
    }
    ~Repair() override
    {
        netSystem() = {};
        AppConfig::releaseInstance();
    }

    const test::Theme theme { 0 };
    std::vector<std::string> written;
};

TEST_F (Repair, GivesEachAdapterItsOwnServersBack)
{
    netSystem().setDnsServers = [this] (auto& adapter, auto& first, auto& second)
    {
        written.push_back (adapter + " " + first + " " + second);
        return true;
    };
    const auto resolvers = juce::JSON::parse (juce::String (sys::setting ("repairDnsServers")));
    EXPECT_TRUE (saveAndSetPublicDns());
    EXPECT_TRUE (restoreSavedDns());
    EXPECT_EQ (written, (std::vector<std::string> { ("eth0 " + resolvers[0].toString() + " " + resolvers[1].toString()).toStdString(), "eth0 10.0.0.1 10.0.0.2", "wlan0  " }));
}

TEST_F (Repair, SaysWhenItMayNotChangeAnything)
{
    int ends = 0;
    CNetErrorComponent panel;
    panel.endProgram = [&] { ++ends; };
    test::show (panel, 420, 260);
    panel.startRepair();
    ASSERT_TRUE (test::waitFor ([&] { return ! panel.isShowing(); }));
    EXPECT_EQ (QNBubble::getInstance()->getText(), juce::String (L"修复失败，请联系客服咨询"));
    EXPECT_EQ (ends, 0);
    QNBubble::deleteInstance();
}
