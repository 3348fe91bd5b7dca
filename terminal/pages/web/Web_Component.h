#pragma once

// A web page as a panel, type "WebBrowser": borrows a browser program, follows the chosen stock, and does what its page
// asks of the terminal. Made by the page files; message thread.

#include "data/quotes/CStockInfoData.h"
#include "frame/page/BaseComponent.h"
#include "pages/web/CCefBrowser.h"
#include "pages/web/LostPage.h"
#include "pages/web/Web_Base.h"
#include "widgets/dialogs/Loading_Component.h"

class Web_Component : public BaseComponent, public Web_Base, protected BrowserListener, private CStockInfoDataBase::Listener
{
public:
    Web_Component (const juce::String& name, const juce::String& title, PageState, const juce::String& addressTemplate);
    ~Web_Component() override;

    std::function<void (bool loaded)> onLoad;
    std::function<void (const juce::String&, const juce::String&)> onTab;

    // Component
    void setVisible (bool) override;
    void lookAndFeelChanged() override;
    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;

    // BaseComponent
    void setPageProperties (const juce::var& entry) override;
    void handleMessage (const juce::Message&) override;
    void takeText (const juce::String& code) override           { setStock (code); }
    juce::String getCurrentCode() override;
    juce::String getSecondaryText() override;
    juce::var getArchiveData() override;
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    bool hasExtensionButton() override                          { return sizeMode > 0; }

    void setStock (const juce::String& code);

    // Calls of the page
    void addMyStockGroup (const juce::StringArray& codes) override;
    void deleteMyStockGroup (const juce::StringArray& codes) override;
    void setStockLinkage (const juce::String& code, const juce::StringArray&) override;
    void toTimePage (const juce::String& code, const juce::StringArray& codes) override;
    void toKPage (const juce::String& code, const juce::StringArray& codes) override;
    void toHistoryIncome (const juce::String& code) override;
    void toGraphWithStocks (const juce::String& code, const juce::StringArray& codes) override;
    void toPopupWindowModal (const juce::String& argument) override;
    void forbidKeyboardSearch() override                        { keyboardSearchForbidden = true; }
    void reloadUserInfo() override;
    void createBuried (const juce::String& page, const juce::String& json) override;
    void requestKData (const juce::String& code, int period, int adjustment) override;
    void requestFormulaData (const juce::String& formula, const juce::String& code) override;
    void setClipboardData (const juce::String&) override;
    void getClipboardData() override;
    void onTabClick (const juce::String& first, const juce::String& second) override;
    void sendToPage (PageAnswer) override;

protected:
    void adoptBrowser (CCefBrowser*);
    void returnBrowser();

    CCefBrowser* browser = nullptr;                             // the pool's

private:
    void askForBrowser();
    void browserEnded() override;
    void browserTaken() override                                { browser = nullptr; }
    void browserFocused() override                              { handedBack = goesBack = false; }      // the user is in the page again
    void loadPage (bool force = false);
    void takeBrowserEvent (const juce::String& text);
    void showPage();
    void sendUserData();
    void sendMyStocks();
    void keepSending (const juce::String& code, std::function<juce::String()> makeData);
    void onQuoteChanged() override                              { sendData(); }
    void toggleMinimised();
    bool switchStock (int step);
    void myStocksChanged (int change, const juce::String& text, int tag);
    bool isInMainContent() const;
    PageParams paramsOf (const juce::String& code, const juce::StringArray& codes) const;

    juce::String addressTemplate, usagePage;
    juce::StringArray addresses;                                // one for each tab
    juce::Rectangle<int> contentArea;
    Loading_Component loading;
    LostPage lostPage;
    bool goesBack = false;                                      // the terminal's Escape waits for the page's answer
    bool loaded = false, handedBack = false, codeLoaded = false, keyboardSearchForbidden = false, maximizeForWeb = false;
    int myStockListener = -1, barListener = -1;
    std::function<void()> sendData;                             // what the page has asked for
    CStockInfoData askedStock;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Web_Component)
};

// Takes its browser along when the page around it is built anew.
class Web_GlobalComponent final : public Web_Component
{
public:
    using Web_Component::Web_Component;
    ~Web_GlobalComponent() override                             { returnBrowser(); }

    void setPageProperties (const juce::var& entry) override;
    juce::var getArchiveData() override;
};
