/*
 * Shows a data graph below a title and a caption, all on black. setData hands the series to the
 * graph and the text to the caption label, and resized places the three from titleX and titleY.
 * The derived class reuses all of this and adds a third series, whose style it gives to the graph
 * after the base is built.
 */
#include "widgets/curve/CProfitCurve.h"

#include "widgets/looks/Fonts.h"

CProfitCurve::CProfitCurve (const SeriesStyle& first, const SeriesStyle& second)
    : graph (std::make_shared<CDataGraph> (first, second, SeriesStyle(), false, false)),
      curveTitleLabel (addLabel (25.0f, juce::Font::bold, juce::Colours::white)),
      captionLabel (addLabel (20.0f, juce::Font::plain, juce::Colour (0xff999999)))
{
    curveTitleLabel->setText (juce::String::fromUTF8 ("收益曲线"), juce::dontSendNotification);
    addAndMakeVisible (*graph);
}

std::shared_ptr<juce::Label> CProfitCurve::addLabel (float fontHeight, int style, juce::Colour colour)
{
    auto label = std::make_shared<juce::Label>();
    label->setColour (juce::Label::textColourId, colour);
    label->setColour (juce::Label::backgroundColourId, juce::Colours::black);
    label->setFont (makeYaHeiFont (fontHeight, style));
    label->setBorderSize (juce::BorderSize<int> (0));
    label->setJustificationType (juce::Justification::centredLeft);
    addAndMakeVisible (*label);
    return label;
}

void CProfitCurve::setData (const DataSeries& first, const DataSeries& second, juce::int64, juce::int64,
                            const juce::String& caption)
{
    captionLabel->setText (caption, juce::dontSendNotification);
    graph->setData (first, second);
}

void CProfitCurve::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
}

void CProfitCurve::resized()
{
    // With the defaults the title covers x 0 to 80 and y 20 to 46; the caption then starts at x
    // 100, with its top at 3 whatever titleY is.
    curveTitleLabel->setBounds (titleX, titleY, 80, 26);
    captionLabel->setBounds (curveTitleLabel->getRight() + 20, 3, 175, 21);
    graph->setBounds (getLocalBounds().withTrimmedTop (titleY + 26).withTrimmedRight (1).withTrimmedBottom (1));
}

CProfitCurveEx::CProfitCurveEx (const SeriesStyle& first, const SeriesStyle& second, const SeriesStyle& third)
    : CProfitCurve (first, second)
{
    // The base constructor gave the graph an empty third style, so the real one has to follow
    // here.
    graph->setLegend3 (third);
}

void CProfitCurveEx::setData (const DataSeries& first, const DataSeries& second, const DataSeries& third, juce::int64,
                              juce::int64, const juce::String& caption)
{
    captionLabel->setText (caption, juce::dontSendNotification);
    graph->setData (first, second, third);
}
