#pragma once

// What the frame asks of pages. The frame includes no page: each page folder has one function that adds its panel types and
// its part of this record, and main.cpp calls them all: installLists() in "pages/lists/install.h", installLogin()
// in "pages/login/install.h" and so on. An empty function here means that this page does not exist yet: the frame then
// skips the step with one line in the log. Message thread.

#include <functional>
#include <map>
#include <memory>

#include "frame/BacktestView.h"
#include "frame/ChartLines.h"
#include "frame/FormulaDialogs.h"
#include "frame/TradeLists.h"
#include "frame/page/BaseComponent.h"

// How a panel is made. The third argument of most panels' constructors is `pageState`.
struct PanelRequest
{
    juce::String name;                                          // component name, as in the page file
    juce::String title;                                         // title of the page, or of the tab
    BaseComponent::PageState pageState;                         // what the page was opened with; may be empty
    juce::String address, extra;                                // web panels only
    bool wholeMyStockList = true;                               // false: the short form inside a tab container
};
using PanelMaker = std::function<std::unique_ptr<BaseComponent> (const PanelRequest&)>;

// Strips that any panel may show when its page file asks for them.
struct PromptStrip : juce::Component
{
    virtual void setText (const juce::String&) = 0;
};
struct SecondaryBar : juce::Component
{
    virtual bool requestData() = 0;                             // hides itself until it has something to show
};

// The tab bar that goes on with the user's stock groups; a CTabBarComponent besides.
struct MyStockTabBar
{
    virtual ~MyStockTabBar() = default;
    virtual void reloadGroupButtons() = 0;
};

// The stock detail page is asked which of its parts is shown (0 = minutes).
struct StockDetailView
{
    virtual ~StockDetailView() = default;
    virtual int getViewKind() const = 0;
};

// The panel before the first page: downloads what the day needs and says when it is done.
struct PremarketPanel : juce::Component
{
    std::function<void()> onFinished;
    virtual bool start() = 0;
};

// Agreements the user still has to sign.
struct AgreementService
{
    virtual ~AgreementService() = default;
    std::function<void (bool loaded)> onLoaded;
    virtual void requestAgreements() = 0;
    virtual bool isAllSigned() = 0;
    virtual int showDialog() = 0;                               // 1 = signed
};

struct LoginWindowEvents
{
    std::function<void()> closed;                               // nobody has signed in: the main window shows again
    std::function<void (bool)> finished;                        // signed in
};

class CreateStrategyData;

struct PageServices
{
    std::map<juce::String, PanelMaker> panels;                  // by type: the part of "CONTENTNAME" before the first "_"

    // What the frame gives to pages: everything inside the main window, from before its first page. Browser programs draw
    // into its native window.
    juce::Component::SafePointer<juce::Component> mainContent;
    std::function<bool()> refusesAgreements;                    // asks first for those that are known to be unsigned

    // Signing in and out
    std::function<int (const juce::String& source, bool visitorShown)> runLoginWindowModal;                    // 1 = signed in
    std::function<std::shared_ptr<juce::Component> (const juce::String& source, LoginWindowEvents)> showLoginWindow;
    std::function<bool (const juce::String& question)> showExitLoginDialog;                                   // true: he ends the program
    std::function<std::unique_ptr<AgreementService>()> makeAgreements;
    std::function<int (bool fromLogin)> showRegisterDialog;                                                   // a new account
    std::function<void()> showAgreements;                                                                     // to read them again
    std::function<std::unique_ptr<PremarketPanel>()> makePremarketPanel;

    // Notices and messages. What comes back is the open window; letting it go closes it. A window that was closed by its user
    // or by itself says so; it is let go after that call has returned.
    std::function<std::shared_ptr<void> (bool isAskedFor, int autoCloseMs, std::function<void()> closed)> openMessageCenter;
    std::function<std::shared_ptr<void> (const juce::String& content, const juce::String& company, const juce::String& date,
                                         std::function<void()> closed)> showChangeNotice;
    std::function<void()> showRiskSettingDialog;

    // Web pages
    std::function<void (const juce::String& address, const juce::String& title)> showWebDialog;
    std::function<bool()> isWebDialogUsed;
    std::function<void (int code, const juce::String& text)> tellWebDialog;
    std::function<bool (int functionNo, const juce::var& message)> handleBrowserMessage;                      // true: a browser took it
    std::function<void (int id, juce::int64 window)> onBrowserWindow;

    // Strips of a panel
    std::function<std::unique_ptr<PromptStrip>()> makeWarmPrompt;
    std::function<std::unique_ptr<SecondaryBar>()> makeSecondaryBar;

    // Stock groups
    std::function<std::unique_ptr<CTabBarComponent> (TabBarListener*)> makeMyStockTabBar;
    std::function<void (bool startNewGroup)> showCustomizeBlockDialog;

    // Menus and the status bar
    std::function<void (bool manual)> requestUpgrade;
    std::function<void()> showAboutDialog;
    std::function<void (bool quoteSites)> showStationDialog;

    // Strategies
    std::function<void()> requestStrategies;                                                                  // both lists of the user
    std::function<int (std::function<void (juce::String)>)> addPushListener;                                  // an id; called on the message thread
    std::function<void (int id)> removePushListener;

    // Back-tests
    std::function<std::unique_ptr<BacktestView> (CreateStrategyData*)> makeBacktestView;                      // of a strategy being built

    // The user's stock groups
    std::function<void (const juce::StringArray& codes, const juce::Array<int>& selected, const juce::String& group)> runBatchDialog;
    std::function<void()> runGroupDialog;
    std::function<void (const juce::String& group)> runAddStockDialog;
    std::function<void (const juce::String& code)> showStockIncome;
    std::function<juce::String (const juce::String& title)> chooseStock;                                      // its code; empty: none

    // Formulas. Both run modally. The listener may be null: a formula chosen in the manager then opens in the editor.
    std::function<int (FormulaMainComponentListener*)> showFormulaManager;                                    // 1 = one was chosen; -2 = open already
    std::function<void (int kind, const FormulaPtr&, FormulaEditorListener*)> showFormulaEditor;              // changes a formula of the store
    std::function<bool()> isFormulaUnsaved;                                                                   // in the editor that is open

    // Lines drawn on charts
    ChartLineServices chartLines;

    // Tables of the trading terminal inside other pages
    std::function<std::unique_ptr<TradeListPage>()> makeTodayOrders, makeTodayMatches;
    std::function<std::unique_ptr<TradePositionsPage>()> makePositions;

    // Usage events
    std::function<void (const juce::String& page)> enterPage;
    std::function<void()> leavePage;
    std::function<void (const juce::String& page, const juce::String& json)> updatePageEvent, endPageEvent;    // what a web page adds
    std::function<void (const juce::String& page)> endPage;
    std::function<void (const juce::String& page, const juce::String& code, const juce::String& name)> recordStockEvent;

    // Single instances of the pages' own, by class name; main.cpp holds the order in which they go.
    std::map<juce::String, std::function<void()>> releases;
};

PageServices& pageServices();

// Calls the pages' releases of one name; none is fine, the page may not be there.
void releasePageInstance (const juce::String& name);

// At the start, with all names of that order: throws a std::logic_error when a page has an instance that nobody would release.
void checkPageInstances (const juce::StringArray& order);

// Calls the function when there is one, else says once in the log that `what` is not there.
void noteMissingService (const juce::String& what);

template <typename Function, typename... Arguments>
auto callService (const char* what, const Function& function, Arguments&&... arguments)
    -> decltype (function (std::forward<Arguments> (arguments)...))
{
    using Result = decltype (function (std::forward<Arguments> (arguments)...));

    if (function)
        return function (std::forward<Arguments> (arguments)...);

    noteMissingService (what);

    if constexpr (! std::is_void_v<Result>)
        return Result {};
}
