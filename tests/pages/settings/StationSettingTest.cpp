#include "pages/settings/StationSetting.h"

#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"

namespace {

struct Stations : Account
{
    void SetUp() override
    {
        connectBroker();
        page = std::make_unique<StationSetting> (StationSetting::tradeTab);
        test::show (*page, 900, 570);
        ASSERT_TRUE (test::waitFor ([this] { return rows().size() == 2 && ! sites()[0].delay.empty() && ! sites()[1].delay.empty(); }));
    }

    const std::vector<CGenericTable::Row>& rows()  { return page->getSelector()->getTable().getRows(); }
    std::vector<SiteRecord>& sites()               { return SiteData::getInstance()->getSites (SiteData::tradeSites); }

    void clickChoice (int row)
    {
        auto& list = page->getSelector()->getTable().getListBox();
        const auto cell = list.getCellPosition (5, row, true);
        test::click (list, cell.getCentre().toFloat());
    }

    test::Theme theme { 0 };
    std::unique_ptr<StationSetting> page;
};

}

TEST_F (Stations, AnotherSiteIsUsedOnceItIsApplied)
{
    auto& data = *SiteData::getInstance();
    const auto before = data.getCurrentSite (SiteData::tradeSites).host;
    const int other = sites()[0].host == before ? 1 : 0;
    clickChoice (other);                                        // the program chooses
    test::findButton (*page, L"自动优选站点")->triggerClick();
    ASSERT_TRUE (test::waitFor ([&] { return ! data.isAutoSelect(); }));
    EXPECT_EQ (rows()[std::size_t (other)][4].text, "0");

    clickChoice (other);
    ASSERT_TRUE (test::waitFor ([&] { return rows()[std::size_t (other)][4].text == "1"; }));
    EXPECT_EQ (data.getCurrentSite (SiteData::tradeSites).host, before);

    page.reset();                                               // called off
    EXPECT_TRUE (data.isAutoSelect());
    page = std::make_unique<StationSetting> (StationSetting::tradeTab);
    test::show (*page, 900, 570);
    test::findButton (*page, L"自动优选站点")->triggerClick();
    ASSERT_TRUE (test::waitFor ([&] { return ! data.isAutoSelect() && rows().size() == 2 && rows()[std::size_t (other)][4].text == "0"; }));
    clickChoice (other);
    ASSERT_TRUE (test::waitFor ([&] { return rows()[std::size_t (other)][4].text == "1"; }));

    bool reconnected = false;
    trade.start ([&] (bool ok) { reconnected = ok; });
    test::findButton (*page, L"应用配置")->triggerClick();
    ASSERT_TRUE (test::waitFor ([&] { return data.getCurrentSite (SiteData::tradeSites).host != before; }));
}

TEST_F (Stations, AreChosenByKeys)
{
    test::findButton (*page, L"自动优选站点")->triggerClick();
    ASSERT_TRUE (test::waitFor ([] { return ! SiteData::getInstance()->isAutoSelect(); }));
    page->grabKeyboardFocus();
    const struct { int move, choose; std::size_t row; } cases[] { { juce::KeyPress::downKey, juce::KeyPress::returnKey, 0 }, { juce::KeyPress::downKey, juce::KeyPress::returnKey, 1 },
                                                                  { juce::KeyPress::upKey, juce::KeyPress::spaceKey, 0 } };
    for (const auto& [move, choose, row] : cases)
    {
        test::press (*page, juce::KeyPress (move));
        SiteData::getInstance()->notifyListeners (SiteData::measured);      // it may happen at any time
        test::press (*page, juce::KeyPress (choose));
        EXPECT_EQ (rows()[row][4].text, "1") << row;
    }
}

TEST_F (Stations, SitesNeverMeasuredAreMeasuredAndNotCalledDead)
{
    test::findButton (*page, L"行情站点选择")->triggerClick();
    bool calledDead = false;
    EXPECT_TRUE (test::waitFor ([&]
    {
        for (const auto& row : rows())
            calledDead |= row[1].text.contains (juce::String (L"已断开"));
        return page->getCurrentType() == SiteData::quoteSites && rows().size() == 2
            && rows()[0][3].text.containsOnly ("0123456789") && rows()[1][3].text.containsOnly ("0123456789");
    }));
    EXPECT_FALSE (calledDead);
}

TEST_F (Stations, ADeadSiteIsShownAsDeadAndSlowOnesInColour)
{
    const std::pair<const char*, juce::uint32> delays[] { { "29", 0xff22a875 }, { "30", 0xffff7700 }, { "59", 0xffff7700 }, { "60", 0xffd33232 } };
    for (const auto& [delay, colour] : delays)
    {
        sites()[0].delay = delay;
        SiteData::getInstance()->notifyListeners (SiteData::measured);
        EXPECT_EQ (rows()[0][3].colour.getARGB(), colour) << delay;
    }
    sites()[0].delay = "45";
    sites().insert (sites().begin(), { "没有地址", "", "1", "5", "0", false });
    sites().push_back ({ "上海备用站点", "192.0.2.1", "443", "", "0", false });
    SiteData::getInstance()->notifyListeners (SiteData::measured);
    ASSERT_EQ (rows().size(), 3u);
    EXPECT_EQ (rows()[2][1].text, juce::String (L"上海备用站点,已断开"));
    test::keepPicture (test::picture (*page), "stations");

    SiteData::getInstance()->setAutoSelect (false);
    clickChoice (1);                                            // the site without an address has no row
    EXPECT_TRUE (test::waitFor ([this] { return sites()[2].best; }));
}
