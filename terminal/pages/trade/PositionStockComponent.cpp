#include "pages/trade/PositionStockComponent.h"

#include "data/account/CUserMgr.h"
#include "frame/Messages.h"
#include "pages/trade/TradeStyle.h"
#include "widgets/looks/CImageMgr.h"

static constexpr int stripHeight = 24;

PositionStockComponent::PositionStockComponent (const juce::String& name) : BaseComponent (name, {}), table (name, {})
{
    refreshButton.setTooltip (L"刷新");
    ImageSetMgr::setButtonImages (&refreshButton, pictures::refresh);
    refreshButton.onClick = [this] { reloadPositions(); };

    using namespace colours;
    const juce::Colour ground (0xff292929);
    trade::setColours (loginButton, { { buttonText, trade::caption }, { buttonTextOver, trade::blue }, { buttonTextOn, trade::blue },
                                      { buttonBackground, ground }, { buttonBackgroundOver, ground }, { buttonBackgroundOn, ground },
                                       { buttonBackgroundDisabled, ground }, { buttonTextDisabled, trade::caption } });
    loginButton.setCornerSize (3.0f);
    loginButton.setFont (makeYaHeiFont (15.0f));
    loginButton.onClick = [] { postOpenLoginDialog (L"持仓股"); };

    for (auto* child : std::initializer_list<juce::Component*> { &table, &refreshButton, &loginButton }) addChildComponent (child);
    table.setTableType (0);
    table.setSortColumn (QuoteField::changeRatio, true);
    table.sortBy (QuoteField::changeRatio, true);
    table.setDisplayState (CQuotationViewBase::nothingThere);

    juce::MessageManager::callAsync ([panel = SafePointer<PositionStockComponent> (this)] { if (panel != nullptr) panel->updateLoginState(); });
    monitorId = CUserMgr::getInstance()->addMonitor ([this] (auto&, auto&, auto&) { updateLoginState(); });
    if (auto* session = CTradeData::getInstance())              // they come only after the sign-in was told
    {
        positionsCallback = session->onPositionsChanged.add ([this] { reloadPositions(); });
        stateCallback = session->onStateChanged.add ([this] { updateLoginState(); });
    }
}

PositionStockComponent::~PositionStockComponent()
{
    CUserMgr::getInstance()->removeMonitor (monitorId);
    if (auto* session = CTradeData::getInstance())
    {
        session->onPositionsChanged.remove (positionsCallback);
        session->onStateChanged.remove (stateCallback);
    }
}

void PositionStockComponent::updateLoginState()
{
    const auto* session = CTradeData::getInstance();
    const bool isLocked = session != nullptr && session->isLocked(), isOpen = CUserMgr::getInstance()->isAccountUser() && ! isLocked;
    table.setVisible (isOpen);
    refreshButton.setVisible (isOpen);
    loginButton.setVisible (! isOpen);
    loginButton.setEnabled (! isLocked);
    loginButton.setButtonText (isLocked ? L"解锁交易后可查看" : L"登录交易后可查看");
    if (isOpen) reloadPositions();
}

// The session tells every half minute; the list keeps its place as long as the stocks are the same.
void PositionStockComponent::reloadPositions()
{
    std::vector<std::string> codes;
    if (const auto* session = CTradeData::getInstance())
        for (const auto& position : session->getPositionRows()) codes.push_back (toMarketCode (position));
    if (codes == shown && ! codes.empty()) return;
    shown = codes;
    table.setStockList (codes);
}

std::string PositionStockComponent::toMarketCode (const PositionInfo& position)
{
    const auto code = CTradeData::quoteCodeFromSecuCode (position.secuCode);
    return code.empty() ? position.secuCode : code;
}

void PositionStockComponent::resized()
{
    auto area = getLocalBounds();
    const auto picture = refreshButton.getNormalImage().getBounds();
    refreshButton.setBounds (area.removeFromTop (stripHeight).removeFromRight (stripHeight).withSizeKeepingCentre (picture.getWidth(), picture.getHeight()));
    table.setBounds (area);
    loginButton.setBounds (getLocalBounds().withSizeKeepingCentre (146, 32));
}
