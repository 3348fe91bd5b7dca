#include "pages/drawing/toolbar/DeleteLineComponent.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"

void styleDialogButton (CHvButton& button, bool isCancel)
{
    button.setCornerSize (3.0f);
    button.setFont (makeYaHeiFont (16.0f));

    if (isCancel)
    {
        const juce::Colour grey (0xff999999);
        button.setColour (colours::buttonBackground, grey);
        button.setColour (colours::buttonBackgroundOver, grey.withAlpha (0.4f));
        button.setColour (juce::TextButton::textColourOnId, juce::Colours::white);
        button.setColour (colours::buttonText, juce::Colours::white);
    }
}

DeleteLineComponent::DeleteLineComponent()
{
    for (auto* button : { &ok, &cancel })
    {
        styleDialogButton (*button, button == &cancel);
        button->onClick = [this, result = button == &ok ? 1 : 2] { endDialog (*this, result); };
        addAndMakeVisible (button);
    }
    ok.setExplicitFocusOrder (1);
    setSize (360, 168);
}

void DeleteLineComponent::resized()
{
    ok.setBounds (200, getHeight() - 40, 70, 30);
    cancel.setBounds (getWidth() - 80, getHeight() - 40, 70, 30);
}

void DeleteLineComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xff333333));
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (juce::String (L"确定要删除所有画线吗？"), getLocalBounds().withTrimmedBottom (40), juce::Justification::centred);
}
