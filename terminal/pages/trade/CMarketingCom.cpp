#include "pages/trade/CMarketingCom.h"

#include "data/account/CUserMgr.h"
#include "frame/Commands.h"
#include "frame/PageServices.h"

// The user closed the part below the last page as well: the next page leaves it out too, until he asks for it.
static bool wasClosed = false;

static void giveKeysToPage()
{
    if (auto* page = pageServices().mainContent.getComponent()) page->grabKeyboardFocus();
}

CMarketingCom::CMarketingCom (const juce::String& name, const juce::String& second)
    : BaseComponent (name, second), tradeCom (CTradeFactory::getTradeCom())
{
    const SafePointer<CMarketingCom> alive (this);
    if (tradeCom != nullptr)
    {
        addAndMakeVisible (*tradeCom, 0);
        tradeCom->onPanelCollapse = [alive]
        {
            if (alive == nullptr) return;
            CTradeData::getInstance()->setTradePanelWanted (false);
            wasClosed = alive->layout != whole;
            alive->layOut (wasClosed ? none : part);
            leaveForms();                                       // else the next key goes to the closed terminal
            giveKeysToPage();
        };
        tradeCom->onPanelResize = [alive] (int larger)
        {
            CTradeData::getInstance()->setTradePanelWanted (larger == 1);
            if (alive == nullptr) return;
            alive->layOut (larger == 1 ? whole : part);
            if (larger == 1) return;
            leaveForms();                                       // he wants to see more of the page
            if (alive->tradeCom->hasKeysInMenu()) giveKeysToPage();                             // Up and Down are for the list above
        };
        tradeCom->onChartWanted = [alive]
        {
            CTradeData::getInstance()->setTradePanelWanted (false);
            if (alive != nullptr) alive->layOut (part);
        };
    }
    monitorId = CUserMgr::getInstance()->addMonitor ([this] (auto&, auto&, auto&)
    {
        wasClosed = false;
        layOut (CUserMgr::getInstance()->isAccountUser() && ! underChart ? whole : part);
    });
    triggerAsyncUpdate();
}

CMarketingCom::~CMarketingCom()
{
    CUserMgr::getInstance()->removeMonitor (monitorId);
}

void CMarketingCom::handleAsyncUpdate()
{
    const auto* session = CTradeData::getInstance();
    const bool isWanted = session != nullptr && session->isTradePanelWanted() && CUserMgr::getInstance()->isAccountUser();
    layOut (isWanted && ! underChart ? whole : wasClosed ? none : part);
}

void CMarketingCom::layOut (Layout wanted)
{
    layout = wanted;
    if (tradeCom != nullptr) tradeCom->setMaximised (layout == whole);
    if (callbackD) callbackD (layout);
}

void CMarketingCom::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    underChart = entry["underChart"];
}

void CMarketingCom::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (! getMessageData (command)) return;
    switch (int (command["FunctionNo"]))
    {
        case commands::showWholeTerminal:
            wasClosed = false;
            layOut (whole);
            if (tradeCom != nullptr) tradeCom->takeFocus();
            break;

        case commands::stockChosen:
            if (command["BY_COMPONENT_NAME"] != "KEYBOARDSPIRIT") break;
            [[fallthrough]];
        case commands::showDetailPart:                          // the user asked for it on a stock's page: it must be seen
            if (tradeCom != nullptr && layout == whole) tradeCom->onChartWanted();
            break;
    }
}

void CMarketingCom::paint (juce::Graphics& g)  { g.fillAll (trade::ground); }

void CMarketingCom::resized()
{
    if (tradeCom != nullptr && tradeCom->getParentComponent() == this) tradeCom->setBounds (getLocalBounds());
}
