/*
 * Paints a cell as a picture with text to its right and gives both a second appearance while
 * hovered is set. The mouse handlers set it through setHovered(), which repaints, and paint()
 * reads it.
 */
#include "widgets/table/CellChanceRiskSignal.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

void CellChanceRiskSignal::setHovered (int state)
{
    hovered = state;
    repaint();
}

void CellChanceRiskSignal::mouseDown (const juce::MouseEvent& e)
{
    // The base handler may run a callback that deletes this cell; the pointer then turns null and
    // hovered is not touched.
    const juce::Component::SafePointer<CellChanceRiskSignal> alive (this);
    BaseCellComponent::mouseDown (e);
    if (alive != nullptr)
        setHovered (0);
}

void CellChanceRiskSignal::paint (juce::Graphics& g)
{
    auto area = getLocalBounds();
    std::vector<juce::Image> images;
    // Both pictures are needed, as hovered picks the second; without them the text starts at the
    // left edge.
    if (CImageMgr::getInstance()->getImages (pictures::riskSignal, images) && images.size() >= 2)
    {
        const auto& image = images[hovered != 0 ? 1 : 0];
        g.drawImage (image, area.removeFromLeft (image.getWidth()).toFloat(), juce::RectanglePlacement::centred);
        area.removeFromLeft (3);
    }
    if (cellData == nullptr)
        return;
    g.setFont (makeYaHeiFont (18.0f).withHorizontalScale (0.95f));
    // White is for the dark theme; a light row takes the text colour of the quote lists.
    g.setColour (hovered != 0 ? juce::Colour (0xff2c68cd) : findColour (colours::quoteName));
    g.drawText (cellData->text, area.toFloat(), juce::Justification::centredLeft, true);
}
