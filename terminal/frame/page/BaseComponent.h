#pragma once

// Base of every panel of a page: reachable by its name, set up from the page file, and in touch with the page around it.
// Owned by the layout node or the tab container that shows it; message thread.

#include <functional>
#include <memory>
#include <set>
#include <unordered_map>

#include "frame/ComponentRouter.h"
#include "frame/page/PageParams.h"
#include "widgets/buttons/CTabBarComponent.h"

class BaseComponent : public juce::Component, public juce::MessageListener, public TabBarListener
{
public:
    using PageState = std::function<juce::var()>;

    // The layout node that holds the panel.
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void showInPage (bool visible) = 0;
        virtual void relayoutPage() = 0;                        // the panel's size mode or extra height has changed
        virtual void setFixedWidth (int width) = 0;
    };

    BaseComponent (const juce::String& componentName, const juce::String& secondName, PageState callback = {});
    ~BaseComponent() override;

    // Set by the owner.
    std::function<void()> callbackA;                            // content height changed
    PageState callback;                                         // the state that the page was opened with
    std::function<bool (int)> callbackC;                        // opens or closes the part beside this panel (-1: only asks): is it open? Empty: none
    std::function<void (int)> callbackD;                        // splits the page: 0 at 60 %, 1 all below, 2 all above

    const juce::String& getComponentName() const     { return componentName; }
    const juce::String& getSecondName() const        { return secondName; }
    bool isMainModule() const                        { return mainModule; }
    bool hasInitModule() const                       { return initModule; }
    void setParentContent (Listener* node)           { parentContent = node; }
    juce::String getCurrentTabName() const;

    // Commands. A subclass overrides handleMessage, calls this one first, and reads the message when getMessageData says true.
    void handleMessage (const juce::Message&) override;
    bool getMessageData (juce::var& message) const;
    void subscribe (int functionNo, const juce::String& senderName);
    bool isSubscribed (int functionNo, const juce::String& senderName) const;

    void mouseDown (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

    virtual void initView() {}
    virtual void setPageProperties (const juce::var& entry);    // the panel's own part of the page file
    virtual void loadArchive (const juce::var&) {}
    virtual void saveArchive() {}
    virtual void notifyEvent (int) {}
    virtual bool onUserChanged();
    virtual void refreshData() {}
    virtual bool setPanelActive (bool) { return true; }
    virtual bool goBack() { return false; }                     // to what the user saw here before; false: there was nothing
    virtual void takeText (const juce::String&) {}              // the stock to show
    virtual juce::String getCurrentCode() { return {}; }
    virtual juce::String getSecondaryText() { return {}; }
    virtual void* getHandle() { return nullptr; }
    virtual int getSizeMode() { return sizeMode; }              // 0 normal, 1 can be minimised, 2 only its tab bar, 3 closed
    virtual int layoutForWidth (int width);                     // the height that the content needs
    virtual void showWarmPrompt (std::function<void()> onClick, const juce::String& text);
    virtual juce::var getArchiveData() { return {}; }           // kept while the user is on another page
    virtual int getSpacing() { return 20; }
    virtual PageParams* getPageParams() { return &pageParams; }
    virtual int getExtraHeight() { return 0; }
    virtual void* getExtraData() { return nullptr; }

protected:
    const juce::String componentName, secondName;
    juce::String archiveName;                                   // where the panel keeps its settings
    bool mainModule = false, initModule = false;
    int sizeMode = 0;
    PageParams pageParams;
    Listener* parentContent = nullptr;
    int widthHint = 0, contentHeight = 0;
    bool warmPromptOn = false, secondaryBarOn = false;
    std::unique_ptr<juce::Component> warmPrompt;                // a PromptStrip
    std::unique_ptr<CTabBarComponent> tabBar;
    std::unique_ptr<juce::Component> secondaryBar;              // a SecondaryBar
    std::shared_ptr<int> token = std::make_shared<int> (0);     // for answers that come later

private:
    void createWarmPrompt();

    juce::var lastMessage;
    bool lastParseOk = false;
    std::unordered_map<int, std::set<juce::String>> subscriptions;

    JUCE_DECLARE_WEAK_REFERENCEABLE (BaseComponent)
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (BaseComponent)
};
