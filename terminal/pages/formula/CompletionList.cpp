#include "pages/formula/CompletionList.h"

#include "widgets/looks/Fonts.h"

void CodeEditorSourceItemListboxContents::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool selected)
{
    if (! juce::isPositiveAndBelow (row, items.size()))
        return;
    if (selected)
        g.fillAll (juce::Colour (31, 118, 196));

    const auto font = makeYaHeiFont (16.0f);
    const auto name = items[row].upToFirstOccurrenceOf (" ", false, false), caption = items[row].fromFirstOccurrenceOf (" ", true, false);
    g.setFont (font);
    g.setColour (selected ? juce::Colours::white : juce::Colours::black);
    g.drawText (name, 2, 0, width, height, juce::Justification::centredLeft);
    g.setColour (selected ? juce::Colour (227, 227, 227) : juce::Colour (68, 68, 68));
    g.drawText (caption, 0, 0, width - 1, height, juce::Justification::centredRight);
}

CompletionList::CompletionList()
{
    setModel (&contents);
    setRowHeight (rowHeight);
    setColour (backgroundColourId, juce::Colours::lightblue);
    getViewport()->setScrollBarThickness (13);
}

void CompletionList::showFor (const juce::StringArray& rows, juce::Rectangle<int> word)
{
    const auto font = makeYaHeiFont (16.0f);
    int widest = 0;
    for (const auto& row : rows)
        widest = juce::jmax (widest, textWidth (font, row));

    contents.setItems (rows);
    updateContent();
    juce::Rectangle<int> place (word.getX(), word.getBottom() + 3, widest + 7 + (rows.size() > shownRows ? 13 : 0),
                                rowHeight * juce::jmin (rows.size(), shownRows) + 2);
    if (auto* parent = getParentComponent(); parent != nullptr && place.getRight() > parent->getWidth())
        place.setX (juce::jmax (0, word.getRight() - place.getWidth()));
    setBounds (place);
    selectRow (0);
    getViewport()->setViewPosition (0, 0);
    setVisible (true);
    toFront (false);
}

void CompletionList::moveSelection (int rows)
{
    const int count = contents.getNumRows();
    if (count > 0)
        selectRow ((getSelectedRow() + rows + count) % count);
}
