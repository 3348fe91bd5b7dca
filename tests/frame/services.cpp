#include <gtest/gtest.h>

#include "Panels.h"
#include "frame/page/BaseContent.h"
#include "frame/page/ReadJson.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "settings/CustomMgr.h"

using juce::var;

namespace {

// Panels of the given types, for as long as the test runs.
struct Types
{
    explicit Types (juce::StringArray list) : types (std::move (list))
    {
        for (auto& type : types)
            pageServices().panels[type] = [] (auto& request) { return std::make_unique<test::Panel> (request.name, request.title, request.pageState); };
    }

    ~Types()
    {
        for (auto& type : types)
            pageServices().panels.erase (type);
        ComponentRouter::releaseInstance();
        CustomMgr::releaseInstance();
    }

    const juce::StringArray types;
};

}

TEST (PageFiles, APickOfTheSearchReachesAStockByItsPageOnly)
{
    const test::Theme dark (0);
    const Types types { { "StockDetail", "MinuteView", "KChart", "TimeDetail", "PriceDetail", "CommodityInfo", "SingleStockInfo", "WebBrowser" } };
    const std::pair<const char*, bool> pages[] = { { "stock_detail.json", true }, { "min.json", false }, { "kline.json", false }, { "min4.json", false },
                                                   { "timedetail.json", false }, { "pricedetail.json", false }, { "f10.json", false } };

    for (auto& [name, isReached] : pages)
    {
        var description;
        ASSERT_TRUE (readPageFile (name, description)) << name;
        BaseContent page;
        page.buildPage (description, {});
        ASSERT_NE (page.findMainModulePanel(), nullptr) << name;
        EXPECT_EQ (ComponentRouter::getInstance()->broadcastMessage (messageText ({ { "FunctionNo", 200 }, { "BY_COMPONENT_NAME", "KEYBOARDSPIRIT" }, { "Code", "SZ000001" } })),
                   isReached) << name;
    }
}

TEST (PageFiles, OnlyThoseInTheirFolderAreRead)
{
    var description;
    for (auto* name : { "../Page/min.json", "/etc/hostname", "..", "", "min", ".json", "..\\min.json", "none.json" })
        EXPECT_FALSE (readPageFile (name, description)) << name;
}

TEST (PageServices, AnInstanceThatNobodyReleasesIsAnError)
{
    auto& releases = pageServices().releases;
    const auto before = releases;
    int released = 0;
    releases["CSomeMgr"] = [&] { ++released; };
    EXPECT_THROW (checkPageInstances ({ "CTradeFactory", "WebDialog" }), std::logic_error);
    EXPECT_NO_THROW (checkPageInstances ({ "CTradeFactory", "CSomeMgr" }));
    releasePageInstance ("CSomeMgr");
    releasePageInstance ("CTradeFactory");
    EXPECT_EQ (released, 1);
    releases = before;
}
