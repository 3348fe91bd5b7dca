/*
 * Paints a tick box from pictures, with its text beside them and an optional small text at the
 * lower right. The base class supplies the state, and paintButton() turns it into a picture and
 * colours.
 */
#include "widgets/buttons/CToggleButton.h"

CToggleButton::CToggleButton (const juce::Image& on, const juce::Image& off, const juce::Image& offHover, const juce::String& text)
    : TickBox (text), onImage (on), offImage (off), offHoverImage (offHover)
{
}

void CToggleButton::setFont (const juce::Font& newFont)
{
    font = newFont;
    // The small font follows the main one at 80 percent: 20 gives 16.
    smallFont = newFont.withHeight (newFont.getHeight() * 0.8f);
    repaint();
}

void CToggleButton::paintButton (juce::Graphics& g, bool over, bool)
{
    // Hovering counts only while the box is enabled and off.
    const auto& image = ! isEnabled() ? offImage : getToggleState() ? onImage : over ? offHoverImage : offImage;
    if (image.isValid())
        g.drawImageAt (image, 0, (getHeight() - image.getHeight() + 2) / 2);

    // Measured by one picture for all states, so the text does not jump when the box is switched.
    const auto area = getLocalBounds().withTrimmedLeft (offImage.getWidth() + textGap);
    g.setColour (isEnabled() ? findColour (juce::ToggleButton::textColourId) : juce::Colour (0xff999999));
    g.setFont (font);
    g.drawText (getButtonText(), area, juce::Justification::centredLeft, true);
    if (subText.isNotEmpty())
    {
        g.setFont (smallFont);
        g.drawText (subText, area, juce::Justification::bottomRight, true);
    }
}

std::shared_ptr<CToggleButton> makeCToggleButton (const juce::Image& on, const juce::Image& off, const juce::Image& offHover, const juce::String& text)
{
    return std::make_shared<CToggleButton> (on, off, offHover, text);
}
