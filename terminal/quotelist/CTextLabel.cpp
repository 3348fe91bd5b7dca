/*
 * The label keeps its text colour, so lookAndFeelChanged has to set it anew with each theme, while
 * paint looks up the background every time.
 */
#include "quotelist/CTextLabel.h"

#include "widgets/looks/Fonts.h"

ns_common_component::CTextLabel::CTextLabel (const juce::String& text)
{
    label.setFont (makeYaHeiFont (18));
    label.setJustificationType (juce::Justification::centredLeft);
    addAndMakeVisible (label);
    setText (text);
    lookAndFeelChanged();
}

void ns_common_component::CTextLabel::lookAndFeelChanged()
{
    label.setColour (juce::Label::textColourId, getLookAndFeel().findColour (int (0xa1010304)));
}

void ns_common_component::CTextLabel::paint (juce::Graphics& g)
{
    g.fillAll (getLookAndFeel().findColour (int (0xa1010c00)));
}
