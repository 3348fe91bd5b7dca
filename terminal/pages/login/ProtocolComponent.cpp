/*
 * Shows one text file from the program's "system" folder on a grey panel, with a title painted
 * above and an agree box below. The constructor reads the file once; painting and layout share
 * fixed offsets, so the panel and the text on it must be moved together. The dialog function runs
 * it modally.
 */
#include "pages/login/ProtocolComponent.h"

#include "settings/Constants.h"
#include "sys/Files.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"

ProtocolComponent::ProtocolComponent (bool agreed, const juce::String& heading, const juce::String& fileName)
    : agreeBox (L"同意"), title (L"《" + PRODUCT_FAMILY_NAME + L"》" + heading)
{
    text.setIndents (0, 0);
    // A file that can't be read gives an empty text, not an error.
    text.setText (juce::String::fromUTF8 (sys::readFile (sys::programFile ("system/" + fileName.toStdString())).value_or ("").c_str()));
    addAndMakeVisible (text);

    agreeBox.setColour (juce::ToggleButton::textColourId, juce::Colour (0xff999999));
    agreeBox.setToggleState (agreed, juce::dontSendNotification);
    agreeBox.onClick = [this] { agreeBox.setToggleState (true, juce::dontSendNotification); };     // reading on means agreeing
    addAndMakeVisible (agreeBox);
    setSize (600, 500);
}

void ProtocolComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colours::black);
    g.setFont (makeYaHeiFont (21.0f));
    g.drawText (title, 0, 8, getWidth(), 40, juce::Justification::centred);
    g.setColour (juce::Colour (0xfff2f2f2));
    g.fillRoundedRectangle (9.0f, 47.0f, float (getWidth() - 19), 291.0f, 8.0f);
}

void ProtocolComponent::resized()
{
    // The panel spans y 47 to 338 and the text 59 to 326, which leaves 12 pixels above and below.
    text.setBounds (23, 59, getWidth() - 42, 267);
    agreeBox.setBounds ((getWidth() - 70) / 2, 347, 70, 35);
}

void showProtocolDialog (bool agreed)
{
    ProtocolComponent content (agreed, L"用户许可协议", "protocol.txt");
    CQNCommonDialog dialog (L"用户许可协议", &content);
    dialog.centreWithSize (400, 430);
    dialog.runModal();
}
