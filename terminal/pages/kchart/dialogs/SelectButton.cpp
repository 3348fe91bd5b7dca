/*
 * A two-state box that swaps between three themed pictures: each press flips the state, repaints
 * and then calls selectionChanged, so the handler already reads the new state.
 */
#include "pages/kchart/dialogs/SelectButton.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

static juce::Image themePicture (pictures::Builtin::Id number)
{
    return getBuiltinImage (CLookAndFeelMgr::getInstance()->getStyleIndex(), number);
}

// The pictures are fetched once, for the style in force when the box is built.
SelectButton::SelectButton (bool is)
    : normalImage (themePicture (pictures::Builtin::lineCheck)), hoverImage (themePicture (pictures::Builtin::lineCheckHover)), selectedImage (themePicture (pictures::Builtin::lineCheckOn)), selected (is)
{
}

void SelectButton::mouseDown (const juce::MouseEvent&)
{
    setSelected (! selected);
    // Told only from here: setSelected by itself stays silent, so code can set the box without
    // hearing its own change.
    if (selectionChanged)
        selectionChanged();
}

void SelectButton::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.drawImage (selected ? selectedImage : hover ? hoverImage : normalImage, getLocalBounds().toFloat());
}
