#include "pages/web/Web_Component.h"

#include "data/account/CUserMgr.h"
#include "data/kline/CK_HistoryDataMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "frame/page/NeighbourStock.h"
#include "frame/page/ReadJson.h"
#include "frame/window/MainContentComponent.h"
#include "mdlink/instruments.h"
#include "pages/web/CWebComponentMgr.h"
#include "pages/web/WebDialog.h"
#include "settings/Constants.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Colours.h"

using MyStocks = MyStockInterFaceBase;

Web_Component::Web_Component (const juce::String& name, const juce::String& title, PageState state, const juce::String& address)
    : BaseComponent (name, title, std::move (state)), addressTemplate (address), loading (CLookAndFeelMgr::getInstance()->getStyleIndex())
{
    pageParams.code = juce::String (DEFAULT_STOCK_CODE);
    setWantsKeyboardFocus (true);
    askedStock.setListener (this);
    addAndMakeVisible (loading);
    loading.startLoading();
    addChildComponent (lostPage);
    lostPage.onReload = [this] { askForBrowser(); };

    myStockListener = my_stock_interface_mgr::getInstance()->addListener (
        [this] (int change, const juce::String& text, const juce::String&, int tag) { myStocksChanged (change, text, tag); });
    askForBrowser();
}

Web_Component::~Web_Component()
{
    my_stock_interface_mgr::getInstance()->removeListener (myStockListener);
    CK_HistoryDataMgr::getInstance()->listeners.remove (barListener);

    if (usagePage.isNotEmpty())
        callService ("usage events", pageServices().endPage, usagePage);

    if (browser != nullptr && ! maximizeForWeb)
        browser->loadUrl (blankPage, true);

    returnBrowser();
}

//==============================================================================
// The browser

void Web_Component::askForBrowser()
{
    lostPage.setVisible (false);
    loading.startLoading();
    CWebComponentMgr::getInstance()->acquireBrowser (token, [this] (CCefBrowser* given)
    {
        if (given == nullptr)
            return browserEnded();

        adoptBrowser (given);

        // The page around the panel may still set its address.
        juce::MessageManager::callAsync ([self = juce::Component::SafePointer<Web_Component> (this)]
        {
            if (self != nullptr)
                self->loadPage();
        });
    });
}

void Web_Component::adoptBrowser (CCefBrowser* given)
{
    browser = given;
    browser->setListener (this);
    addAndMakeVisible (browser);
    browser->setVisible (false);
    resized();
}

void Web_Component::returnBrowser()
{
    if (auto* returned = std::exchange (browser, nullptr))
    {
        returned->closeBrowser (false);
        returned->setListener (nullptr);
        returned->setHidden (true);
        removeChildComponent (returned);
    }

    loaded = false;
}

void Web_Component::browserEnded()
{
    returnBrowser();
    loading.stopLoading();
    lostPage.setVisible (true);
}

void Web_Component::loadPage (bool force)
{
    if (browser == nullptr)
        return;

    const auto address = buildUrl (addressTemplate, getCurrentCode());

    if (address.isEmpty())
        return loading.stopLoading();

    handedBack = false;
    sendUserData();                                             // the page's first script may ask for it
    browser->loadUrl (address, force);
}

void Web_Component::sendMyStocks()
{
    if (browser != nullptr)
        browser->sendClientData (my_stock_interface_mgr::getInstance()->getStockListString (defaultGroupName()));
}

void Web_Component::sendUserData()
{
    sendMyStocks();

    if (browser != nullptr)
        browser->sendUserInfo (getClientInfo());
}

void Web_Component::showPage()
{
    loading.stopLoading();
    browser->setVisible (isVisible());
    browser->setBounds (contentArea);
}

void Web_Component::takeBrowserEvent (const juce::String& text)
{
    if (text == "juceBack")
    {
        handedBack = isInMainContent();

        if (auto* content = findParentComponentOfClass<MainContentComponent>(); std::exchange (goesBack, false) && content != nullptr)
            content->goBack();                                  // now it leads out of the page
    }
    else if (text == "OnLoadStart")
    {
        goesBack = false;

        if (handedBack)
            return;

        browser->setVisible (false);
        loading.startLoading();
        sendUserData();

        if (onLoad)
            onLoad (false);
    }
    else if (text == "OnLoadEnd")
    {
        showPage();
        loaded = true;

        // A page can load itself again and again: it takes the keys neither from another window nor from a field.
        if (auto* peer = getPeer(); isShowing() && ! isMainModule() && ! hasKeyboardFocus (true) && peer->isFocused() && ! isTextTypedBeside (*this))
            grabKeyboardFocus();

        if (onLoad)
            onLoad (true);
    }
    else if (text == "OnLoadError")
        showPage();
    else if (! handedBack)
        handleJsMessage (text);
}

//==============================================================================
// The page around the panel

void Web_Component::setPageProperties (const juce::var& entry)
{
    sizeMode = bool (entry["minimizeButton"]) ? 1 : 0;
    maximizeForWeb = bool (entry["maximizeForWeb"]);
    addresses.clear();

    if (auto* list = entry["url_list"].getArray())
        for (auto& address : *list)
            addresses.add (address.toString());

    BaseComponent::setPageProperties (entry);
}

juce::String Web_Component::getCurrentCode()
{
    return pageParams.code.isNotEmpty() ? pageParams.code : juce::String (DEFAULT_STOCK_CODE);
}

juce::String Web_Component::getSecondaryText()
{
    v1::ObjInfo stock;
    v1::QNdata_GetGoodsinfo (stock, getCurrentCode().toStdString(), 0);
    return juce::String::fromUTF8 (stock.name.c_str());
}

juce::var Web_Component::getArchiveData()
{
    auto* state = new juce::DynamicObject();
    state->setProperty ("switch", true);
    return state;
}

void Web_Component::toggleMinimised()
{
    sizeMode = sizeMode == 2 ? 1 : 2;

    if (parentContent != nullptr)
        parentContent->relayoutPage();
}

void Web_Component::tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text)
{
    if (id == "minimized" || text == "minimized")
        toggleMinimised();
    else if (juce::isPositiveAndBelow (index, addresses.size()))
    {
        addressTemplate = addresses[index];
        loadPage();
    }
}

void Web_Component::setVisible (bool shown)
{
    BaseComponent::setVisible (shown);

    if (browser != nullptr && loaded)
        browser->setVisible (shown);
}

void Web_Component::lookAndFeelChanged()
{
    loadPage();                                                 // another theme is another address
}

void Web_Component::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
}

void Web_Component::resized()
{
    BaseComponent::resized();
    contentArea = getLocalBounds();

    if (tabBar != nullptr && tabBar->isVisible())
        tabBar->setBounds (tabBar->getPosition() == 1 ? contentArea.removeFromTop (tabBar->getTabHeight())
                                                      : contentArea.removeFromBottom (tabBar->getTabHeight()));

    loading.setBounds (contentArea);
    lostPage.setBounds (contentArea);

    if (browser != nullptr)
        browser->setBounds (contentArea);
}

void Web_Component::handleMessage (const juce::Message& received)
{
    BaseComponent::handleMessage (received);
    juce::var message;

    if (! getMessageData (message))
        return;

    switch (int (message["FunctionNo"]))
    {
        case commands::stockChosen:
            pageParams.code = message["Code"].toString();
            readOrigin (pageParams, message);

            if (const auto address = message["extend"]["ex_URL"].toString(); address.isNotEmpty())
                addressTemplate = address;

            setStock (pageParams.code);
            break;

        case commands::browserEvent:
            if (browser != nullptr && juce::uint32 (int (message["ID"])) == browser->getId())
                takeBrowserEvent (message["Text"].toString());
            break;

        case commands::userChanged:
            if (browser != nullptr && ! browser->findMessageWindow())       // the page of the user before goes with its program
            {
                returnBrowser();
                askForBrowser();
            }
            else
                loadPage();

            break;

        case commands::minimisePanel:
            if (maximizeForWeb)
            {
                toggleMinimised();
                setVisible (sizeMode != 2);
            }
            break;

        case commands::answerToPage:
            if (browser != nullptr)
                browser->sendClientCallBack (messageText (message));
            break;
    }
}

//==============================================================================
// Stocks

// The page learns of another stock by its address, or by a message when it can follow by itself.
void Web_Component::setStock (const juce::String& code)
{
    if (! isVisible())
        return;

    pageParams.code = code;

    if (browser != nullptr && addressTemplate.indexOf ("#stock#") > 0)
    {
        if (addressTemplate.indexOf ("linkageFlag") > 0 && codeLoaded)
            sendToPage ({ { "type", 3 }, { "code", code }, { "message", juce::String (L"股票联动") } });
        else if (code.isNotEmpty() && buildUrl (addressTemplate, code).isNotEmpty())
        {
            loadPage();
            codeLoaded = true;
        }
    }

    if (isMainModule())
        postLinkageMessage (getComponentName(), code, {}, pageParams.sourceLinkage, pageParams.typeLinkage);
}

bool Web_Component::switchStock (int step)
{
    if (const auto code = neighbourStock (pageParams, step); code.isNotEmpty())
        setStock (code);

    return true;
}

bool Web_Component::keyPressed (const juce::KeyPress& key)
{
    if (key == juce::KeyPress::pageDownKey || key == juce::KeyPress::pageUpKey)
        return switchStock (key == juce::KeyPress::pageDownKey ? 1 : -1);

    // The page has no way back left: the key is the terminal's again.
    if (key == juce::KeyPress::escapeKey && isMainModule() && loaded && ! handedBack)
    {
        goesBack = true;
        browser->goBack();
        return true;
    }

    if (key == juce::KeyPress::returnKey && isMainModule() && keyboardSearchForbidden && browser != nullptr)
    {
        browser->takeKeyboardFocus();
        return true;
    }

    return BaseComponent::keyPressed (key);
}

//==============================================================================
// Calls of the page

bool Web_Component::isInMainContent() const
{
    const auto* content = pageServices().mainContent.getComponent();
    return content != nullptr && content->isParentOf (this);
}

PageParams Web_Component::paramsOf (const juce::String& code, const juce::StringArray& codes) const
{
    PageParams params;
    params.code = code;
    params.stockList = codes;
    return params;
}

void Web_Component::sendToPage (PageAnswer answer)
{
    if (browser != nullptr)
        browser->sendClientCallBack (messageText (answer));
}

void Web_Component::addMyStockGroup (const juce::StringArray& codes)
{
    const int result = my_stock_interface_mgr::getInstance()->addStocks (L"web页面", codes, defaultGroupName(), myStockListener);

    if (result == MyStocks::signInFirst && isInMainContent())
        postOpenLoginDialog (L"自选股");
    else if (result == MyStocks::limitReached)
        sendToPage ({ { "type", 1 }, { "code", 1 }, { "message", juce::String (L"自选股组合最多可添加200只股票！") } });
}

void Web_Component::deleteMyStockGroup (const juce::StringArray& codes)
{
    my_stock_interface_mgr::getInstance()->removeStocks (CodeList (codes.begin(), codes.end()), defaultGroupName(), myStockListener);
}

void Web_Component::myStocksChanged (int change, const juce::String& text, int tag)
{
    if ((change == MyStocks::groupChanged || change == MyStocks::codesChanged) && text == defaultGroupName())
        sendMyStocks();
    else if ((change == MyStocks::accepted || change == MyStocks::refused) && tag == myStockListener)
        sendToPage ({ { "type", 1 }, { "code", change == MyStocks::accepted ? 0 : 1 }, { "message", text } });
}

void Web_Component::setStockLinkage (const juce::String& code, const juce::StringArray&)
{
    postLinkageMessage (getComponentName(), code, {}, pageParams.sourceLinkage, pageParams.typeLinkage);
}

void Web_Component::toTimePage (const juce::String& code, const juce::StringArray& codes)
{
    if (code.isNotEmpty() && isInMainContent())
        openStockDetail ("Web_Component", paramsOf (code, codes), {}, { juce::var (getSecondName()) }, false);
}

void Web_Component::toKPage (const juce::String& code, const juce::StringArray& codes)
{
    if (code.isNotEmpty() && isInMainContent())
        openStockDetailType1 ("Web_Component", paramsOf (code, codes));
}

void Web_Component::toHistoryIncome (const juce::String& code)
{
    if (code.isNotEmpty())
        callService ("stock income", pageServices().showStockIncome, code);
}

void Web_Component::toGraphWithStocks (const juce::String& code, const juce::StringArray& codes)
{
    if (code.isNotEmpty() && isInMainContent())
        openMin4Page (getComponentName(), code, 0, {}, codes);
}

// Title, address, width, height, kind and one more: title and address may hold the separator too.
void Web_Component::toPopupWindowModal (const juce::String& argument)
{
    juce::StringArray fields;
    fields.addTokens (argument, ";", {});

    if (argument.endsWithChar (';') && fields.size() > 6)
        fields.remove (fields.size() - 1);

    if (fields.size() < 6)
        return;

    const int last = fields.size() - 1;
    const int kind = fields[last - 1].getIntValue();
    int start = 1;

    while (start < last - 4 && ! fields[start].startsWithChar ('#') && ! fields[start].contains ("://"))
        ++start;

    const auto title = fields.joinIntoString (";", 0, start);
    const auto address = buildUrlFromPage (fields.joinIntoString (";", start, last - 3 - start));

    if (address.isEmpty())
        return;

    WebDialog::Options options;
    options.width = fields[last - 3].getIntValue();
    options.height = fields[last - 2].getIntValue();
    options.titleBarHeight = kind == 2 ? 0 : 30;
    options.standardLook = kind == 2 ? 1 : kind;
    options.title = title;

    const juce::Component::SafePointer<Web_Component> self (this);
    const int result = WebDialog::getInstance()->showModal (options, address, false);

    if (self != nullptr)
        sendToPage ({ { "type", 6 }, { "title", title }, { "buttonId", result } });
}

void Web_Component::reloadUserInfo()
{
    sendUserData();

    if (browser != nullptr)
        browser->sendClientCallBack ("reloadUserInfo");
}

void Web_Component::createBuried (const juce::String& page, const juce::String& json)
{
    usagePage = page;
    callService ("usage events", pageServices().enterPage, page);
    callService ("usage events", pageServices().updatePageEvent, page, json);
}

// Now, as far as it is there, and again whenever bars or a quote of the stock have come and changed it.
void Web_Component::keepSending (const juce::String& code, std::function<juce::String()> makeData)
{
    sendData = [this, makeData, sent = juce::String()]() mutable
    {
        if (const auto data = makeData(); browser != nullptr && data.isNotEmpty() && std::exchange (sent, data) != data)
            browser->sendKData (data);
    };

    auto& listeners = CK_HistoryDataMgr::getInstance()->listeners;
    listeners.remove (barListener);
    barListener = listeners.add ([this] { sendData(); });
    askedStock.setStockCode (code.toStdString(), false);
    sendData();
}

void Web_Component::requestKData (const juce::String& code, int period, int adjustment)
{
    keepSending (code, [code, period, adjustment]
    {
        KBars bars;
        const int count = CK_HistoryDataMgr::getInstance()->requestForWeb (code, period, adjustment, bars);
        return count > 0 ? CK_HistoryDataMgr::buildKDataJson (code, bars) : juce::String();
    });
}

void Web_Component::requestFormulaData (const juce::String& formula, const juce::String& code)
{
    keepSending (code, [formula, code]
    {
        constexpr int barCount = 460;
        const auto& results = CK_HistoryDataMgr::getInstance()->runFormula (formula.toStdString(), code, barCount);
        return CK_HistoryDataMgr::buildFormulaJson (code, results);
    });
}

static juce::String& sharedText()                               // of all pages
{
    static juce::String text;
    return text;
}

void Web_Component::setClipboardData (const juce::String& text)
{
    if (text.isNotEmpty())
        sharedText() = text;
}

void Web_Component::getClipboardData()
{
    sendToPage ({ { "type", 4 }, { "code", juce::String() }, { "message", sharedText() } });
}

void Web_Component::onTabClick (const juce::String& first, const juce::String& second)
{
    if (onTab)
        onTab (first, second);
}

//==============================================================================

void Web_GlobalComponent::setPageProperties (const juce::var& entry)
{
    Web_Component::setPageProperties (entry);
    const auto id = callback ? int (callback()["browserId"]) : 0;

    if (auto* found = id > 0 ? CWebComponentMgr::getInstance()->findBrowser (juce::uint32 (id)) : nullptr; found != nullptr && found != browser && found->isHidden() && found->findMessageWindow())
    {
        returnBrowser();
        found->setHidden (false);
        adoptBrowser (found);
    }
}

juce::var Web_GlobalComponent::getArchiveData()
{
    auto state = Web_Component::getArchiveData();

    if (browser != nullptr)
        state.getDynamicObject()->setProperty ("browserId", int (browser->getId()));

    return state;
}
