/*
 * Two small captions for the status bar share drawStart(), which draws the dividing line and the
 * picture, and both begin their text at textLeft. Each sets its own width from its measured text,
 * and the bar is expected to leave that width alone. The site caption is measured again whenever
 * its name changes, while the automatic one has a fixed text and is measured once.
 */
#include "frame/bars/status/OperStationComponent.h"

#include "frame/PageServices.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static constexpr int textLeft = 30;

// The line to the left neighbour, and the picture.
static void drawStart (juce::Graphics& g, pictures::Id imageId)
{
    g.setColour (juce::Colour (0xff6f7680));
    g.fillRect (0, 0, 1, 16);

    std::vector<juce::Image> images;
    // The list may come back empty; then the line stands without a picture and the text keeps its
    // place.
    CImageMgr::getInstance()->getImages (imageId, images);

    if (! images.empty())
        g.drawImageAt (images.front(), 10, 1);
}

OperStationComponent::OperStationComponent (bool quoteSite, const juce::String& name) : isQuoteSite (quoteSite)
{
    setWantsKeyboardFocus (false);
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
    setSiteName (name);
}

static juce::String labelOf (bool quoteSite)
{
    return quoteSite ? L"行情：" : L"交易：";
}

void OperStationComponent::setSiteName (const juce::String& name)
{
    siteName = name;
    const auto font = makeYaHeiFont (16);
    // The same font as in paint(), or the name would be cut. The last 2 pixels are spare.
    setSize (textLeft + textWidth (font, labelOf (isQuoteSite)) + textWidth (font, siteName) + 2, 16);
    // A new name of equal width leaves the size as it was, so setSize() alone would not redraw it.
    repaint();
}

void OperStationComponent::paint (juce::Graphics& g)
{
    drawStart (g, isQuoteSite ? pictures::stationQuote : pictures::stationTrade);
    const auto font = makeYaHeiFont (16);
    const auto label = labelOf (isQuoteSite);
    auto area = getLocalBounds().withTrimmedLeft (textLeft);

    g.setFont (font);
    g.setColour (findColour (colours::unchanged));
    // The label takes exactly its measured width; the name gets the rest and is shortened with
    // dots if that is too little.
    g.drawText (label, area.removeFromLeft (textWidth (font, label)), juce::Justification::centredLeft, true);
    g.setColour (findColour (int (0xa1010401)));
    g.drawText (siteName, area, juce::Justification::centredLeft, true);
}

void OperStationComponent::mouseDown (const juce::MouseEvent&)
{
    callService ("choice of sites", pageServices().showStationDialog, isQuoteSite);
}

AutoSelectComponent::AutoSelectComponent()
{
    setWantsKeyboardFocus (false);
    setSize (textLeft + textWidth (makeYaHeiFont (15), L"自动优选") + 2, 16);
}

void AutoSelectComponent::paint (juce::Graphics& g)
{
    drawStart (g, pictures::stationAuto);
    g.setColour (findColour (int (0xa1010402)));
    g.setFont (makeYaHeiFont (15));
    g.drawText (L"自动优选", getLocalBounds().withTrimmedLeft (textLeft), juce::Justification::centredLeft, true);
}
