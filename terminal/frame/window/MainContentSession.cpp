// Signing in and out, what belongs to the user, notices, and the end.

#include "analytics/Analytics.h"
#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "data/message/ChangeRemind.h"
#include "data/message/MessageOptions.h"
#include "data/message/MsgOptionMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CQuotationTitleMgr.h"
#include "data/quotes/Global_QuoteDataMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/session/QuitApplication.h"
#include "data/trade/CTradeData.h"
#include "frame/Commands.h"
#include "frame/Undisturbed.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "frame/page/ReadJson.h"
#include "frame/window/MainContentComponent.h"
#include "settings/CustomMgr.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/dialogs/QNBubble.h"

bool MainContentComponent::runLoginDialog (const juce::String& source)
{
    static bool isOpen = false;

    if (isOpen || loginWindow != nullptr)                       // a page may ask for each stock
        return false;

    const juce::ScopedValueSetter<bool> open (isOpen, true);
    const bool signedIn = callService ("login window", pageServices().runLoginWindowModal, source, false) == 1;

    if (signedIn)
        onLoginSucceeded();

    return signedIn;
}

void MainContentComponent::showLoginWindow (const juce::String& source)
{
    // The window calls from inside itself: it is let go only when that call is over.
    auto later = [alive = std::weak_ptr<void> (aliveToken)] (auto what) { return [alive, what] { callOwner (alive, what); }; };
    auto showMain = [this]
    {
        if (auto* window = getTopLevelComponent())
        {
            window->setVisible (true);
            window->toFront (true);
        }
    };

    LoginWindowEvents events;
    events.closed = [letGo = letGoLater (loginWindow), show = later (showMain)]     // nobody is signed in for one who has left
    {
        letGo();
        show();
    };
    events.finished = [finished = later ([this] { onLoginSucceeded(); })] (bool) { finished(); };
    loginWindow = callService ("login window", pageServices().showLoginWindow, source, events);
}

void MainContentComponent::onLoginSucceeded()
{
    auto* users = CUserMgr::getInstance();
    loginWindow.reset();
    users->refreshUserData (0);

    if (users->isVisitor())
        sys::analytics::identify (users->getDeviceId());
    else
        sys::analytics::signUp (users->getUserId());

    postCommand ("MAINCOMPONENT", commands::userChanged);
    remindOfChanges();
}

void MainContentComponent::loginFinished (bool ok, const std::string& message)
{
    if (ok)
        return postCommand ("MAINCOMPONENT", commands::signedIn);

    // The broker has ended the session.
    const std::weak_ptr<void> alive (aliveToken);
    showWarningMessage (juce::String::fromUTF8 (message.c_str()) + L"\n登录已失效，请重新登录。");
    callOwner (alive, [this] { runLoginDialog ({}); });
}

void MainContentComponent::userHasChanged()
{
    const auto& services = pageServices();
    auto* users = CUserMgr::getInstance();
    auto* stocks = my_stock_interface_mgr::getInstance();

    if (std::exchange (noticesOf, users->getUserId()) != users->getUserId())
    {
        changeNotice.reset();
        messageCenter.reset();
    }

    CQuotationTitleMgr::getInstance()->init();                  // whatever way he came: the next saving writes all his orders

    if (! users->isVisitor() && agreements != nullptr)
        agreements->requestAgreements();

    MsgOptionMgr::getInstance()->load();
    stocks->init();
    stocks->load();
    MainMenuModel::getInstance()->rebuild();
    mainMenu.refresh();
    selectMenusForPage ("mystock.json", true);
    users->saveUsers();

    if (auto* trade = CTradeData::getInstance())
        trade->startRefresh();

    callService ("strategies", services.requestStrategies);

    if (pushListenerId >= 0)
        callService ("pushed messages", services.removePushListener, pushListenerId);

    pushListenerId = -1;

    if (services.addPushListener)
        pushListenerId = services.addPushListener ([this, alive = std::weak_ptr<void> (aliveToken)] (const juce::String& text)
        {
            callOwner (alive, [this, text] { takePush (text); });
        });
}

// Whoever does not sign goes on as a visitor.
bool MainContentComponent::refusesAgreements()
{
    if (agreements->isAllSigned())
        return false;

    const std::weak_ptr<void> alive (aliveToken);

    if (agreements->showDialog() == 1)
        return alive.expired();

    if (! alive.expired())
    {
        loginData->startVisitorLogin();
        callOwner (alive, [this] { runLoginDialog ({}); });
    }

    return true;
}

void MainContentComponent::startServices()
{
    callService ("update check", pageServices().requestUpgrade, false);
    Global_QuoteDataMgr::getInstance()->subscribeIndexQuotes();
    CustomMgr::getInstance()->load();
    TradeCalendar_Mgr::getInstance()->start (1);
    CQuotationTitleMgr::getInstance()->init();
}

//==============================================================================
// Notices

void MainContentComponent::remindOfChanges()
{
    requestChangeRemind (aliveToken, [this] (const ChangeRemind& remind) { showChanges (remind, CUserMgr::getInstance()->getUserId()); });
}

void MainContentComponent::showChanges (const ChangeRemind& remind, const std::string& userId)
{
    whenUndisturbed (aliveToken, [this, remind, userId]
    {
        if (agreements != nullptr && ! agreements->isAllSigned())
            showChanges (remind, userId);                       // they come first
        else if (userId == CUserMgr::getInstance()->getUserId() && getPopupSeconds (MessageKinds::changeReport) > 0)
            changeNotice = callService ("change report notice", pageServices().showChangeNotice,
                                        remind.content, remind.companyName, remind.dateStr, letGoLater (changeNotice));
    });
}

void MainContentComponent::tellUser (const juce::String& text)
{
    if (notices.addIfNotAlreadyThere (text) && notices.size() == 1)
        whenUserPauses (aliveToken, [this]
        {
            for (const auto all = std::exchange (notices, {}); const auto& one : all)
                showWarningMessage (one);
        });
}

void MainContentComponent::takePush (const juce::String& text)
{
    juce::var message;

    // It tells that a change report was reviewed. Whoever has the message center open goes on reading.
    if (readJson (text, message) && message["type"] == "riskNotice")
        whenUndisturbed (aliveToken, [this, userId = CUserMgr::getInstance()->getUserId()]      // it would lie on the question of an order
        {
            if (const int seconds = getPopupSeconds (MessageKinds::changeReport); seconds > 0 && userId == CUserMgr::getInstance()->getUserId())
                openMessageCenter (false, messageCenter == nullptr ? seconds * 1000 : 0);
        });
}

void MainContentComponent::openMessageCenter (bool isAskedFor, int autoCloseMs)
{
    messageCenter = callService ("message center", pageServices().openMessageCenter, isAskedFor, autoCloseMs, letGoLater (messageCenter));
}

// A window tells from inside itself that it was closed. By then the next one may be open already, which stays.
std::function<void()> MainContentComponent::letGoLater (std::shared_ptr<void>& holder)
{
    return [alive = std::weak_ptr<void> (aliveToken), &holder]
    {
        if (! alive.expired())
            callOwner (alive, [&holder, closed = std::weak_ptr<void> (holder)]
            {
                if (holder == closed.lock())
                    holder.reset();
            });
    };
}

// One at a time: the next one may come when this one has gone.
void MainContentComponent::postNotice (int kind, const juce::String& text)
{
    if (text.isEmpty())
        return;

    noticeShown = true;
    QNBubble::showTipOver (this, text, kind == 0 ? QNBubble::bad : QNBubble::plain, 3000, [alive = std::weak_ptr<void> (aliveToken), this]
    {
        if (! alive.expired())
            noticeShown = false;
    });
}

bool MainContentComponent::mayEnd (const juce::String& question)
{
    keepPageState();                                            // the work on it may be lost
    const auto& ask = pageServices().showExitLoginDialog;
    return ! ask || ask (question);
}

void MainContentComponent::confirmExit()
{
    if (mayEnd (L"确定要退出程序吗？"))
        quitApplication (false);
}
