#include "pages/trade/CTradeCom.h"

#include "frame/Messages.h"
#include "frame/page/BaseContent.h"
#include "pages/trade/BankStatementComponent.h"
#include "pages/trade/BankTransferAccComponent.h"
#include "pages/trade/COperateMatchSearch.h"
#include "pages/trade/COperateSimCancel.h"
#include "pages/trade/COperateSimTradeView.h"
#include "pages/trade/COperateSimTrustDlg.h"
#include "pages/trade/CPositionCom.h"
#include "pages/trade/CTodayCommissPage.h"
#include "pages/trade/HistoryPages.h"
#include "pages/trade/TradeOutcomes.h"
#include "pages/trade/TradePrompt.h"
#include "sys/Clock.h"
#include "sys/Files.h"
#include "sys/gui/HeldKeys.h"
#include "widgets/dialogs/CallOutHelper.h"

static constexpr int menuWidth = 201, titleHeight = 30;

// One broker's counter knows no transfers.
static bool hasBankBusiness()
{
    const auto& channel = sys::brokerChannel();
    return (channel.flag.empty() ? channel.id : channel.flag) != "velmor";
}

CTradeCom::CTradeCom() : menu (hasBankBusiness())
{
    const SafePointer<CTradeCom> alive (this);
    if (auto* session = CTradeData::getInstance())
    {
        account = session->getOperatorInfo().operatorCode;
        keepOutcomesFor (account);
        session->setChangeCallbacks ([alive] { if (alive != nullptr) alive->ordersChanged(); },
                                     [alive] { if (alive != nullptr) alive->refreshCurrentPage(); });
        stateCallback = session->onStateChanged.add ([this] { CTradeData::getInstance()->isLocked() ? showLockScreen() : unlock(); });
        accountsCallback = session->onAccountsChanged.add ([this] { accountChanged(); });
    }

    titleBar.onRefresh = [this]
    {
        CTradeData::getInstance()->refreshByHand();
        reloadCurrentPage();
        refreshCurrentPage();
    };
    titleBar.onLock = [this] { takeFocus(); showLockScreen(); };      // the password is typed next
    titleBar.onUpDownToggled = [this] (bool larger) { if (onPanelResize) onPanelResize (larger ? 1 : 0); };
    titleBar.onClose = [this] { if (onPanelCollapse) onPanelCollapse(); };
    addAndMakeVisible (titleBar);

    menuViewport.setViewedComponent (&menu, false);
    menuViewport.setScrollBarsShown (true, false);
    menuViewport.setScrollBarThickness (10);
    menuViewport.setWantsKeyboardFocus (false);
    menuViewport.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff3d464d));
    addAndMakeVisible (menuViewport);

    // The button that was clicked lives on a page that goes with the choice.
    menu.onChosen = [alive] (TradeItem item)
    {
        juce::MessageManager::callAsync ([alive, item] { if (alive != nullptr) alive->openMenuItem (item); });
    };
    menu.onChosen (TradeItem::positions);
    setFocusContainerType (FocusContainerType::keyboardFocusContainer);
    juce::Desktop::getInstance().addFocusChangeListener (this);
}

CTradeCom::~CTradeCom()
{
    juce::Desktop::getInstance().removeFocusChangeListener (this);
    forgetOutcomes();
    if (auto* session = CTradeData::getInstance())
    {
        session->setChangeCallbacks ({}, {});
        session->onStateChanged.remove (stateCallback);
        session->onAccountsChanged.remove (accountsCallback);
    }
}

//==============================================================================
// Pages

std::unique_ptr<juce::Component> CTradeCom::makePage (TradeItem item)
{
    const SafePointer<CTradeCom> alive (this);
    switch (item)
    {
        case TradeItem::buy:
        case TradeItem::sell:
        {
            auto page = std::make_unique<COperateSimTradeView> (item == TradeItem::buy ? EOperateSimTradeType::buy : EOperateSimTradeType::sell);
            auto& form = page->getContent();
            form.setStockCode (std::exchange (pendingCode, {}));
            form.onSubmitOrder = [alive] (const qntd::EntrustOrderInfo& order, EOperateSimTradeType side, const juce::String& name)
            {
                if (alive != nullptr) alive->confirmOrder (order, side, name);
            };
            page->onRowDoubleClick = [&form] (const juce::String& code)
            {
                form.setStockCode (code);
                form.takeFocus();
            };
            // The chart opens another page: not under the second click of a double-click, nor when he has gone on to the form.
            page->onRowClick = [alive] (const juce::String& code)
            {
                const SafePointer<juce::Component> list (getCurrentlyFocusedComponent());
                const auto presses = [] { return juce::Desktop::getInstance().getMouseButtonClickCounter(); };
                juce::Timer::callAfterDelay (juce::MouseEvent::getDoubleClickTimeout(), [alive, code, list, presses, before = presses()]
                {
                    if (alive != nullptr && presses() == before && list == getCurrentlyFocusedComponent()) alive->openChart (code);
                });
            };
            return page;
        }
        case TradeItem::positions:
        {
            auto page = std::make_unique<CPositionCom>();
            page->onRowClick = [this] (const juce::String& code)
            {
                pendingCode = code;
                openChart (code);                               // first: its page takes the keys, which the form then gets
                menu.select (TradeItem::sell);
                menu.onChosen (TradeItem::sell);
            };
            return page;
        }
        case TradeItem::cancel:       return std::make_unique<COperateSimCancel>();
        case TradeItem::orders:       return std::make_unique<CTodayCommissPage> (false, false);
        case TradeItem::matches:      return std::make_unique<COperateMatchSearch> (false);
        case TradeItem::pastOrders:   return std::make_unique<CHisCommissPage>();
        case TradeItem::pastMatches:  return std::make_unique<COperateHisMatchSearch>();
        case TradeItem::transfer:     return std::make_unique<BankTransferAccComponent>();
        case TradeItem::transferLog:  return std::make_unique<BankStatementComponent>();
    }
    return nullptr;
}

void CTradeCom::openMenuItem (TradeItem item)
{
    currentPage.reset();                                        // first: a page ends what it has subscribed to
    selected = item;
    menu.select (item);
    currentPage = makePage (item);
    addChildComponent (*currentPage);
    currentPage->setVisible (lockScreen == nullptr || ! lockScreen->isVisible());
    resized();

    auto* session = CTradeData::getInstance();
    const bool isOrderForm = item == TradeItem::buy || item == TradeItem::sell;     // an order would wait behind the questions
    if (session != nullptr && ! isOrderForm) session->refreshByHand();
    if (session != nullptr && session->isLocked()) showLockScreen();
    if (isOrderForm || item == TradeItem::cancel || item == TradeItem::transfer) takeFocus();
}

void CTradeCom::takeFocus()
{
    if (! isShowing()) return;
    workedBeside = nullptr;
    if (lockScreen != nullptr)                                                             lockScreen->takeFocus();
    else if (auto* order = dynamic_cast<COperateSimTradeView*> (currentPage.get()))        order->getContent().takeFocus();
    else if (auto* open = dynamic_cast<COperateSimCancel*> (currentPage.get()))            open->takeFocus();
    else if (auto* transfer = dynamic_cast<BankTransferAccComponent*> (currentPage.get())) transfer->takeFocus();
    else                                                                                   menu.takeFocus();
}

// Tab stays inside, from the menu to the page and round again. A Return too many, after a notice, is not for the list above, nor is Delete.
bool CTradeCom::keyPressed (const juce::KeyPress& key)
{
    auto* focused = getCurrentlyFocusedComponent();
    if (key.isKeyCode (juce::KeyPress::returnKey) || key.isKeyCode (juce::KeyPress::deleteKey)) return true;
    if (! key.isKeyCode (juce::KeyPress::tabKey) || ! isParentOf (focused)) return pressButton (key, *this);
    focused->moveKeyboardFocusToSibling (! key.getModifiers().isShiftDown());
    return true;
}

void CTradeCom::openChart (const juce::String& code)
{
    if (code.isEmpty()) return;
    if (onChartWanted) onChartWanted();
    PageParams params;
    params.code = code;
    openStockDetail (L"交易", params);
}

void CTradeCom::refreshCurrentPage()
{
    if (auto* page = dynamic_cast<CTradeRefresh*> (currentPage.get())) page->refresh();
}

void CTradeCom::reloadCurrentPage()
{
    if (auto* page = dynamic_cast<TradeReload*> (currentPage.get())) page->reload();
}

void CTradeCom::ordersChanged()
{
    if (selected == TradeItem::cancel) reloadCurrentPage();
    else                               refreshCurrentPage();
}

// Another account, or none: nothing of the one before stays on the screen, nor in a form.
void CTradeCom::accountChanged()
{
    auto* session = CTradeData::getInstance();
    const auto& now = session->getOperatorInfo().operatorCode;
    if (now == account) return;
    const bool wasSignedIn = ! std::exchange (account, now).empty();
    pendingCode.clear();
    closeTradeDialogs();
    keepOutcomesFor (now, now.empty() && session->isLocked());
    if (now.empty()) session->setLocked (false);                // no password would open it
    if (wasSignedIn) menu.onChosen (TradeItem::positions);
}

//==============================================================================
// Orders

// The order leaves in the moment of the key or click, not when the dialog's loop has wound up; once, whatever is pressed then.
void CTradeCom::confirmOrder (qntd::EntrustOrderInfo order, EOperateSimTradeType side, juce::String stockName)
{
    const SafePointer<CTradeCom> alive (this);
    const SafePointer<juce::Component> page (currentPage.get());
    COperateSimTrustDlg content (side, order, stockName);
    CQNCommonDialog dialog (side == EOperateSimTradeType::buy ? L"买入交易确认" : L"卖出交易确认", &content);
    dialog.centreWithSize (500, 360);

    bool isAnswered = false;
    content.onConfirm = [&]
    {
        if (std::exchange (isAnswered, true)) return;
        if (alive != nullptr && page != nullptr && page == currentPage.get()) sendConfirmed (order, side);
        dialog.setVisible (false);
    };
    const auto confirm = [&]
    {
        content.onConfirm();
        return true;
    };
    if (runTradeDialog (dialog, confirm) == 1) confirm();
    auto* form = dynamic_cast<COperateSimTradeView*> (page.getComponent());
    if (form == nullptr) return;
    if (isAnswered) form->getContent().startNextOrder();
    else            form->getContent().mendOrder();
}

void CTradeCom::sendConfirmed (const qntd::EntrustOrderInfo& order, EOperateSimTradeType side)
{
    auto* form = dynamic_cast<COperateSimTradeView*> (currentPage.get());
    const auto* session = CTradeData::getInstance();
    if (form == nullptr || session == nullptr || session->isLocked() || session->getOperatorInfo().operatorCode != order.operatorInfo.operatorCode) return;
    if (side == EOperateSimTradeType::buy) form->getContent().sendBuyOrder (order);
    else                                   form->getContent().sendSellOrder (order);
}

//==============================================================================
// Lock

void CTradeCom::setOthersVisible (bool shown)
{
    for (auto* child : getChildren())
        if (child != lockScreen.get()) child->setVisible (shown);
}

void CTradeCom::showLockScreen()
{
    auto* session = CTradeData::getInstance();
    if (session == nullptr) return;
    session->setLocked (true);
    if (! session->isLocked()) return;                          // nobody is signed in: no password would open it

    const bool isNew = lockScreen == nullptr, hadKeys = hasKeyboardFocus (true);
    if (isNew)
    {
        auto* last = sys::gui::lastOwner (*getTopLevelComponent());
        workedBeside = isParentOf (last) ? nullptr : last;
        lockScreen = std::make_unique<CLockCom>();
        lockScreen->accountTextProvider = [this] { return titleBar.getAccountText(); };
        lockScreen->onUnlock = []
        {
            sys::idleTime();                                    // what the computer slept before his password counts no more
            CTradeData::getInstance()->setLocked (false);
        };
        lockScreen->onCancel = [this] { if (onPanelCollapse) onPanelCollapse(); };
        addAndMakeVisible (*lockScreen);
    }
    setOthersVisible (false);
    lockScreen->toFront (false);
    resized();
    if (isNew)
    {
        juce::PopupMenu::dismissAllActiveMenus();
        CallOutHelper::getInstance()->dismiss();
        // Who works beside it goes on there, but a web page would read the password. A closed terminal has an empty place.
        const auto* place = findParentComponentOfClass<BaseContent>();
        const bool isPageBeside = isShowing() && place != nullptr && ! place->getBounds().isEmpty()
                                  && dynamic_cast<juce::XEmbedComponent*> (getCurrentlyFocusedComponent()) != nullptr;
        if (closeTradeDialogs() || hadKeys || isPageBeside) lockScreen->takeFocus();
        awaitText (lockScreen->getField());
        showOutcomes();
    }
}

// Later: it is the lock screen itself that calls.
void CTradeCom::unlock()
{
    if (lockScreen == nullptr) return;
    juce::MessageManager::callAsync ([alive = SafePointer<CTradeCom> (this)]
    {
        if (alive == nullptr || alive->lockScreen == nullptr || CTradeData::getInstance()->isLocked()) return;
        const bool hadKeys = alive->lockScreen->hasKeyboardFocus (true);
        alive->lockScreen.reset();
        alive->setOthersVisible (true);
        if (hadKeys && alive->workedBeside != nullptr) sys::gui::moveKeysTo (*alive->workedBeside);       // what he types there is no order
        else if (hadKeys)                              alive->takeFocus();
        alive->refreshCurrentPage();
        showOutcomes();
    });
}

//==============================================================================

void CTradeCom::resized()
{
    auto area = getLocalBounds();
    if (lockScreen != nullptr) lockScreen->setBounds (area);
    menuViewport.setBounds (area.removeFromLeft (menuWidth).withTrimmedRight (1));
    titleBar.setBounds (area.removeFromTop (titleHeight));
    if (currentPage != nullptr) currentPage->setBounds (area);
}

void CTradeCom::paint (juce::Graphics& g)
{
    g.fillAll (trade::ground);
    g.setColour (trade::line);
    g.fillRect (menuWidth - 1, 0, 1, getHeight());
}

//==============================================================================
static std::shared_ptr<CTradeCom> terminal;
static bool wasReleased = false;

std::shared_ptr<CTradeCom> CTradeFactory::getTradeCom()
{
    if (terminal == nullptr && ! wasReleased) terminal = std::make_shared<CTradeCom>();
    return terminal;
}

void CTradeFactory::releaseInstance()
{
    wasReleased = true;
    terminal.reset();
}
