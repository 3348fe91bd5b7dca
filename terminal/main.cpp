// Puts the program together: which page folder serves what, the order of its start and of its end.

#include <juce_gui_extra/juce_gui_extra.h>

#include "Pages.h"
#include "crashreport/CrashReport.h"
#include "data/Background.h"
#include "data/account/CUserMgr.h"
#include "data/account/MarketLinkWaiter.h"
#include "data/account/SiteData.h"
#include "data/formula/CFormulaMgr.h"
#include "data/kline/CK_HistoryDataMgr.h"
#include "data/kline/CustomFormulaMgr.h"
#include "data/message/MsgOptionMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CPinYinMgr.h"
#include "data/quotes/CQuotationTitleMgr.h"
#include "data/quotes/Global_QuoteDataMgr.h"
#include "data/quotes/SpiritRecordMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/session/LoginData.h"
#include "data/trade/CTradeData.h"
#include "data/usage/QNBuriedMgr.h"
#include "frame/Commands.h"
#include "frame/SearchKeys.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "frame/window/MainWindow.h"
#include "frame/window/MarketAnswers.h"
#include "mdlink/instruments.h"
#include "mdlink/mdlink.h"
#include "qntd/qntd.h"
#include "settings/AppConfig.h"
#include "settings/Constants.h"
#include "settings/CustomMgr.h"
#include "settings/DailyLog.h"
#include "sys/DisplayLoss.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Notice.h"
#include "sys/Processes.h"
#include "sys/Writer.h"
#include "sys/Zone.h"
#include "sys/gui/Clipboard.h"
#include "sys/gui/Display.h"
#include "sys/gui/InputMethod.h"
#include "sys/gui/Presses.h"
#include "sys/gui/SlowLine.h"
#include "sys/gui/WaitingEvents.h"
#include "sys/gui/WindowManager.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

using namespace std::chrono_literals;

static juce::String productTitle()
{
    return juce::String (L"ZP交易系统(v") + PROGRAM_VERSION + juce::String (L"）");
}

//==============================================================================
// What the library's search offers besides instruments

static void publishFunctionKeys()
{
    std::vector<std::string> codes, captions;

    for (auto& key : searchKeys())
        if (key.caption != nullptr)
        {
            codes.push_back (key.key);
            captions.push_back (key.caption);
        }

    v1::QNdata_updateFunctionKeyInfo (codes, captions, v1::objFunctionKey);
}

static void publishFormulas()
{
    auto* store = CFormulaMgr::getInstance();
    CFormulaMgr::Formulas formulas;
    store->getAllFormulas (formulas);
    std::vector<std::string> initials, names;

    for (auto& formula : formulas)
        if (! formula->isIndicator() || store->isInCommonList (formula->getName()))
        {
            initials.push_back (formula->getNameInitials());
            names.push_back (formula->getName());
        }

    v1::QNdata_updateFormulaInfo (initials, names, v1::objFormula);
}

//==============================================================================
// The end

// A page's own instance stands here by its name only. Several of them write their file while they go, so this is also the
// order of the files.
struct Release
{
    Release (const char* name) : pageInstance (name) {}
    Release (void (*function)()) : release (function) {}

    const char* pageInstance = nullptr;
    void (*release)() = nullptr;
};

static const Release releases[] = {
    "CUpgrade",
    &MarketLinkWaiter::releaseInstance,
    "CTradeFactory",
    &CTradeData::deleteInstance,
    "CDrawLineTools", "PreMarket_Data", "WebDialog",
    &CLookAndFeelMgr::deleteInstance,
    &CQuotationTitleMgr::releaseInstance,
    &my_stock_interface_mgr::releaseInstance,
    "CRecentBrowseDataMgr",
    &ComponentRouter::releaseInstance,
    &QNBubble::deleteInstance,
    &QNBuriedMgr::releaseInstance,
    &CustomMgr::releaseInstance,
    &CPinYinMgr::releaseInstance,
    &CK_HistoryDataMgr::releaseInstance,
    &TradeCalendar_Mgr::releaseInstance,
    &Global_QuoteDataMgr::releaseInstance,
    &SpiritRecordMgr::releaseInstance,
    &MsgOptionMgr::releaseInstance,
    "CWebComponentMgr",
    &SiteData::releaseInstance,
    &AppConfig::releaseInstance,
    "StrategyListMgr", "TradeStrategyListMgr",
    &MainMenuModel::releaseInstance,
    "MyStrategyList",
    &CImageMgr::deleteInstance,
    "StrategySseMgr",
    &CUserMgr::releaseInstance };

static void checkReleases()
{
    juce::StringArray names;

    for (auto& entry : releases)
        if (entry.pageInstance != nullptr)
            names.add (entry.pageInstance);

    checkPageInstances (names);
}

static void releaseInstances()
{
    isProgramEnding = true;

    for (auto& entry : releases)
        if (entry.pageInstance != nullptr)
            releasePageInstance (entry.pageInstance);
        else
            entry.release();
}

//==============================================================================

static void watchForCrashes()
{
    auto query = "?productName=" + juce::URL::addEscapeChars (PRODUCT_FAMILY_NAME, true) + "&version=" + PROGRAM_VERSION
               + "&systemType=PC&moduleName=&note=";

    if (auto* user = CUserMgr::getInstance()->getCurrentUser())
        query << "&userId=" << juce::URL::addEscapeChars (juce::String (user->id), true)
              << "&userName=" << juce::URL::addEscapeChars (CUserMgr::getInstance()->isVisitor() ? juce::String (L"游客") : user->name, true)
              << "&userStar=";

    const auto head = productTitle() + "\n" + PROGRAM_VERSION + "\n" + query + "\n";

    if (! sys::watchCrashes (sys::programFile ("CustomCrashReports"), head.toStdString()))
        sys::logError ("crash reports cannot be written");
}

// Stands on top: the running instance may be in front with a window that waits for its user.
static bool ask (const juce::String& text, int buttons)
{
    CLookAndFeelMgr::getInstance();
    CMessageComponent question ({}, text, CMessageComponent::warning, buttons, buttons == CBaseMessageComponent::okOnly, 24.0f);
    CQNCommonDialog dialog (L"提示", &question, juce::DocumentWindow::closeButton);
    dialog.setWantsKeyboardFocus (false);
    dialog.centreWithSize (360, 200);

    // Nothing has begun yet that would have to be saved.
    juce::LinuxEventLoop::registerFdCallback (sys::quitSignal(), [] (int) { std::_Exit (0); });
    const bool isAgreed = dialog.runModalOnTop (true) == 1;
    juce::LinuxEventLoop::unregisterFdCallback (sys::quitSignal());
    return isAgreed;
}

// The answer stays: the lock that it rests on is this program's own from then on.
static bool isOnlyInstance()
{
    static bool isOnly = false;
    isOnly = isOnly || sys::isOnlyInstance ("Vorantis");
    return isOnly;
}

static void tellWhatIsNotKept()
{
    struct Place { const char *file, *content; };
    std::string reason, lost;

    for (const auto& place : { Place { "set.xml", "登录信息" }, { "UserCustom/lock", "设置、画线" }, { "Formula/customFormula.dat", "公式" },
                               { "system/mdlink/services/lock", "自选股、策略、委托" } })
        if (const auto why = sys::tryPlace (sys::programFile (place.file)))
        {
            if (reason.empty())
                reason = "文件夹“" + sys::programFile (place.file).parent_path().string() + "”无法写入：" + sys::reasonText (why);
            lost += (lost.empty() ? "" : "、") + std::string (place.content);
        }

    if (! lost.empty())
        sys::tellUser (reason + "。\n请检查文件夹权限和磁盘空间，\n否则您的" + lost + "在退出后不会保留。");
}

// Two programs would write over each other's files. On the same display the new one has ended the old one by now.
static bool isFolderFree()
{
    static bool isOurs = false;
    std::error_code why;
    sys::keepPrivate ("UserCustom");
    if (isOurs || ! (isOurs = sys::takeFolder (sys::programFile ("UserCustom"), why).has_value()))
        return isOurs;
    tellWhatIsNotKept();
    return true;
}

static bool hasDisplay()
{
    return juce::Desktop::getInstance().getDisplays().getPrimaryDisplay() != nullptr;
}

class QNStockApplication final : public juce::JUCEApplication, private LoginData::Listener
{
public:
    const juce::String getApplicationVersion() override     { return PROGRAM_VERSION; }

    const juce::String getApplicationName() override
    {
        return juce::String::fromUTF8 (sys::brokerChannel().name.c_str()) + productTitle();
    }

    // The user decides here; initialise sees to it. The framework's own way is a file whose name any other user can take.
    bool moreThanOneInstanceAllowed() override
    {
        if (! hasDisplay())
            return true;

        sys::gui::askLess();
        sys::gui::followWindowManager();
        sys::gui::followScreens();
        sys::gui::watchPresses();

        if (sys::findProcesses ("Vorantis").empty())
            return true;

        if (ask (L"程序已经运行，确定重新启动吗？", CBaseMessageComponent::okAndCancel) && sys::mayReplaceInstance ("Vorantis", 10s))
            for (auto* name : { "Vorantis", "ZP_Browser" })             // the first may still need its browsers
                for (auto& other : sys::findProcesses (name))
                    sys::endProcess (other.id, 15s);

        return true;
    }

    void initialise (const juce::String&) override
    {
        if (! isOnlyInstance())
        {
            std::fputs ("Vorantis is running on this display already\n", stderr);
            return quit();
        }

        if (! hasDisplay())
        {
            std::fputs ("no display\n", stderr);
            setApplicationReturnValue (1);
            mdl_fini();                                                 // it may still be getting ready
            return quit();
        }

        if (! isFolderFree())
        {
            ask (L"程序已在另一个桌面会话中运行，请先在该会话中退出。", CBaseMessageComponent::okOnly);
            std::_Exit (0);                                             // nothing has begun
        }

        running = true;
        sys::gui::pasteOnlyWhatWasCopied();
        sys::gui::useInputMethod();
        sys::gui::takeWaitingEvents();
        juce::LinuxEventLoop::registerFdCallback (sys::quitSignal(), [this] (int descriptor)
        {
            char received[128];                                         // unread, it would call again and again
            while (read (descriptor, received, sizeof (received)) > 0) {}
            quit();
        });
        nextInstance = sys::hearNextInstance ("Vorantis");
        juce::LinuxEventLoop::registerFdCallback (nextInstance, [this] (int descriptor)
        {
            sys::answerNextInstance (descriptor, [this] { return mainWindow == nullptr || mainWindow->getContent()->mayEnd(); });
        });

        for (auto* folder : { "UserCustom", "logs", "cef_cache", "qnBrowser/SQLite", "qnBrowser/download" })
            sys::keepPrivate (folder);

        sys::removeLeftovers (sys::programFile (""));
        mdl_init (sys::brokerChannel().id, {});
        qntd::tld_init ({});
        watchForCrashes();
        setUpDailyLog();

        const auto userName = [] { return CUserMgr::getInstance()->getUserName(); };
        CustomMgr::useUserName (userName);
        SpiritRecordMgr::useUserName (userName);
        CTradeData::getInstance()->start ([] (bool connected)
        {
            if (! connected)
                sys::logError ("connect trade server");
        });
        CLookAndFeelMgr::getInstance();
        CFormulaMgr::getInstance()->loadAll();
        answerMarketFacts();
        setGroupNameMeasure ([] (const juce::String& name) { return juce::Font().getStringWidthFloat (name); });
        installPages();
        checkReleases();

        loginData = std::make_unique<LoginData>();
        loginData->setListener (this);
        loginData->startVisitorLogin();

        SpiritRecordMgr::getInstance();
        sys::onDisplayLost (&saveWithoutWindows);
        publishFunctionKeys();
        publishFormulas();
        CFormulaMgr::getInstance()->onRenamed = [] (auto& from, auto& to) { CustomFormulaMgr::getInstance()->formulaRenamed (from, to); };
        CFormulaMgr::getInstance()->onChanged = []
        {
            publishFormulas();
            for (const char* chart : { "KChart", "LiteKChart" })
                ComponentRouter::getInstance()->sendMessage (messageText ({ { "TO_COMPONENT_NAME", chart }, { "FunctionNo", int (commands::formulasChanged) } }));
        };
    }

    // In the same turn as a dialog, the framework would see it with the next event only: the windows stayed, frozen.
    void systemRequestedQuit() override                     { sys::requestQuit(); }
    void anotherInstanceStarted (const juce::String&) override {}
    void unhandledException (const std::exception*, const juce::String&, int) override {}

    void suspended() override
    {
        if (! std::exchange (isSuspended, true))
            ClearGrpc();
    }

    void resumed() override                                 { isSuspended = false; }

    // Also called when this start was refused: then there is nothing to write, and the other instance owns the files.
    void shutdown() override
    {
        if (! running)
            return;

        juce::LinuxEventLoop::unregisterFdCallback (sys::quitSignal());
        juce::LinuxEventLoop::unregisterFdCallback (nextInstance);
        loginData.reset();
        tooltips.reset();
        mainWindow.reset();
        releaseInstances();
        mdl_fini();
        sys::finishWriting();
        sys::stopWatchingCrashes();
    }

private:
    // What the market's layer writes only at the end; the rest is saved with every change.
    static void saveWithoutWindows()
    {
        releasePageInstance ("CRecentBrowseDataMgr");
    }

    void loginFinished (bool ok, const std::string& message) override
    {
        if (! ok)
            sys::logError ("init visitor login");

        if (mainWindow == nullptr)
        {
            mainWindow = std::make_unique<MainWindow> (getApplicationName());
            tooltips = std::make_unique<juce::TooltipWindow>();
        }

        if (mainWindow->isVisible())
            mainWindow->onLoginResult (ok, message);
    }

    void marketConnectionChanged (bool connected) override
    {
        if (! connected && mainWindow != nullptr && mainWindow->isVisible())
            mainWindow->postConnectionNotice();
    }

    std::unique_ptr<LoginData> loginData;
    std::unique_ptr<MainWindow> mainWindow;
    std::unique_ptr<juce::TooltipWindow> tooltips;              // shows those of all windows
    bool running = false, isSuspended = false;
    int nextInstance = -1;                                      // asks here whether this one may go
};

static juce::JUCEApplicationBase* createApplication()
{
    return new QNStockApplication();
}

int main (int argc, char** argv)
{
    sys::enterProgramFolder();
    sys::quitSignal();                                      // from now on a request to end waits

    if (isOnlyInstance() && isFolderFree())
        mdl_init (sys::brokerChannel().id, {});             // gets ready while the framework asks the desktop for its settings

    juce::JUCEApplicationBase::createInstance = &createApplication;
    const int result = juce::JUCEApplicationBase::main (argc, const_cast<const char**> (argv));

    if (isBackgroundBusy())                                 // a line that does not answer holds up nobody
    {
        std::fflush (nullptr);
        std::_Exit (result);
    }

    return result;
}
