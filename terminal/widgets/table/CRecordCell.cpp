#include "widgets/table/CRecordCell.h"

#include "widgets/looks/Fonts.h"

CRecordCell::CRecordCell() : font (makeYaHeiFont (18.0f)) {}

void CRecordCell::setFont (const juce::Font& newFont)
{
    font = newFont;
    repaint();
}

void CRecordCell::setText (juce::Justification where, int leftSpace, const juce::String& newText, int rightSpace)
{
    justification = where;
    leftIndent = leftSpace;
    rightIndent = rightSpace;
    text = newText;
    repaint();
}

void CRecordCell::paint (juce::Graphics& g)
{
    g.setFont (font);
    g.setColour (textColour);
    g.drawText (text, getLocalBounds().withTrimmedLeft (leftIndent).withTrimmedRight (rightIndent), justification, true);
}

// The callback may rebuild the table, and this cell with it.
void CRecordCell::tell (const juce::MouseEvent& event, EMouseEvent what)
{
    if (const auto callback = onMouse)
        callback (event, what);
}
