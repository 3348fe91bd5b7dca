#include "widgets/tips/ImageWithTipComponent.h"

#include "widgets/looks/CImageMgr.h"

ImageWithTipComponent::ImageWithTipComponent (int imageId, const juce::String& text)
    : tip (text), tipText (text)
{
    ImageSetMgr::setButtonImages (this, imageId);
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
