#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "mdlink/services.h"
#include "pages/stock/CFenBi.h"
#include "pages/stock/CWarmPrompt.h"
#include "pages/stock/SecondaryCom.h"

namespace {

const char* const record = R"({"data": "{\"ret\": \"昨日三只入选股上涨\", \"stockPoolName\": \"强势池\"}"})";

struct Answers
{
    const char* advert;
    const char* record;
    bool shown;
};

}

TEST (SecondaryBar, ShowsItselfWhenTheServiceHasSomethingToSay)
{
    const Answers rows[] = { { R"({"data": {"isKtqx": false, "pcLink": "https://pool.example/a"}})", record, true },
                             { R"({"data": {"isKtqx": true}})", record, false },
                             { R"({"data": {"isKtqx": false}})", R"({"data": "no object"})", false },
                             { "", record, false } };
    const test::Theme theme (0);
    const test::BuiltInMarket market;
    UserInfo user;
    user.id = "12";
    user.loginType = 3;
    CUserMgr::getInstance()->setCurrentUser (user);
    for (const auto& row : rows)
    {
        mdlink::services::answerNext ("yxhd::QNdata_getADWithZhanJi", row.advert);
        mdlink::services::answerNext ("yxhd::QNdata_getZhanJi", row.record);
        SecondaryCom bar;
        bar.setSize (700, 60);
        mdlink::market::settle();
        test::runLoop (20);
        EXPECT_EQ (bar.isVisible(), row.shown) << row.advert;
        bar.requestData();
        EXPECT_FALSE (bar.isVisible());
    }
    CUserMgr::releaseInstance();

    const auto service = juce::String (std::get<0> (mdlink::readCfg ("servers", "baseWeb")));
    EXPECT_EQ (pageAddress ("https://pool.example/a?b=1"), "https://pool.example/a?b=1");
    EXPECT_EQ (pageAddress (service + "/pIntroduce"), "#addr#/pIntroduce");
    EXPECT_EQ (pageAddress ("file:///etc/passwd"), juce::String());
}

TEST (HintStrip, HasItsLinkBehindTheDisclaimer)
{
    const test::Theme theme (0);
    CWarmPrompt strip;
    EXPECT_EQ (strip.getHeight(), strip.getPromptHeight());
    strip.setSize (1100, strip.getHeight());
    auto* link = test::find<CLinkButton> (strip);
    EXPECT_FALSE (link->isVisible());
    int clicks = 0;
    strip.setLink ([&] { ++clicks; }, {});
    EXPECT_TRUE (link->isVisible());
    EXPECT_EQ (link->getButtonText(), juce::String (L"查看老师资质"));
    EXPECT_TRUE (strip.getLocalBounds().contains (link->getBounds()));
    link->onClick();
    EXPECT_EQ (clicks, 1);
}

TEST (Trades, ShowEachDigitOfTheirNumbers)
{
    const test::Theme theme (0);
    const test::BuiltInMarket market;
    CFenBi trades ("TimeDetailLite");
    trades.setSize (298, 60);
    trades.takeText ("SZ399001");
    test::runLoop (20);
    const auto picture = [&] (std::int64_t hands, int count)
    {
        veltra::Ticks update;
        update.head = { "SZ399001", 10'000, true };
        update.ticks.resize (1);
        auto& tick = update.ticks[0];
        tick = { "SZ399001", mdlink::market::now(), 15'302.14, 100 * hands, count, 1 };
        mdlink::market::push<mdlink::FetchTicks> ("SZ399001", update);
        mdlink::market::settle();
        test::runLoop (20);
        juce::MemoryOutputStream stream;
        juce::PNGImageFormat().writeImageToStream (test::picture (trades), stream);
        return stream.getMemoryBlock();
    };
    EXPECT_TRUE (picture (1'234'561, 10'000) != picture (1'234'567, 10'000));
    EXPECT_TRUE (picture (100, 123'451) != picture (100, 123'457));
}
