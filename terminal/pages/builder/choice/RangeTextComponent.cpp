/*
 * Draws a wrapped text and works out its height for a given width. A new text is only repainted,
 * so the owner has to ask for the height again. Clicks pass through to what lies behind.
 */
#include "pages/builder/choice/RangeTextComponent.h"

RangeTextComponent::RangeTextComponent (juce::Colour ground, juce::Colour ink, float fontHeight)
    : background (ground), textColour (ink), font (makeYaHeiFont (fontHeight))
{
    setInterceptsMouseClicks (false, false);
}

void RangeTextComponent::setText (const juce::String& newText)
{
    text = newText;
    repaint();
}

int RangeTextComponent::layoutForWidth (int width) const
{
    return text.isEmpty() ? 0 : wrappedTextHeight (text, font, width);
}

void RangeTextComponent::paint (juce::Graphics& g)
{
    g.fillAll (background);
    drawWrappedText (g, text, font, textColour, getLocalBounds(), juce::Justification::topLeft);
}
