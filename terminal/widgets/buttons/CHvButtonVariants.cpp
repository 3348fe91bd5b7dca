/*
 * Paints button variants by replacing the base class's background and leaving its text and data
 * alone. The painting methods choose colours from the enabled, toggle, over and down states, fill
 * the background and call drawButtonText last, because what is drawn later covers what is there.
 * The picture button keeps the inherited painting: it places an image component as a child and
 * tells the text where to start through leftIndent.
 */
#include "widgets/buttons/CHvButtonVariants.h"

#include "widgets/looks/Fonts.h"

void CHvButtonEx::paintButton (juce::Graphics& g, bool over, bool down)
{
    const bool on = getToggleState();
    // The order of the tests is the priority: disabled beats on or pressed, and these beat hover.
    // A button that is on therefore keeps its "on" background while the mouse is over it.
    const auto background = findColour (! isEnabled() ? colours::disabled
                                        : on || down  ? colours::buttonBackgroundOn
                                        : over        ? colours::buttonBackgroundOver
                                                      : colours::buttonBackground);
    if (cornerSize != 0.0f)
        fillRoundedBackground (g, *this, background, over, down, int (cornerSize));
    else
        getLookAndFeel().drawButtonBackground (g, *this, background, over, down);
    g.setColour (findColour (on ? colours::buttonOutlineOver : colours::buttonOutline));
    g.drawRoundedRectangle (getLocalBounds().toFloat(), cornerSize, 1.0f);
    drawButtonText (g, *this, over, down);
}

void CHvButtonEx::drawButtonText (juce::Graphics& g, juce::Button&, bool over, bool down)
{
    g.setFont (font);
    // Follows the press, not the toggle state: a button that is on but not held down gets its text
    // colour from textColour.
    g.setColour (down ? findColour (colours::buttonTextOn) : textColour (over));
    if (textMode == vertical)
    {
        drawVerticalText (g, sidePadding);
        return;
    }
    const auto area = getLocalBounds().reduced (5, 0);
    g.drawText (getButtonText(), area, justification, true);
    if (subText.isNotEmpty())
    {
        g.setColour (colourOr (over ? colours::buttonSubTextOver : colours::buttonSubText, colours::buttonText));
        g.drawText (subText, area, juce::Justification::centredRight, true);
    }
}

void GradientHvButton::setGradientColours (Pair normal, Pair over, Pair down)
{
    normalPair = normal;
    overPair = over;
    downPair = down;
    repaint();
}

void GradientHvButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    // A pressed button is normally also under the mouse, so down has to be tested before over.
    const auto& pair = down ? downPair : over ? overPair : normalPair;
    if (isEnabled())
        g.setGradientFill (juce::ColourGradient::horizontal (pair[0], 0.0f, pair[1], float (getWidth())));
    else
        g.setColour (findColour (colours::buttonBackgroundDisabled));
    if (cornerSize != 0.0f)
        g.fillRoundedRectangle (getLocalBounds().toFloat(), cornerSize);
    else
        g.fillAll();
    drawButtonText (g, *this, over, down);
}

void ToggleUnderlineButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    // Black in the dark theme; the light one has tabs of its own colours, and dark text on them.
    const bool dark = findColour (colours::panel).getPerceivedBrightness() < 0.5f;
    g.fillAll (dark ? juce::Colours::black : findColour (getToggleState() ? colours::tabOn : colours::tab));
    // A disabled button shows no line, even if it is on.
    if (isEnabled() && getToggleState())
    {
        g.setColour (findColour (colours::buttonTextOn));
        g.fillRect (getLocalBounds().removeFromBottom (2));
    }
    drawButtonText (g, *this, over, down);
}

CImageHvBtn::CImageHvBtn (const juce::Image& normal, const juce::Image& hover, const juce::String& text, bool first)
    : CHvButton (text), picture (std::make_shared<juce::ImageComponent>()), normalImage (normal), hoverImage (hover), imageFirst (first)
{
    picture->setImage (normal);
    // Without this the picture would take the hover and the clicks from the button wherever it
    // covers it.
    picture->setInterceptsMouseClicks (false, false);
    addAndMakeVisible (*picture);
}

void CImageHvBtn::resized()
{
    constexpr int gap = 4;
    const int w = normalImage.getWidth(), h = normalImage.getHeight();
    // Picture, gap and text are centred as one block. With a width of 200, a picture of 20 and a
    // text of 56, left is (200 - 80) / 2 = 60. Picture first: it sits at 60 and the text starts at
    // 84. Text first: it starts at 60 and the picture sits at 200 - 60 - 20 = 120. The text is
    // measured here, so a later change of font or text needs another resized().
    const int left = (getWidth() - (w + gap + textWidth (font, getButtonText()))) / 2;
    leftIndent = imageFirst ? left + w + gap : left;
    picture->setBounds (imageFirst ? left : getWidth() - left - w, (getHeight() - h) / 2, w, h);
}

void CImageHvBtn::mouseEnter (const juce::MouseEvent& event)
{
    CHvButton::mouseEnter (event);
    picture->setImage (hoverImage);
}

void CImageHvBtn::mouseExit (const juce::MouseEvent& event)
{
    CHvButton::mouseExit (event);
    picture->setImage (normalImage);
}
