#include "pages/network/CNetCheckComponent.h"

#include "data/Answer.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

CNetCheckComponent::CNetCheckComponent (NetDiagnosis::Options options) : diagnosis (std::move (options))
{
    setSize (720, 560);
    addAndMakeVisible (text);
    text.setMultiLine (true);
    text.setReadOnly (true);
    text.setFont (makeYaHeiFont (15.0f));

    addAndMakeVisible (copyButton);
    copyButton.setFont (makeYaHeiFont (17.0f));
    copyButton.setColour (colours::buttonText, juce::Colours::white);
    copyButton.setColour (colours::buttonBackground, juce::Colour (palette::blue));
    copyButton.setColour (colours::buttonBackgroundOver, juce::Colour (0xff2a5aaa));
    copyButton.setEnabled (false);
    copyButton.onClick = [this] { juce::SystemClipboard::copyTextToClipboard (text.getText()); };
    resized();
}

CNetCheckComponent::~CNetCheckComponent()
{
    diagnosis.stop();
}

void CNetCheckComponent::startDiagnosis()
{
    text.clear();
    copyButton.setEnabled (false);
    diagnosis.start ([this, life = std::weak_ptr<void> (alive)] (const juce::String& line, bool finished)
    {
        callOwner (life, [this, line, finished] { addLine (line, finished); });
    });
}

void CNetCheckComponent::addLine (const juce::String& line, bool finished)
{
    if (line.isNotEmpty())
    {
        text.moveCaretToEnd();
        text.insertTextAtCaret (line + "\n");
    }
    if (finished)
        copyButton.setEnabled (true);
}

void CNetCheckComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xff999999));
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (juce::String (L"如遇网络问题，请将上述内容复制后，发给您的专属客服哦"), getLocalBounds().removeFromBottom (50), juce::Justification::centred);
}

void CNetCheckComponent::resized()
{
    copyButton.setBounds ((getWidth() - 360) / 2, getHeight() - 96, 360, 46);
    text.setBounds (getLocalBounds().withBottom (copyButton.getY()).reduced (10, 20));
}
