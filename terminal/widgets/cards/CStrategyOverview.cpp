/*
 * Lays out labelled values in wrapping lines and paints them. The part holds labels and values and
 * works out its tiles anew for each height query and each paint, so the two agree as long as the
 * width is the same. A change of values goes from the part to the overview around it, which
 * resizes the part and then tells its own owner. The detail form splits off the first value and
 * paints it in the widened left margin.
 */
#include "widgets/cards/CStrategyOverview.h"

#include "widgets/looks/Fonts.h"

namespace {

constexpr int rowHeight = 70, columnGap = 15;
const juce::Colour background (0xff121417), labelColour (0xffabaeb0), lineColour (0xff282828);

juce::Font valueFont()      { return makeYaHeiFont (23, juce::Font::bold); }
juce::Font labelFont()      { return makeYaHeiFont (18); }

}

CStrategyOverviewPart::CStrategyOverviewPart (std::vector<juce::String> texts, int wide) : labels (std::move (texts)), wideIndex (wide)
{
    // An empty label gets an empty value, which makes a blank tile that still takes its place in
    // the line.
    for (auto& label : labels)
        values.push_back ({ label.isEmpty() ? "" : "--" });
}

void CStrategyOverviewPart::setValues (std::vector<OverviewValue> all)
{
    values = std::move (all);
    repaint();

    if (onChanged)
        onChanged();
}

void CStrategyOverviewPart::updateValues (const std::vector<Change>& changes)
{
    for (auto& [index, value] : changes)
        if (size_t (index) < values.size())
            values[size_t (index)] = value;

    repaint();

    if (onChanged)
        onChanged();
}

OverviewValue CStrategyOverviewPart::valueAt (int index) const
{
    // Fewer values than labels are allowed: the remaining tiles show the default "--".
    return size_t (index) < values.size() ? values[size_t (index)] : OverviewValue();
}

// Places tiles from left to right. With columns of 180 and 600 available, three start at 0, 195
// and 390; the fourth would end at 765 and so goes to x 0, y 70.
std::vector<CStrategyOverviewPart::Tile> CStrategyOverviewPart::layOut (int available) const
{
    std::vector<Tile> tiles;
    int x = 0, y = 0;

    for (int i = 0; i < int (labels.size()); ++i)
    {
        int width = columnWidth;

        if (i == wideIndex)                                     // whole columns: those below and behind stay in line
            for (const int needed = 20 + std::max (valueFont().getStringWidth (valueAt (i).text), labelFont().getStringWidth (labels[size_t (i)]));
                 width < needed;)
                width += columnGap + columnWidth;

        // The test for x keeps a tile that is too wide for any line from leaving an empty line
        // above it.
        if (x > 0 && x + width > available)
        {
            x = 0;
            y += rowHeight;
        }

        tiles.push_back ({ i, x, y, width });
        x += width + columnGap;
    }

    return tiles;
}

int CStrategyOverviewPart::getHeightForWidth (int width) const
{
    const auto tiles = layOut (width);
    // y never decreases, so the last tile is on the lowest line. The four tiles of the example
    // need 140.
    return tiles.empty() ? 0 : tiles.back().y + rowHeight;
}

void CStrategyOverviewPart::paint (juce::Graphics& g)
{
    for (auto& tile : layOut (getWidth()))
    {
        auto [text, colour] = valueAt (tile.index);

        // The wide tile is left out, as layOut has already made it fit its text.
        if (tile.index != wideIndex && valueFont().getStringWidth (text) > tile.width - 10)
            text = text.dropLastCharacters (3) + "...";

        const juce::Rectangle<int> area (tile.x + 5, tile.y + 2, tile.width - 10, 25);
        g.setColour (colour);
        g.setFont (valueFont());
        g.drawText (text, area, juce::Justification::centredLeft);
        g.setColour (labelColour);
        g.setFont (labelFont());
        g.drawText (labels[size_t (tile.index)], area.translated (0, 26).withHeight (18), juce::Justification::centredLeft);
    }
}

//==============================================================================
CStrategyOverview::CStrategyOverview (std::vector<juce::String> labels, int wideIndex)
    : part (std::make_shared<CStrategyOverviewPart> (std::move (labels), wideIndex))
{
    addAndMakeVisible (*part);
    part->onChanged = [this]
    {
        resized();                                              // the wide tile may have moved others to another line

        // Told last, when the part has its new bounds.
        if (onChanged)
            onChanged();
    };
}

int CStrategyOverview::getHeightForWidth (int width) const
{
    // Must take off the same margins as resized(). For a width of 620 and a left margin of 20 the
    // part gets 600; its 140 become 160.
    return part->getHeightForWidth (width - marginLeft) + marginTop;
}

void CStrategyOverview::paint (juce::Graphics& g)
{
    g.fillAll (background);
}

void CStrategyOverview::resized()
{
    const int width = getWidth() - marginLeft;
    part->setBounds (marginLeft, marginTop, width, part->getHeightForWidth (width));
}

//==============================================================================
CStrategyDetailOverview::CStrategyDetailOverview (std::vector<juce::String> labels) : CStrategyOverview (std::move (labels), 17)
{
    // Room for the headline column of 180, the line at its edge and a gap. Nothing is laid out
    // during construction, so setting it here is early enough.
    marginLeft = 220;
}

// Hides the base method and isn't virtual: a call through a base reference would put the first
// value into the first tile. Here the second value goes there, and updateValues likewise counts
// from the tiles, not the headline.
void CStrategyDetailOverview::setValues (std::vector<OverviewValue> values)
{
    headline = values.empty() ? OverviewValue() : values.front();

    if (! values.empty())
        values.erase (values.begin());

    // The part repaints only itself, while the headline belongs to this component.
    repaint();
    CStrategyOverview::setValues (std::move (values));
}

void CStrategyDetailOverview::paint (juce::Graphics& g)
{
    g.fillAll (background);
    g.setColour (headline.colour);
    g.setFont (makeYaHeiFont (33, juce::Font::bold));
    g.drawText (headline.text, 0, 0, 180, getHeight(), juce::Justification::centred);
    g.setColour (labelColour);
    g.setFont (labelFont());
    g.drawText (juce::String (L"累计收益率"), 0, getHeight() / 2 + 19, 180, 24, juce::Justification::centred);
    g.setColour (lineColour);
    g.drawRect (180, 20, 1, getHeight() - 40, 1);
}
