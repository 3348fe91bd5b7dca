#include "pages/login/LoginWidgets.h"

#include "settings/Constants.h"
#include "sys/Files.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

LoginLeftComponent::LoginLeftComponent()
{
    ImageSetMgr::setImage (&picture, pictures::loginLeft);
    picture.setImagePlacement (juce::RectanglePlacement::stretchToFit);
    picture.setInterceptsMouseClicks (false, false);
    version.setText (juce::String (L"版本号：") + PROGRAM_VERSION, juce::dontSendNotification);
    version.setFont (makeYaHeiFont (18.0f));
    version.setColour (juce::Label::textColourId, juce::Colours::white);
    version.setJustificationType (juce::Justification::centred);
    version.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (picture);
    addAndMakeVisible (version);
}

void LoginLeftComponent::resized()
{
    const auto& channel = sys::brokerChannel();
    picture.setBounds (getLocalBounds());
    version.setBounds (0, (channel.flag.empty() ? channel.id : channel.flag) == "velmor" ? 240 : 200, getWidth(), 20);
}

//==============================================================================

SafeTypeComponent::SafeTypeComponent()
{
    label.setText (L"验证码", juce::dontSendNotification);
    label.setFont (makeYaHeiFont (20.0f));
    label.setColour (juce::Label::textColourId, juce::Colour (0xff555555));
    label.setBorderSize ({});
    addAndMakeVisible (label);
    addAndMakeVisible (codeInput);
    codeInput.generateCode (4);
}

void SafeTypeComponent::resized()
{
    // The field stands below those of account and password, whose captions are one character longer.
    const int left = textWidth (makeYaHeiFont (20.0f), L"资金账号") + 15;
    label.setBounds (0, 4, left, 22);
    codeInput.setBounds (left, 0, getWidth() - left, 30);
}

//==============================================================================

LoginingTipComponent::LoginingTipComponent (const juce::String& text) : baseText (text), shownText (text)
{
}

void LoginingTipComponent::show (bool visible)
{
    shownText = baseText;
    setVisible (visible);
    visible ? startTimer (300) : stopTimer();
    repaint();
}

void LoginingTipComponent::timerCallback()
{
    shownText = shownText.length() < baseText.length() + 6 ? shownText + ". " : baseText;
    repaint();
}

void LoginingTipComponent::paint (juce::Graphics& g)
{
    g.setColour (background);
    g.fillRoundedRectangle (getLocalBounds().toFloat(), 3.0f);
    g.setColour (textColour);
    g.setFont (font);
    g.drawText (shownText, getLocalBounds().withLeft ((getWidth() - textWidth (font, baseText)) / 2), juce::Justification::centredLeft, false);
}

//==============================================================================

VisitorComponent::VisitorComponent (const juce::String& text) : CHvButton (text)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::loginVisitor, images);
    images.resize (2);
    normal = images[0];
    hover = images[1].isValid() ? images[1] : images[0];
}

int VisitorComponent::getIdealWidth()
{
    return normal.getWidth() + 4 + textWidth (makeYaHeiFont (20.0f), getButtonText()) + 4;
}

void VisitorComponent::paintButton (juce::Graphics& g, bool over, bool down)
{
    const bool lit = getToggleState() || over || down;
    const auto& image = lit ? hover : normal;
    g.drawImageAt (image, 0, (getHeight() - image.getHeight()) / 2);
    g.setColour (findColour (getToggleState() || down ? colours::buttonTextOn : over ? colours::buttonTextOver : colours::buttonText));
    g.setFont (makeYaHeiFont (20.0f));
    g.drawText (getButtonText(), getLocalBounds().withTrimmedLeft (normal.getWidth()).reduced (2, 0), juce::Justification::centred, false);
}
