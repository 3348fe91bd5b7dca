#include <gtest/gtest.h>

#include "Panels.h"
#include "frame/Messages.h"
#include "harness/Theme.h"
#include "harness/Window.h"

namespace {

struct Receiver : test::Panel
{
    using Panel::Panel;

    void handleMessage (const juce::Message& message) override
    {
        Panel::handleMessage (message);
        texts.add (static_cast<const CallsMessage&> (message).text);
        getMessageData (last);
    }

    juce::StringArray texts;
    juce::var last;
};

struct Messages : testing::Test
{
    ~Messages() override                        { ComponentRouter::releaseInstance(); }

    const test::Theme dark { 0 };
    ComponentRouter& router = *ComponentRouter::getInstance();
};

}

TEST_F (Messages, GoToThePanelOfThatName)
{
    Receiver list ("List", {}), chart ("Chart", {}), main ("MAINCOMPONENT", {});
    chart.subscribe (200, "List");
    const juce::String text = R"({ "TO_COMPONENT_NAME":"Chart",   "FunctionNo":7 })";
    router.sendMessage (text);
    router.sendMessage (R"({"TO_COMPONENT_NAME": "chart"})");
    router.sendMessage ("no json");
    postLinkageMessage ("List", "SZ000001");
    test::runLoop (20);
    EXPECT_EQ (chart.texts, juce::StringArray (text)) << "as it was sent";
    ASSERT_EQ (main.texts.size(), 1);

    EXPECT_TRUE (router.broadcastMessage (main.texts[0]));
    EXPECT_FALSE (router.broadcastMessage (main.texts[0].replace ("List", "list")));
    EXPECT_FALSE (router.broadcastMessage (main.texts[0].replace ("200", "230")));
    test::runLoop (20);
    EXPECT_EQ (chart.code, "SZ000001");
    EXPECT_EQ (list.texts.size(), 0);
}

// A tab container makes the new panel first and deletes the old one of the same name after it.
TEST_F (Messages, ANameStaysWithTheLaterPanel)
{
    auto older = std::make_unique<Receiver> ("Chart", juce::String());
    Receiver newer ("Chart", {});
    router.sendMessage (R"({"TO_COMPONENT_NAME": "Chart"})");
    older.reset();
    router.sendMessage (R"({"TO_COMPONENT_NAME": "Chart"})");
    test::runLoop (20);
    EXPECT_EQ (newer.texts.size(), 2);
}

TEST_F (Messages, OpenThePagesTheyName)
{
    Receiver main ("MAINCOMPONENT", {});
    PageParams params;
    params.code = "SH600000";
    juce::var extend (new juce::DynamicObject());
    extend.getDynamicObject()->setProperty ("Period", 5);
    extend.getDynamicObject()->setProperty ("DetailType", 4);
    const struct { std::function<void()> post; const char* page; const char* keys; } cases[] = {
        { [&] { openStockDetail ("List", params); }, "stock_detail.json", R"({"DetailType":0})" },
        { [&] { openStockDetail ("List", params, "MA", {}, true); }, "stock_detail.json", R"({"DetailType":0,"Formula":"MA","isWeal":true})" },
        { [&] { openStockDetailType1 ("List", params, extend); }, "stock_detail.json", R"({"Period":5,"DetailType":1})" },
        { [&] { openStockDetailType5 ("List", params); }, "stock_detail.json", R"({"DetailType":5})" },
        { [&] { openMin4Page ("List", "SH600000", 0, {}, { "SH600000", "SZ000001" }); }, "min4.json", "null" },
        { [&] { openWebPage ("List", "https://a.b/c", "T", true); }, "web_blank2.json", "null" } };

    for (auto& c : cases)
    {
        c.post();
        test::runLoop (20);
        EXPECT_EQ (main.last["Page"].toString(), c.page);
        EXPECT_EQ (juce::JSON::toString (main.last["extend"], true).removeCharacters (" "), c.keys);
    }

    EXPECT_EQ (int (extend["DetailType"]), 4) << "the caller's own object is left alone";
    EXPECT_FALSE (main.last.hasProperty ("StockList"));
    EXPECT_EQ (main.last["URL"].toString(), "https://a.b/c");
}
