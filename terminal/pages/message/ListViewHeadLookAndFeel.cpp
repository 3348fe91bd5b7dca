/*
 * Gives the message tables one common look. setUpMessageTable() sets a table's sizes and colours
 * once, the look and feel paints its header, and drawMessageRow() is called for each row's
 * background. Header and rows both take their column lines from the header's visible columns, so
 * the lines meet from top to bottom.
 */
#include "pages/message/ListViewHeadLookAndFeel.h"

#include "widgets/looks/Fonts.h"

using juce::Colour;

static const Colour lineColour (0xffdddddd), headerColour (0xfff4f5f7);
// Serves both as a column id and as a count of visible columns.
static constexpr int detailColumn = 4;

void ListViewHeadLookAndFeel::drawTableHeaderBackground (juce::Graphics& g, juce::TableHeaderComponent&)
{
    g.fillAll (headerColour);
}

void ListViewHeadLookAndFeel::drawTableHeaderColumn (juce::Graphics& g, juce::TableHeaderComponent& header, const juce::String& name, int columnId,
                                                     int width, int height, bool, bool, int)
{
    // Left aligned only if the column with id 4 is shown in a table of exactly four visible
    // columns. With five, as the settings table starts out, all captions are centred.
    const bool isDetail = columnId == detailColumn && header.getNumColumns (true) == detailColumn;
    g.setColour (Colour (0xff555555));
    g.setFont (makeYaHeiFont (18.0f));
    g.drawFittedText (name, juce::Rectangle<int> (width, height).reduced (isDetail ? 8 : 0, 0),
                      isDetail ? juce::Justification::centredLeft : juce::Justification::centred, 1);
    g.setColour (lineColour);
    // The last visible column has no line, since the table's own outline closes it.
    if (header.getIndexOfColumnId (columnId, true) < header.getNumColumns (true) - 1)
        g.fillRect (width - 1, 0, 1, height - 1);
}

void setUpMessageTable (juce::TableListBox& table, int scrollBarThickness)
{
    table.setRowHeight (30);
    table.setHeaderHeight (24);
    table.setOutlineThickness (1);
    table.setColour (juce::ListBox::outlineColourId, lineColour);
    table.setColour (juce::ListBox::backgroundColourId, juce::Colours::white);
    table.getHeader().setColour (juce::TableHeaderComponent::textColourId, Colour (0xff777777));
    table.getHeader().setColour (juce::TableHeaderComponent::outlineColourId, juce::Colours::transparentBlack);
    table.getViewport()->setScrollBarThickness (scrollBarThickness);
    for (auto* bar : { &table.getVerticalScrollBar(), &table.getHorizontalScrollBar() })
    {
        bar->setColour (juce::ScrollBar::thumbColourId, Colour (0xffd8dfe6));
        bar->setColour (juce::ScrollBar::trackColourId, Colour (0xffadbac7));
    }
}

void drawMessageRow (juce::Graphics& g, const juce::TableHeaderComponent& header, int width, int height)
{
    g.setColour (lineColour);
    g.fillRect (0, height - 1, width, 1);
    // Goes by visible index and looks up the id, as columns may be hidden or moved. Widths of 60,
    // 80 and 70 give lines at 59 and 139, the last pixel of their columns, and none for the third.
    for (int i = 0, x = 0; i < header.getNumColumns (true) - 1; ++i)
    {
        x += header.getColumnWidth (header.getColumnIdOfIndex (i, true));
        g.fillRect (x - 1, 0, 1, height);
    }
}
