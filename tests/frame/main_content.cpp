#include <gtest/gtest.h>

#include "Panels.h"
#include "data/account/CUserMgr.h"
#include "data/account/SiteData.h"
#include "data/message/MsgOptionMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CQuotationTitleMgr.h"
#include "data/trade/CTradeData.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "frame/TypedForm.h"
#include "frame/Undisturbed.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "frame/page/CPageMgr.h"
#include "frame/page/CombineComponent.h"
#include "frame/window/MainContentComponent.h"
#include "harness/BuiltInMarket.h"
#include "harness/Find.h"
#include "harness/Saved.h"
#include "harness/SignIn.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "mdlink/services.h"
#include "settings/AppConfig.h"
#include "settings/Constants.h"
#include "settings/CustomMgr.h"
#include "sys/Notice.h"

namespace {

struct MainContent : testing::Test
{
    MainContent()
    {
        becomeVisitor();
        content = std::make_unique<MainContentComponent>();
        test::show (*content, 1280, 768);
        test::runLoop (50);
    }

    ~MainContent() override
    {
        content.reset();
        CTradeData::deleteInstance();
        CQuotationTitleMgr::releaseInstance();
        my_stock_interface_mgr::releaseInstance();
        CustomMgr::releaseInstance();
        Global_QuoteDataMgr::releaseInstance();
        MsgOptionMgr::releaseInstance();
        SiteData::releaseInstance();
        AppConfig::releaseInstance();
        MainMenuModel::releaseInstance();
        CUserMgr::releaseInstance();
        test::forgetSaved();
    }

    static void becomeVisitor()
    {
        UserInfo visitor;
        visitor.loginType = CUserMgr::visitor;
        CUserMgr::getInstance()->setCurrentUser (visitor);
    }

    void send (const juce::String& text)
    {
        content->postMessage (new CallsMessage (text));
        test::runLoop (15);
    }

    juce::String shownPage() const              { return content->getContent().getPageName(); }

    const test::Theme dark { 0 };
    const test::PanelTypes types;
    const test::BuiltInMarket market;
    std::unique_ptr<MainContentComponent> content;
};

}

// First, for a run makes its trade session only once.
TEST_F (MainContent, ShowsTheListThatIsAskedForAndNotTheTerminalOverIt)
{
    auto* trade = CTradeData::getInstance();
    ASSERT_NE (trade, nullptr);
    EXPECT_TRUE (trade->isTradePanelWanted());                  // the first page was opened by the program
    const std::function<void()> ways[] = { [this] { content->keyPressed (juce::KeyPress (juce::KeyPress::F6Key), nullptr); },
                                           [this] { send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "06" } })); },
                                           [this] { test::findButton (*content, L"自选")->triggerClick(); test::runLoop (20); },
                                           [this] { test::findButton (*content, L"行情")->triggerClick(); test::runLoop (20); } };
    for (const auto& ask : ways)
    {
        trade->setTradePanelWanted (true);
        ask();
        EXPECT_FALSE (trade->isTradePanelWanted());
    }

    int asked = 0;
    pageServices().showLoginWindow = [&] (const juce::String&, auto) { ++asked; return nullptr; };
    send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "JY" } }));
    pageServices().showLoginWindow = nullptr;
    EXPECT_EQ (asked, 1);
    EXPECT_TRUE (trade->isTradePanelWanted()) << "a visitor who signs in there finds the whole terminal";

    // The broker ends the session: he hears what that means, and can sign in at once.
    test::signIn();
    int logins = 0;
    pageServices().runLoginWindowModal = [&] (const juce::String&, bool) { return ++logins, 0; };
    juce::Timer::callAfterDelay (50, [&]
    {
        auto* dialog = juce::Component::getCurrentlyModalComponent();
        ASSERT_NE (dialog, nullptr);
        const auto tells = [] (const juce::Label& label) { return label.getText().contains (juce::String (L"密码已修改")) && label.getText().contains (juce::String (L"登录已失效")); };
        EXPECT_NE (test::find<juce::Label> (*dialog, tells), nullptr);
        test::keepPicture (test::picture (*dialog), "session-ended");
        EXPECT_EQ (logins, 0);
        dialog->exitModalState (1);
    });
    trade->onSignedOut.call ("密码已修改");
    EXPECT_TRUE (test::waitFor ([&] { return logins == 1; }));
    pageServices().runLoginWindowModal = nullptr;
}

TEST_F (MainContent, OpensPagesAndGoesBack)
{
    EXPECT_EQ (shownPage(), "mystock.json");
    const std::pair<const char*, const char*> keys[] = { { "7", "ranklist.json" }, { "6", "ranklist.json" }, { "302", "increase_ranks.json" },
                                                         { "802", "rank_9.json" }, { "65", "rank_9.json" }, { "999", "hushen_list.json" },
                                                         { "615", "blocklist.json" }, { "06", "mystock.json" }, { "03", "stock_detail.json" } };

    for (auto& [key, page] : keys)
    {
        send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", key } }));
        EXPECT_EQ (shownPage(), page) << key;
    }

    EXPECT_EQ (content->getBackQueue().current().params.code, "SH000001");

    for (auto* page : { "mystock.json", "blocklist.json", "hushen_list.json" })
    {
        content->keyPressed (juce::KeyPress (juce::KeyPress::escapeKey), nullptr);
        EXPECT_EQ (shownPage(), page);
    }
}

TEST_F (MainContent, EscapeClosesTheNoticeBeforeItLeadsBack)
{
    std::weak_ptr<int> notice;
    pageServices().showChangeNotice = [&] (auto&&...) { const auto window = std::make_shared<int>(); notice = window; return window; };
    pageServices().runLoginWindowModal = [] (const juce::String&, bool) { test::signIn(); return 1; };
    mdlink::services::answerNext ("zp_xxzx::requestChangeRemind", R"({"data":{"content":"a"}})");
    send (messageText ({ { "FunctionNo", 408 }, { "LoginDialogType", 0 } }));
    ASSERT_TRUE (test::waitFor ([&] { return ! notice.expired(); }));
    send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "7" } }));
    test::findButton (*content, L"返回")->triggerClick();
    EXPECT_TRUE (test::waitFor ([&] { return shownPage() == "mystock.json"; }));
    EXPECT_FALSE (notice.expired());

    pageServices().panels["ReportList"] = [] (auto& request) { return std::make_unique<CombineComponent> (request.name, request.title); };
    send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "7" } }));
    auto& list = *test::find<CombineComponent> (*content);
    auto& tabs = *test::find<CTabBarComponent> (list);
    tabs.clickTab (2);
    list.setWantsKeyboardFocus (true);
    list.grabKeyboardFocus();
    const auto shown = shownPage();
    for (const auto& [page, tab] : { std::pair (shown, 2), std::pair (shown, 0), std::pair (juce::String ("mystock.json"), -1) })
    {
        test::press (*content, juce::KeyPress (juce::KeyPress::escapeKey));
        EXPECT_TRUE (notice.expired());
        ASSERT_EQ (shownPage(), page);
        EXPECT_EQ (page == shown ? tabs.getCurrentIndex() : -1, tab);
    }
    pageServices().showChangeNotice = nullptr;
    pageServices().runLoginWindowModal = nullptr;
}

TEST_F (MainContent, AFormInAnotherWindowIsTypedInUntilHeGoesToAnotherPage)
{
    TypedForm login;
    juce::TextEditor account;
    login.addAndMakeVisible (account);
    account.setSize (100, 30);
    test::show (login, 200, 50);
    account.grabKeyboardFocus();
    ASSERT_TRUE (test::waitFor ([] { return isFormAwaited(); }));
    const auto clickThenType = [&] (const wchar_t* button)
    {
        test::findButton (*content, button)->triggerClick();
        test::runLoop (50);
        test::press (*content, juce::KeyPress ('6', {}, '6'));
        return account.getText();
    };
    EXPECT_EQ (clickThenType (L"通知"), "6");
    EXPECT_EQ (clickThenType (L"个股"), "6") << "a stock";
}

TEST_F (MainContent, AsksForTheAgreementsBeforeItShowsANotice)
{
    juce::StringArray shown;
    struct Unsigned final : AgreementService
    {
        explicit Unsigned (juce::StringArray& s) : all (s) {}
        void requestAgreements() override           { juce::Timer::callAfterDelay (500, [this] { onLoaded (true); }); }      // the notice is ready by then
        bool isAllSigned() override                 { return all.contains ("agreements"); }
        int showDialog() override                   { all.add ("agreements"); return 1; }
        juce::StringArray& all;
    };
    pageServices().makeAgreements = [&] { return std::make_unique<Unsigned> (shown); };
    pageServices().showChangeNotice = [&] (auto&&...) { shown.add ("notice"); return std::make_shared<int>(); };
    pageServices().runLoginWindowModal = [] (const juce::String&, bool) { test::signIn(); return 1; };
    mdlink::services::answerNext ("zp_xxzx::requestChangeRemind", R"({"data":{"content":"a"}})");
    content.reset();
    content = std::make_unique<MainContentComponent>();
    juce::TextEditor quantity;
    test::show (quantity, 100, 30);
    ASSERT_TRUE (test::waitFor ([&] { quantity.grabKeyboardFocus(); return quantity.hasKeyboardFocus (false); }));
    const auto paused = std::make_shared<bool>();
    send (messageText ({ { "FunctionNo", 408 }, { "LoginDialogType", 0 } }));
    juce::Timer::callAfterDelay (600, [&] { whenUserPauses (paused, [&] { *paused = true; }); });      // after the agreements have come
    EXPECT_TRUE (test::waitFor ([&] { return *paused; }));
    test::runLoop (300);
    EXPECT_TRUE (shown.isEmpty()) << "he is thinking about how many";
    quantity.giveAwayKeyboardFocus();
    EXPECT_TRUE (test::waitFor ([&] { return shown.contains ("notice"); }));
    EXPECT_EQ (shown.joinIntoString (" "), "agreements notice");
    pageServices().makeAgreements = nullptr;
    pageServices().showChangeNotice = nullptr;
    pageServices().runLoginWindowModal = nullptr;
}

TEST_F (MainContent, NoKeyChangesAPageThatTheTradingTerminalCovers)
{
    struct List final : test::Panel
    {
        using Panel::Panel;
        bool keyPressed (const juce::KeyPress&) override        { isTouched = true; return false; }
        bool isTouched = false;
    };
    List* list = nullptr;
    pageServices().panels["ReportList"] = [&] (auto& request)
    {
        auto panel = std::make_unique<List> (request.name, request.title);
        list = panel.get();
        return panel;
    };
    send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "7" } }));
    ASSERT_NE (list, nullptr);
    content->getContent().setSplitMode (1);
    for (const int key : { juce::KeyPress::escapeKey, juce::KeyPress::returnKey, juce::KeyPress::deleteKey })
        test::press (*content, juce::KeyPress (key));
    EXPECT_FALSE (list->isTouched);
    EXPECT_EQ (shownPage(), "ranklist.json");
    test::findButton (*content, L"返回")->triggerClick();
    EXPECT_TRUE (test::waitFor ([&] { return shownPage() == "mystock.json"; }));
}

TEST_F (MainContent, AVisitorIsNotLedBackToWhatNeedsAnAccount)
{
    test::signIn();
    send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "7" } }));
    content->keyPressed (juce::KeyPress (juce::KeyPress::F6Key), nullptr);
    openCreateStrategyPage ({}, {});
    ASSERT_TRUE (test::waitFor ([&] { return shownPage() == "createStrategy.json"; }));
    becomeVisitor();                                            // the broker has ended the session
    ASSERT_TRUE (test::waitFor ([&] { return shownPage() == "mystock.json"; }));
    content->keyPressed (juce::KeyPress (juce::KeyPress::escapeKey), nullptr);
    EXPECT_EQ (shownPage(), "ranklist.json");
}

// Who asks for the page of finished work begins anew; who goes back finds it.
TEST_F (MainContent, OnlyUnsavedWorkComesBackUnasked)
{
    test::signIn();
    juce::var seen;
    bool opened = false;
    pageServices().panels["CreateStrategy"] = [&] (auto& request)
    {
        opened = true;
        seen = request.pageState();
        return std::make_unique<test::Panel> (request.name, request.title, request.pageState);
    };
    const auto isOpened = [&] { return test::waitFor ([&] { return std::exchange (opened, false); }); };
    openCreateStrategyPage ({}, {});
    ASSERT_TRUE (isOpened());
    for (bool unsaved : { true, false })
    {
        CPageMgr::getInstance()->savePageState ("createStrategy.json", juce::JSON::parse (unsaved ? R"({"unsaved":true,"work":7})" : R"({"unsaved":false,"work":7})"));
        openCreateStrategyPage ({}, {});
        ASSERT_TRUE (isOpened());
        EXPECT_EQ (int (seen["work"]), unsaved ? 7 : 0);
        send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "7" } }));
        content->keyPressed (juce::KeyPress (juce::KeyPress::escapeKey), nullptr);
        ASSERT_TRUE (isOpened());
        EXPECT_EQ (int (seen["work"]), 7);
    }
    pageServices().panels.erase ("CreateStrategy");
}

TEST_F (MainContent, F6LeadsToTheDefaultGroupAndFindsItAsItWasLeft)
{
    juce::var seen;
    pageServices().panels["MyStockList"] = [&] (auto& request)
    {
        seen = request.pageState();
        return std::make_unique<test::Panel> (request.name, request.title, request.pageState);
    };
    for (const auto& group : { defaultGroupName(), juce::String (L"观察") })
    {
        send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "7" } }));
        CPageMgr::getInstance()->savePageState ("mystock.json", juce::JSON::parse (R"({"tabs":"CombineComponent","openedWith":1,"tab":2,"panel":{"group":")" + group + R"("}})"));
        content->keyPressed (juce::KeyPress (juce::KeyPress::F6Key), nullptr);
        ASSERT_TRUE (test::waitFor ([&] { return shownPage() == "mystock.json"; }));
        EXPECT_EQ (seen.isObject(), group == defaultGroupName());
    }
    pageServices().panels.erase ("MyStockList");
}

TEST_F (MainContent, WhoeverLeavesIsAskedWithTheWorkOnThePageInMind)
{
    struct Work final : test::Panel
    {
        using Panel::Panel;
        juce::var getArchiveData() override     { return juce::JSON::parse (R"({"unsaved":true})"); }
    };
    bool isOpened = false, isKnown = false;
    pageServices().panels["CreateStrategy"] = [&] (auto& request)
    {
        isOpened = true;
        return std::make_unique<Work> (request.name, request.title, request.pageState);
    };
    pageServices().showExitLoginDialog = [&] (auto&) { isKnown = CPageMgr::getInstance()->hasUnsavedWork ("createStrategy.json"); return false; };
    openCreateStrategyPage ({}, {});
    ASSERT_TRUE (test::waitFor ([&] { return isOpened; }));
    EXPECT_FALSE (content->mayEnd());
    EXPECT_TRUE (isKnown);
    pageServices().showExitLoginDialog = {};
    pageServices().panels.erase ("CreateStrategy");
}

TEST_F (MainContent, ReturnOpensAStockThatIsShownAndNoOther)
{
    test::Panel* page = nullptr;
    pageServices().panels["CreateStrategy"] = [&] (auto& request)
    {
        auto panel = std::make_unique<test::Panel> (request.name, request.title, request.pageState);
        page = panel.get();
        return panel;
    };
    openCreateStrategyPage ({}, {});
    ASSERT_TRUE (test::waitFor ([&] { return page != nullptr; }));
    test::runLoop (50);
    page->code.clear();
    for (const int key : { juce::KeyPress::returnKey, juce::KeyPress::F10Key })
        content->keyPressed (juce::KeyPress (key), nullptr);
    test::runLoop (50);
    ASSERT_EQ (shownPage(), "createStrategy.json");
    page->code = "SH600001";
    content->keyPressed (juce::KeyPress (juce::KeyPress::returnKey), nullptr);
    EXPECT_TRUE (test::waitFor ([this] { return shownPage() == "stock_detail.json"; }));
    pageServices().panels.erase ("CreateStrategy");
}

TEST_F (MainContent, AStockIsFoundWhereItWasLeftOnTheWayBackOnly)
{
    juce::var seen;
    bool opened = false;
    pageServices().panels["StockDetail"] = [&] (auto& request)
    {
        opened = true;
        seen = request.pageState();
        return std::make_unique<test::Panel> (request.name, request.title, request.pageState);
    };
    const auto isOpened = [&] { return test::waitFor ([&] { return std::exchange (opened, false); }); };
    PageParams params;
    params.code = "SH600000";
    openStockDetailType1 ({}, params);
    ASSERT_TRUE (isOpened());
    CPageMgr::getInstance()->savePageState ("stock_detail.json", juce::JSON::parse (R"({"DetailType":1,"parts":{"kline.json":{"Window":2022}}})"));
    openStockDetailType1 ({}, params);
    ASSERT_TRUE (isOpened());
    EXPECT_EQ (int (seen["DetailType"]), 1);
    EXPECT_FALSE (seen.hasProperty ("parts"));
    send (messageText ({ { "FunctionNo", 203 }, { "FunctionKey", "7" } }));
    content->keyPressed (juce::KeyPress (juce::KeyPress::escapeKey), nullptr);
    ASSERT_TRUE (isOpened());
    EXPECT_EQ (int (seen["parts"]["kline.json"]["Window"]), 2022);
    pageServices().panels.erase ("StockDetail");
}

TEST_F (MainContent, AsksWhatTheServicesKnowOfWhoeverSignsIn)
{
    auto* users = CUserMgr::getInstance();
    pageServices().runLoginWindowModal = [users] (const juce::String&, bool)
    {
        test::signIn();
        return 1;
    };
    send (messageText ({ { "FunctionNo", 408 }, { "LoginDialogType", 0 } }));
    pageServices().runLoginWindowModal = {};
    EXPECT_TRUE (test::waitFor ([users] { return ! users->getUserTags().empty(); }));
}

// A page may ask for each stock that a visitor adds.
TEST_F (MainContent, OpensOneLoginWindowForAllWhoAsk)
{
    int opened = 0;
    const auto ask = [this] { send (messageText ({ { "FunctionNo", 408 }, { "LoginDialogType", 0 } })); };
    pageServices().runLoginWindowModal = [&] (const juce::String&, bool)
    {
        if (++opened < 3)
            ask();

        return 0;
    };
    ask();
    EXPECT_EQ (opened, 1);
    ask();
    EXPECT_EQ (opened, 2) << "it was closed";
    pageServices().runLoginWindowModal = {};
}

// Saving writes the orders of all lists: those of one user never go into the file of the next.
TEST_F (MainContent, EveryUserHasHisOwnOrderOfColumns)
{
    auto* columns = CQuotationTitleMgr::getInstance();
    const auto shipped = columns->getUserKeys (8), turned = CQuotationTitleMgr::Keys (shipped.rbegin(), shipped.rend());
    columns->setUserColumns (8, turned);
    test::signIn();
    EXPECT_EQ (columns->getUserKeys (8), shipped);

    UserInfo visitor;
    visitor.loginType = CUserMgr::visitor;
    CUserMgr::getInstance()->setCurrentUser (visitor);
    EXPECT_EQ (columns->getUserKeys (8), turned);
}

// An answer that comes later would sign in whoever had thought better of it.
TEST_F (MainContent, EndsASignInWithItsWindow)
{
    std::weak_ptr<juce::Component> window;
    LoginWindowEvents told;
    pageServices().showLoginWindow = [&] (const juce::String&, LoginWindowEvents events)
    {
        const auto made = std::make_shared<juce::Component>();
        window = made;
        told = events;
        return made;
    };
    send (messageText ({ { "FunctionNo", 408 }, { "LoginDialogType", 1 } }));
    ASSERT_FALSE (window.expired());
    told.closed();
    EXPECT_FALSE (window.expired()) << "it is still inside its own call";
    test::runLoop (20);
    EXPECT_TRUE (window.expired());
    pageServices().showLoginWindow = nullptr;
}

TEST_F (MainContent, NewsWaitUntilTheOpenQuestionIsAnswered)
{
    std::function<void (const juce::String&)> push;
    int opened = 0;
    pageServices().addPushListener = [&] (auto listener) { push = listener; return 1; };
    pageServices().removePushListener = [] (int) {};
    pageServices().openMessageCenter = [&] (bool, int, auto) { ++opened; return std::make_shared<int>(); };
    test::signIn();
    ASSERT_TRUE (test::waitFor ([&] { return push != nullptr; }));

    juce::Component question;
    question.addToDesktop (0);
    question.enterModalState();
    push (R"({"type":"riskNotice"})");
    test::runLoop (500);
    EXPECT_EQ (opened, 0);
    question.exitModalState (0);
    EXPECT_TRUE (test::waitFor ([&] { return opened == 1; }));
    pageServices().openMessageCenter = nullptr;
    pageServices().addPushListener = nullptr;
}

TEST_F (MainContent, WarnsAlsoWhileTheKeysRestInAField)
{
    struct Reader final : juce::Timer
    {
        void timerCallback() override
        {
            auto* warning = juce::Component::getCurrentlyModalComponent();
            if (warning == nullptr) return;
            stopTimer();
            warning->exitModalState (0);
            hasRead = true;
        }
        bool hasRead = false;
    } user;
    juce::TextEditor quantity;
    quantity.setBounds (0, 0, 100, 30);
    quantity.setText ("100");
    content->addAndMakeVisible (quantity);
    quantity.grabKeyboardFocus();
    ASSERT_TRUE (test::waitFor ([&] { return quantity.hasKeyboardFocus (false); }));
    user.startTimer (20);
    sys::tellUser ("委托记录已损坏");
    EXPECT_TRUE (test::waitFor ([&] { return user.hasRead; }));
}

// Web pages and other programs write messages too.
TEST_F (MainContent, LetsAWindowGoThatWasClosed)
{
    std::vector<std::weak_ptr<int>> windows;
    std::vector<std::function<void()>> closed;
    pageServices().openMessageCenter = [&] (bool, int, std::function<void()> tell)
    {
        auto window = std::make_shared<int>();
        windows.push_back (window);
        closed.push_back (std::move (tell));
        return window;
    };
    auto open = [&] { test::click (*test::findButton (*content, L"通知"), { 5, 5 }); };
    open();
    ASSERT_EQ (windows.size(), 1u);
    closed[0]();
    EXPECT_FALSE (windows[0].expired()) << "it is still inside its own call";
    test::runLoop (20);
    EXPECT_TRUE (windows[0].expired());

    open();
    closed[1]();
    open();
    test::runLoop (20);
    EXPECT_FALSE (windows[2].expired()) << "the next one came before the call was over";
    pageServices().openMessageCenter = nullptr;
    EXPECT_EQ (pageServices().mainContent, content.get());
}

TEST_F (MainContent, NoMessageDoesHarm)
{
    const juce::String huge = juce::String::repeatedString ("x", 3000000);

    for (auto* page : { "../Page/blocklist.json", "..\\\\blocklist.json", "/etc/passwd", "UserCustom/config", "nothing.json", ".json", "" })
        send (juce::String (R"({"FunctionNo": 201, "Page": ")") + page + "\"}");

    EXPECT_EQ (content->getContent().getPanel(), nullptr);
    EXPECT_EQ (content->getContent().getFirst(), nullptr);

    for (auto& address : { juce::String ("file:///etc/passwd"), juce::String ("javascript:alert(1)"), huge })
    {
        openWebPage ("List", address, "T", false);
        test::runLoop (15);
        EXPECT_NE (shownPage(), "web_blank.json");
    }

    for (int code : { 1, 2, 200, 201, 202, 203, 209, 222, 223, 230, 232, 234, 750, 751, 9999 })
        for (auto* value : { "null", "1e300", "[]", "{}", "\"\"", "[[1],{\"a\":null}]", "-5" })
        {
            juce::String text = "{\"FunctionNo\": " + juce::String (code);

            for (auto* key : { "Page", "Code", "TypeLinkage", "SourceLinkage", "extend", "openSource", "StockList", "FunctionKey", "MessageCount",
                               "MessageFlag", "Photo", "NickName", "token", "URL", "BY_COMPONENT_NAME" })
                text << ", \"" << key << "\": " << value;

            content->postMessage (new CallsMessage (text + "}"));
            content->handleCopyData (74, text + "}");
        }

    test::runLoop (100);
    send (juce::String::repeatedString ("[", 500000));
    send ("{\"FunctionNo\": 201, \"Page\": \"" + huge + "\"}");
    content->handleCopyData (74, huge);
    send (R"({"FunctionNo": 201, "Page": "blocklist.json"})");
    EXPECT_EQ (shownPage(), "blocklist.json");
}
