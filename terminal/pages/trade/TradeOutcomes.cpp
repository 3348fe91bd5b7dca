#include "pages/trade/TradeOutcomes.h"

#include "data/formula/BarTimes.h"
#include "data/trade/CTradeData.h"
#include "frame/PageServices.h"
#include "pages/trade/TradePrompt.h"
#include "pages/trade/TradeStyle.h"
#include "sys/Clock.h"
#include "sys/gui/WindowOrder.h"

static constexpr int noticeWidth = 348, tallestNotice = 400, statusBar = 20, glance = 1000, longRead = 10000, readingTime = 400;
static constexpr std::size_t mostAtOnce = 5;

namespace {

struct Outcome
{
    juce::String text;
    bool warning;
    std::int64_t told;                                          // by the market's clock
    bool isShown = false;                                       // else there was no room yet
    int inSight = 0;                                            // ms in the corner so far
};
std::vector<Outcome> outcomes;
juce::String owner;                                             // the last account that was signed in
bool isOwnerAway = false;                                       // he left them behind a lock
bool isAsking = false;                                          // a dialog shows them in place of the notice

std::int64_t today()                                            { return bar_times::dayOf (sys::now()); }

// As many as there is room for: the others follow when these were read.
void showIn (TradeTipComponent& tip, const juce::String& heading = {})
{
    auto count = juce::jmin (outcomes.size(), mostAtOnce);
    for (;; --count)
    {
        tip.setText (heading);
        for (std::size_t i = 0; i < count; ++i)
        {
            const auto& one = outcomes[i];
            tip.addText ((bar_times::dayOf (one.told) == today() ? "" : juce::Time (one.told * 1000).formatted ("%m-%d %H:%M ")) + one.text, one.warning);
        }
        if (count <= 1 || tip.getNeededHeight() <= tallestNotice) break;
    }
    for (std::size_t i = 0; i < outcomes.size(); ++i) outcomes[i].isShown = i < count;
}

void forgetShown()                                              { std::erase_if (outcomes, &Outcome::isShown); }

bool forgetSuccesses (int inSight)
{
    return std::erase_if (outcomes, [=] (const Outcome& one) { return ! one.warning && one.inSight >= inSight; }) > 0;
}

// Nobody has read what has just appeared, or changed: that takes no answer yet.
class UnreadTip : public TradeTipComponent, protected juce::Timer
{
public:
    bool mayConfirm() const override                            { return juce::Time::getMillisecondCounter() - shownAt > readingTime; }

protected:
    juce::uint32 shownAt = juce::Time::getMillisecondCounter();
};

// A window inside of the main window: it moves along with that one, and no window manager puts it elsewhere or gives it the keys.
class Notice final : public UnreadTip, private juce::ComponentListener
{
public:
    explicit Notice (juce::Component& within) : page (within)
    {
        setName (L"委托结果");
        setCancelVisible (false);
        confirmButton.setWantsKeyboardFocus (false);
        for (juce::Component* part : std::initializer_list<juce::Component*> { this, &confirmButton }) part->setMouseClickGrabsKeyboardFocus (false);
        showIn (*this);
        setSize (noticeWidth, getNeededHeight());
        addToDesktop (juce::ComponentPeer::windowIgnoresKeyPresses, page.getWindowHandle());
        sys::gui::leaveKeysToWindowAround (*this);
        takePlace();
        setVisible (true);
        page.addComponentListener (this);
        startTimer (200);
    }

    ~Notice() override                                          { page.removeComponentListener (this); }

    void paintOverChildren (juce::Graphics& g) override
    {
        g.setColour (trade::blue);
        g.drawRect (getLocalBounds());
    }

private:
    void answered (int) override
    {
        setVisible (false);
        forgetShown();
        juce::MessageManager::callAsync (showOutcomes);
    }

    // In the corner, above whatever else lies there, as the message center does. A web page that opened later would cover it.
    void takePlace()
    {
        const auto& window = *page.getTopLevelComponent();
        auto place = getLocalBounds().withPosition (window.getWidth() - getWidth(), window.getHeight() - statusBar - getHeight());
        for (int i = juce::TopLevelWindow::getNumTopLevelWindows(); --i >= 0;)
        {
            const auto* other = juce::TopLevelWindow::getTopLevelWindow (i);
            const auto covered = window.getLocalArea (nullptr, other->getScreenBounds());
            if (other != &window && other->isVisible() && ! other->isCurrentlyModal (false) && covered.intersects (place))
                place.setY (juce::jmax (0, covered.getY() - getHeight()));
        }
        setBounds (place);
        sys::gui::raise (*this);
    }

    void timerCallback() override
    {
        takePlace();
        if (juce::Process::isForegroundProcess())               // another program may cover it
            for (auto& one : outcomes)
                if (one.isShown) one.inSight += getTimerInterval();
        const bool isOld = day != today();                      // what was left unread is of yesterday now
        if (forgetSuccesses (longRead) || isOld) juce::MessageManager::callAsync (showOutcomes);
    }

    void componentMovedOrResized (juce::Component&, bool, bool) override    { takePlace(); }
    void componentBeingDeleted (juce::Component&) override;

    juce::Component& page;
    const std::int64_t day = today();
};

// What becomes of the last order, before the next one: nothing leads on until that is known.
class LastOrder final : public UnreadTip
{
public:
    explicit LastOrder (bool awaitsOrder) : isWaiting (awaitsOrder)
    {
        show();
        startTimer (50);
    }

    bool mayConfirm() const override                            { return ! isWaiting && UnreadTip::mayConfirm(); }

private:
    void timerCallback() override                               { if (isWaiting && ! isUnderWay()) show(); }
    static bool isUnderWay()                                    { return CTradeData::getInstance()->isOrderUnderWay(); }

    void show()
    {
        isWaiting = isWaiting && isUnderWay();
        shownAt = juce::Time::getMillisecondCounter();
        if (isWaiting) setText (L"上一笔委托处理中…\n请稍候，有结果后再提交本笔委托。");
        else           showIn (*this, L"本笔尚未提交，之前的结果：");
        fitText();
    }

    bool isWaiting;
};

std::unique_ptr<Notice> notice;
void Notice::componentBeingDeleted (juce::Component&)           { notice.reset(); }

bool isLocked()
{
    const auto* session = CTradeData::getInstance();
    return session == nullptr || session->isLocked() || isOwnerAway;
}

}

void showOutcomes()
{
    notice.reset();
    auto* page = pageServices().mainContent.getComponent();
    if (outcomes.empty() || isAsking || isLocked() || page == nullptr || page->getPeer() == nullptr) return;
    notice = std::make_unique<Notice> (*page);
}

void tellOutcome (const juce::String& text, bool warning)
{
    forgetSuccesses (glance);
    outcomes.push_back ({ text, warning, sys::now() });
    showOutcomes();
}

void keepOutcomesFor (const juce::String& account, bool isHidden)
{
    isOwnerAway = isHidden;
    if (account.isNotEmpty() && std::exchange (owner, account) != account) outcomes.clear();
    showOutcomes();
}

void forgetOutcomes()
{
    outcomes.clear();
    showOutcomes();
}

bool readWhatIsOpen (bool awaitsOrder)
{
    if (callService ("agreements", pageServices().refusesAgreements)) return false;
    const auto* session = CTradeData::getInstance();
    const juce::ScopedValueSetter<bool> asking (isAsking, true);
    bool goesOn = true;
    while (goesOn && ((awaitsOrder && session->isOrderUnderWay()) || std::ranges::any_of (outcomes, &Outcome::warning)))
    {
        showOutcomes();
        LastOrder tip (awaitsOrder);
        const int answer = showTradePrompt (tip, true);
        goesOn = answer == 1;
        if (goesOn || (answer == 0 && tip.mayConfirm())) forgetShown();     // read, whatever he closed it with
    }
    juce::MessageManager::callAsync (showOutcomes);
    return goesOn;
}
