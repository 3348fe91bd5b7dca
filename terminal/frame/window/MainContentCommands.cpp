// What panels, the search box and the browser program ask of the main content.

#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/SearchKeys.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "frame/page/CPageMgr.h"
#include "frame/page/NeighbourStock.h"
#include "frame/page/ReadJson.h"
#include "frame/window/MainContentComponent.h"
#include "settings/Constants.h"

static const char* const senderName = "MainComponent";

static PageParams paramsOf (const juce::String& code)
{
    PageParams params;
    params.code = code;
    return params;
}

void MainContentComponent::handleMessage (const juce::Message& received)
{
    BaseComponent::handleMessage (received);
    juce::var message;

    if (! getMessageData (message))
        return;

    switch (int (message["FunctionNo"]))
    {
        case commands::stockChosen: followStock (message); break;
        case commands::openPage: openRequestedPage (message); break;
        case commands::openAddress: openWebAddress (message); break;
        case commands::functionKey: runFunctionKey (message["FunctionKey"].toString()); break;

        case commands::userChanged:
            my_stock_interface_mgr::getInstance()->load();
            content->notifyUserChanged();
            ComponentRouter::getInstance()->sendToWebBrowsers (messageText (message));
            postCommand ("MinuteView", commands::userChanged);
            break;

        case commands::profileChanged: takeProfile (message); break;
        case commands::unreadCounts: takeUnreadCounts (message); break;

        case commands::chartHeight:
        case commands::chartCursor:
        case commands::resetCursors: ComponentRouter::getInstance()->broadcastMessage (messageText (message)); break;

        case commands::openLogin: openLogin (message); break;
        case commands::signedIn: userHasChanged(); break;
        case commands::minimisePanel: postCommand ("KChart", commands::minimisePanel); break;

        case commands::closePanel:
            for (auto* name : { "KChart", "MinuteView", "CombineComponent" })
                postCommand (name, commands::closePanel);
            break;

        default: break;
    }
}

// A panel shows another stock: all that follow it do the same, and going back will find it.
void MainContentComponent::followStock (const juce::var& message)
{
    const auto code = message["Code"].toString();
    const auto page = backQueue.current().page;

    if (message["BY_COMPONENT_NAME"] == "KEYBOARDSPIRIT" && ! CPageMgr::isStockDetailPage (page))
    {
        openStockDetail (senderName, paramsOf (code));
        return;
    }

    if (ComponentRouter::getInstance()->broadcastMessage (messageText (message)))
    {
        backQueue.setCurrentCode (code);
        CPageMgr::getInstance()->setStockDetailCode (page, code);
    }
}

void MainContentComponent::openRequestedPage (const juce::var& message)
{
    const auto page = message["Page"].toString();
    selectMenusForPage (page, false);

    auto params = paramsOf (message["Code"].toString());
    readOrigin (params, message);

    // Only the way back leads to old prices, which would look like today's, and to another group than the one that is asked for.
    const auto state = keptStateOf (page);
    if (! CPageMgr::isStockDetailPage (page) && (params.typeLinkage < 1 || state["panel"]["group"] == params.sourceLinkage))
        params.extend = state;

    if (params.code.isEmpty())
        params.code = juce::String (DEFAULT_STOCK_CODE);

    if (params.sourceLinkage.isEmpty())
        params.sourceLinkage = MainMenuModel::getInstance()->findSecondLevelOfPage (page).parameter;

    loadPage (page, params, message["extend"], false, message["openSource"]);
}

// A web leaf without an address of its own shows the page's code as its address.
void MainContentComponent::openWebAddress (const juce::var& message)
{
    const auto page = message["Page"].toString(), address = message["URL"].toString();
    const bool isWebPage = CPageMgr::getPageKind (page) == 1 || CPageMgr::getPageKind (page) == 2;
    const bool isAllowed = address.startsWithIgnoreCase ("http://") || address.startsWithIgnoreCase ("https://") || address.startsWith ("#addr#/");

    if (isWebPage && isAllowed)
        loadPage (page, paramsOf (address), {}, false, juce::Array<juce::var> { message["PageTitle"] });
}

void MainContentComponent::takeProfile (const juce::var& message)
{
    mainMenu.setUserPhoto (message["Photo"].toString());
    mainMenu.setUserName (message["NickName"].toString());

    if (const auto token = message["token"].toString(); token.isNotEmpty())
        CUserMgr::getInstance()->setToken (token.toStdString());

    postCommand ("MinuteView", commands::userChanged);
}

void MainContentComponent::takeUnreadCounts (const juce::var& message)
{
    auto* user = CUserMgr::getInstance()->getCurrentUser();

    if (user == nullptr)
        return;

    const auto count = readInt (message["MessageCount"], 0, 1000000);

    if (readInt (message["MessageFlag"], -1, 2) < 1)
        user->setUnreadCounts (user->unreadNotices, count);
    else
        user->setUnreadCounts (count, user->unreadMessages);
}

void MainContentComponent::openLogin (const juce::var& message)
{
    auto source = message["Source"].toString();

    if (source.isEmpty())
        source = L"登录对话框";

    switch (int (message["LoginDialogType"]))
    {
        case 0: runLoginDialog (source); break;
        case 1: showLoginWindow (source); break;
        default: break;
    }
}

//==============================================================================
// Function keys of the search box

void MainContentComponent::runFunctionKey (const juce::String& key)
{
    const auto keys = searchKeys();
    const auto found = std::find_if (keys.begin(), keys.end(), [&] (auto& k) { return key == k.key; });

    if (found == keys.end())
        return;

    using enum SearchKey::Action;
    switch (found->action)
    {
        case stock:    openStockDetail (senderName, paramsOf (found->target)); break;
        case list:     openListPageByKey (found->target, found->block); break;
        case keyF5:    keyPressed (juce::KeyPress (juce::KeyPress::F5Key), this); break;
        case keyF10:   keyPressed (juce::KeyPress (juce::KeyPress::F10Key), this); break;
        case myStocks: openMyStocks (senderName); break;
        case kLines:   showKLines ({}); break;
        case period:   showPeriod (key); break;
        case blocks:   itemClicked (L"板块"); selectMenusForPage ("blocklist.json", false); break;

        case market:
        {
            auto params = paramsOf (juce::String (DEFAULT_STOCK_CODE));
            params.sourceLinkage = juce::String (MARKET_BLOCK_MAP.at (found->target));
            selectMenusForPage ("hushen_list.json", false);
            loadPage ("hushen_list.json", params);
            break;
        }

        case trade:    openTrade (L"键盘精灵"); break;
    }
}

// The K-lines of the stock that the page shows.
void MainContentComponent::showKLines (const juce::var& chart)
{
    const auto current = backQueue.current();

    if (CPageMgr::isStockDetailPage (current.page))
    {
        postOpenStockDetail (1, {}, chart);
        return;
    }

    auto* panel = content->findMainModulePanel();

    if (panel == nullptr || panel->getCurrentCode().isEmpty())
        return;

    auto params = paramsOf (panel->getCurrentCode());
    params.sourceLinkage = current.params.sourceLinkage;
    params.typeLinkage = current.params.typeLinkage;
    params.stockList = current.params.stockList;
    openStockDetailType1 (senderName, params, chart);
}

void MainContentComponent::showPeriod (const juce::String& key)
{
    auto* page = dynamic_cast<StockDetailView*> (content->findMainModulePanel());

    if (page != nullptr && page->getViewKind() == 1)
    {
        ComponentRouter::getInstance()->sendMessage (messageText ({ { "TO_COMPONENT_NAME", "KChart" }, { "FunctionNo", commands::periodKey }, { "shortcut", key } }));
        return;
    }

    juce::DynamicObject::Ptr chart (new juce::DynamicObject());
    chart->setProperty ("Period", key.getIntValue() - firstPeriodKey);
    showKLines (chart.get());
}

//==============================================================================
// Messages of browser programs

void MainContentComponent::handleCopyData (int code, const juce::String& text)
{
    juce::var message;

    if (code != 74 || ! readJson (text, message) || ! message.isObject())
        return;

    const auto& services = pageServices();
    message.getDynamicObject()->setProperty ("TO_COMPONENT_NAME", "WebBrowser");
    message.getDynamicObject()->setProperty ("FunctionNo", commands::browserEvent);

    if (services.handleBrowserMessage && services.handleBrowserMessage (commands::browserEvent, message))
        return;

    ComponentRouter::getInstance()->sendToWebBrowsers (messageText (message));

    if (message["Text"] == "HWND" && services.onBrowserWindow)
        services.onBrowserWindow (int (message["ID"]), juce::int64 (message["HCEF"]));
}
