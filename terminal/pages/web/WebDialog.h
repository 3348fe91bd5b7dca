#pragma once

// The one window that shows a web page outside the terminal's pages: notices, help, and what a page itself asks to show.
// It has a browser program of its own. Message thread.

#include <memory>

#include "pages/web/CCefBrowser.h"
#include "pages/web/LostPage.h"
#include "pages/web/Web_Base.h"
#include "quotelist/StockGroups.h"
#include "settings/SingleInstance.h"
#include "sys/gui/CopyData.h"
#include "widgets/dialogs/DocumentTopWindow.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/looks/CLookAndFeelMgr.h"

class WebDialog final : public SingleInstance<WebDialog>, public DocumentTopWindow, public Web_Base, public sys::gui::CopyDataReceiver,
                        private juce::KeyListener, private BrowserListener, private juce::AsyncUpdater
{
public:
    struct Options
    {
        int width = 920, height = 620;
        int titleBarHeight = 30;                                // 0: none
        int standardLook = 1;                                   // 0: the dialog's own light look
        juce::String title;                                     // empty: the program's name
        int buttonFlag = 0;                                     // 1: with a pin
        int resizable = 0;
        int titleBarButtons = juce::DocumentWindow::closeButton;
    };

    void showUrl (const juce::String& address, bool forceLoad, const juce::String& title);
    int showModal (const Options&, const juce::String& address, bool forceLoad);       // 0 closed, 1 confirmed, or the page's own
    void showNonModal (const Options&, const juce::String& address, bool forceLoad);

    std::function<void (int result, const juce::String& text, bool byUser)> onClosed;

    void handleCopyData (int code, const juce::String& text) override;

    // Calls of the page
    void addMyStockGroup (const juce::StringArray& codes) override;
    void toTimePage (const juce::String& code, const juce::StringArray& codes) override;
    void toKPage (const juce::String& code, const juce::StringArray& codes) override;
    void onClose() override;
    void onOk() override;
    void onCommand (int) override;
    void createBuried (const juce::String& page, const juce::String& json) override;
    void sendToPage (PageAnswer) override;

    void closeButtonPressed() override;
    void buttonClicked (juce::Button*) override;
    using DocumentTopWindow::keyPressed;

private:
    friend class SingleInstance<WebDialog>;
    WebDialog();
    ~WebDialog() override;

    // The page below the title bar, or what stands in its place.
    struct Body final : juce::Component
    {
        Body();
        void paint (juce::Graphics&) override;
        void resized() override;
        Loading_Component loading { CLookAndFeelMgr::getInstance()->getStyleIndex() };
        LostPage lostPage;
        CCefBrowser browser { 7802000 };
    };

    void show (const Options&, const juce::String& addressTemplate, bool forceLoad);
    void apply (const Options&);
    void startBrowser();
    void loadPage (bool force);
    void closePage();
    void closeByUser();
    void takeBrowserEvent (const juce::var& message);
    void browserEnded() override;
    bool keyPressed (const juce::KeyPress&, juce::Component*) override;
    void handleAsyncUpdate() override;

    std::unique_ptr<juce::LookAndFeel> ownLook;                 // outlives the parts that use it
    Body body;
    juce::String address, usagePage;
    Options options;
    bool modal = false, closed = true;
    SafePointer<juce::Component> below;                         // the window that it opened over
    const StockGroups myStocks { *this };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (WebDialog)
};
