#pragma once

// Everything inside the main window: menus, one page at a time, status bar. Panels reach it as "MAINCOMPONENT" and ask it
// to open pages, follow a stock or sign in. Owned by the main window; message thread.
//
// Its work stands in several files: MainContentCommands.cpp (messages and function keys), MainContentPages.cpp (pages,
// menus, back), MainContentKeys.cpp, MainContentSession.cpp (signing in, notices, exit).

#include <memory>

#include "data/session/LoginData.h"
#include "frame/PageServices.h"
#include "frame/bars/menu/MainMenuComponent.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "frame/bars/menu/SecondMenuComponent.h"
#include "frame/bars/status/StatusComponent.h"
#include "frame/page/BaseContent.h"
#include "frame/window/CBackQueue.h"
#include "sys/gui/CopyData.h"
#include "sys/gui/InputMethod.h"

struct ChangeRemind;

class MainContentComponent final : public BaseComponent, public sys::gui::CopyDataReceiver, public sys::gui::TextForwarder,
                                   private juce::KeyListener, private juce::Timer, private juce::AsyncUpdater,
                                   private MainMenuComponent::Listener, private SecondMenuComponent::Listener,
                                   private LoginData::Listener
{
public:
    static constexpr int smallestWidth = 1280, smallestHeight = 768;       // of the window

    MainContentComponent();
    ~MainContentComponent() override;

    juce::Component* getTitleBarComponent()                     { return &mainMenu; }       // the window is dragged by it
    BaseContent& getContent()                                   { return *content; }
    CBackQueue& getBackQueue()                                  { return backQueue; }
    void windowStateChanged();                                  // maximised or not

    bool refreshPremarket();
    bool mayEnd (const juce::String& question = {});            // asks, without a question only when something would be lost
    void confirmExit();
    bool isNoticeSlotFree() const                               { return ! noticeShown; }
    void postNotice (int kind, const juce::String& text);       // 0 signing in failed, 1 no connection

    static bool isUserIdle();

    // Pages
    void keepPageState();                                       // for the next visit
    void loadPage (const juce::String& pageName, const PageParams&, const juce::var& pageState = {}, bool noHistory = false,
                   const juce::var& openSource = {});
    void selectMenusForPage (const juce::String& pageName, bool notify);
    bool goBack() override;                                     // in the page, then to the page before

    // Messages and keys
    void handleMessage (const juce::Message&) override;
    void handleCopyData (int code, const juce::String& text) override;
    bool keyPressed (const juce::KeyPress&, juce::Component* origin) override;
    using juce::Component::keyPressed;
    juce::TextEditor* getFieldForText() override;

    void paint (juce::Graphics&) override;
    void resized() override;
    void minimisationStateChanged (bool isNowMinimised) override;

private:
    void handleAsyncUpdate() override;
    void timerCallback() override;
    static void postCommand (const juce::String& componentName, int functionNo);

    // Commands
    void followStock (const juce::var& message);
    void openRequestedPage (const juce::var& message);
    void openWebAddress (const juce::var& message);
    void runFunctionKey (const juce::String& key);
    void showKLines (const juce::var& chart);
    void showPeriod (const juce::String& key);
    void takeProfile (const juce::var& message);
    void takeUnreadCounts (const juce::var& message);
    void openLogin (const juce::var& message);

    // Pages and menus
    void replaceContent (const juce::StringArray& titles);
    bool createPageContent (const juce::String& pageName, const PageParams&, const juce::var& pageState, const juce::var& openSource);
    static juce::var keptStateOf (const juce::String& page);
    bool openMenuItem (const MenuItem&);
    void openMenuItemByKey (const juce::String& name, bool selectTop);
    void openListPageByKey (const juce::String& pageName, const juce::String& block);
    void menuCommand (int command, juce::Button*) override;
    void userClicked() override;
    bool itemClicked (const juce::String& title) override;
    bool backClicked();
    void openTrade (const juce::String& source);
    void openMyStocks (const juce::String& senderName);
    void toggleMaximised();

    // Keys
    void switchStockView();
    void showCompany();

    // Session
    void loginFinished (bool ok, const std::string& message) override;
    bool runLoginDialog (const juce::String& source);
    void showLoginWindow (const juce::String& source);
    void onLoginSucceeded();
    void userHasChanged();
    bool refusesAgreements();
    void startServices();
    void remindOfChanges();
    void showChanges (const ChangeRemind&, const std::string& userId);
    void tellUser (const juce::String& text);                   // what went wrong behind his back
    void takePush (const juce::String& text);
    void openMessageCenter (bool isAskedFor, int autoCloseMs);
    std::function<void()> letGoLater (std::shared_ptr<void>& holder);

    std::shared_ptr<void> aliveToken = std::make_shared<char>();
    std::unique_ptr<LoginData> loginData;
    std::unique_ptr<AgreementService> agreements;
    std::unique_ptr<BaseContent> content;                       // never empty
    MainMenuComponent mainMenu;
    SecondMenuComponent secondMenu;
    std::unique_ptr<StatusComponent> statusBar;
    std::unique_ptr<PremarketPanel> premarket;
    CBackQueue backQueue;

    std::shared_ptr<void> loginWindow, changeNotice, messageCenter;     // open windows
    std::string noticesOf;                                      // the user whose they are
    int userMonitorId = -1, pushListenerId = -1;
    int tickCount = 0;
    bool isPainted = false;
    bool noticeShown = false;
    juce::StringArray notices;                                  // that wait to be told

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (MainContentComponent)
};
