/*
 * Paints the table header: a background with a line along the bottom, then each column's title
 * and, beside a sorted one, an arrow. The column formats kept here also serve the cells of the
 * table, which ask getFormat and getTextLeft for the same edges. A title with a comma after its
 * first character is split into two lines there.
 */
#include "widgets/table/CHeaderLookAndFeel.h"

#include "widgets/looks/Fonts.h"

using Justification = juce::Justification;

CGenericTable::CHeaderLookAndFeel::CHeaderLookAndFeel()
    : font (makeYaHeiFont (18.0f))
{
}

// An id without a format gets left-aligned text and no indent, so drawing works before the columns
// are set.
CGenericTable::ColumnFormat CGenericTable::CHeaderLookAndFeel::getFormat (int columnId) const
{
    return juce::isPositiveAndBelow (columnId - 1, (int) columnFormats.size())
               ? columnFormats[(size_t) columnId - 1]
               : ColumnFormat (Justification::centredLeft, 0);
}

// The first column's indent counts for every justification, the column's own only for left-aligned
// text.
int CGenericTable::CHeaderLookAndFeel::getTextLeft (int columnId) const
{
    const auto [justification, indent] = getFormat (columnId);
    return (columnId == 1 ? firstColumnIndent : 0) + (justification == Justification::centredLeft ? indent : 0);
}

void CGenericTable::CHeaderLookAndFeel::drawTableHeaderBackground (juce::Graphics& g,
                                                                   juce::TableHeaderComponent& header)
{
    g.fillAll (background);
    g.setColour (lineColour);
    g.fillRect (header.getLocalBounds().removeFromBottom (1));
}

// Down: the largest first, as in every list.
static void drawSortArrow (juce::Graphics& g, float x, int height, bool forwards)
{
    // The arrow is 12 pixels tall and centred: in a header 40 high it runs from 14 to 26, with its
    // head at the top for forwards.
    const auto top = (float) ((height - 12) / 2), bottom = top + 12.0f;
    juce::Path arrow;
    arrow.addArrow (forwards ? juce::Line<float> (x, bottom, x, top) : juce::Line<float> (x, top, x, bottom), 1.0f,
                    8.0f, 5.0f);
    g.fillPath (arrow);
}

void CGenericTable::CHeaderLookAndFeel::drawTableHeaderColumn (juce::Graphics& g, juce::TableHeaderComponent&,
                                                               const juce::String& name, int columnId, int width,
                                                               int height, bool over, bool, int flags)
{
    g.setColour (background);
    // One pixel short, so that the line drawn by drawTableHeaderBackground stays visible.
    g.fillRect (0, 0, width, height - 1);

    const auto forwards = (flags & juce::TableHeaderComponent::sortedForwards) != 0;
    const auto sorted = forwards || (flags & juce::TableHeaderComponent::sortedBackwards) != 0;
    const auto [justification, indent] = getFormat (columnId);
    auto area = juce::Rectangle<int> (getTextLeft (columnId), 0, width - indent, height).withRight (width);
    g.setColour (findColour (over || sorted ? colours::tableHighlight : colours::tableHeaderText));
    g.setFont (font);

    int textRight;
    const auto comma = name.indexOfChar (',');
    area = area.reduced (6, 0);
    // Covers both no comma (-1) and a leading one (0), which would leave the upper line empty;
    // such a name is drawn whole.
    if (comma < 1)
    {
        if (sorted)
            area.removeFromRight (10);                              // a right-aligned title would push its arrow out
        g.drawText (name, area, justification, true);
        // A title too long for its area is cut off when drawn, so its width is capped too. In a
        // sorted column 100 wide without indent, the area runs from 6 to 84; a long title puts the
        // arrow at 89, and its head, 8 wide, still ends before 94.
        const auto text = juce::jmin (textWidth (font, name), area.getWidth());
        textRight = justification == Justification::centred      ? area.getCentreX() + text / 2
                  : justification == Justification::centredRight ? area.getRight()
                                                                 : area.getX() + text;
    }
    else
    {
        const auto above = name.substring (0, comma), below = name.substring (comma + 1);
        // Only the horizontal part is kept, as each line gets its own vertical one: the upper sits
        // on the middle, the lower hangs from it, two pixels apart.
        const auto side = justification.getOnlyHorizontalFlags();
        if (sorted)
            area.removeFromRight (10);
        auto rest = area;
        const auto upper = rest.removeFromTop (height / 2);
        g.drawText (above, upper.withTrimmedBottom (1), side | Justification::bottom, true);
        g.drawText (below, rest.withTrimmedTop (1), side | Justification::top, true);
        // The wider line decides where the arrow goes.
        const auto text = juce::jmin (juce::jmax (textWidth (font, above), textWidth (font, below)), area.getWidth());
        textRight = side == Justification::horizontallyCentred ? area.getCentreX() + text / 2
                  : side == Justification::right               ? area.getRight()
                                                               : area.getX() + text;
    }
    if (sorted)
        drawSortArrow (g, (float) textRight + 5.0f, height, forwards);
}
