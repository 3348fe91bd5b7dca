#include "frame/bars/sidebar/SidebarComponent.h"

#include <gtest/gtest.h>

#include "harness/Theme.h"
#include "harness/Window.h"

namespace {

juce::var entry (const char* current)
{
    return juce::JSON::parse (juce::String (R"({"current": )") + current + R"(, "FUNCLIST": [
        { "id": "200", "title": "group", "child": [ { "id": "201", "title": "a" }, { "id": "205", "title": "b" } ] }, { "id": "300", "title": "c" } ] })");
}

}

TEST (SideBar, OpensWithTheItemThatThePageNames)
{
    const test::Theme theme { 0 };
    const std::pair<const char*, const char*> cases[] { { "0", "201" }, { "1", "201" }, { "3", "201" }, { "205", "205" }, { "999", "" } };
    for (const auto& [current, id] : cases)
    {
        SidebarComponent bar ("bar", {});
        bar.setPageProperties (entry (current));
        EXPECT_EQ (bar.getCurrentId(), id) << current;
    }
}

TEST (SideBar, ItsOwnerMayRefuseAChoiceAndGoBack)
{
    const test::Theme theme { 0 };
    CSideBarComponentVertical bar ("bar", {});
    juce::StringArray told;
    bool accept = true;
    bar.onSelected = [&] (const SidebarItem&, const juce::String& id) { told.add (id); return accept; };
    std::vector<SidebarItem> items;
    for (int i = 0; i < 14; ++i)
        items.push_back ({ juce::String (i), "item", {}, {}, 0, {} });
    bar.setItems (items);
    bar.selectItem (0, false);
    bar.selectItem (0, false);
    EXPECT_EQ (told.joinIntoString (","), "0");
    accept = false;
    bar.selectItem (1, false);
    EXPECT_EQ (bar.getCurrentId(), "0");
    EXPECT_FALSE (bar.goBack());
    accept = true;
    for (int i = 1; i < 14; ++i)
        bar.selectItem (i, false);
    int steps = 0;
    while (bar.goBack())
        ++steps;
    EXPECT_EQ (steps, 10);
    EXPECT_EQ (bar.getCurrentId(), "3");                // the ten latest, in order
}

TEST (SideBar, KeepsItsLastItemInALowWindow)
{
    const test::Theme theme { 0 };
    SidebarComponent bar ("bar", {});
    std::vector<SidebarItem> items;
    for (int i = 0; i < 6; ++i)
        items.push_back ({ juce::String (i), juce::String (L"分时"), {}, {}, 0, {} });
    bar.setItems (items);
    for (const int height : { 1000, 300, 220 })
    {
        bar.setSize (32, height);
        const auto* last = bar.getChildComponent (bar.getNumChildComponents() - 1);
        EXPECT_LE (last->getBottom(), height);
        EXPECT_GE (last->getHeight(), 30);
    }
}
