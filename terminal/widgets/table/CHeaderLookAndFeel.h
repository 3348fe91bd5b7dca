#pragma once

// The header of the small tables: one or two lines of text a column, an arrow beside the sorted one.

#include "widgets/looks/LookAndFeelBase.h"
#include "widgets/table/CGenericTable.h"

class CGenericTable::CHeaderLookAndFeel : public LookAndFeelBase
{
public:
    CHeaderLookAndFeel();

    void drawTableHeaderBackground (juce::Graphics&, juce::TableHeaderComponent&) override;
    void drawTableHeaderColumn (juce::Graphics&, juce::TableHeaderComponent&, const juce::String& name, int columnId,
                                int width, int height, bool over, bool down, int flags) override;

    // Left edge and justification of a column's text, the same in the header and in the rows.
    ColumnFormat getFormat (int columnId) const;
    int getTextLeft (int columnId) const;

    juce::Colour background { 0xffffffff };
    juce::Colour lineColour { 0xff3d3d3d };
    std::vector<ColumnFormat> columnFormats;
    int firstColumnIndent = 0;
    juce::Font font;
};
