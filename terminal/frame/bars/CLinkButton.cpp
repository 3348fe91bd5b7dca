#include "frame/bars/CLinkButton.h"

#include "widgets/looks/Fonts.h"

CLinkButton::CLinkButton (const juce::String& text) : juce::TextButton (text), font (makeYaHeiFont (18))
{
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
}

void CLinkButton::setJustification (juce::Justification j)
{
    justification = j;
    repaint();
}

int CLinkButton::getPreferredWidth() const
{
    return textWidth (font, getButtonText()) + 12;
}

void CLinkButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    font.setUnderline (over);
    g.setFont (font);
    g.setColour (over ? findColour (int (0xa1010a01)).darker (down ? 0.2f : 0.0f) : findColour (int (0xa1010a00)));

    const auto top = juce::jmin (4, juce::roundToInt (getHeight() * 0.3f));
    const auto corner = juce::jmin (getWidth(), getHeight()) / 2;
    const auto left = juce::jmin (juce::roundToInt (font.getHeight() * 0.6f), 2 + corner / (isConnectedOnLeft() ? 4 : 2));

    if (getWidth() > 0)
        g.drawFittedText (getButtonText(), left, top, getWidth(), getHeight() - 2 * top, justification, 1);
}
