/*
 * Tests CombineComponent, a container that shows one of several panels at a time, with the panels
 * of Panels.h, which remember the last code they were sent. Each test builds a container from
 * JSON, presses its tabs or sends it a code, and asks it for its current panel. Codes travel as
 * messages, so the message loop has to run between sending and checking.
 */
#include <gtest/gtest.h>

#include "Panels.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/page/CombineComponent.h"
#include "harness/BuiltInMarket.h"
#include "harness/Theme.h"
#include "harness/Window.h"

namespace {

struct Containers : testing::Test
{
    ~Containers() override                      { my_stock_interface_mgr::releaseInstance(); }

    // more goes in before the closing brace, so it has to begin with a comma. Of the four contents
    // only the first two can be shown: 7 is no object and NoSuchPanel is not registered.
    static juce::var tabs (const char* more = "")
    {
        return juce::JSON::parse (juce::String::fromUTF8 (R"({"MenuTabBar": {"id": ["a", "b"], "text": ["一", "二"], "current": "a"}, "minimizeButton": true,
            "CombineContent": [{"ContentName": "ReportList"}, {"ContentName": "KChart_2"}, 7, {"ContentName": "NoSuchPanel"}])") + more + "}");
    }

    const test::Theme dark { 0 };
    const test::PanelTypes types;
    const test::BuiltInMarket market;
};

// The container's parent, which counts how often it is asked to lay out the page again.
struct Node : BaseComponent::Listener
{
    void showInPage (bool v) override           { shown = v; }
    void relayoutPage() override                { ++layouts; }
    void setFixedWidth (int) override           {}

    bool shown = true;
    int layouts = 0;
};

}

TEST_F (Containers, ANewTabShowsTheStockOfThePage)
{
    CombineComponent container ("Tabs", {});
    container.setPageProperties (tabs());
    container.setBounds (0, 0, 400, 300);
    ASSERT_NE (container.getCurrentTab(), nullptr);
    EXPECT_EQ (container.getCurrentTab()->getComponentName(), "ReportList");
    EXPECT_EQ (container.getCurrentTab()->getHeight(), 276);

    ComponentRouter::getInstance()->sendMessage (R"({"TO_COMPONENT_NAME": "Tabs", "FunctionNo": 200, "Code": "SZ000001"})");
    test::runLoop (20);
    EXPECT_EQ (container.getCurrentCode(), "SZ000001");

    // The second tab was not shown when the message came, so the code has to be handed on to its
    // panel for the last check to hold.
    container.tabChanged (nullptr, "b", 1, L"二");
    test::runLoop (20);
    EXPECT_EQ (container.getCurrentTab()->getComponentName(), "KChart_2");
    EXPECT_EQ (container.getCurrentCode(), "SZ000001");

    for (int index : { -1, 2, 3, 4 })                           // no object, no such panel, no such tab
        container.showTab (index, true);

    EXPECT_EQ (container.getCurrentTab()->getComponentName(), "KChart_2");
}

TEST_F (Containers, MinimisesToItsTabBar)
{
    Node node;
    CombineComponent container ("Tabs", {});
    container.setParentContent (&node);
    // typeLinkage picks the second panel here, although "current" names tab a.
    container.setPageProperties (tabs (R"(, "typeLinkage": 2)"));
    EXPECT_EQ (container.getCurrentTab()->getComponentName(), "KChart_2");
    EXPECT_TRUE (container.hasExtensionButton());

    // Each press turns the mode over, and three presses make the three layouts counted below.
    for (int expected : { 2, 1, 2 })
    {
        container.tabChanged (nullptr, "minimized", 0, {});
        EXPECT_EQ (container.getSizeMode(), expected);
    }

    EXPECT_EQ (container.getExtraHeight(), 26);
    EXPECT_EQ (node.layouts, 3);
}

TEST_F (Containers, FollowTheKindOfStock)
{
    Node node;
    CombineComponent container ("Tabs", {});
    container.setParentContent (&node);
    container.setPageProperties (juce::JSON::parse (R"({"AssociateWithStock": [
        {"typeStock": 1, "ContentName": "ReportList_stock", "Archive": {}}, {"typeStock": 2, "ContentName": "ReportList_sector"}, {"typeStock": 0, "ContentName": ""}]})"));
    EXPECT_EQ (container.getCurrentTab(), nullptr);

    // A share and an index: the container has to replace the first panel by the second when the
    // kind changes.
    const std::pair<const char*, const char*> cases[] = { { "SH600000", "ReportList_stock" }, { "SH000001", "ReportList_sector" } };

    for (auto& [code, panel] : cases)
    {
        container.postMessage (new CallsMessage (messageText ({ { "FunctionNo", 200 }, { "Code", code } })));
        test::runLoop (20);
        ASSERT_NE (container.getCurrentTab(), nullptr) << code;
        EXPECT_EQ (container.getCurrentTab()->getComponentName(), panel) << code;
    }
}
