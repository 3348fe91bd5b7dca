#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/quotes/CRecentBrowseDataMgr.h"
#include "data/quotes/Global_QuoteDataMgr.h"
#include "frame/page/BaseContent.h"
#include "frame/page/ReadJson.h"
#include "harness/BuiltInMarket.h"
#include "harness/Find.h"
#include "harness/Saved.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/stock/SingleVarietyInformation.h"
#include "pages/stock/StockFigures.h"
#include "pages/stock/Stock_Detail.h"
#include "pages/stock/install.h"
#include "settings/CustomMgr.h"

namespace {

// As the main content does it: whoever follows the sender gets the stock.
struct Router final : BaseComponent
{
    Router() : BaseComponent ("MAINCOMPONENT", {}) {}

    void handleMessage (const juce::Message& message) override
    {
        BaseComponent::handleMessage (message);
        if (juce::var command; getMessageData (command) && int (command["FunctionNo"]) == 200)
            ComponentRouter::getInstance()->broadcastMessage (messageText (command));
    }
};

// Stands for a chart: counts what it is told, and hands the stock on as charts do.
struct Chart final : StockPanel
{
    using StockPanel::StockPanel;
    void showStock (const std::string& code) override    { shown.push_back (code); }
    bool keyPressed (const juce::KeyPress& key) override { return key == juce::KeyPress::escapeKey && std::exchange (isCrossHairShown, false); }
    juce::var getArchiveData() override
    {
        juce::DynamicObject::Ptr state (new juce::DynamicObject());
        state->setProperty ("Window", getCurrentCode());
        return state.get();
    }
    void handleMessage (const juce::Message& message) override
    {
        StockPanel::handleMessage (message);
        if (juce::var command; getMessageData (command) && command["extend"].hasProperty ("Window"))
            window = command["extend"]["Window"].toString();
    }
    static inline bool isCrossHairShown = false;
    static inline std::vector<std::string> shown;
    static inline juce::String window;
};

struct StockPage : testing::TestWithParam<int>
{
    StockPage()
    {
        installStockPage();
        for (auto* type : { "MinuteView", "KChart", "WebBrowser" })
            pageServices().panels[type] = [] (auto& r) { return std::make_unique<Chart> (r.name); };
        Chart::shown.clear();
        router = std::make_unique<Router>();
        page = std::make_unique<BaseContent>();
    }

    ~StockPage() override
    {
        page = nullptr;
        router = nullptr;
        ComponentRouter::releaseInstance();
        CRecentBrowseDataMgr::releaseInstance();
        Global_QuoteDataMgr::releaseInstance();
        CustomMgr::releaseInstance();
        CUserMgr::releaseInstance();
        pageServices().panels.clear();
        test::forgetSaved();
    }

    void open (const juce::String& code, const juce::var& left = {}, const juce::var& asked = {})
    {
        juce::var description;
        ASSERT_TRUE (readPageFile ("stock_detail.json", description));
        PageParams params;
        params.code = code;
        params.extend = left;
        page->buildPage (description, params, asked);
        test::show (*page, 1280, 680);
        ASSERT_TRUE (allShow (code));
    }

    Stock_Detail& detail()                           { return *test::find<Stock_Detail> (*page); }
    SingleVarietyInformation* column()               { return test::find<SingleVarietyInformation> (*page); }

    bool allShow (const juce::String& code)
    {
        return test::waitFor ([&]
        {
            auto* side = column();
            return side != nullptr && side->getCurrentCode() == code && detail().getCurrentCode() == code
                && ! test::find<StockPanel> (*page, [&] (StockPanel& panel) { return panel.isShowing() && panel.getCurrentCode() != code; });
        });
    }

    bool escape()                                    { return page->dispatchKey (juce::KeyPress (juce::KeyPress::escapeKey)) || page->goBack(); }

    static void pick (const juce::String& code)      // in the search
    {
        ComponentRouter::getInstance()->broadcastMessage (messageText ({ { "FunctionNo", 200 }, { "BY_COMPONENT_NAME", "KEYBOARDSPIRIT" }, { "Code", code } }));
    }

    const test::Theme theme { GetParam() };
    const test::BuiltInMarket market;
    std::unique_ptr<Router> router;
    std::unique_ptr<BaseContent> page;
};

}

TEST_P (StockPage, FollowsOnePickEverywhereOnce)
{
    open ("SH600000");
    EXPECT_EQ (detail().getViewKind(), 0);
    EXPECT_FALSE (escape());
    pick ("SZ000001");
    ASSERT_TRUE (allShow ("SZ000001"));
    test::runLoop (50);
    EXPECT_EQ (Chart::shown, std::vector<std::string> ({ "SH600000", "SZ000001" }));

    // Another part of the page goes on with the stock that the user came to.
    for (const int kind : { 1, 4, 5 })
    {
        detail().handleMessage (CallsMessage (messageText ({ { "FunctionNo", 215 }, { "DetailType", kind } })));
        EXPECT_EQ (detail().getViewKind(), kind);
        ASSERT_TRUE (allShow ("SZ000001")) << kind;
        test::runLoop (200);
        test::keepPicture (test::picture (*page), "stock-" + juce::String (kind) + (GetParam() == 0 ? "-dark" : "-light"));
    }
    detail().handleMessage (CallsMessage (messageText ({ { "FunctionNo", 215 }, { "DetailType", 5 }, { "stock", "SH600001" } })));
    ASSERT_TRUE (allShow ("SH600001"));

    EXPECT_TRUE (escape());
    EXPECT_EQ (detail().getViewKind(), 4);
    detail().handleMessage (CallsMessage (messageText ({ { "FunctionNo", 215 }, { "DetailType", 1 } })));
    Chart::isCrossHairShown = true;
    EXPECT_TRUE (escape());
    EXPECT_EQ (detail().getViewKind(), 1) << "what is open in the chart goes first";
    EXPECT_TRUE (escape());
    EXPECT_EQ (detail().getViewKind(), 4);
    ASSERT_TRUE (allShow ("SH600001"));
}

TEST_P (StockPage, IsFoundAsItWasLeft)
{
    open ("SH600000");
    detail().handleMessage (CallsMessage (messageText ({ { "FunctionNo", 215 }, { "DetailType", 1 } })));
    ASSERT_TRUE (allShow ("SH600000"));
    const auto left = page->getPageState();
    page = std::make_unique<BaseContent>();
    Chart::window.clear();
    open ("SH600000", left);                         // the way back
    EXPECT_EQ (detail().getViewKind(), 1);
    EXPECT_TRUE (test::waitFor ([] { return Chart::window == "SH600000"; }));

    page = std::make_unique<BaseContent>();
    juce::DynamicObject::Ptr asked (new juce::DynamicObject());
    asked->setProperty ("DetailType", 0);
    Chart::window.clear();
    open ("SH600000", {}, asked.get());              // from a list
    EXPECT_EQ (detail().getViewKind(), 0);
    detail().handleMessage (CallsMessage (messageText ({ { "FunctionNo", 215 }, { "DetailType", 1 } })));
    ASSERT_TRUE (allShow ("SH600000"));
    EXPECT_EQ (Chart::window, "");
    const auto show = [this] (int part)      { detail().handleMessage (CallsMessage (messageText ({ { "FunctionNo", 215 }, { "DetailType", part } }))); };
    show (0);
    show (1);                                        // the same page
    EXPECT_TRUE (test::waitFor ([] { return Chart::window == "SH600000"; }));
    show (0);
    pick ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return Chart::shown.back() == "SH600000"; }));
    test::runLoop (50);
    Chart::window.clear();
    show (1);
    ASSERT_TRUE (allShow ("SH600000"));
    test::runLoop (50);
    EXPECT_EQ (Chart::window, "") << "typed anew";
}

// What F10 and the menus of lists ask for.
TEST_P (StockPage, PartTwoIsTheCompany)
{
    open ("SH600000");
    detail().handleMessage (CallsMessage (messageText ({ { "FunctionNo", 215 }, { "DetailType", 2 } })));
    EXPECT_NE (test::find<Chart> (*page, [] (Chart& panel) { return panel.getComponentName() == "WebBrowser"; }), nullptr);
}

TEST_P (StockPage, AllPanelsGoThroughTheMarketTogether)
{
    open ("SH600000");
    detail().handleMessage (CallsMessage (messageText ({ { "FunctionNo", 215 }, { "DetailType", 5 } })));
    ASSERT_TRUE (allShow ("SH600000"));
    std::set<juce::String> seen;
    for (int i = 0; i < 30; ++i)
    {
        mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:00") + 3 * i);
        detail().keyPressed (juce::KeyPress (juce::KeyPress::pageDownKey));
        seen.insert (detail().getCurrentCode());
    }
    EXPECT_EQ (seen.size(), 30u);
    EXPECT_TRUE (allShow (detail().getCurrentCode()));
}

INSTANTIATE_TEST_SUITE_P (Themes, StockPage, testing::Values (0, 1));

TEST (StockColumn, FitsTheKindOfItsStock)
{
    const test::Theme theme (0);
    const test::BuiltInMarket market;
    {
        installStockPage();
        SingleVarietyInformation column ("SingleStockInfo", {});
        column.setPageProperties (juce::JSON::parse (R"({"TabBar": {"id": ["quote", "ticks", "prices", "chip"], "text": ["a", "b", "c", "d"], "current": "quote"}})"));
        test::show (column, 300, 560);
        const auto shows = [&] (const char* name) { return test::find<BaseComponent> (column, [&] (BaseComponent& c) { return c.getComponentName() == name; }) != nullptr; };
        const auto tabs = [&] { return test::find<CTabBarComponent> (column)->getNumTabs(); };

        column.takeText ("SH600000");
        EXPECT_TRUE (shows ("PanKouList") && shows ("CommodityInfo") && shows ("TimeDetailLite"));
        EXPECT_EQ (tabs(), 4);
        column.takeText ("SH000001");
        EXPECT_FALSE (shows ("PanKouList"));
        EXPECT_TRUE (shows ("CommodityInfo") && shows ("TimeDetailLite"));
        EXPECT_EQ (tabs(), 3);

        test::find<CTabBarComponent> (column)->clickTab (2);
        EXPECT_TRUE (shows ("PriceDetailLite"));
        EXPECT_FALSE (shows ("CommodityInfo"));
        EXPECT_TRUE (column.goBack());
        EXPECT_TRUE (shows ("CommodityInfo"));

        auto& title = *test::find<CStockInfoTitle> (column);
        for (const char* code : { "", "SH000001" })                   // the list beside it is empty; then has the same stock again
        {
            column.handleMessage (CallsMessage (messageText ({ { "FunctionNo", 200 }, { "Code", code } })));
            EXPECT_EQ (title.isVisible(), *code != 0);
            EXPECT_EQ (column.getCurrentCode(), code);
        }
    }
    Global_QuoteDataMgr::releaseInstance();
    ComponentRouter::releaseInstance();
    pageServices().panels.clear();
}

TEST (StockFigures, AreWrittenAsInvestorsReadThem)
{
    const struct { double value; const wchar_t* text; } amounts[] = { { 123456789, L"1.23亿" }, { 10000, L"10000.00" }, { -56000, L"5.60万" } };
    for (const auto& row : amounts)
        EXPECT_EQ (formatAmount (row.value), juce::String (row.text));

    const test::BuiltInMarket market ("2024-01-05 10:30:00");
    CStockInfoData data;
    const auto text = [&] (const wchar_t* caption) { return stockFigure (caption, data).text; };
    const juce::String nothing (L"一");
    EXPECT_EQ (text (L"最新"), nothing);              // no quote yet
    EXPECT_EQ (text (L"涨幅"), nothing);
    EXPECT_EQ (text (L"市盈率(静)"), nothing);
    data.setStockCode ("SH600000", true);
    ASSERT_TRUE (test::waitFor ([&] { return data.getQuote().lastPrice > 0; }));
    EXPECT_EQ (text (L"总笔"), nothing);              // Shanghai does not tell it
    EXPECT_EQ (stockFigure (L"涨停", data).colour, int (colours::rise));
    EXPECT_EQ (text (L"涨幅").containsChar ('+'), data.getQuote().change > 0);
    EXPECT_EQ (text (L"流通").getLastCharacter(), juce::String (L"亿").getLastCharacter());
    for (const auto& [code, registered] : { std::pair ("SH600000", L"否"), { "SH688001", L"是" }, { "SZ300001", L"是" } })
    {
        data.setStockCode (code, true);
        EXPECT_EQ (text (L"注册制"), juce::String (registered)) << code;
    }
}
