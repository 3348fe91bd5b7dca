/*
 * Draws a tab and tests clicks against the same outline, which makeShape derives from the current
 * size and toggle state, so picture and clickable area can't drift apart.
 */
#include "pages/kchart/bars/TrapezoidBtn.h"

#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr float slant = 14.0f;
static constexpr float captionHeight = 15.0f;

TrapezoidBtn::TrapezoidBtn (const juce::String& text) : juce::TextButton (text)
{
    setWantsKeyboardFocus (false);
}

// paintButton takes 14 and 6 pixels off the sides: a text of 60 gives a width of 92 and 72 for the
// text.
int TrapezoidBtn::getIdealWidth() const              { return textWidth (makeYaHeiFont (captionHeight), getButtonText()) + 32; }

// The selected tab lies over its neighbour, the others end where that one begins.
juce::Path TrapezoidBtn::makeShape() const
{
    const float right = float (getWidth()), bottom = float (getHeight());
    juce::Path shape;
    shape.startNewSubPath (0, 0);
    shape.lineTo (right - slant, 0);
    // At 100 by 24 both shapes leave the top edge at 86. The selected one runs to (100, 24), the
    // others to (92, 12) and straight down.
    if (getToggleState())
        shape.lineTo (right, bottom);
    else
    {
        shape.lineTo (right - 8, bottom / 2);
        shape.lineTo (right - 8, bottom);
    }
    shape.lineTo (0, bottom);
    shape.closeSubPath();
    return shape;
}

// Points right of the edge miss this tab, so a neighbour lying there can get the click.
bool TrapezoidBtn::hitTest (int x, int y)            { return makeShape().contains (float (x), float (y)); }

void TrapezoidBtn::paintButton (juce::Graphics& g, bool over, bool down)
{
    const bool on = getToggleState();
    const auto shape = makeShape();
    g.setColour (findColour (on ? colours::chartTabOn : colours::chartTab));
    g.fillPath (shape);
    g.setColour (findColour (on ? colours::chartTabOutlineOn : over || down ? colours::chartTabOutlineOver : colours::chartTabOutline));
    g.strokePath (shape, juce::PathStrokeType (1.0f));
    g.setColour (on ? juce::Colours::white : findColour (over ? colours::chartTabButtonTextOver : colours::chartTabButtonText));
    g.setFont (makeYaHeiFont (captionHeight));
    g.drawText (getButtonText(), getLocalBounds().withTrimmedRight (int (slant)).withTrimmedLeft (6), juce::Justification::centred);
}
