/*
 * Keeps a switch's pictures in step with its toggle state and passes changes on. A change of the
 * toggle value arrives in valueChanged, which swaps the pictures before it calls the owner's
 * function. The version with a text forwards that call through its own onToggle and lays out label
 * and switch, relying on the switch having taken its size from its picture.
 */
#include "widgets/buttons/COnOffBtn.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

COnOffBtn::COnOffBtn (std::function<void (bool)> toggled, bool initiallyOn, bool alternativeImages) : onToggle (std::move (toggled))
{
    CImageMgr::getInstance()->getImages (alternativeImages ? pictures::switchWhiteOn : pictures::switchOn, images);
    setClickingTogglesState (true);
    setToggleState (initiallyOn, juce::dontSendNotification);
    updateImages();
    getToggleStateValue().addListener (this);
}

void COnOffBtn::updateImages()
{
    // With fewer than three pictures the button keeps what it has, as index 2 is read below.
    if (images.size() < 3)
        return;
    const auto& state = images[getToggleState() ? 0 : 1];
    const auto& down = isDown() ? images[2] : state;            // shown all the time by an image button that is on
    // The first argument resizes the button to the picture; COnOffTextBtn::resized places it by
    // that size.
    setImages (true, true, true, state, 1.0f, {}, state, 1.0f, {}, down, 1.0f, {});
}

void COnOffBtn::valueChanged (juce::Value& value)
{
    updateImages();
    if (onToggle)
        onToggle (value.getValue());
}

// The lambda reads onToggle when the switch changes, so the owner can assign it after
// construction.
COnOffTextBtn::COnOffTextBtn (const juce::String& text, bool initiallyOn, bool first, int g, bool alternativeImages)
    : label (std::make_shared<juce::Label> (juce::String(), text)),
      switchButton (std::make_shared<COnOffBtn> ([this] (bool on) { if (onToggle) onToggle (on); }, initiallyOn, alternativeImages)),
      gap (g), labelFirst (first)
{
    label->setJustificationType (juce::Justification::centredLeft);
    label->setFont (makeYaHeiFont (20.0f));
    label->setBorderSize ({});
    label->setColour (juce::Label::textColourId, juce::Colours::white);
    // The text does not operate the switch: a click on it goes to this component.
    label->setInterceptsMouseClicks (false, false);
    addAndMakeVisible (*switchButton);
    addAndMakeVisible (*label);
}

void COnOffTextBtn::resized()
{
    const int y = (getHeight() - switchButton->getHeight()) / 2;
    if (labelFirst)
    {
        // Here gap plays no part: the label is as wide as its text and the switch sits at the
        // right edge.
        label->setBounds (0, 0, textWidth (label->getFont(), label->getText()), getHeight());
        switchButton->setTopLeftPosition (getWidth() - switchButton->getWidth(), y);
        return;
    }
    switchButton->setTopLeftPosition (0, y);
    label->setBounds (getLocalBounds().withTrimmedLeft (switchButton->getWidth() + gap));
}
