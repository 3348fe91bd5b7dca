#include "pages/web/CWebComponentMgr.h"

#include "frame/Commands.h"
#include "frame/PageServices.h"

static constexpr int readyDelay = 3000;                                             // ms: the page on the screen comes first

std::shared_ptr<CCefBrowser> CWebComponentMgr::createBrowser (bool hidden)
{
    auto* content = pageServices().mainContent.getComponent();
    auto* window = content != nullptr ? content->getTopLevelComponent() : nullptr;

    if (window == nullptr || window->getPeer() == nullptr)
        return {};

    auto browser = std::make_shared<CCefBrowser> (++counter * 10);
    browser->onEnded = [this, ended = browser.get()]
    {
        if (const auto entry = waiting.extract (ended); ! entry.empty() && ! entry.mapped().owner.expired())
        {
            ended->setHidden (true);
            entry.mapped().callback (nullptr);
        }
    };
    browser->startBrowserProcess (*window);
    browser->setHidden (hidden);
    return browser;
}

// Parked, or waited for by somebody who has gone.
bool CWebComponentMgr::isFree (CCefBrowser* browser) const
{
    const auto found = waiting.find (browser);
    return found != waiting.end() ? found->second.owner.expired() : browser->isHidden();
}

void CWebComponentMgr::acquireBrowser (std::weak_ptr<void> owner, Callback callback)
{
    const auto find = [this] (auto condition)
    {
        return std::find_if (pool.begin(), pool.end(), [&] (auto& browser) { return isFree (browser.get()) && condition (*browser); });
    };
    auto place = find ([] (auto& browser) { return browser.isReady(); });

    if (place == pool.end())
        place = find ([] (auto&) { return true; });

    auto browser = place != pool.end() ? *place : nullptr;

    if (browser == nullptr || ! browser->findMessageWindow())
    {
        if (browser != nullptr)
            waiting.erase (browser.get());

        if ((browser = createBrowser (false)) == nullptr)
            return callback (nullptr);                                              // the panel says so, with a way to try again

        if (place != pool.end())
            *place = browser;
        else
            pool.push_back (browser);
    }

    if (! browser->findMessageWindow())
    {
        browser->setHidden (true);
        return callback (nullptr);
    }

    browser->setHidden (false);

    if (! browser->isReady())
    {
        browser->loadUrl (blankPage, true);                                         // it may hang: the next page waits until it has gone
        waiting[browser.get()] = { std::move (owner), std::move (callback) };
        return;
    }

    browser->refreshBrowserId();
    callback (browser.get());
    keepOneReady();
}

CCefBrowser* CWebComponentMgr::findBrowser (juce::uint32 id) const
{
    for (auto& browser : pool)
        if (browser->getBaseId() == id / 10 * 10)
            return browser.get();

    return nullptr;
}

bool CWebComponentMgr::handleBrowserMessage (int functionNo, const juce::var& message)
{
    const bool isNew = message["Text"] == "HWND";

    if (functionNo != commands::browserEvent || (! isNew && message["Text"] != "OnBlankLoadEnd"))
        return false;

    const auto id = juce::uint32 (int (message["ID"]));
    const auto found = std::find_if (pool.begin(), pool.end(), [&] (auto& b)
    {
        return b->getId() == id && (isNew ? b->getBrowserWindow() == 0 : b->isHidden() || waiting.contains (b.get()));
    });

    if (found == pool.end())
        return false;

    const auto browser = *found;

    if (isNew)
        browser->setBrowserWindow (juce::uint32 (juce::int64 (message["HCEF"])));
    else
        browser->pageForgotten();

    if (const auto entry = waiting.extract (browser.get()); ! entry.empty())
    {
        if (entry.mapped().owner.expired())
            browser->setHidden (true);
        else
        {
            if (! isNew)
                browser->refreshBrowserId();

            entry.mapped().callback (browser.get());
        }

        keepOneReady();
    }

    return true;
}

void CWebComponentMgr::onBrowserWindow (int id, juce::int64 window)
{
    if (auto* browser = findBrowser (juce::uint32 (id)); browser != nullptr && browser->isHidden())
    {
        browser->setBrowserWindow (juce::uint32 (window));
        browser->setHidden (true);
    }
}

void CWebComponentMgr::keepOneReady()
{
    startTimer (readyDelay);
}

// Before the main window stands, and while the user signs in, it tries again: a program that starts for a visitor signs the user out of the
// service's pages.
void CWebComponentMgr::timerCallback()
{
    if (juce::Component::getNumCurrentlyModalComponents() > 0)
        return;

    const auto isReady = [this] (auto& browser) { return isFree (browser.get()) && browser->findMessageWindow(); };

    if (std::any_of (pool.begin(), pool.end(), isReady))
        return stopTimer();

    if (auto browser = createBrowser (true))
    {
        stopTimer();
        const auto place = std::find_if (pool.begin(), pool.end(), [this] (auto& old) { return isFree (old.get()); });

        if (place != pool.end())                                                    // its program has ended
            *place = std::move (browser);
        else
            pool.push_back (std::move (browser));
    }
}
