/*
 * Draws the label of an axis and keeps it within its parent while it follows a point. On a value
 * axis it moves only up and down and keeps its width; on the other kind its width comes from the
 * text, so setText has to come before moveTo.
 */
#include "pages/kchart/axes/CVernier.h"

#include "widgets/looks/Colours.h"

CVernier::CVernier (bool v) : vertical (v)
{
    setInterceptsMouseClicks (false, false);
    setOpaque (true);
}

void CVernier::setText (const juce::String& newText)
{
    if (std::exchange (text, newText) != newText)
        repaint();
}

void CVernier::moveTo (juce::Point<int> p)
{
    if (vertical)
        setBounds (getX(), juce::jlimit (0, juce::jmax (0, getParentHeight() - textHeight()), p.y - textHeight() / 2), getWidth(), textHeight());
    else
    {
        const int width = ::textWidth (font, text) + 8;
        // In a parent 400 wide, a label 80 wide goes no further right than 320.
        const int rightmost = getParentWidth() > width ? getParentWidth() - width : 0;
        setBounds (juce::jlimit (0, rightmost, p.x - width / 2), getY(), width, int (font.getHeight()) + 6);
    }
}

void CVernier::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::chartTip));
    g.setColour (findColour (colours::chartTipLabel));
    g.setFont (font);
    g.drawText (text, getLocalBounds().reduced (vertical ? 3 : 1, 1),
                vertical ? juce::Justification::centredLeft : juce::Justification::centred);
    g.setColour (findColour (colours::chartTipBorder));
    g.drawRect (getLocalBounds());
}
