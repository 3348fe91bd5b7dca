#include "pages/backtest/CStrategyBacktestBase.h"

#include "pages/backtest/CStrategyBacktest.h"
#include "widgets/looks/CLookAndFeelMgr.h"

CStrategyBacktestBase::CStrategyBacktestBase (const juce::String& name, const juce::String& second, PageState state)
    : BaseComponent (name, second, std::move (state))
{
    viewport.setScrollBarsShown (true, false);
    viewport.setScrollBarThickness (10);
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff27292f));
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::trackColourId, juce::Colour (0xff3d404a));
    addAndMakeVisible (viewport);
    setLookAndFeel (&CLookAndFeelMgr::getInstance()->getDarkLook());
}

CStrategyBacktestBase::~CStrategyBacktestBase()
{
    setLookAndFeel (nullptr);
}

void CStrategyBacktestBase::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (! getMessageData (command) || int (command["FunctionNo"]) != 200)
        return;

    report = std::make_unique<CStrategyBacktest> (command["Code"].toString(), pageParams.sourceLinkage);
    report->onLayoutChanged = [this] { resized(); };
    viewport.setViewedComponent (report.get(), false);
    resized();
}

void CStrategyBacktestBase::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
}

void CStrategyBacktestBase::resized()
{
    viewport.setBounds (getLocalBounds());
    if (report != nullptr)
        report->fitToWidth (getWidth() - viewport.getScrollBarThickness());
}
