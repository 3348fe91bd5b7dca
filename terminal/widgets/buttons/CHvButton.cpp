/*
 * Paints a text button in three layers: background, outline, then text, each coloured by whether
 * the button is on, under the mouse or disabled. The text runs across, with an optional second
 * text at the right, or down in a column of single characters. Clicks are reported through
 * CBuryTextButton, and changes of the toggle state reach onToggleChanged through a juce::Value.
 */
#include "widgets/buttons/CHvButton.h"

#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

// The usage event is empty, so clicks are not reported.
CHvButton::CHvButton (const juce::String& text, int mode) : CHvButton ({}, text, mode) {}

CHvButton::CHvButton (const juce::String& usageEvent, const juce::String& text, int mode)
    : CBuryTextButton (text, usageEvent), font (makeYaHeiFont (20.0f)), textMode (mode)
{
    if (textMode == vertical)
    {
        // A character fills the column's width less the padding on both sides, and the font takes
        // that height.
        cellSize = columnWidth - 2 * sidePadding;
        font.setHeight (float (cellSize));
    }
    // The Value tells its listeners asynchronously, so onToggleChanged runs after setToggleState
    // has returned.
    getToggleStateValue().addListener (this);
}

void CHvButton::setCornerSize (float size)
{
    cornerSize = size;
    repaint();
}

int CHvButton::getPreferredHeight() const
{
    // In a column, four characters with cells of 20 and a topPadding of 4 would need 80 + 10 = 90.
    // Text that runs across needs one cell, whatever its length.
    return textMode == vertical ? int (float (getButtonText().length() * cellSize) + float (topPadding) * 2.5f) : cellSize;
}

// Asks the button and its look first, because findColour has no useful answer for an id that
// neither of them knows.
juce::Colour CHvButton::colourOr (int id, int fallback) const
{
    return findColour (isColourSpecified (id) || getLookAndFeel().isColourSpecified (id) ? id : fallback);
}

juce::Colour CHvButton::backgroundColour (bool over) const
{
    // Disabled comes before on and over, so such a button does not react to the mouse.
    if (! isEnabled())
        return colourOr (colours::buttonBackgroundDisabled, colours::disabled);
    // On wins over the mouse: a button that is on keeps its background when pointed at.
    return findColour (getToggleState() ? colours::buttonBackgroundOn
                       : over           ? colours::buttonBackgroundOver
                                        : colours::buttonBackground);
}

juce::Colour CHvButton::textColour (bool over) const
{
    return findColour (getToggleState() ? colours::buttonTextOn : over ? colours::buttonTextOver : colours::buttonText);
}

void CHvButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    const auto background = backgroundColour (over);
    const bool elliptical = cornerWidth != 0.0f || cornerHeight != 0.0f;
    // A corner size decides first, then the two separate radii; with none of them set, the look
    // and feel draws the background.
    if (cornerSize != 0.0f)
        fillRoundedBackground (g, *this, background, over, down, int (cornerSize));
    else if (elliptical)
        fillEllipticalBackground (g, *this, background, over, down, cornerWidth, cornerHeight);
    else
        getLookAndFeel().drawButtonBackground (g, *this, background, over, down);

    const float w = float (getWidth()), h = float (getHeight());
    // One pixel inside the edges, so that the line is not cut off: 100 x 30 gives a frame of 98 x
    // 28. A height of 2 or less is kept, as it would shrink to nothing.
    const juce::Rectangle<float> frame (1.0f, 1.0f, w - 2.0f, h > 2.0f ? h - 2.0f : h);
    g.setColour (findColour (getToggleState() || over ? colours::buttonOutlineOver : colours::buttonOutline));
    if (elliptical)
    {
        juce::Path path;
        path.addRoundedRectangle (frame.getX(), frame.getY(), frame.getWidth(), frame.getHeight(), cornerWidth, cornerHeight, true, true, true, true);
        g.strokePath (path, juce::PathStrokeType (1.0f, juce::PathStrokeType::beveled));
    }
    else
    {
        g.drawRoundedRectangle (frame, cornerSize, outlineThickness);
    }
    drawButtonText (g, *this, over, down);
}

void CHvButton::drawVerticalText (juce::Graphics& g, int x) const
{
    // The baseline sits 2 above the bottom of each cell: with cells of 20 and a topPadding of 4
    // the characters stand at 22, 42, 62.
    int baseline = topPadding + cellSize - 2;
    for (auto c = getButtonText().getCharPointer(); ! c.isEmpty(); baseline += cellSize)
        g.drawSingleLineText (juce::String::charToString (c.getAndAdvance()), x, baseline);
}

void CHvButton::drawButtonText (juce::Graphics& g, juce::Button&, bool over, bool)
{
    g.setFont (font);
    g.setColour (isEnabled() ? textColour (over)
                             : colourOr (colours::buttonTextDisabled, getToggleState() ? colours::buttonTextOn : colours::buttonText));
    if (textMode == vertical)
    {
        static const juce::String widest (L"一");
        // One wide character stands for all, so each begins at the same x and the column stays
        // straight.
        drawVerticalText (g, (getWidth() - textWidth (font, widest)) / 2 + 1);
        // subText is not drawn in a column.
        return;
    }

    const auto bounds = getLocalBounds();
    // An indent moves only the left edge, so at a width of 100 an indent of 30 leaves 30 to 100,
    // and it overrides `justification`.
    if (leftIndent > 0)
        g.drawText (getButtonText(), bounds.withLeft (leftIndent), juce::Justification::centredLeft, true);
    else
        g.drawText (getButtonText(), bounds.reduced (sidePadding, 0), justification, true);

    if (subText.isNotEmpty())
    {
        g.setColour (colourOr (over ? colours::buttonSubTextOver : colours::buttonSubText, colours::buttonText));
        g.drawText (subText, leftIndent > 0 ? bounds.withLeft (leftIndent) : bounds.reduced (5, 0), juce::Justification::centredRight, true);
    }
}

// Takes a horizontal and a vertical radius, which fillRoundedRectangle with its single corner size
// cannot; the four flags round all corners.
void CHvButton::fillEllipticalBackground (juce::Graphics& g, juce::Button& button, juce::Colour colour, bool, bool, float cornerW, float cornerH)
{
    juce::Path path;
    path.addRoundedRectangle (0.0f, 0.0f, float (button.getWidth()), float (button.getHeight()), cornerW, cornerH, true, true, true, true);
    g.setColour (colour);
    g.fillPath (path);
}

void CHvButton::fillRoundedBackground (juce::Graphics& g, juce::Button& button, juce::Colour colour, bool, bool, int corner)
{
    g.setColour (colour);
    g.fillRoundedRectangle (button.getLocalBounds().toFloat(), float (corner));
}

void CHvButton::valueChanged (juce::Value& value)
{
    // Called through a copy, so the callback may replace onToggleChanged, or delete the button,
    // while it runs.
    if (const auto told = onToggleChanged)
        told (value.getValue());
}

std::shared_ptr<CHvButton> makeHvButton (const juce::String& text)
{
    return std::make_shared<CHvButton> (text);
}

// The caller has to see to the deletion: a JUCE parent does not own its children, and `parent` may
// be null.
CHvButton* addBlueHvButton (juce::Component* parent, const juce::String& text, const juce::Font& font, bool visible)
{
    auto* button = new CHvButton (text);
    // A new component is invisible, and addChildComponent leaves it so until someone shows it.
    if (parent != nullptr)
        visible ? parent->addAndMakeVisible (button) : parent->addChildComponent (button);
    button->setMouseCursor (juce::MouseCursor::PointingHandCursor);
    button->setFont (font);
    button->setCornerSize (3.0f);
    // Colours set on the button itself win over the look and feel; those for on and disabled are
    // still looked up there.
    button->setColour (colours::buttonText, juce::Colours::white);
    button->setColour (colours::buttonBackground, juce::Colour (palette::blue));
    button->setColour (colours::buttonBackgroundOver, juce::Colour (0xff2a5aaa));
    return button;
}
