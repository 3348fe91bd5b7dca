#include "pages/strategy/TradeStrategy_Intro.h"

#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/Commands.h"
#include "frame/CurveSeries.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

TradeStrategy_Intro::TradeStrategy_Intro (const juce::String& name, const juce::String& second)
    : BaseComponent (name, second),
      curveGraph ({ L"策略收益", juce::Colour (0xfff04848) }, { L"沪深300收益", juce::Colour (palette::blue) }, { L"超额收益", juce::Colour (0xffff7700) }, false, false)
{
    setLookAndFeel (&CLookAndFeelMgr::getInstance()->getDarkLook());
    curveGraph.setWheelZoomEnabled (true);
    titleLabel.setText (L"收益曲线", juce::dontSendNotification);
    titleLabel.setFont (makeYaHeiFont (25.0f, juce::Font::bold));
    titleLabel.setColour (juce::Label::textColourId, juce::Colours::white);
    titleLabel.setJustificationType (juce::Justification::centredLeft);
    titleLabel.setBorderSize ({});
    titleLabel.setInterceptsMouseClicks (false, false);

    for (auto* child : std::initializer_list<juce::Component*> { &curveGraph, &summaryPage, &titleLabel })
        addAndMakeVisible (child);

    changeListener = TradeStrategyListMgr::getInstance()->onChanged.add ([this] (eType_Operator operation, unsigned result, auto&)
    {
        if (operation == strategyStarted && result == StrategyList::done)       // its curve may begin anew
            detailData.setStrategy (planId);
    });
    sendLookAndFeelChange();
    detailData.onSummary = [this] (const tradeGaiKuang& summary) { summaryPage.getContent()->setData (summary); };
    detailData.onCurve = [this] (auto& strategy, auto& benchmark, auto& excess, double, double)
    {
        curveGraph.setData (seriesOf (strategy), seriesOf (benchmark), seriesOf (excess));
    };
}

TradeStrategy_Intro::~TradeStrategy_Intro()
{
    TradeStrategyListMgr::getInstance()->onChanged.remove (changeListener);
    setLookAndFeel (nullptr);
}

void TradeStrategy_Intro::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;

    if (! getMessageData (command) || int (command["FunctionNo"]) != commands::stockChosen)
        return;

    const auto plan = command["BlockPath"].toString();

    if (std::exchange (planId, plan) != plan)                   // another trade's figures may not stand under this one's name
    {
        summaryPage.getContent()->setData ({});
        curveGraph.setData ({}, {}, {});
    }

    detailData.setStrategy (plan);
}

void TradeStrategy_Intro::paint (juce::Graphics& g)
{
    BaseComponent::paint (g);
    g.setColour (juce::Colour (0xff282828));
    g.fillRect (summaryPage.getX() - 1, 0, 1, getHeight());
}

void TradeStrategy_Intro::resized()
{
    auto area = getLocalBounds();
    summaryPage.setBounds (area.removeFromRight (310));
    // Where the legend reaches below the title, both stand one below the other.
    curveGraph.setBounds (area.withTrimmedRight (1).withTrimmedTop (area.getWidth() < 430 ? 34 : 20));
    titleLabel.setBounds (20, 12, textWidth (titleLabel.getFont(), titleLabel.getText()) + 10, 25);
}
