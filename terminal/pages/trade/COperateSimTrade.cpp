#include "pages/trade/COperateSimTrade.h"

#include "data/trade/CTradeData.h"
#include "frame/Messages.h"
#include "pages/trade/TradeOutcomes.h"
#include "pages/trade/TradeRows.h"
#include "pages/trade/TradeStyle.h"

static constexpr int orderFormWidth = 280, levelsWidth = 200;

COperateSimTrade::COperateSimTrade (EOperateSimTradeType side, const juce::String& name) : BaseComponent (name, {}), orderInput (fiveLevelPanel, side)
{
    orderInput.onOrder = [this, side] (qntd::EntrustOrderInfo& order, const juce::String& stockName)
    {
        if (onSubmitOrder) onSubmitOrder (order, side, stockName);
    };
    orderInput.onStockChanged = [this] (const juce::String& code) { postLinkageMessage (getComponentName(), code); };
    positionsTable.onCellDoubleClicked = [this] (const juce::String& code, int) { if (onPositionDoubleClicked) onPositionDoubleClicked (code); };
    positionsTable.onCellClicked = [this] (const juce::String& code, int) { if (onPositionClicked) onPositionClicked (code); };

    for (auto* child : std::initializer_list<juce::Component*> { &fiveLevelPanel, &positionsTable, &note, &orderInput })
        addAndMakeVisible (child);
    juce::MessageManager::callAsync ([page = SafePointer<COperateSimTrade> (this)] { if (page != nullptr) page->refreshPositions(); });
}

void COperateSimTrade::refreshPositions()
{
    const auto* session = CTradeData::getInstance();
    positionsTable.updateRows();
    orderInput.refreshAccount();
    orderInput.setWaiting (session != nullptr && session->isOrderUnderWay());   // also one of a form that has gone
}

// The answer is told once and for all: nothing here ever sends an order again.
void COperateSimTrade::send (const qntd::EntrustOrderInfo& order)
{
    orderInput.setSent (order.orderReffCode);                   // first: the answer may be quicker than the question's window goes
    CTradeData::getInstance()->entrustOrder (order, [order, alive = SafePointer<COperateSimTrade> (this)]
                                             (bool success, const std::string& message, const EntrustOrderResp& answer)
    {
        // Of unknown outcome, too, it is typed anew by who wants it twice.
        if (alive != nullptr) alive->orderInput.takeAnswer (order.orderReffCode, ! success && ! answer.unknown);
        const auto told = success ? L"委托已提交" + (answer.orderNO.empty() ? juce::String() : L",合同号是" + juce::String (answer.orderNO))
                        : answer.unknown ? juce::String (message) : trade::rejectionText (trade::refusalReason (message, answer));
        tellOutcome (trade::orderText (order) + told, ! success);
    });
}

void COperateSimTrade::resized()
{
    const int edge = getHeight() < CTradeInput::roomyHeight + 20 ? 4 : 10;
    auto area = getLocalBounds().withTrimmedTop (edge).withTrimmedLeft (10).withTrimmedBottom (edge);
    orderInput.setBounds (area.removeFromLeft (orderFormWidth));
    area.removeFromLeft (10);
    fiveLevelPanel.setBounds (area.removeFromLeft (levelsWidth).withHeight (juce::jmin (area.getHeight(), CStockInfoFiveTrade::preferredHeight + 3)));
    area.removeFromLeft (20);
    positionsTable.setBounds (note.takeRoom (area));
}

void COperateSimTrade::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (trade::line);
    g.fillRect (510, 0, 1, getHeight());
}
