/*
 * Shows a bubble under the picture while the mouse is over it. Text and shift are handed over at
 * each entry, so a change through the setters shows the next time.
 */
#include "widgets/tips/ImageWithTipComponent.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Colours.h"

ImageWithTipComponent::ImageWithTipComponent (pictures::Id imageId, const juce::String& text)
    : tip (text), tipText (text)
{
    ImageSetMgr::setButtonImages (this, imageId);
}

void ImageWithTipComponent::setDarkTip (int wrapWidth)
{
    // Takes effect when the next showBelow() measures the text.
    tip.setWrapWidth (wrapWidth);
    tip.setColour (colours::tip, juce::Colour (0xff26292f));
    // The same as the fill, so no outline is seen.
    tip.setColour (colours::tipOutline, juce::Colour (0xff26292f));
    tip.setColour (colours::tipText, juce::Colour (0xffabaeb0));
}

void ImageWithTipComponent::mouseEnter (const juce::MouseEvent& e)
{
    juce::ImageButton::mouseEnter (e);
    tip.showBelow (this, tipText, noShift);
}

void ImageWithTipComponent::mouseExit (const juce::MouseEvent& e)
{
    juce::ImageButton::mouseExit (e);
    tip.setVisible (false);
}
