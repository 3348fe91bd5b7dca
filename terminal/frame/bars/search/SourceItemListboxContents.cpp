/*
 * Holds one set of rows that either a search or the history replaces as a whole, and draws them
 * for the list box. Both ways in end in tell(), which clears the hover and lets the listener
 * refresh the list. The model never touches the list itself, so the listener has to do that.
 */
#include "frame/bars/search/SourceItemListboxContents.h"

#include "mdlink/instruments.h"
#include "settings/Constants.h"
#include "widgets/looks/Fonts.h"

namespace {

constexpr int mostCandidates = 10;

juce::String utf8 (const std::string& text)      { return juce::String::fromUTF8 (text.c_str()); }

}

SourceItemListboxContents::SourceItemListboxContents (bool withCategory, bool clickable, int rows)
    : categoryColumn (withCategory), clickableHistory (clickable), maxRows (rows)
{
}

void SourceItemListboxContents::search (const juce::String& text, int mask)
{
    items = v1::QNdata_SpiritChange (text.toStdString(), mostCandidates, mask);
    historyShown = false;
    tell();
}

// The hand cursor set here outlasts the history: search() leaves it alone, and the owner resets it
// through setRowCursor.
void SourceItemListboxContents::setHistoryItems (std::vector<v1::ObjInfo> records)
{
    if (clickableHistory)
        rowCursor = juce::MouseCursor::PointingHandCursor;
    items = std::move (records);
    historyShown = true;
    tell();
}

void SourceItemListboxContents::tell()
{
    // The old hover index would point into the new rows, so it goes before the listener is told.
    hoverRow = -1;
    if (listener != nullptr)
        listener->contentsChanged();
}

v1::ObjInfo SourceItemListboxContents::getItem (int row) const
{
    return row >= 0 && row < int (items.size()) ? items[size_t (row)] : v1::ObjInfo();
}

int SourceItemListboxContents::getNumRows()
{
    return maxRows < 0 ? int (items.size()) : std::min (maxRows, int (items.size()));
}

bool SourceItemListboxContents::setHoverRow (int row)
{
    return std::exchange (hoverRow, row) != row;
}

void SourceItemListboxContents::returnKeyPressed (int)
{
    if (listener != nullptr)
        listener->returnKeyPressed();
}

void SourceItemListboxContents::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool selected)
{
    // A list box also asks for the blank rows below the last item.
    if (row >= int (items.size()))
        return;

    const auto picked = selected || (clickableHistory && historyShown && row == hoverRow);
    g.fillAll (findColour (picked ? pickedRowColour : rowColour));
    g.setColour (findColour (picked ? pickedTextColour : textColour));
    const auto font = makeYaHeiFont (16);
    g.setFont (font);

    const auto& item = items[size_t (row)];
    const auto label = SEARCH_CATEGORIES.find (item.category);
    const auto kind = categoryColumn && label != SEARCH_CATEGORIES.end() ? label->second : juce::String();
    // With the category column, width 400 and a kind 30 wide, the code gets 100, the name starts
    // at 110 with 250, and the kind stands at 360 with 10 left free on the right.
    const auto codeWidth = categoryColumn ? width / 4 : width / 2,
               kindWidth = kind.isEmpty() ? 0 : textWidth (font, kind) + 10;

    g.drawText (utf8 (item.shortCode), 10, 0, codeWidth, height, juce::Justification::centredLeft);
    g.drawText (utf8 (item.name), codeWidth + 10, 0, width - codeWidth - 10 - kindWidth, height,
                juce::Justification::centredLeft);
    if (kind.isNotEmpty())
        g.drawText (kind, width - kindWidth, 0, kindWidth - 10, height, juce::Justification::centredRight);
}
