#pragma once

// All browser programs of the pages: a panel borrows one and gives it back, and one stands ready for the next. One for the
// program; message thread.

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "pages/web/CCefBrowser.h"
#include "settings/SingleInstance.h"

class CWebComponentMgr final : public SingleInstance<CWebComponentMgr>, private juce::Timer
{
public:
    using Callback = std::function<void (CCefBrowser*)>;                            // null: none could be started

    std::shared_ptr<CCefBrowser> createBrowser (bool hidden);                       // none without a main window

    // Calls back once a browser can show pages: at once, or when its program has started. Nothing comes to an owner that
    // has gone; the browser then waits for the next.
    void acquireBrowser (std::weak_ptr<void> owner, Callback);
    CCefBrowser* findBrowser (juce::uint32 id) const;                               // whatever page it shows
    bool handleBrowserMessage (int functionNo, const juce::var& message);           // true: a browser that was waited for
    void onBrowserWindow (int id, juce::int64 window);                              // one that came late

    void keepOneReady();                                                            // a moment later
    bool isDialogShown = false;                                                     // the web dialog was opened once

private:
    friend class SingleInstance<CWebComponentMgr>;
    CWebComponentMgr() = default;

    struct Waiting { std::weak_ptr<void> owner; Callback callback; };
    bool isFree (CCefBrowser*) const;
    void timerCallback() override;

    juce::uint32 counter = 7801000;
    std::vector<std::shared_ptr<CCefBrowser>> pool;
    std::map<CCefBrowser*, Waiting> waiting;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CWebComponentMgr)
};
