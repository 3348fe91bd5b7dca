/*
 * Paints the ground of the panel and a triangle above it that points at the opened option.
 */
#include "pages/builder/choice/ValuePanel.h"

#include "pages/builder/BuilderStyle.h"

void ValuePanel::setArrowFrom (juce::Rectangle<int> option)
{
    // The panel has to be placed first: at x 10, an option centred on 150 gives 140.
    arrowX = option.getCentreX() - getX();
    repaint();
}

void ValuePanel::paint (juce::Graphics& g)
{
    const auto x = float (arrowX), top = float (arrowHeight);
    juce::Path shape;
    shape.addTriangle (x, 0.0f, x - 5.0f, top, x + 5.0f, top);
    shape.addRoundedRectangle (getLocalBounds().toFloat().withTrimmedTop (top), 1.0f);
    g.setColour (builder::dialogField);
    g.fillPath (shape);
}
