#include "pages/formula/CCheckBox.h"

#include "widgets/looks/CImageMgr.h"

static juce::Image load (const juce::String& name)
{
    return name.isEmpty() ? juce::Image() : loadPicture (name);
}

CCheckBox::CCheckBox (const juce::String& checkedImage, const juce::String& hoveredImage, const juce::String& uncheckedImage)
    : images { load (checkedImage), load (hoveredImage), load (uncheckedImage) }
{
}

void CCheckBox::setState (int newState)
{
    state = newState;
    repaint();
}

void CCheckBox::mouseEnter (const juce::MouseEvent&)    { if (state != checked) setState (hovered); }
void CCheckBox::mouseExit (const juce::MouseEvent&)     { if (state != checked) setState (unchecked); }
void CCheckBox::mouseDown (const juce::MouseEvent&)     { setState (state == checked ? hovered : checked); }

void CCheckBox::paint (juce::Graphics& g)
{
    g.drawImage (images[size_t (state)], getLocalBounds().toFloat());
}
