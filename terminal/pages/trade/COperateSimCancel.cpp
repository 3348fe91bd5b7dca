#include "pages/trade/COperateSimCancel.h"

#include "pages/trade/TradeStyle.h"

COperateSimCancel::COperateSimCancel()
{
    table.onCancelled = [this] { reloadOrders(); };
    table.addMouseListener (this, true);
    addAndMakeVisible (table);
    addAndMakeVisible (note);

    const juce::Colour background (0xff292929);
    for (auto* button : { &cancelButton, &checkAllButton, &uncheckAllButton })
    {
        button->setFont (makeYaHeiFont (16.0f));
        button->setMouseClickGrabsKeyboardFocus (false);
        trade::setColours (*button, { { colours::buttonBackground, background }, { colours::buttonBackgroundOver, background },
                                      { colours::buttonBackgroundOn, background }, { colours::buttonText, trade::caption },
                                      { colours::buttonTextOver, trade::blue }, { colours::buttonTextOn, trade::blue } });
        addAndMakeVisible (button);
    }
    cancelButton.onClick = [this] { table.cancelChecked(); };
    checkAllButton.onClick = [this] { table.setAllChecked (true); };
    uncheckAllButton.onClick = [this] { table.setAllChecked (false); };
    reloadOrders();
}

void COperateSimCancel::reloadOrders()
{
    const auto* session = CTradeData::getInstance();
    auto orders = session != nullptr ? session->getCancellableOrders() : std::vector<OrderInfo>();
    trade::sortNewestFirst (orders);
    table.setOrders (orders);
}

void COperateSimCancel::resized()
{
    const auto place = [this] (CHvButton& button, int fromRight) { button.setBounds (getWidth() - fromRight, 10, 64, 24); };
    place (uncheckAllButton, 74);
    place (checkAllButton, 146);
    place (cancelButton, 218);
    table.setBounds (note.takeRoom (getLocalBounds().reduced (10, 0).withTrimmedTop (44)));
}

void COperateSimCancel::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (trade::ground);
    g.fillRoundedRectangle (getLocalBounds().reduced (10).toFloat(), 8.0f);
}
