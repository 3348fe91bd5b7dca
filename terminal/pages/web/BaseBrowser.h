#pragma once

// A place in the window where a browser program shows its page. Panels and dialogs that show a page know it by this.
// Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

// Who shows the page.
struct BrowserListener
{
    virtual ~BrowserListener() = default;
    virtual void browserEnded() {}                              // the browser program has gone, its page with it
    virtual void browserTaken() {}                              // another panel goes on with this page
    virtual void browserFocused() {}                            // the page has the keys
};

inline constexpr const char* blankPage = "about:blank";

class BaseBrowser : public juce::Component
{
public:
    explicit BaseBrowser (juce::uint32 browserId) : id (browserId) {}

    // The last digit counts the pages shown so far: what an earlier page reports late is told apart by it.
    juce::uint32 getId() const                                  { return id; }
    juce::uint32 getBaseId() const                              { return id / 10 * 10; }
    void advanceBrowserId();

    bool isHidden() const                                       { return hidden; }      // parked: no page shows it
    void setListener (BrowserListener*);                        // the one before hears of it

    virtual void loadUrl (const juce::String& address, bool force) = 0;
    virtual void loadString (const juce::String&) {}
    virtual void reload() {}
    virtual void refreshBrowserId()                             { advanceBrowserId(); }
    virtual bool findMessageWindow() const = 0;                 // the browser program lives, takes commands and is this user's
    virtual void setHidden (bool) {}
    virtual juce::uint32 getBrowserWindow() const = 0;          // 0 until the browser program has reported it
    virtual void goBack() {}
    virtual void sendKData (const juce::String&) {}
    virtual void sendToIM (const juce::String&) {}
    virtual void sendClientCallBack (const juce::String&) {}

protected:
    juce::uint32 id;
    bool hidden = false;
    BrowserListener* listener = nullptr;
};
