#include "pages/strategy/CTradeStrategyDetail.h"

CTradeStrategyDetail::CTradeStrategyDetail (const juce::String& name, const juce::String& second) : BaseComponent (name, second)
{
    panel.onLayoutChanged = [this] { resized(); };
    viewport.setScrollBarThickness (10);
    viewport.setScrollBarsShown (true, false, false, false);
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff27292f));
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::trackColourId, juce::Colour (0xff3d404a));
    viewport.setViewedComponent (&panel, false);
    addAndMakeVisible (viewport);
}

void CTradeStrategyDetail::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);

    if (juce::var command; getMessageData (command) && int (command["FunctionNo"]) == 200)
        panel.setStrategy (command["Code"].toString(), pageParams.sourceLinkage);
}

void CTradeStrategyDetail::resized()
{
    viewport.setBounds (getLocalBounds());
    panel.setSize (getWidth(), panel.getContentHeight (getWidth()));
}
