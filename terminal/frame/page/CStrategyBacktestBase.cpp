#include "frame/Commands.h"
#include "frame/page/CStrategyBacktestBase.h"

CStrategyBacktestBase::CStrategyBacktestBase (const juce::String& name, const juce::String& second, ViewMaker maker)
    : BaseComponent (name, second), makeView (std::move (maker))
{
    viewport.setScrollBarsShown (true, false, false, false);
    viewport.setScrollBarThickness (10);
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff27292f));
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::trackColourId, juce::Colour (0xff3d404a));
    addAndMakeVisible (viewport);
}

CStrategyBacktestBase::~CStrategyBacktestBase()
{
    viewport.setViewedComponent (nullptr, false);
}

void CStrategyBacktestBase::handleMessage (const juce::Message& received)
{
    BaseComponent::handleMessage (received);
    juce::var message;

    if (! getMessageData (message) || int (message["FunctionNo"]) != commands::stockChosen)
        return;

    viewport.setViewedComponent (nullptr, false);
    backtest = makeView (message["Code"].toString(), pageParams.sourceLinkage);

    if (backtest == nullptr)
        return;

    backtest->onValue = [this] (juce::int64 value)
    {
        if (onValue)
            onValue (value);
    };
    backtest->onSizeChanged = [this] { resized(); };
    viewport.setViewedComponent (backtest.get(), false);
    resized();
}

void CStrategyBacktestBase::resized()
{
    viewport.setBounds (getLocalBounds());

    if (backtest != nullptr)
        backtest->setSize (getWidth(), backtest->layoutHeight (getWidth()) + 20);
}
