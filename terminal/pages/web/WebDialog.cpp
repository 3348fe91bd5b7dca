#include "pages/web/WebDialog.h"

#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "frame/page/ReadJson.h"
#include "pages/web/CWebComponentMgr.h"
#include "settings/Constants.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/gui/Display.h"
#include "sys/gui/HeldKeys.h"
#include "sys/gui/WindowOrder.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/LookAndFeel_S3.h"

static juce::String defaultTitle()
{
    return juce::String::fromUTF8 (sys::brokerChannel().name.c_str()) + PRODUCT_FAMILY_NAME;
}

WebDialog::Body::Body()
{
    addAndMakeVisible (browser);
    addChildComponent (loading);
    addChildComponent (lostPage);
}

void WebDialog::Body::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
}

void WebDialog::Body::resized()
{
    for (auto* part : getChildren())
        part->setBounds (getLocalBounds());
}

WebDialog::WebDialog()
    : DocumentTopWindow ("WebDialog", juce::LookAndFeel::getDefaultLookAndFeel().findColour (juce::ResizableWindow::backgroundColourId),
                         juce::DocumentWindow::closeButton, false)
{
    setUsingNativeTitleBar (false);
    setTitleBarHeight (30);
    setName (defaultTitle());
    addKeyListener (this);
    setContentNonOwned (&body, false);
    body.browser.setListener (this);
    body.lostPage.onReload = [this]
    {
        startBrowser();
        loadPage (true);
    };
    triggerAsyncUpdate();
}

WebDialog::~WebDialog()
{
    body.browser.setListener (nullptr);
    removeKeyListener (this);
    clearContentComponent();
    setLookAndFeel (nullptr);
}

void WebDialog::handleAsyncUpdate()
{
    if (closed)
        centreWithSize (options.width, options.height);

    startBrowser();
}

void WebDialog::startBrowser()
{
    body.lostPage.setVisible (false);

    if (! closed)
        body.loading.startLoading();

    if (! body.browser.findMessageWindow())
        body.browser.startBrowserProcess (*this);
}

//==============================================================================
// Showing

void WebDialog::showUrl (const juce::String& url, bool forceLoad, const juce::String& title)
{
    Options plain;
    plain.title = title;
    showNonModal (plain, url, forceLoad);
}

void WebDialog::showNonModal (const Options& wanted, const juce::String& url, bool forceLoad)
{
    if (! isCurrentlyModal())
        show (wanted, url, forceLoad);
}

int WebDialog::showModal (const Options& wanted, const juce::String& url, bool forceLoad)
{
    if (isCurrentlyModal())
    {
        sys::logError ("refused to a web page: a second window while one waits for its answer");
        return 0;
    }

    show (wanted, url, forceLoad);
    modal = true;
    const int result = runModalLoop();
    modal = false;
    return result;
}

void WebDialog::show (const Options& wanted, const juce::String& url, bool forceLoad)
{
    CWebComponentMgr::getInstance()->isDialogShown = true;
    closed = false;

    // Some options make the native window anew, and what is in it would go with the old one.
    body.browser.releaseWindow();
    apply (wanted);
    address = buildUrl (url, {});
    startBrowser();

    if (! isOnDesktop())
        addToDesktop();

    below = sys::gui::ownerOf (*this);
    sys::gui::lendKeys();
    sys::gui::keepAboveOwnWindows (*this);                      // also when a notice in the main window is clicked
    sys::gui::keepPlaceWhileOpening (*this);
    setVisible (true);
    toFront (true);
    body.browser.restoreWindow();
    loadPage (forceLoad);
}

void WebDialog::apply (const Options& wanted)
{
    options = wanted;
    const auto screen = sys::gui::displayArea (sys::gui::ownerOf (*this));
    options.width = juce::jlimit (200, screen.getWidth(), options.width);
    options.height = juce::jlimit (120, screen.getHeight(), options.height);

    if (options.standardLook == 0)
    {
        if (ownLook == nullptr)
            ownLook = std::make_unique<LookAndFeel_S3>();

        setLookAndFeel (ownLook.get());
    }
    else
    {
        setLookAndFeel (nullptr);
        ownLook.reset();
    }

    setPinButtonVisible (options.buttonFlag != 0);
    setResizable (options.resizable != 0, false);
    setTitleBarHeight (options.titleBarHeight);
    setTitleBarButtonsRequired (options.titleBarButtons, false);
    setName (options.title.isEmpty() ? defaultTitle() : options.title);
    sys::gui::centreOverOwner (*this, options.width, options.height);
}

void WebDialog::loadPage (bool force)
{
    body.browser.loadUrl (address, force);
}

void WebDialog::buttonClicked (juce::Button* button)
{
    body.browser.releaseWindow();                               // the pin makes a new native window
    DocumentTopWindow::buttonClicked (button);
    body.browser.restoreWindow();
}

//==============================================================================
// The browser

void WebDialog::handleCopyData (int code, const juce::String& text)
{
    juce::var message;

    if (code == 74 && readJson (text, message))
        takeBrowserEvent (message);
    else if (code == 209 && ! closed)                           // somebody has signed in
    {
        if (! body.browser.findMessageWindow())                 // it was another one's
            return closeByUser();

        body.browser.sendUserInfo (getClientInfo());            // what he has typed stays
    }
}

void WebDialog::takeBrowserEvent (const juce::var& message)
{
    if (juce::uint32 (int (message["ID"])) != body.browser.getId())
        return;

    const auto text = message["Text"].toString();

    if (text == "HWND")
    {
        body.browser.setBrowserWindow (juce::uint32 (juce::int64 (message["HCEF"])));
        body.browser.sendUserInfo (getClientInfo());

        if (! closed)
            loadPage (false);
    }
    else if (text == "OnLoadStart")
        loadPage (false);
    else if (text == "OnLoadEnd" || text == "OnLoadError")
    {
        body.loading.stopLoading();
        body.browser.setVisible (! closed);

        if (! closed && isActiveWindow())
            body.browser.takeKeyboardFocus();
    }
    else if (text == "juceBack")                                // Escape on the page
        closeByUser();
    else
        handleJsMessage (text);
}

void WebDialog::browserEnded()
{
    if (closed)                                                 // as asked; the next one stands ready
        return triggerAsyncUpdate();

    body.loading.stopLoading();
    body.lostPage.setVisible (true);
}

//==============================================================================
// Closing

void WebDialog::closePage()
{
    if (std::exchange (closed, true))
        return;

    address = blankPage;
    body.browser.setVisible (false);
    loadPage (false);
    body.browser.closeBrowser (true);
    body.loading.stopLoading();
    const bool hasKeys = getPeer() != nullptr && getPeer()->isFocused();
    setVisible (false);

    if (hasKeys && below != nullptr)
        sys::gui::giveKeysTo (*below);

    if (usagePage.isNotEmpty())
        callService ("usage events", pageServices().endPage, std::exchange (usagePage, {}));
}

void WebDialog::closeByUser()
{
    if (closed)
        return;

    closePage();

    if (modal)
        exitModalState (0);

    if (const auto callback = onClosed)
        callback (0, {}, true);
}

void WebDialog::closeButtonPressed()                            { closeByUser(); }

bool WebDialog::keyPressed (const juce::KeyPress& key, juce::Component*)
{
    if (key == juce::KeyPress::escapeKey)
        closeByUser();

    return true;
}

void WebDialog::onClose()                                       { onCommand (0); }

void WebDialog::onCommand (int result)
{
    if (modal)
        exitModalState (result);

    closePage();
}

void WebDialog::onOk()                                          { onCommand (1); }

//==============================================================================
// Calls of the page

static PageParams paramsOf (const juce::String& code, const juce::StringArray& codes)
{
    PageParams params;
    params.code = code;
    params.stockList = codes;
    return params;
}

void WebDialog::toTimePage (const juce::String& code, const juce::StringArray& codes)
{
    if (code.isNotEmpty())
        openStockDetail ("WebDialog", paramsOf (code, codes));
}

void WebDialog::toKPage (const juce::String& code, const juce::StringArray& codes)
{
    if (code.isNotEmpty())
        openStockDetailType1 ("WebDialog", paramsOf (code, codes));
}

void WebDialog::addMyStockGroup (const juce::StringArray& codes)
{
    myStocks.add (L"web页面", codes, defaultGroupName());
}

void WebDialog::createBuried (const juce::String& page, const juce::String& json)
{
    usagePage = page;
    callService ("usage events", pageServices().enterPage, page);
    callService ("usage events", pageServices().updatePageEvent, page, json);
}

void WebDialog::sendToPage (PageAnswer answer)
{
    body.browser.sendClientCallBack (messageText (answer));
}
