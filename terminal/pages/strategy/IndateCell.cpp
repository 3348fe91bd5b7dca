/*
 * Keeps three texts taken from the cell's data, two lines and a status, and paints the lines from
 * these copies.
 */
#include "pages/strategy/IndateCell.h"

#include "pages/strategy/CellItems.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

void IndateCell::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    BaseCellComponent::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    // No texts, no change: the cell goes on showing what it had before.
    if (const auto texts = itemTexts (cellData, 3); ! texts.isEmpty())
    {
        firstLine = texts[0];
        secondLine = texts[1];
        status = texts[2];
    }
    repaint();
}

void IndateCell::paint (juce::Graphics& g)
{
    // This status turns both lines grey, whatever colour they are given below.
    const auto over = status == "2";
    auto area = getLocalBounds().reduced (8, 12);
    const auto draw = [&] (const juce::String& text, juce::Rectangle<int> line, float height, juce::Colour colour)
    {
        g.setColour (over ? juce::Colour (0xff777777) : colour);
        g.setFont (makeYaHeiFont (height));
        g.drawText (text, line, juce::Justification::centredLeft, true);
    };
    // The first line takes the upper half and leaves the rest to the second, which gets the full
    // height when it stands alone.
    if (firstLine.isNotEmpty())
        draw (firstLine, area.removeFromTop (area.getHeight() / 2), 19.0f, findColour (colours::quoteText));
    if (secondLine.isNotEmpty())
        draw (secondLine, area, 17.0f, juce::Colour (0xffabaeb0));
}
