/*
 * Draws the value scale beside a chart pane, with a linear map from the top value at y 0 to the
 * bottom value at the full height. setRange stores the range and has the levels rebuilt; paint
 * writes their texts. A label for the cross-hair's value lies above them, and the level texts it
 * touches are left out while it is visible.
 */
#include "pages/minute/BasicYCoodinate.h"

#include <cmath>

#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr float fontHeight = 14.0f;
static constexpr double levelDistance = 30;

BasicYCoodinate::BasicYCoodinate (Side s) : side (s)
{
    setInterceptsMouseClicks (false, false);
    cursor.setFont (makeYaHeiFont (fontHeight));
    cursor.setJustificationType (juce::Justification::centred);
    cursor.setBorderSize ({});
    addChildComponent (cursor);
    // Qualified because virtual dispatch does not reach derived classes from a constructor; it
    // gives the cursor label its first colours.
    BasicYCoodinate::lookAndFeelChanged();
}

double BasicYCoodinate::valueAt (double y) const     { return hasRange() ? top - y / getHeight() * (top - bottom) : 0; }
// Divides by the range, so unlike valueAt it needs one to be set.
double BasicYCoodinate::yOf (double value) const     { return (top - value) / (top - bottom) * getHeight(); }

int BasicYCoodinate::countIntervals() const
{
    const int count = juce::roundToInt (getHeight() / levelDistance);
    // Made even so that both halves get the same number: a height of 280 gives 9 and then 8, 300
    // gives 10.
    return count - count % 2;
}

bool BasicYCoodinate::setRange (double newTop, double newBottom)
{
    // The height counts too, since the levels are stored in pixels and go stale when it changes.
    if (newTop == top && newBottom == bottom && builtHeight == getHeight())
        return false;
    top = newTop;
    bottom = newBottom;
    builtHeight = getHeight();
    levels.clear();
    if (hasRange())
        buildLevels();
    repaint();
    return true;
}

// The previous close in the middle, as many levels above as below; the outermost two stand inside the pane.
void BasicYCoodinate::addMirroredLevels (const juce::String& middleText, const std::function<juce::String (double)>& textOf)
{
    const double middle = getHeight() / 2.0;
    const int half = countIntervals() / 2;
    levels.push_back ({ middle, middleText, colours::minuteUnchanged, YScalePoint::solid });
    for (const int direction : { -1, 1 })
        for (int i = 1; i <= half; ++i)
        {
            // Height 300 has a half of 5 and steps of 30: upwards 120, 90, 60, 30 and 0. When half
            // is 0 the loop does not run, so nothing is divided by it.
            const double y = middle + direction * i * double (getHeight()) / (2 * half);
            const bool outermost = i == half;
            // The outermost text is moved inwards by half a line, from 0 to 7 or from 300 to 293,
            // but its value is still taken at the unmoved y, the exact end of the range.
            levels.push_back ({ outermost ? y - direction * fontHeight / 2 : y, textOf (valueAt (y)),
                                direction < 0 ? colours::minuteRise : colours::minuteFall, outermost ? YScalePoint::noLine : YScalePoint::dashed });
        }
}

void BasicYCoodinate::hideCursorValue()
{
    // Brings back the level texts that paint had left out beside the cursor.
    if (cursor.isVisible())
        repaint();
    cursor.setVisible (false);
}

void BasicYCoodinate::showCursorValue (double y)
{
    repaint();                                       // labels come and go beside it
    cursor.setText (hasRange() ? cursorText (valueAt (y)) : juce::String(), juce::dontSendNotification);
    cursor.setVisible (cursor.getText().isNotEmpty());
    // Centred on y but kept inside: with height 300 and a label of 18, y 5 gives 0 and y 298 gives
    // 282. The inner jmax keeps the upper limit from going negative in a very low pane.
    cursor.setTopLeftPosition (2, juce::jlimit (0, juce::jmax (0, getHeight() - cursor.getHeight()), juce::roundToInt (y) - cursor.getHeight() / 2));
}

void BasicYCoodinate::paint (juce::Graphics& g)
{
    const auto clip = g.getClipBounds();
    g.setFont (makeYaHeiFont (fontHeight));
    for (const auto& level : levels)
    {
        const juce::Rectangle<int> area (4, int (level.y - fontHeight / 2), getWidth() - 8, int (fontHeight));
        if (! area.intersects (clip) || (cursor.isVisible() && cursor.getBounds().intersects (area)))
            continue;                                // half a number would stand beside the cursor's
        g.setColour (findColour (level.colourId));
        // Texts are aligned towards the chart, whichever side the scale is on.
        g.drawText (level.text, area, side == leftOfChart ? juce::Justification::centredRight : juce::Justification::centredLeft, true);
    }
}

void BasicYCoodinate::resized()                      { cursor.setSize (getWidth() - 4, 18); }

void BasicYCoodinate::lookAndFeelChanged()
{
    // The label holds its own copies of these colours, so they must be set again whenever the look
    // changes.
    cursor.setColour (juce::Label::backgroundColourId, findColour (colours::minuteTip));
    cursor.setColour (juce::Label::textColourId, findColour (colours::minuteTipLabel));
    cursor.setColour (juce::Label::outlineColourId, findColour (colours::minuteTipBorder));
}
