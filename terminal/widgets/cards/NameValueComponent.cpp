/*
 * Shows a value and its name in two labels inside a card. The base form stacks them; the H form
 * gives both the same bounds and keeps them apart by justification alone.
 */
#include "widgets/cards/NameValueComponent.h"

#include "widgets/looks/Fonts.h"

NameValueComponent::NameValueComponent()
{
    for (auto* label : { &valueLabel, &nameLabel })
    {
        label->setJustificationType (juce::Justification::centredLeft);
        // Without the label's own border the texts start right at the inset.
        label->setBorderSize ({});
        // Clicks pass through the labels to the card.
        label->setInterceptsMouseClicks (false, false);
        addAndMakeVisible (label);
    }
    valueLabel.setFont (makeYaHeiFont (23.0f, juce::Font::bold));
    valueLabel.setColour (juce::Label::textColourId, juce::Colours::white);
    nameLabel.setFont (makeYaHeiFont (17.0f));
    nameLabel.setColour (juce::Label::textColourId, juce::Colour (0xffabaeb0));
}

void NameValueComponent::setItem (const NameValueItem& item)
{
    nameLabel.setText (item.name, juce::dontSendNotification);
    valueLabel.setText (item.value, juce::dontSendNotification);
    valueLabel.setColour (juce::Label::textColourId, item.valueColour);
    // Also applies an inset set since the last layout, as setInset only stores it.
    resized();
}

void NameValueComponent::setJustification (juce::Justification justification)
{
    valueLabel.setJustificationType (justification);
    nameLabel.setJustificationType (justification);
}

void NameValueComponent::resized()
{
    auto area = getLocalBounds().reduced (insetX, insetY);
    // A height of 51 without inset or gap gives 25 to the value and the remaining 26 to the name.
    valueLabel.setBounds (area.removeFromTop ((area.getHeight() - labelGap) / 2));
    nameLabel.setBounds (area.withTrimmedTop (labelGap));
}

NameValueComponentH::NameValueComponentH()
{
    // Runs after the base constructor and so replaces its fonts and the value's justification.
    nameLabel.setFont (makeYaHeiFont (19.0f));
    valueLabel.setFont (makeYaHeiFont (19.0f));
    valueLabel.setJustificationType (juce::Justification::centredRight);
}

void NameValueComponentH::resized()
{
    // The base's insets have no effect here.
    nameLabel.setBounds (getLocalBounds());
    valueLabel.setBounds (getLocalBounds());
}
