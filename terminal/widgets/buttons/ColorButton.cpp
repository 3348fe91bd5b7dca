/*
 * Fills itself with one colour inside a grey frame, cached as an image until setColour() asks for
 * a repaint.
 */
#include "widgets/buttons/ColorButton.h"

ColorButton::ColorButton() : Button ("ColorButton")
{
    setBufferedToImage (true);
}

void ColorButton::setColour (juce::Colour c)
{
    colour = c;
    repaint();
}

void ColorButton::paintButton (juce::Graphics& g, bool, bool)
{
    g.fillAll (colour);
    g.setColour (juce::Colour (0xff808080));
    g.drawRect (getLocalBounds());
}
