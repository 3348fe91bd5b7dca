#include "pages/strategy/CTradeStrategyDetail.h"

#include "frame/Commands.h"
#include "widgets/looks/ScrollBars.h"

CTradeStrategyDetail::CTradeStrategyDetail (const juce::String& name, const juce::String& second) : BaseComponent (name, second)
{
    panel.onLayoutChanged = [this] { resized(); };
    setUpDarkScrollBar (viewport, 10);
    viewport.setViewedComponent (&panel, false);
    addAndMakeVisible (viewport);
}

void CTradeStrategyDetail::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);

    if (juce::var command; getMessageData (command) && int (command["FunctionNo"]) == commands::stockChosen)
        panel.setStrategy (command["Code"].toString(), pageParams.sourceLinkage);
}

void CTradeStrategyDetail::resized()
{
    viewport.setBounds (getLocalBounds());
    panel.setSize (getWidth(), panel.getContentHeight (getWidth()));
}
