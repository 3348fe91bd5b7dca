#include "pages/stock/CWarmPrompt.h"

#include "settings/Constants.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

CWarmPrompt::CWarmPrompt() : text (juce::String::fromUTF8 (RISK_DISCLAIMER.c_str())), link (L"查看老师资质")
{
    link.setFont (makeYaHeiFont (16.0f, juce::Font::underlined));
    link.setColour (colours::link, juce::Colours::white);
    link.setColour (colours::linkOver, juce::Colour (0xff169dff));
    addChildComponent (link);
    setSize (0, height);                                        // hosts keep it
}

void CWarmPrompt::setText (const juce::String& notice)
{
    text = notice;
    repaint();
}

void CWarmPrompt::setLink (std::function<void()> onClick, const juce::String& linkText)
{
    if (linkText.isNotEmpty())
        link.setButtonText (linkText);
    link.onClick = std::move (onClick);
    link.setVisible (true);
    resized();
}

void CWarmPrompt::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xff666666));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawFittedText (text, getLocalBounds(), juce::Justification::centred, 5, 1.0f);
}

// Right behind the centred disclaimer.
void CWarmPrompt::resized()
{
    const int width = textWidth (makeYaHeiFont (16.0f), juce::String::fromUTF8 (RISK_DISCLAIMER.c_str()));
    link.setBounds (getWidth() - (getWidth() - width) / 2 + 20, (height - 20) / 2, link.getPreferredWidth(), 20);
}
