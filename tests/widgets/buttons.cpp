#include <gtest/gtest.h>

#include "analytics/Analytics.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "widgets/MarketFacts.h"
#include "widgets/buttons/COnOffBtn.h"
#include "widgets/buttons/CRadioButton.h"
#include "widgets/buttons/CTabBarVariants.h"
#include "widgets/buttons/CToggleButton.h"

using juce::String;

namespace {

struct Heard : TabBarListener
{
    void tabChanged (CTabBarComponent*, const String& id, int index, const String& text) override
    {
        events.add (id + ":" + String (index) + ":" + text);
        if (then)
            then();
    }
    void tabItemClicked (CTabBarComponent*, int index, int kind, const String& text) override
    {
        events.add (String (index) + "/" + String (kind) + "/" + text);
    }
    juce::StringArray events;
    std::function<void()> then;
};

std::vector<TabItem> tabs (int count)
{
    std::vector<TabItem> items;
    for (int i = 0; i < count; ++i)
        items.push_back ({ "id" + String (i), "tab " + String (i) });
    return items;
}

struct Bars : testing::Test
{
    const test::Theme theme { 0 };
    Heard heard;
};

}

TEST_F (Bars, GoBackThroughTheLastTenTabs)
{
    CTabBarComponent bar (&heard, tabs (12));
    for (int i = 1; i < 12; ++i)
        bar.clickTab (i);                                           // eleven changes
    EXPECT_EQ (heard.events[0], "id1:1:tab 1");
    for (int i = 10; i >= 1; --i)
    {
        EXPECT_TRUE (bar.goBack());
        EXPECT_EQ (bar.getCurrentIndex(), i);
    }
    EXPECT_FALSE (bar.goBack());
}

TEST_F (Bars, TellWhoeverListensNow)
{
    Heard later;
    CTabBarComponent bar (&heard);
    bar.setListener (&later);
    for (auto* text : { "a", "b" })
        bar.addTab (text);
    bar.clickTab (0);
    EXPECT_EQ (heard.events.size(), 0);
    EXPECT_EQ (later.events.joinIntoString (" "), ":0:a");
}

TEST_F (Bars, ForgetTabsThatAreGone)
{
    CTabBarComponent bar (&heard, tabs (8));
    bar.clickTab (1);
    bar.clickTab (7);
    bar.clickTab (6);
    bar.setTabs (tabs (3));
    EXPECT_EQ (bar.getCurrentIndex(), 0);
    EXPECT_TRUE (bar.goBack());                                     // past 6 and 7, to 1
    EXPECT_EQ (bar.getCurrentIndex(), 1);

    CTabBarComponent other (&heard, tabs (5));
    for (int i : { 2, 1, 4, 3 })
        other.clickTab (i);
    other.removeTab ("tab 1");                                      // the way here was 0, 2, 1, 4
    for (auto* text : { "tab 4", "tab 2", "tab 0" })
    {
        EXPECT_TRUE (other.goBack());
        EXPECT_EQ (other.getCurrentTabName(), text);
    }
    EXPECT_FALSE (other.goBack());
}

TEST_F (Bars, ScrollWhereTabsDoNotFit)
{
    CTabBarComponent bar (&heard, tabs (6));
    bar.setVisible (true);
    bar.setBounds (0, 0, 2000, 25);
    EXPECT_TRUE (bar.isTabShown ("tab 5"));
    const int tabWidth = bar.getTabAt (0)->getWidth();
    bar.setSize (tabWidth * 4, 25);                                 // three tabs and the arrows

    auto* right = dynamic_cast<juce::Button*> (bar.getComponentAt (bar.getWidth() - 5, 10));
    ASSERT_NE (right, nullptr);
    EXPECT_EQ (right->getButtonText(), ">");
    EXPECT_TRUE (bar.isTabShown ("tab 0"));
    EXPECT_FALSE (bar.isTabShown ("tab 4"));
    for (int i = 0; i < 10 && right->isEnabled(); ++i)
        bar.buttonClicked (right);
    EXPECT_TRUE (bar.isTabShown ("tab 5"));
    EXPECT_FALSE (bar.isTabShown ("tab 0"));
    EXPECT_EQ (heard.events[heard.events.size() - 1], ":0:");
    for (int index : { 5, 0, 2 })
    {
        bar.clickTab (index);                                       // a tab that is chosen is seen
        EXPECT_TRUE (bar.isTabShown (bar.getCurrentTabName()));
    }
    bar.setSize (2000, 25);
    EXPECT_TRUE (bar.isTabShown ("tab 0"));
}

TEST_F (Bars, MayBeDeletedByTheirListener)
{
    auto bar = std::make_unique<CTabBarComponent> (&heard, tabs (4));
    heard.then = [&] { bar.reset(); };
    test::show (*bar, 600, 25);
    test::click (*bar, bar->getTabAt (2)->getBounds().getCentre().toFloat());
    EXPECT_EQ (bar, nullptr);
    EXPECT_EQ (heard.events.joinIntoString (","), "id2:2:tab 2");
}

TEST_F (Bars, ShortenTheirTextsAndBringThemBack)
{
    CTabBarWithBorderLine bar (&heard);
    bar.setPageProperties (juce::JSON::parse (R"({"id":["a","b"],"text":["a long text","another long text"],"minitext":["a","b"],"current":"b"})"));
    for (auto [width, text] : { std::pair (600, "a long text"), std::pair (120, "a"), std::pair (600, "a long text") })
    {
        bar.setSize (width, 25);
        EXPECT_EQ (bar.getTabAt (0)->getButtonText(), text);
    }
    EXPECT_EQ (bar.getCurrentTabId(), "b");

    bar.setSize (120, 25);                                          // other tabs while the short texts are shown
    bar.setPageProperties (juce::JSON::parse (R"({"id":["c"],"text":["new"],"current":"c"})"));
    EXPECT_EQ (bar.getTabAt (0)->getButtonText(), "new");
}

TEST_F (Bars, FollowTheNamesOfTheUsersGroups)
{
    MarketFacts::MyStockResult tell;
    int forgotten = 0;
    marketFacts.watchMyStocks = [&] (auto f) { tell = f; return 5; };
    marketFacts.forgetMyStocks = [&] (int id) { forgotten = id; };
    {
        CTabBarButtonWithPopupMenu bar (&heard);
        bar.setPageProperties (juce::JSON::parse (R"({"item":[{"id":"1","text":"mine","icon":true},{"id":"2","text":"other"}],"current":"1"})"));
        bar.setVisible (true);
        bar.setSize (400, 25);
        tell (2, "renamed", "mine", 0);
        EXPECT_EQ (bar.getCurrentTabName(), "renamed");
        tell (1, "other", {}, 0);
        EXPECT_EQ (bar.getCurrentTabName(), "renamed");
        tell (1, "renamed", {}, 0);
        EXPECT_EQ (bar.getCurrentTabName(), String (L"默认"));

        auto* arrow = dynamic_cast<juce::Button*> (bar.getComponentAt (bar.getTabAt (0)->getRight() - 10, 12));
        bar.buttonClicked (arrow);
        bar.clickTab (1);
        EXPECT_EQ (heard.events.joinIntoString (","), String (L"0/1/默认,1/0/other"));
    }
    EXPECT_EQ (forgotten, 5);
    tell (1, "mine", {}, 0);                                        // too late: nobody is there
    marketFacts = {};
}

//======================================================================================================================
TEST (Buttons, ReportClicksAndEveryChangeOfState)
{
    const test::Theme theme (0);
    std::vector<std::string> sent;
    sys::analytics::setUp ([&] (auto& event, auto& properties)
    {
        sent.push_back (event + " " + std::get<std::string> (properties[0].second) + " " + std::get<std::string> (properties[1].second));
    });
    struct Reporting : CBuryTextButton { Reporting() : CBuryTextButton ("x", "buy", { "trade", "form" }) {} } reporting;
    CHvButton silent ("y");
    for (juce::Button* button : std::initializer_list<juce::Button*> { &reporting, &silent })
        button->triggerClick();
    test::waitFor ([&] { return ! sent.empty(); });
    test::runLoop (30);
    EXPECT_EQ (sent, std::vector<std::string> { "pcClick buy trade-form" });
    sys::analytics::setUp ({});

    std::vector<bool> changes;
    silent.onToggleChanged = [&] (bool on) { changes.push_back (on); };
    silent.setToggleState (true, juce::dontSendNotification);
    test::waitFor ([&] { return ! changes.empty(); });
    EXPECT_EQ (changes, std::vector<bool> { true });
}

TEST (Buttons, OneRadioButtonOfAGroupIsOn)
{
    const test::Theme theme (0);
    juce::Component page;
    std::vector<std::unique_ptr<CRadioButton>> choices;
    int selected = 0;
    for (int i = 0; i < 3; ++i)
    {
        choices.push_back (std::make_unique<CRadioButton> (7, i == 0, "choice"));
        choices[size_t (i)]->addToParent (&page);
        choices[size_t (i)]->setItemBounds ({ 0, i * 30, 100, 24 });
        choices[size_t (i)]->onSelected = [&selected, i] { selected = selected * 10 + i; };
    }
    test::show (page, 120, 100);
    test::click (page, { 60, 42 });                                 // the text of the second
    EXPECT_TRUE (test::waitFor ([&] { return selected != 0; }));
    test::runLoop (30);
    EXPECT_EQ (selected, 1);
    EXPECT_FALSE (choices[0]->getToggleState());
    EXPECT_TRUE (choices[1]->getToggleState());
    choices.clear();                                                // with the mouse still on one of them
    test::moveMouse (page, { 60, 70 });
}

TEST (Buttons, SwitchesShowAndTellTheirState)
{
    const test::Theme theme (0);
    std::vector<juce::Image> images;
    ASSERT_TRUE (CImageMgr::getInstance()->getImages (pictures::switchWhiteOn, images));
    COnOffTextBtn button ("messages", false, true, 8, true);
    int told = -1;
    button.onToggle = [&] (bool on) { told = on; };
    test::show (button, 200, 24);
    const auto colourAt = [&] { return test::picture (button).getPixelAt (180, 5).getARGB(); };
    EXPECT_EQ (colourAt(), images[1].getPixelAt (20, 3).getARGB());
    test::click (button, { 180, 12 });
    EXPECT_TRUE (test::waitFor ([&] { return told == 1; }));
    test::moveMouse (button, { 10, 12 });
    EXPECT_EQ (colourAt(), images[0].getPixelAt (20, 3).getARGB());
    EXPECT_TRUE (button.isOn());
}
