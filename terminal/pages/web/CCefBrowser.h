#pragma once

// One browser program: started once, driven by text commands over a private line, its window kept where this component is.
// What the program reports goes to the window that it was started for. The keys of a page wait here while it loads. Owned by the
// pool or by the web dialog.

#include <memory>

#include <sys/types.h>

#include "pages/web/BaseBrowser.h"
#include "sys/TextChannel.h"
#include "sys/gui/InputMethod.h"

namespace juce { class XEmbedComponent; }

class CCefBrowser final : public BaseBrowser, public sys::gui::TextForwarder, private juce::ComponentMovementWatcher, private juce::Timer
{
public:
    explicit CCefBrowser (juce::uint32 browserId);
    ~CCefBrowser() override;

    bool startBrowserProcess (juce::Component& host);           // false: it runs already, or cannot be started
    void setBrowserWindow (juce::uint32 window);                // as the browser program reported it

    void loadUrl (const juce::String& address, bool force) override;
    void loadString (const juce::String&) override;
    void reload() override;
    void refreshBrowserId() override;
    bool findMessageWindow() const override;
    void setHidden (bool) override;
    juce::uint32 getBrowserWindow() const override              { return browserWindow; }
    void goBack() override;
    void sendKData (const juce::String&) override;
    void sendToIM (const juce::String&) override;
    void sendClientCallBack (const juce::String&) override;
    void sendUserInfo (const juce::String&);
    void sendClientData (const juce::String&);
    void sendPrefixed (const juce::String& prefix, const juce::String& argument);
    void closeBrowser (bool wait);

    bool isReady() const;                                       // for a new page: nothing of an earlier one is left in it
    void pageForgotten()                                        { used = false; }

    std::function<void()> onEnded;                              // the pool's: its listener may not be there yet

    void takeKeyboardFocus();                                   // keys go to the page
    void releaseWindow();                                       // before the window around it is deleted or made anew
    void restoreWindow();

    void setVisible (bool) override;                            // of the page; the component itself stays visible
    void resized() override;
    void focusGained (FocusChangeType) override;
    bool keyPressed (const juce::KeyPress&) override;
    juce::TextEditor* getFieldForText() override                { return nullptr; }      // it waits for the page
    void focusOfChildComponentChanged (FocusChangeType) override;

private:
    void sendCommand (const juce::String& prefix, const juce::String& argument = {});
    void readChannel();
    void takeReport (const sys::Record&);
    void takeFocusBack (const juce::String& key);
    void browserHasEnded();
    void endProcess();
    void updateWindow();
    juce::String makeSize() const;

    void timerCallback() override;
    void componentMovedOrResized (juce::Component&, bool moved, bool resized) override;
    void componentMovedOrResized (bool, bool) override {}
    void componentPeerChanged() override                        { updateWindow(); }
    using juce::ComponentMovementWatcher::componentVisibilityChanged;
    void componentVisibilityChanged() override                  { updateWindow(); }

    juce::Component::SafePointer<juce::Component> host;
    std::unique_ptr<sys::TextChannel> channel;
    pid_t process = 0;
    juce::uint32 browserWindow = 0;
    std::unique_ptr<juce::XEmbedComponent> page;
    juce::String currentAddress, user;
    bool pageShown = false, released = false, isClosing = false, used = false;
    int unanswered = 0;                                         // questions since its last word: one that hangs answers none

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CCefBrowser)
};

// In a field or in another page, which may have one. A window that has just come back to the front has the keys a moment before
// its field has them again.
bool isTextTypedBeside (const juce::Component& ownerOfPage);
