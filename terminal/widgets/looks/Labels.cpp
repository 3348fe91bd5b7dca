#include "widgets/looks/Labels.h"

void setUpLabel (juce::Label& label, const juce::String& text, const juce::Font& font, juce::Colour colour)
{
    label.setText (text, juce::dontSendNotification);
    label.setFont (font);
    label.setColour (juce::Label::textColourId, colour);
    label.setJustificationType (juce::Justification::centredLeft);
    label.setBorderSize ({});
    label.setMinimumHorizontalScale (1.0f);
    label.setInterceptsMouseClicks (false, false);
}
