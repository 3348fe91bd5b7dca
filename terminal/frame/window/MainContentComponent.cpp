#include "frame/window/MainContentComponent.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/trade/CTradeData.h"
#include "frame/Undisturbed.h"
#include "frame/page/CPageMgr.h"
#include "sys/Clock.h"
#include "sys/Notice.h"

static constexpr int menuHeight = 28, secondMenuHeight = 43, statusHeight = 20;

MainContentComponent::MainContentComponent() : BaseComponent ("MAINCOMPONENT", {})
{
    pageServices().mainContent = this;
    loginData = std::make_unique<LoginData>();
    loginData->setListener (this);
    loginData->followSession();

    setOpaque (true);
    addAndMakeVisible (mainMenu);
    mainMenu.listener = this;
    addAndMakeVisible (secondMenu);
    secondMenu.listener = this;
    replaceContent ({});

    statusBar = std::make_unique<StatusComponent>();
    addAndMakeVisible (*statusBar);

    if ((premarket = callService ("pre-market panel", pageServices().makePremarketPanel)) != nullptr)
    {
        addChildComponent (*premarket);
        premarket->setAlwaysOnTop (true);
        premarket->onFinished = [this]
        {
            premarket->setVisible (false);
            content->refreshPanels();
        };
    }

    if ((agreements = callService ("agreements", pageServices().makeAgreements)) != nullptr)
    {
        agreements->onLoaded = [this] (bool loaded)
        {
            if (loaded && ! agreements->isAllSigned())
                whenUndisturbed (aliveToken, [this] { refusesAgreements(); });      // who orders is asked at once
        };
        pageServices().refusesAgreements = [this] { return refusesAgreements(); };
    }

    setFocusContainerType (FocusContainerType::keyboardFocusContainer);
    setWantsKeyboardFocus (true);
    addKeyListener (this);

    selectMenusForPage ("mystock.json", true);                  // as if clicked: opens the first page

    userMonitorId = CUserMgr::getInstance()->addMonitor ([this] (auto&, auto&, auto&) { userHasChanged(); });
    startTimer (5000);
}

MainContentComponent::~MainContentComponent()
{
    sys::onTellUser ({});
    pageServices().refusesAgreements = {};
    cancelPendingUpdate();
    removeKeyListener (this);
    aliveToken.reset();
    loginData.reset();
    CUserMgr::getInstance()->removeMonitor (userMonitorId);

    if (pushListenerId >= 0)
        callService ("pushed messages", pageServices().removePushListener, pushListenerId);

    content.reset();
    statusBar.reset();
    premarket.reset();
    CPageMgr::releaseInstance();
}

// Once, when the window stands with its first page: sign in, then start what belongs to the user.
void MainContentComponent::handleAsyncUpdate()
{
    Global_QuoteDataMgr::getInstance()->subscribeIndexQuotes();         // they move behind the login window already
    const std::weak_ptr<void> alive (aliveToken);
    callService ("login window", pageServices().runLoginWindowModal, juce::String (L"登录对话框"), true);

    if (alive.expired())                                        // the user may end the program from there
        return;

    sys::onTellUser ([this, alive] (const std::string& text)
    {
        callOwner (alive, [this, text] { tellUser (juce::String::fromUTF8 (text.c_str())); });
    });
    CUserMgr::getInstance()->refreshUserData (0);
    startServices();
    remindOfChanges();
}

bool MainContentComponent::isUserIdle()
{
    const auto idle = sys::idleTime();
    return idle && *idle >= std::chrono::minutes (10);
}

void MainContentComponent::timerCallback()
{
    constexpr int ticksOfPeriod = 60, periodsOfCounter = 10080, ticksOfToken = 240;     // 5 minutes; 5 weeks; 20 minutes

    if (auto* session = isUserIdle() ? CTradeData::getInstance() : nullptr)
        session->setLocked (true);                              // whatever page is shown

    ++tickCount;

    if (tickCount % ticksOfToken == 0)
        loginData->refreshToken ({});

    if (tickCount % ticksOfPeriod == 0)
    {
        const auto periods = tickCount / ticksOfPeriod;

        if (periods == periodsOfCounter)
            tickCount = 0;

        TradeCalendar_Mgr::getInstance()->onMinutes (periods);
    }
}

void MainContentComponent::postCommand (const juce::String& componentName, int functionNo)
{
    ComponentRouter::getInstance()->sendMessage (messageText ({ { "TO_COMPONENT_NAME", componentName }, { "FunctionNo", functionNo } }));
}

bool MainContentComponent::refreshPremarket()
{
    if (premarket == nullptr)
        return false;

    premarket->setVisible (true);
    premarket->toFront (false);
    return premarket->start();
}

void MainContentComponent::paint (juce::Graphics& g)
{
    if (! std::exchange (isPainted, true))
        triggerAsyncUpdate();

    g.fillAll (findColour (int (0xa1011400)));
    g.setColour (juce::Colour (0xff282828));
    g.fillRect (0, secondMenu.getBottom(), getWidth(), 1);
}

void MainContentComponent::resized()
{
    auto area = getLocalBounds();
    mainMenu.setBounds (area.removeFromTop (menuHeight));
    area.removeFromTop (1);

    if (secondMenu.isVisible())
        secondMenu.setBounds (area.removeFromTop (secondMenuHeight));

    if (statusBar != nullptr)
    {
        // The corner that resizes the window stands beside the last figures, not on them.
        constexpr int cornerSize = 18;
        const auto* window = findParentComponentOfClass<juce::ResizableWindow>();
        const bool hasCorner = window != nullptr && window->isResizable() && ! window->isFullScreen();
        statusBar->setBounds (area.removeFromBottom (statusHeight).withTrimmedRight (hasCorner ? cornerSize : 0));
    }

    content->setBounds (area.reduced (0, juce::jmin (1, area.getHeight() / 2)));

    if (premarket != nullptr)
        premarket->setBounds (getLocalBounds());
}

void MainContentComponent::minimisationStateChanged (bool isNowMinimised)
{
    content->minimisationStateChanged (isNowMinimised);
}

void MainContentComponent::windowStateChanged()
{
    mainMenu.updateMaximiseButton (false);

    if (const auto* window = findParentComponentOfClass<juce::ResizableWindow>())
        content->adjustTradeSplit (! window->isFullScreen());

    resized();
}
