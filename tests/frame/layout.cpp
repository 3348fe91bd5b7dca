/*
 * Tests how BaseContent builds a tree of panels from the JSON of a page and divides the page's
 * area among them. build makes a new page of 1000 by 600, find looks up a panel in the tree by
 * name, and place gives its rectangle within the page. A panel has a place only while it is
 * showing, so test::show has to come before place. Tests then press the panels' buttons, resize or
 * rebuild the page, and ask again.
 */
#include <gtest/gtest.h>

#include "Panels.h"
#include "data/account/CUserMgr.h"
#include "frame/page/BaseContent.h"
#include "frame/page/ReadJson.h"
#include "harness/Saved.h"
#include "harness/SignIn.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "settings/CustomMgr.h"

using juce::Rectangle;
using juce::var;

namespace {

struct Layout : testing::Test
{
    ~Layout() override                      { page.reset(); CustomMgr::releaseInstance(); CUserMgr::releaseInstance(); test::forgetSaved(); }

    BaseContent& build (const char* text, const PageParams& params = {}, const var& state = {})
    {
        page = std::make_unique<BaseContent>();
        page->setSize (1000, 600);
        page->buildPage (juce::JSON::parse (juce::String::fromUTF8 (text)), params, state);
        // The size was set before the page had parts, so the layout has to be asked for once they
        // are there.
        page->resized();
        return *page;
    }

    // Where a panel lies in the page.
    Rectangle<int> place (const juce::String& name)
    {
        auto* panel = find (*page, name);
        return panel != nullptr && panel->isShowing() ? page->getLocalArea (panel, panel->getLocalBounds()) : Rectangle<int>();
    }

    // Searches depth first, the first part before the second. The result belongs to the page, so
    // the next build or page.reset leaves it dangling.
    test::Panel* find (const BaseContent& node, const juce::String& name) const
    {
        for (auto* child : { node.getFirst(), node.getSecond() })
            if (child != nullptr)
                if (auto* found = find (*child, name))
                    return found;

        return node.getPanel() != nullptr && node.getPanel()->getComponentName() == name ? dynamic_cast<test::Panel*> (node.getPanel()) : nullptr;
    }

    const test::Theme dark { 0 };
    const test::PanelTypes types;
    std::unique_ptr<BaseContent> page;
};

}

TEST_F (Layout, PartsGetTheirShare)
{
    // The line between two parts takes its pixel from the second: with WIDTH 300 the first gets
    // 700, the line is at 700, and 299 remain from 701. HIGHTPERCENT 0.6 of 600 gives 360, the
    // line, then 239. A part without a known panel leaves its place to the other, even when
    // nested. With HIGHT 100 in the second part, that part keeps its full size and two pixels lie
    // between: 498 + 2 + 100.
    const struct { const char* page; std::vector<std::pair<const char*, Rectangle<int>>> places; } cases[] = {
        { R"({"RESIZEBAR": 0, "RESIZEDCOMPONENT": 2, "FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT":
              {"WIDTH": 300, "RESIZEBAR": 1, "HIGHTPERCENT": 0.6, "FIRSTCOMPONENT": {"CONTENTNAME": "B"}, "SECONDCOMPONENT": {"CONTENTNAME": "C"}}})",
          { { "A", { 0, 0, 700, 600 } }, { "B", { 701, 0, 299, 360 } }, { "C", { 701, 361, 299, 239 } } } },
        { R"({"RESIZEDCOMPONENT": 2, "FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT": {"CONTENTNAME": "unknown", "WIDTH": 300}})",
          { { "A", { 0, 0, 1000, 600 } } } },
        { R"({"RESIZEBAR": 1, "HIGHTPERCENT": 0.6, "FIRSTCOMPONENT": {"FIRSTCOMPONENT": {"CONTENTNAME": "unknown"}, "SECONDCOMPONENT": {"CONTENTNAME": "A"}},
              "SECONDCOMPONENT": {"FIRSTCOMPONENT": {"CONTENTNAME": "unknown"}, "SECONDCOMPONENT": {"CONTENTNAME": "unknown"}}})",
          { { "A", { 0, 0, 1000, 600 } } } },
        { R"({"WIDTHPERCENT": 0.29, "FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT": {"CONTENTNAME": "B_2"}})",
          { { "A", { 0, 0, 290, 600 } }, { "B_2", { 291, 0, 709, 600 } } } },
        { R"({"FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT": {"CONTENTNAME": "B"}})",
          { { "B", { 1, 0, 999, 600 } } } },
        { R"({"RESIZEBAR": 1, "RESIZEDCOMPONENT": 1, "FIRSTCOMPONENT": {"CONTENTNAME": "A", "HIGHT": 100}, "SECONDCOMPONENT": {"CONTENTNAME": "B"}})",
          { { "A", { 0, 0, 1000, 100 } }, { "B", { 0, 101, 1000, 499 } } } },
        { R"({"RESIZEBAR": 1, "RESIZEDCOMPONENT": 2, "FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT": {"CONTENTNAME": "B", "HIGHT": 100}})",
          { { "A", { 0, 0, 1000, 498 } }, { "B", { 0, 500, 1000, 100 } } } },
        { R"({"CONTENTNAME": "A", "FIRSTCOMPONENT": {"CONTENTNAME": "B"}})", { { "A", { 0, 0, 1000, 600 } } } } };

    for (auto& c : cases)
    {
        build (c.page);
        test::show (*page, 1000, 600);

        for (auto& [name, expected] : c.places)
            EXPECT_EQ (place (name), expected) << name << ": " << place (name).toString();
    }
}

TEST_F (Layout, APartOpensAndClosesAndStaysSo)
{
    const char* text = R"({"RESIZEBAR": 0, "RESIZEDCOMPONENT": 2, "EXTENDBUTTONTYPE": 4, "Archive": {"ArchiveName": "side", "extendButton": false},
        "FIRSTCOMPONENT": {"CONTENTNAME": "KChart"}, "SECONDCOMPONENT": {"CONTENTNAME": "B", "WIDTH": 300}})";
    build (text);
    test::show (*page, 1000, 600);
    EXPECT_EQ (place ("KChart").getWidth(), 1000);
    EXPECT_TRUE (place ("B").isEmpty());

    page->setVisible (false);
    page->setVisible (true);
    EXPECT_TRUE (place ("B").isEmpty()) << "hidden parts stay hidden when the page comes back";
    // -1 only asks and changes nothing: the toggle below still finds the part closed and opens it.
    EXPECT_FALSE (find (*page, "KChart")->callbackC (-1)) << "the chart's button shows which way it leads";

    find (*page, "KChart")->toggle();
    EXPECT_EQ (place ("KChart").getWidth(), 700);
    EXPECT_EQ (place ("B").getWidth(), 299);

    var others (new juce::DynamicObject());
    others.getDynamicObject()->setProperty ("MainChart", "MA");
    // others says nothing about the button, yet the part has to stay open, and building the page
    // must not lose MainChart.
    CustomMgr::getInstance()->setValue ("side", others);        // the chart keeps its settings under the same name
    build (text);
    test::show (*page, 1000, 600);
    EXPECT_EQ (place ("B").getWidth(), 299) << "as the user left it";
    var kept;
    CustomMgr::getInstance()->getValue ("side", kept);
    EXPECT_EQ (kept["MainChart"].toString(), "MA");

    find (*page, "KChart")->toggle();
    EXPECT_EQ (place ("KChart").getWidth(), 1000);

    test::signIn();
    // The page closes after the sign-in, so whatever it saved now would go to the new user, whose
    // "side" has to be empty.
    page.reset();
    CustomMgr::getInstance()->getValue ("side", kept);
    EXPECT_TRUE (kept.isVoid()) << "the next user has his own";
}

TEST_F (Layout, ANeighbourTakesThePlaceOfAMinimisedPanel)
{
    build (R"({"RESIZEBAR": 1, "HIGHTPERCENT": 0.5, "FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT": {"CONTENTNAME": "B"}})");
    test::show (*page, 1000, 600);
    // This changes the panel alone, so the page is laid out by hand. The panel's extra height of
    // 26 holds the line and 25 pixels of B: 574 + 1 + 25.
    find (*page, "B")->setSizeMode (2);
    page->resized();
    EXPECT_EQ (place ("A").getHeight(), 574);
    EXPECT_EQ (place ("B"), Rectangle<int> (0, 575, 1000, 25));
}

TEST_F (Layout, APageNamesTheColourOfAllLinesBetweenItsParts)
{
    build (R"({"RESIZEBAR": 1, "HIGHTPERCENT": 0.5, "LINECOLOUR": "ff123456", "FIRSTCOMPONENT": {"CONTENTNAME": "A"},
               "SECONDCOMPONENT": {"RESIZEBAR": 0, "WIDTHPERCENT": 0.5, "FIRSTCOMPONENT": {"CONTENTNAME": "B"}, "SECONDCOMPONENT": {"CONTENTNAME": "C"}}})");
    const auto picture = test::picture (*page);
    // Row 300 is the outer line and column 500 the inner one, whose node names no colour and takes
    // that of the page.
    EXPECT_EQ (picture.getPixelAt (200, 300), juce::Colour (0xff123456));
    EXPECT_EQ (picture.getPixelAt (500, 400), juce::Colour (0xff123456));
}

TEST_F (Layout, TheTradingPanelKeepsThePlaceItAskedFor)
{
    // A panel made under this name counts as the trading panel. PanelTypes does not erase it, so
    // the test does so at its end.
    pageServices().panels["StockTrade"] = pageServices().panels["A"];
    build (R"({"RESIZEBAR": 1, "HIGHTPERCENT": 0.5, "EXTENDBUTTONTYPE": 1, "FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT": {"CONTENTNAME": "StockTrade"}})");
    test::show (*page, 1000, 600);
    EXPECT_TRUE (page->hasTradePanel());
    auto* trade = find (*page, "StockTrade");

    // Mode 1 gives the trading panel everything, 2 gives it nothing, and 0 leaves the upper part
    // 0.6, not the 0.5 of the page: 240 of 400. The size changes after the mode is set, so the
    // mode has to last.
    const struct { int mode, height, upper; } cases[] = { { 1, 400, 0 }, { 2, 500, 500 }, { 0, 400, 240 }, { 1, 600, 0 } };
    for (auto& c : cases)
    {
        trade->callbackD (c.mode);
        page->setSize (1000, c.height);
        EXPECT_EQ (page->getFirst()->getHeight(), c.upper) << c.mode;
        EXPECT_NEAR (page->getSecond()->getHeight(), c.height - c.upper, 1) << c.mode;
    }

    trade->toggle();
    EXPECT_TRUE (place ("A").isEmpty());
    trade->toggle();
    EXPECT_EQ (place ("A").getHeight(), 360) << "opened again by its own button";

    build (R"({"RESIZEBAR": 1, "HIGHTPERCENT": 0.65, "FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT": {"CONTENTNAME": "StockTrade"}})");
    test::show (*page, 1000, 600);
    // Here the page's own 0.65 is more than 0.6 and stays: 390 of 600 instead of 360.
    page->adjustTradeSplit (true);                              // as for every page of a small window
    find (*page, "StockTrade")->callbackD (0);
    EXPECT_EQ (place ("A").getHeight(), 390) << "a chart needs more than a list";
    pageServices().panels.erase ("StockTrade");
}

TEST_F (Layout, APanelLearnsOfThePageItStandsIn)
{
    PageParams params;
    params.code = "SZ000001";
    params.sourceLinkage = "HS_A";
    build (R"({"FIRSTCOMPONENT": {"CONTENTNAME": "A", "Archive": {"mainModule": true}},
               "SECONDCOMPONENT": {"CONTENTNAME": "B", "Archive": {"DefaultCode": "SH000001", "initModule": 0},
                                   "LINKAGE": [{"funcno": 200, "byComponentName": ["A"]}]}})", params);
    test::runLoop (20);
    // A has no DefaultCode and gets the code of the page; B's own goes before it.
    EXPECT_EQ (find (*page, "A")->code, "SZ000001");
    EXPECT_EQ (find (*page, "B")->code, "SH000001");
    EXPECT_EQ (page->findMainModulePanel(), find (*page, "A"));
    // An initModule of 0 still marks the panel.
    EXPECT_EQ (page->findInitModulePanel(), find (*page, "B"));
    EXPECT_EQ (find (*page, "A")->getPageParams()->sourceLinkage, "HS_A");
    EXPECT_TRUE (find (*page, "B")->isSubscribed (200, "A"));
    EXPECT_FALSE (find (*page, "B")->isSubscribed (200, "a"));
}

TEST_F (Layout, ABrokenPageFileDoesNoHarm)
{
    // Nothing is expected but that building, painting and the message loop come through. The sizes
    // 1e300 and -9e18 do not fit into an int.
    for (auto* text : { "[]", "7", "{}", R"({"CONTENTNAME": "NoSuchPanel_1"})", R"({"CONTENTNAME": {"a": 1}, "Archive": 7})",
                        R"({"CONTENTNAME": "A", "Archive": "x", "LINKAGE": {"funcno": []}})", R"({"CONTENTNAME": "WebBrowser"})",
                        R"({"WIDTHPERCENT": "nan", "RESIZEBAR": 1e300, "FIRSTCOMPONENT": 1, "SECONDCOMPONENT": []})",
                        R"({"RESIZEDCOMPONENT": 1, "FIRSTCOMPONENT": {"CONTENTNAME": "A", "WIDTH": 1e300}, "SECONDCOMPONENT": {"CONTENTNAME": "B", "WIDTH": -5}})",
                        R"({"RESIZEBAR": 1, "RESIZEDCOMPONENT": 2, "FIRSTCOMPONENT": {"CONTENTNAME": "A"}, "SECONDCOMPONENT": {"CONTENTNAME": "B", "HIGHT": -9e18}})" })
    {
        build (text);
        test::picture (*page);
        test::runLoop (5);
    }

    var out;
    // Nesting this deep would exhaust the stack of a parser that calls itself for each level, so
    // readJson has to refuse it.
    EXPECT_FALSE (readJson (juce::String::repeatedString ("[", 1000000), out));
    EXPECT_FALSE (readJson (juce::String::repeatedString (R"({"a":)", 300000), out));
    // Brackets inside strings are no nesting, and an escaped quote does not end a string.
    EXPECT_TRUE (readJson (R"(["[[[[{{", {"a": "\"["}])", out));
    EXPECT_EQ (out.size(), 2);
}
