#include <gtest/gtest.h>

#include <juce_cryptography/juce_cryptography.h>

#include "data/account/CUserMgr.h"
#include "data/usage/QNBuriedMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "mdlink/services.h"
#include "sys/Text.h"

namespace services = mdlink::services;

static UserInfo user (const char* name, const char* phone)
{
    UserInfo u;
    u.name = name;
    u.phone = phone;
    u.id = std::string ("id of ") + name;
    u.loginType = CUserMgr::accountUser;
    u.level = 16;
    return u;
}

struct Usage : testing::Test
{
    Usage()
    {
        services::record (true);
        CUserMgr::getInstance()->setCurrentUser (user ("user_name_16byte", "13800138000"));
        sys::fs::remove (file());
    }
    ~Usage() override  { services::record (false); CUserMgr::releaseInstance(); }

    static sys::fs::path file()  { return sys::userFolder ("user_name_16byte") / "qn.temp"; }

    static std::vector<juce::var> sent()                        // batch by batch, since the last call
    {
        mdlink::market::settle();
        std::vector<juce::var> batches;
        for (auto& call : services::calls ("QNdata_postAccRecords"))
            batches.push_back (juce::JSON::parse (juce::String::fromUTF8 (call.arguments[0].c_str())));
        services::record (false);
        services::record (true);
        return batches;
    }

    static std::string labels (const juce::var& batch)
    {
        juce::StringArray names;
        for (int i = 0; i < batch.size(); ++i)
            names.add (batch[i]["ome"]);
        return names.joinIntoString (" ").toStdString();
    }

    const test::BuiltInMarket market;
};

TEST_F (Usage, AnEventNamesItsUserInCiphersAndIsSigned)
{
    QNBuriedMgr usage (std::chrono::hours (1));
    usage.recordClick (L"K线浏览", "SH600000", L"浦发银行");
    usage.recordClick ("unheard of", {}, {});
    usage.to_upload();
    const auto batches = sent();
    ASSERT_EQ (batches.size(), 1u);
    const auto event = batches[0][0];
    EXPECT_EQ (event["une"].toString(), "DQmfy1O+60PLIVuHlV3D2Zf0mMfCCHM16gyH/RN7fOc=");
    EXPECT_EQ (event["phe"].toString(), "C52zX9/10VrFLevL9f1tkw==");
    EXPECT_EQ (event["omd"].toString(), "211200001");
    EXPECT_EQ (event["sn"].toString(), juce::String (L"浦发银行"));
    EXPECT_EQ (int (event["ut"]), 3);
    EXPECT_EQ (int (event["ote"]), 2);
    const auto signedText = event["ts"].toString().toStdString() + sys::setting ("usageSignText");
    EXPECT_EQ (event["sg"].toString(), juce::MD5 (signedText.data(), signedText.size()).toHexString());
    EXPECT_EQ (batches[0][1]["omd"].toString(), "00000");
    EXPECT_FALSE (batches[0][1].hasProperty ("sc"));
}

TEST_F (Usage, PagesEndInTheOrderInWhichTheyLieAboveEachOther)
{
    QNBuriedMgr usage (std::chrono::hours (1));
    const auto begin = juce::Time::currentTimeMillis();
    for (auto* page : { "A", "B", "B", "C", "D" })
        usage.enterPage (page);
    usage.leavePage (false);                                                    // D
    usage.endPageEvent ("B", R"({"ome":"B","iae":5,"oae":9,"vi":"x"})");        // waits below C; has its own times
    usage.updatePageEvent ("C", R"({"like":"1"})");                             // the rest stays as it was
    usage.updatePageEvent ("C", "no json");
    usage.updatePageEvent ("nowhere", R"({"ome":"E"})");
    usage.leavePage (true);
    usage.leavePage (true);
    usage.to_upload();

    const auto batches = sent();
    ASSERT_EQ (batches.size(), 1u);
    const auto events = batches[0];
    EXPECT_EQ (labels (events), "D B C A");
    EXPECT_EQ (int (events[1]["oae"]), 9);
    EXPECT_EQ (events[2]["like"].toString(), "1");
    for (int i : { 0, 2, 3 })
    {
        EXPECT_GE (juce::int64 (events[i]["iae"]), begin);
        EXPECT_GE (juce::int64 (events[i]["oae"]), juce::int64 (events[i]["iae"]));
    }
}

TEST_F (Usage, WhatWaitsAtTheEndIsSentOnceByTheNextStart)
{
    {
        QNBuriedMgr usage (std::chrono::hours (1));
        for (int i = 0; i < 250; ++i)
            usage.recordClick ("click", juce::String (i), {});
    }
    const auto stored = sys::readFile (file()).value_or ("");
    EXPECT_NE (stored, "");
    EXPECT_EQ (stored.find ("13800138000"), stored.npos);

    CUserMgr::getInstance()->setCurrentUser (user ("somebody else", "1"));
    QNBuriedMgr usage (std::chrono::milliseconds (1));                          // by itself, in turn
    CUserMgr::getInstance()->setCurrentUser (user ("user_name_16byte", "13800138000"));
    ASSERT_TRUE (test::waitFor ([&] { return services::calls ("QNdata_postAccRecords").size() >= 3 && ! sys::fs::exists (file()); }));

    const auto batches = sent();
    ASSERT_EQ (batches.size(), 3u);
    EXPECT_EQ (batches[0].size(), 100);
    EXPECT_EQ (batches[2].size(), 50);
    EXPECT_EQ (batches[2][49]["sc"].toString(), "249");
    EXPECT_EQ (batches[2][49]["uid"].toString(), "id of user_name_16byte");
}
