#include "pages/backtest/CStrategyBacktestBase.h"

#include "frame/Commands.h"
#include "pages/backtest/CStrategyBacktest.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/ScrollBars.h"

CStrategyBacktestBase::CStrategyBacktestBase (const juce::String& name, const juce::String& second, PageState state)
    : BaseComponent (name, second, std::move (state))
{
    setUpDarkScrollBar (viewport, 10);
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
    if (! getMessageData (command) || int (command["FunctionNo"]) != commands::stockChosen)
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
