/*
 * Tests the way back through the pages and what pages remember. CBackQueue holds the pages in the
 * order shown: goBack drops the current one and returns the one before it. CPageMgr keeps the
 * parameters and saved state of a page, and goBack returns the page with that state. CPageMgr is a
 * singleton, so the fixture releases it after each test.
 */
#include <gtest/gtest.h>

#include "frame/page/CPageMgr.h"
#include "frame/window/CBackQueue.h"
#include "harness/Theme.h"

namespace {

struct History : testing::Test
{
    ~History() override                         { CPageMgr::releaseInstance(); }

    static PageParams code (const char* text)   { PageParams p; p.code = text; return p; }

    const test::Theme dark { 0 };
    CPageMgr& pages = *CPageMgr::getInstance();
    CBackQueue queue;
};

}

TEST_F (History, GoesBackThroughThePages)
{
    EXPECT_EQ (queue.current().page, "mystock.json");
    queue.setCurrentCode ("SH600000");
    EXPECT_EQ (queue.current().params.code, "") << "no page yet";

    // The second b.json in a row adds no step, so the queue holds a, b, a. Further down, b.json is
    // pushed while it is current and only takes the new parameters.
    for (auto* page : { "a.json", "b.json", "b.json", "a.json" })
        queue.push (page, code (page));

    queue.setCurrentCode ("SZ000001");
    EXPECT_EQ (queue.goBack().page, "b.json");
    auto other = code ("SH600000");
    other.sourceLinkage = "SH_B";
    queue.push ("b.json", other);
    queue.push ("c.json", {});
    const auto back = queue.goBack();
    EXPECT_EQ (back.page + back.params.sourceLinkage, "b.jsonSH_B") << "as it was shown last";
    EXPECT_EQ (queue.goBack().page, "a.json");
    EXPECT_EQ (queue.goBack().page, "");
}

TEST_F (History, KeepsTheLastTwentyPages)
{
    for (int i = 1; i <= 25; ++i)
        queue.push (juce::String (i), {});

    // Twenty pages lie behind the current one, 25: 24 down to 5. Pages 1 to 4 have dropped out.
    for (int i = 24; i >= 5; --i)
        EXPECT_EQ (queue.goBack().page, juce::String (i));

    EXPECT_EQ (queue.goBack().page, "");
}

TEST_F (History, APageComesBackAsItWasLeft)
{
    pages.openPage ("a.json", code ("SH600000"));
    queue.push ("a.json", code ("SH600000"));
    juce::var state (new juce::DynamicObject());
    state.getDynamicObject()->setProperty ("browserId", 15);
    pages.savePageState ("a.json", state);
    pages.openPage ("b.json", {});
    queue.push ("b.json", {});
    EXPECT_EQ (int (queue.goBack().params.extend["browserId"]), 15);
    EXPECT_EQ (pages.getPage ("a.json").browserId, 15);

    // Opening a page again replaces its code but keeps the state saved before.
    pages.openPage ("a.json", code ("SZ000002"));
    EXPECT_EQ (pages.getPage ("a.json").params.code, "SZ000002");
    EXPECT_EQ (int (pages.getPage ("a.json").params.extend["browserId"]), 15);
    EXPECT_EQ (pages.getPages().size(), 3u);
    EXPECT_FALSE (pages.hasPage ("c.json"));
}

TEST_F (History, PagesHaveTitles)
{
    // Titles are found with or without ".json", but upper and lower case count.
    const std::pair<const char*, const wchar_t*> cases[] = { { "mystock", L"自选股" }, { "mystock.json", L"自选股" },
                                                             { "min9.json", L"多股同列" }, { "Mystock.json", L"" }, { "", L"" } };

    for (auto& [page, title] : cases)
        EXPECT_EQ (CPageMgr::getPageTitle (page), juce::String (title)) << page;
}
