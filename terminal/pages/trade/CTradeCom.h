#pragma once

// The trading terminal: its menu, who is signed in, the page that was chosen, and the lock in place of it all. The program has
// one; it moves into whatever page shows it, and keeps what the user was doing there. Message thread.

#include "data/trade/CTradeData.h"
#include "pages/trade/CLockCom.h"
#include "pages/trade/CTradeTitle.h"
#include "pages/trade/EOperateSimTradeType.h"
#include "pages/trade/TradeMenu.h"
#include "widgets/buttons/KeyFocus.h"

class CTradeCom : public juce::Component,
                  private juce::FocusChangeListener
{
public:
    CTradeCom();
    ~CTradeCom() override;

    // Set by the panel that shows it
    std::function<void()> onPanelCollapse;                      // its close button
    std::function<void (int)> onPanelResize;                    // 1 larger, 0 as before
    std::function<void()> onChartWanted;                        // the chart of a stock opens: it must be seen

    void openMenuItem (TradeItem);
    // Asks, and sends what was asked about.
    void confirmOrder (qntd::EntrustOrderInfo, EOperateSimTradeType, juce::String stockName);
    void refreshCurrentPage();                                  // from the session
    void reloadCurrentPage();                                   // pages that ask the broker themselves, and the list of open orders
    void showLockScreen();
    void takeFocus();                                           // into what can be filled in, or chosen, here
    bool hasKeysInMenu() const                                  { return menu.hasKeyboardFocus (true); }
    void setMaximised (bool isMaximised)                        { titleBar.setMaximised (isMaximised); }

    juce::Component* getCurrentPage() const                     { return currentPage.get(); }

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics& g) override         { paintFocusFrame (g, *this); }
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    void globalFocusChanged (juce::Component*) override         { repaint(); }
    std::unique_ptr<juce::Component> makePage (TradeItem);
    void sendConfirmed (const qntd::EntrustOrderInfo&, EOperateSimTradeType);
    void openChart (const juce::String& code);
    void unlock();
    void accountChanged();
    void ordersChanged();
    void setOthersVisible (bool);

    CTradeTitle titleBar;
    TradeMenu menu;
    juce::Viewport menuViewport;
    std::unique_ptr<juce::Component> currentPage;
    std::unique_ptr<CLockCom> lockScreen;
    SafePointer<juce::Component> workedBeside;                  // when it locked: gets the keys back
    TradeItem selected = TradeItem::positions;
    juce::String pendingCode;                                   // for the next order page
    std::string account;                                        // whose pages these are
    int stateCallback = -1, accountsCallback = -1;
};

class CTradeFactory
{
public:
    static std::shared_ptr<CTradeCom> getTradeCom();            // null once it was released
    static void releaseInstance();
};
