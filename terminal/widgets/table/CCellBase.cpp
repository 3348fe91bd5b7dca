/*
 * Paints a cell in layers: the flash frame and fill at the bottom, then one mark, then the text.
 * The multi-item cell measures its items, lays them out in a row and lets each paint itself
 * through the same base method. The text colour is passed in by the caller, while flash and mark
 * colours come from the cell.
 */
#include "widgets/table/CCellBase.h"

#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"
#include "widgets/table/KeptLetters.h"

static constexpr juce::uint32 dotColour = 0xff169dff;

static juce::Font cellFont()    { return makeYaHeiFont (18.0f); }

bool CCellBase::looksLike (const CCellBase& other) const
{
    return text == other.text && textColour == other.textColour && markKind == other.markKind
        && markColour == other.markColour && iconFlags == other.iconFlags;
}

void CCellBase::paint (juce::Graphics& g, int x, int y, int width, int height, int justification, juce::Colour colour)
{
    if (! flashOutline.isTransparent())
    {
        g.setColour (flashOutline);
        g.drawRect (0, 0, width, height);
    }
    // The fill stays one pixel inside so that the flash outline remains visible.
    if (! flashFill.isTransparent())
    {
        g.setColour (flashFill);
        g.fillRect (1, 1, width - 2, height - 2);
    }

    if (markKind == dot)
    {
        g.setColour (juce::Colour (dotColour));
        // The white centre is 6 wide in a dot of 14, hence its offset of 4 from the dot's edge on
        // both axes.
        g.fillEllipse ((float) (width - 24), (float) ((height - 14) / 2), 14.0f, 14.0f);
        g.setColour (juce::Colours::white);
        g.fillEllipse ((float) (width - 20), (float) ((height - 6) / 2), 6.0f, 6.0f);
    }
    else if (markKind == roundedBackground)
    {
        g.setColour (markColour);
        g.fillRoundedRectangle ((float) x, (float) y, (float) width, (float) height, 10.0f);
    }
    else if (markKind == tick)
    {
        const auto w = (float) width, h = (float) height;
        juce::Path path;
        // In a cell of 100 by 20 the tick runs from (70, 10) down to (75, 15) and up to (80, 5).
        path.startNewSubPath (w - h - 10.0f, h / 2.0f);
        path.lineTo (w - h - 10.0f + h / 4.0f, h / 2.0f + h / 4.0f);
        path.lineTo (w - 20.0f, h / 2.0f - h / 4.0f);
        g.setColour (juce::LookAndFeel::getDefaultLookAndFeel().findColour (colours::quoteName));
        g.strokePath (path, juce::PathStrokeType (2.0f));
    }

    if (text.isEmpty())
        return;
    g.setColour (colour);
    // A cell 100 wide leaves 84 for the text, 8 free on either side.
    const auto area =
        width > 8 ? juce::Rectangle<int> (x + 8, y, width - 16, height) : juce::Rectangle<int> (x, y, width, height);
    drawText (g, area, justification);
}

void CCellBase::drawText (juce::Graphics& g, juce::Rectangle<int> area, int justification) const
{
    // Text outside the region being repainted is skipped before any letters are prepared.
    if (area.isEmpty() || ! g.clipRegionIntersects (area))
        return;
    // One static instance serves all cells, so the font belongs to them together and not to a
    // single cell.
    static KeptLetters letters ([] { return cellFont().withHorizontalScale (0.95f); });
    letters.draw (g, text, area, justification);
}

bool CCellMultiText::looksLike (const CCellBase& other) const
{
    // A cell of the plain class gives null here and so never counts as looking the same.
    const auto* multi = dynamic_cast<const CCellMultiText*> (&other);
    return multi != nullptr && CCellBase::looksLike (other)
        && std::equal (items.begin(), items.end(), multi->items.begin(), multi->items.end(),
                       [] (auto& a, auto& b) { return a != b && a->looksLike (*b); });
}

void CCellMultiText::paint (juce::Graphics& g, int x, int y, int width, int height, int justification, juce::Colour)
{
    static constexpr int padding = 20, gap = 4;
    std::vector<int> widths;
    int total = 0;
    for (auto& item : items)
    {
        // The base paint takes 8 from each side of an item, so a padding of 20 leaves its text 4
        // to spare. Items must not be null.
        widths.push_back (textWidth (cellFont(), item->text) + padding);
        total += widths.back() + gap;
    }

    // Text widths of 30, 40 and 50 give items of 50, 60 and 70 and a total of 192 with gaps.
    // Centred in 300, the row starts at 54.
    auto start = justification == juce::Justification::centred      ? (width - total) / 2
               : justification == juce::Justification::centredRight ? width - total
                                                                    : x;
    for (size_t i = 0; i < items.size(); ++i)
    {
        items[i]->paint (g, start, y + 4, widths[i], height - 8, juce::Justification::centred, items[i]->textColour);
        start += widths[i] + gap;
    }
}
