// Panels with the real browser program, and what pages may ask of the terminal.

#include <gtest/gtest.h>

#include <signal.h>

#include <fstream>
#include <thread>

#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/PageServices.h"
#include "frame/page/ReadJson.h"
#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/Loopback.h"
#include "harness/SignIn.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/web/CWebComponentMgr.h"
#include "pages/web/Web_Component.h"
#include "pages/web/install.h"
#include "settings/Constants.h"
#include "sys/Processes.h"
#include "sys/gui/CopyData.h"

namespace {

// Stands for the main window: browser programs report to it, and it passes on what they say.
struct Host final : juce::DocumentWindow, sys::gui::CopyDataReceiver
{
    Host() : DocumentWindow ("host", juce::Colours::black, 0)
    {
        test::show (*this, 900, 600);
        // The content is a member of this window, so the window must not delete it. The false
        // keeps the window at the size it was just given.
        setContentNonOwned (&content, false);
        content.setSize (900, 560);
        // Panels need this pointer to make a browser: the test that clears it gets only the
        // notice. A test that wants a page therefore creates its Host before its panels.
        pageServices().mainContent = &content;
    }

    // The number that comes with the data is ignored. Each text must be a JSON object and gets 207
    // as its FunctionNo. The services are asked first, and only what they leave unhandled goes on
    // to the browsers through the router.
    void handleCopyData (int, const juce::String& text) override
    {
        juce::var message;
        readJson (text, message);
        message.getDynamicObject()->setProperty ("FunctionNo", 207);
        if (! pageServices().handleBrowserMessage (207, message))
            ComponentRouter::getInstance()->sendToWebBrowsers (messageText (message));
    }

    juce::Component content;
};

// Keeps what its page calls.
struct Panel final : Web_Component
{
    // The panel fills the host's content and counts its loads from zero. Panels that are open at
    // the same time get different names in these tests, while a name may be used again once its
    // panel is closed.
    Panel (Host& host, const juce::String& address, const char* name = "WebBrowser") : Web_Component (name, {}, {}, address)
    {
        setBounds (host.content.getLocalBounds());
        host.content.addAndMakeVisible (*this);
        // A load reported with false does not count, so waitForLoad goes on waiting after one.
        onLoad = [this] (bool done) { loads += done ? 1 : 0; };
    }

    // The text is kept before the base class judges it, so calls also holds messages that the base
    // class refuses.
    bool handleJsMessage (const juce::String& text) override
    {
        calls.add (text);
        return Web_Component::handleJsMessage (text);
    }

    // The count is a total since the panel was made, not a number of further loads. To wait for
    // the next one, pass loads + 1.
    bool waitForLoad (int count = 1)                { return test::waitFor ([&] { return loads >= count; }, 60000); }
    // Null once the browser program has been killed, until a reload brings a new one.
    CCefBrowser* getBrowser() const                 { return browser; }
    // Looks through the direct children only and gives null if none of them is a LostPage.
    LostPage* getLostPage()
    {
        for (auto* child : getChildren())
            if (auto* page = dynamic_cast<LostPage*> (child))
                return page;
        return nullptr;
    }

    juce::StringArray calls;
    int loads = 0;
};

// Installs the web pages and logs in as a visitor before each test, so that there is a current
// user whose password the pages can change. Pages written by a test are removed again at its end.
struct WebPages : Account
{
    // The engine's own programs are built without sanitizers and load no bridge that has them.
    void SetUp() override
    {
#if defined (__SANITIZE_ADDRESS__) || defined (__SANITIZE_THREAD__)
        // Skipping here leaves out the test's body, but the constructor and destructor of the
        // fixture still run.
        GTEST_SKIP();
#endif
    }

    WebPages()
    {
        installWebPages();
        login->startVisitorLogin();
        result();
    }

    ~WebPages() override
    {
        // This body runs before the members and the Account base are destroyed, so the login still
        // exists while the web parts, then the stock groups and last the router are released.
        pageServices().releases["WebDialog"]();
        pageServices().releases["CWebComponentMgr"]();
        my_stock_interface_mgr::releaseInstance();
        ComponentRouter::releaseInstance();
        // With an error code, remove reports a missing file without throwing, which in a
        // destructor would end the whole program.
        std::error_code error;
        for (auto& page : written)
            sys::fs::remove (page, error);
    }

    // A page of the program's own for the time of a test.
    juce::String write (const char* name, const std::string& script)
    {
        written.push_back (sys::programFile (std::string ("Page/html/") + name));
        // The stream is a temporary and closes at the end of this statement, so the page is
        // complete on disk before anyone gets its address.
        std::ofstream (written.back()) << "<!DOCTYPE html><meta charset=utf-8><body><script>" << script << "</script>";
        return juce::String ("#localfile#/") + name;
    }

    const test::Theme theme { 0 };
    std::vector<sys::fs::path> written;
};

}

TEST_F (WebPages, SayThatNoBrowserCanBeMade)
{
    pageServices().mainContent = nullptr;
    Web_Component panel ("WebBrowser", {}, {}, "#localfile#/x.html");
    auto* notice = test::find<LostPage> (panel);
    ASSERT_NE (notice, nullptr);
    EXPECT_TRUE (notice->isVisible());
    // The main content is still null, so a second attempt must fail like the first and leave the
    // notice up.
    notice->onReload();
    EXPECT_TRUE (notice->isVisible()) << "still none";
}

// While there is no page yet, or no longer.
TEST_F (WebPages, LeaveTheGroundToTheTheme)
{
    // The white can only come from this component. If the browser without a page painted any other
    // opaque colour, the pixel in the middle would show it.
    struct Ground final : juce::Component { void paint (juce::Graphics& g) override { g.fillAll (juce::Colours::white); } } ground;
    CCefBrowser browser (1);
    ground.setSize (20, 20);
    ground.addAndMakeVisible (browser);
    browser.setBounds (ground.getLocalBounds());
    EXPECT_EQ (ground.createComponentSnapshot (ground.getLocalBounds()).getPixelAt (10, 10), juce::Colours::white);
}

// One test: each start of the browser program takes a second or two.
TEST_F (WebPages, ShareBrowsersAndOutliveThem)
{
    Host host;
    // The script calls getClipboardData before getMessagePush is written, which works because
    // function declarations are hoisted. The semicolons inside the values test that a value may
    // contain the character that separates arguments.
    const auto address = write ("test_calls.html", "qnClient.updatePassword ('a;b'); qnClient.toKPage2 ('', 'x');"
        "qnClient.setClipboardData ('中;文'); qnClient.getClipboardData(); function getMessagePush (text) { qnClient.log ('push', text); }"
        "qnClient.log (qnClient.getUserId() !== '', qnClient.getMyStocks()); window.open ('http://127.0.0.1/'); qnClient.readPathFile ('../../etc/passwd')");
    auto first = std::make_unique<Panel> (host, address);
    ASSERT_TRUE (first->waitForLoad());
    EXPECT_EQ (first->getBrowser()->getId(), 78010010u);
    // Seeing "push" proves the whole round trip: the page asked, the panel answered through
    // getMessagePush, and the page logged that answer back to the panel.
    ASSERT_TRUE (test::waitFor ([&] { return first->calls.joinIntoString ("\n").contains ("push"); }));
    EXPECT_TRUE (first->calls.contains ("messageId=updatePassword@;a;b;"));
    EXPECT_TRUE (first->calls.joinIntoString ("\n").contains (juce::String (L"中;文"))) << first->calls.joinIntoString ("\n");
    EXPECT_EQ (CUserMgr::getInstance()->getCurrentUser()->password, "a;b");

    // Closed and opened again: the same program, another page; ten quick ones need no more of them.
    for (int i = 0; i < 10; ++i)
    {
        // Without this reset, the assignment below would build the new panel while the old one
        // still exists, and the two would overlap.
        first.reset();
        first = std::make_unique<Panel> (host, address);
        // The wait grows from 0 in the first pass to 90 in the last, so panels are closed at
        // different moments of their start.
        test::runLoop (i * 10);
    }
    ASSERT_TRUE (first->waitForLoad());
    // Eleven panels have been made by now, the first and ten in the loop. The limit fails if each
    // of them has left a program running.
    EXPECT_LE (sys::findProcesses ("ZP_Browser").size(), 2u);

    // Killed: the panel says so, and loads again with a new program.
    for (auto& process : sys::findProcesses ("ZP_Browser"))
        ::kill (process.id, SIGKILL);
    ASSERT_TRUE (test::waitFor ([&] { return first->getLostPage()->isVisible(); }));
    EXPECT_EQ (first->getBrowser(), nullptr);
    first->getLostPage()->onReload();
    // Loads from before the kill must not satisfy the wait below. With loads at 1, for example, it
    // waits for a total of 2.
    const int before = first->loads;
    ASSERT_TRUE (first->waitForLoad (before + 1));
    EXPECT_FALSE (first->getLostPage()->isVisible());

    // A page that adds to a full group hears why nothing was added.
    test::signIn ("10001", "anna");
    auto& groups = *my_stock_interface_mgr::getInstance();
    groups.load();
    juce::StringArray codes;
    // Fills the group to its limit with SH600000, SH600001 and so on. SZ000001 is not among them,
    // so it is turned down because the group is full and not as a duplicate.
    for (int i = 0; i < groups.getMaxStockCount(); ++i)
        codes.add ("SH" + juce::String (600000 + i));
    groups.addStocks ({}, codes, defaultGroupName(), -1);
    first->handleJsMessage ("messageId=addMyStockGroup@;SZ000001;");
    // The answer goes to the page, whose getMessagePush logs it back into calls. It is still JSON
    // text there, so the search is for the escape as written, with a real backslash.
    EXPECT_TRUE (test::waitFor ([&] { return first->calls.joinIntoString ("\n").contains ("200\\u53ea"); }))
        << first->calls.joinIntoString ("\n");
}

TEST_F (WebPages, GiveNothingToStrangers)
{
    // A page from elsewhere, shown alone and as a frame of our own page. It tells by its address what it found.
    const int listener = ::socket (AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // SOCK_CLOEXEC above keeps the browser programs started later from inheriting the listener.
    // The port is known only once the socket listens, so the addresses below are built from it.
    const auto port = std::to_string (test::listenOnLoopback (listener));
    std::mutex lock;
    std::string asked;
    std::thread server ([&]
    {
        // The close stands in the loop's last part so that it also runs after a continue. A
        // failing accept ends the loop and with it the thread.
        for (int client; (client = ::accept (listener, nullptr, nullptr)) >= 0; ::close (client))
        {
            // Connections are served one at a time, so a silent one would hold up all others.
            // After 0.2 seconds the read fails and the next connection gets its turn.
            const timeval patience { 0, 200000 };               // the engine also connects without asking for anything
            ::setsockopt (client, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
            // Reading one byte less than the zeroed buffer keeps a terminating zero for the string
            // functions below.
            char request[4096] {};
            if (::read (client, request, sizeof request - 1) <= 0)
                continue;
            const std::lock_guard guard (lock);
            // Only the request line is kept, such as "GET /last HTTP/1.1", since the address alone
            // carries what the page found.
            asked += std::string (request, std::string (request).find ('\r')) + "\n";
            // Shown alone, parent is the window itself, so both checks give "undefined" and the
            // page asks for /found/undefinedundefined/alone. In a frame of our page, reaching into
            // the parent of another origin throws, which gives /found/undefinedkept/framed.
            const std::string page = "<!DOCTYPE html><script>let found = typeof qnClient; try { found += typeof parent.qnClient } catch (e) { found += 'kept' }"
                                     "new Image().src = '/found/' + found + (parent === window ? '/alone' : '/framed');"
                                     "const command = 'software://x/messageId=updatePassword@;stolen;'; window.open (command); document.write ('<iframe src=\"' + command + '\"></iframe>');"
                                     "function getMessagePush (t) { const r = new XMLHttpRequest(); r.open ('GET', '/push/', false); r.send(); }</script>";
            const auto answer = "HTTP/1.0 200 OK\r\nContent-Type: text/html\r\nContent-Length: " + std::to_string (page.size()) + "\r\n\r\n" + page;
            ::send (client, answer.data(), answer.size(), MSG_NOSIGNAL);
        }
    });
    // Takes the lock because the server thread may be adding a request at that moment.
    const auto heard = [&] (const char* text) { const std::lock_guard guard (lock); return asked.find (text) != asked.npos; };
    {
        // This block closes the panels and the host before the server is stopped.
        Host host;
        const auto site = "http://127.0.0.1:" + port + "/";
        Panel own (host, write ("test_frame.html", "document.body.innerHTML = '<iframe src=\"" + site + "\"></iframe>'"));
        EXPECT_TRUE (test::waitFor ([&] { return heard ("/found/undefinedkept/framed"); }, 60000)) << asked;
        Panel foreign (host, juce::String (site), "WebBrowser_2");
        EXPECT_TRUE (test::waitFor ([&] { return heard ("/found/undefinedundefined/alone"); }, 60000)) << asked;
        EXPECT_TRUE (foreign.waitForLoad());
        foreign.getClipboardData();                             // an answer that only our own pages get
        // That something does not happen cannot be waited for, so a later request marks the point
        // at which to look. A page that got the answer would ask for /push/ with a synchronous
        // request.
        foreign.getBrowser()->loadUrl (juce::String (site) + "last", true);
        EXPECT_TRUE (test::waitFor ([&] { return heard ("GET /last"); }, 60000)) << asked;
        EXPECT_FALSE (heard ("/push/")) << asked;
        // The page tried the command as a new window and as the address of a frame. Neither may
        // reach updatePassword.
        EXPECT_NE (CUserMgr::getInstance()->getCurrentUser()->password, "stolen");
    }
    ::shutdown (listener, SHUT_RDWR);
    // The shutdown makes the waiting accept fail, so the thread ends. The descriptor is closed
    // only after the join, because its number could otherwise be given to something else while the
    // thread still uses it.
    server.join();
    ::close (listener);
}

// It is shown with its question. The next page has none of it, in the same place or in a new panel.
TEST_F (WebPages, OutliveAPageThatNeverLoads)
{
    Host host;
    const auto asking = write ("test_asking.html", "alert ('?')"), healthy = write ("test_healthy.html", "qnClient.updatePassword ('healthy')");
    // Waits for the call that only the healthy page makes, since a count of loads would not tell
    // which page was loaded.
    const auto isHealthy = [] (Panel& panel) { return test::waitFor ([&] { return panel.calls.contains ("messageId=updatePassword@;healthy;"); }, 20000); };
    Panel first (host, asking);
    auto second = std::make_unique<Panel> (host, asking, "WebBrowser_2");
    ASSERT_TRUE (first.waitForLoad() && second->waitForLoad());
    // loadUrl gets a finished address, so the #localfile# form is resolved first. The new page
    // replaces one whose question is still open.
    first.getBrowser()->loadUrl (first.buildUrl (healthy, {}), true);
    EXPECT_TRUE (isHealthy (first));
    // Closes a panel whose page still waits at its question, before a new panel under another name
    // must work.
    second.reset();
    Panel third (host, healthy, "WebBrowser_3");
    EXPECT_TRUE (isHealthy (third));
}

TEST_F (WebPages, LeaveTheKeysWhereTheUserTypes)
{
    Host host;
    juce::TextEditor password;
    host.content.addAndMakeVisible (password);
    // The page loads itself again 100 ms after each run of its script, without end. Each load is
    // another chance to take the keyboard from the text field.
    Panel side (host, write ("test_again.html", "setTimeout (() => location.reload(), 100)"));
    // The request for the focus is repeated until it holds, as the window may not have it at once.
    EXPECT_TRUE (test::waitFor ([&] { password.grabKeyboardFocus(); return password.hasKeyboardFocus (true); }, 20000));
    EXPECT_TRUE (side.waitForLoad (3));
    EXPECT_TRUE (password.hasKeyboardFocus (true));

    int opened = 0;
    pageServices().showStockIncome = [&] (auto&&...) { ++opened; };
    const juce::String late ("messageId=toHistoryIncome@;SH600000;");          // its server was slow to answer
    // The message counts as handled although nothing opens, because the keyboard is in the text
    // field and not in this panel.
    EXPECT_TRUE (side.handleJsMessage (late));
    EXPECT_EQ (opened, 0);

    Panel form (host, write ("test_form.html", ""), "WebBrowser_2");
    EXPECT_TRUE (form.waitForLoad());
    EXPECT_TRUE (test::waitFor ([&] { form.getBrowser()->takeKeyboardFocus(); return form.getBrowser()->hasKeyboardFocus (true); }, 20000));
    // Three more loads from now on, while the focus is in the other panel's browser.
    EXPECT_TRUE (side.waitForLoad (side.loads + 3));
    EXPECT_TRUE (form.getBrowser()->hasKeyboardFocus (true)) << "another page";
    EXPECT_TRUE (side.handleJsMessage (late));
    EXPECT_EQ (opened, 0);
    // The same message now comes from the panel that has the focus, so it opens the view and the
    // count goes from 0 to 1.
    EXPECT_TRUE (form.handleJsMessage (late));
    EXPECT_EQ (opened, 1);
    // The callback holds a reference to the local counter and must not outlive this test.
    pageServices().showStockIncome = {};
}

TEST_F (WebPages, FillAddressesForTheirOwnPagesOnly)
{
    Web_Base owner;
    // The ampersand would start a new parameter if it were inserted as it is, so t&1 must arrive
    // as t%261.
    CUserMgr::getInstance()->setToken ("t&1");
    const auto local = "file://" + juce::String (sys::programFile ("Page/html").string());
    // An empty result means refused. The token goes only to our own pages, and #addr# counts as
    // ours only with a slash right after it, so "#addr#.elsewhere.org" is refused. A stock code
    // may go elsewhere. Our own pages also get the style, after "?" if there is no query yet and
    // after "&" otherwise.
    const struct { const char* address; juce::String expected; } cases[] {
        { "#addr#/feedback", local + "/feedback?style=black" }, { "#localfile#/a.html?code=#stock#", local + "/a.html?code=SH600000&style=black" },
        { "#addr#/x?t=#token#", local + "/x?t=t%261&style=black" }, { "http://elsewhere.org/?t=#token#", {} },
        { "http://elsewhere.org/?s=#stock#&s=#stock#", "http://elsewhere.org/?s=SH600000&s=SH600000" }, { "#addr#.elsewhere.org/?t=#token#", {} },
        { "#addr##token#/x", {} } };
    for (auto& c : cases)
        EXPECT_EQ (owner.buildUrl (c.address, "SH600000"), c.expected) << c.address;
    // A code cannot add parameters of its own: a&b=c stays one value.
    EXPECT_TRUE (owner.buildUrl ("http://elsewhere.org/?s=#stock#", "a&b=c").endsWith ("s=a%26b%3Dc"));

    // An address that comes from a page has stricter rules: no other schemes, no path that climbs
    // out of the page folder, and no stock list for a page from elsewhere.
    for (auto* refused : { "file:///etc/passwd", "javascript:alert(1)", "#localfile#/../../UserCustom/x", "http://elsewhere.org/#mystocks#", "ftp://x/" })
        EXPECT_EQ (owner.buildUrlFromPage (refused), juce::String()) << refused;
    EXPECT_EQ (owner.buildUrlFromPage ("https://elsewhere.org/a"), juce::String ("https://elsewhere.org/a"));
}

namespace {

// Tells what reached it.
struct Owner : juce::Component, Web_Base
{
    void addMyStockGroup (const juce::StringArray& codes) override                      { heard << "add " << codes.joinIntoString ("|"); }
    // Writes only the value of the answer's second entry, so an answer needs at least two. That
    // value is the 1 in "told 1" below.
    void sendToPage (PageAnswer answer) override                                        { heard << "told " << std::data (answer)[1].second.toString(); }
    void toKPage (const juce::String& code, const juce::StringArray& codes) override    { heard << "K " << code << " " << codes.joinIntoString ("|"); }
    void updatePersonalInfo (const juce::String& n, const juce::String& p, const juce::String& t) override { heard << n << "," << p << "," << t; }
    void requestKData (const juce::String& code, int period, int adjustment) override   { heard << code << " " << period << " " << adjustment; }
    void setStockLinkage (const juce::String& code, const juce::StringArray&) override  { heard << code; }
    void createBuried (const juce::String& page, const juce::String& json) override     { heard << page << json; }
    void toPopupWindowModal (const juce::String& text) override                         { heard << text; }
    void updatePassword (const juce::String& text) override                             { heard << text; }
    void onCommand (int number) override                                                { heard << number; }
    void onClose() override                                                             { heard << "close"; }
    juce::String heard;
};

}

TEST (PageCalls, ReachTheirOperation)
{
    const test::BuiltInMarket market;
    // An argument counts only with its closing semicolon, so toKPage2 with an unclosed code is not
    // handled. Names are case-sensitive, and the text must begin with messageId=. One bad code
    // refuses the whole list: SH600000@x adds nothing and the page is told 1, which still counts
    // as handled.
    const struct { const char* call; bool handled; const char* heard; } cases[] {
        { "messageId=toKPage2@;SH600000;SH600000@SZ000001;", true, "K SH600000 SH600000|SZ000001" }, { "messageId=toKPage2@;SH600000;", true, "K SH600000 " },
        { "messageId=toKPage2@;SH600000", false, "" }, { "messageId=toKPage@;SH600000;", true, "K SH600000 SH600000" }, { "messageId=toKPage@;", false, "" },
        { "messageId=updatePersonalInfo@;a;b;http://p;t;", true, "a;b,http://p,t" }, { "messageId=updatePersonalInfo@;a;p;", true, "a,p," },
        { "messageId=updatePassword@;a;b;", true, "a;b" }, { "messageId=updatePassword@;", false, "" }, { "messageId=createBuried@;p;{\"a\":\"x;y\"};", true, "p{\"a\":\"x;y\"}" },
        { "messageId=requestKDataEx@;SH600000;5x;1;", true, "SH600000 5 1" }, { "messageId=requestKData@;SH600000;5;", true, "SH600000 5 0" },
        { "messageId=setStockLinkage@;SH600000", false, "" }, { "messageId=commonFunction@;toPopupWindowModal@a;b;", true, "toPopupWindowModal@ab" },
        { "messageId=addMyStockGroup@;SH600000@SZ000001@;", true, "add SH600000|SZ000001" }, { "messageId=addMyStockGroup@;600000;", true, "told 1" },
        { "messageId=addMyStockGroup@;SH600000@x;", true, "told 1" }, { "messageId=addMyStockGroup@;@;", true, "told 1" },
        { "messageId=onCommand@;7;", true, "7" }, { "messageId=onClose@;", true, "close" }, { "messageId=onclose@;", false, "" },
        { "software://x/messageId=updatePassword@;a;", false, "" }, { "software://toPopupWindow/messageId=onClose@;", false, "" }, { "OnLoadEnd2", false, "" }, { "", false, "" } };
    for (auto& c : cases)
    {
        // A new owner for each case, so that heard holds nothing from the case before.
        Owner owner;
        EXPECT_EQ (owner.handleJsMessage (juce::String::fromUTF8 (c.call)), c.handled) << c.call;
        EXPECT_EQ (owner.heard, juce::String (c.heard)) << c.call;
    }
}

// The second click of a double-click arrives while the dialog of the first waits for its answer.
TEST (PageCalls, OpenOneDialogAtATime)
{
    Owner owner;
    juce::Component dialog;
    // This returns at once and leaves the dialog modal, so the calls below arrive as they would
    // while it is open.
    dialog.enterModalState (false);

    // The first four would open a dialog and are dropped, yet they return true because the message
    // itself was understood. toKPage opens none and goes through, so it is all that heard
    // contains.
    for (auto* call : { "toRegister@;", "openMsgSwitch@;", "toPopupWindowModal@;x;", "commonFunction@;toPopupWindowModal@x;", "toKPage@;SH600000;" })
        EXPECT_TRUE (owner.handleJsMessage (juce::String ("messageId=") + call));

    EXPECT_EQ (owner.heard, "K SH600000 SH600000");
    dialog.exitModalState (0);
}
