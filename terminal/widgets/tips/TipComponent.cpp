/*
 * Shows texts in bubbles that are windows of their own. Each show method first asks accept(), then
 * sets the size, then the position, and last calls appear(), so the window opens in its place.
 * resized() prepares the outline that the paint methods fill. A timer hides the bubbles that were
 * given a time; the others stay until their owner hides them.
 */
#include "widgets/tips/TipComponent.h"

#include "sys/gui/Display.h"
#include "sys/gui/Fonts.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

TipComponent::TipComponent (const juce::String& t)
    : text (t)
{
    setSize (600, 400);
    setInterceptsMouseClicks (false, false);
    if (findColour (colours::tip) == juce::Colours::white)          // the light theme has no text colour for it
        setColour (colours::tipText, findColour (colours::quoteName));
}

// A refused call changes nothing: a bubble already on screen stays with its old text, target and
// timer.
bool TipComponent::accept (juce::Component* newTarget, const juce::String& newText)
{
    if (newTarget == nullptr || newText.isEmpty())
        return false;
    target = newTarget;
    text = newText;
    return true;
}

void TipComponent::appear (bool onTop)
{
    // before the window exists: later it would be made anew
    setAlwaysOnTop (onTop);
    addToDesktop (juce::ComponentPeer::windowIsTemporary);
    setVisible (true);
    toFront (false);
    repaint();
}

void TipComponent::showBelowWindow (juce::Component* newTarget, const juce::String& newText, int milliseconds,
                                    int offset)
{
    if (! accept (newTarget, newText))
        return;
    xOffset = offset;
    setSize (textWidth (makeYaHeiFont (18.0f), text) + 6, 30);
    followWindow();
    appear (true);
    startTimer (milliseconds);
}

void TipComponent::followWindow()
{
    if (target != nullptr)
    {
        const auto window = target->getTopLevelComponent()->getScreenBounds();
        // A window at x 100 with offset 40 gives 125; the arrow's point, 14 further right, then
        // lies at 139, and the bubble overlaps the window by 10.
        setTopLeftPosition (window.getX() + xOffset - 15, window.getBottom() - 10);
    }
}

void TipComponent::showUnder (juce::Component* newTarget, const juce::String& newText, int milliseconds)
{
    if (! accept (newTarget, newText))
        return;
    setSize (textWidth (makeYaHeiFont (18.0f), text) + 6, 25);
    // followTarget() ignores a hidden bubble, so this has to come first.
    setVisible (true);
    followTarget();
    appear (sys::gui::anyWindowOnTop());
    startTimer (milliseconds);
}

void TipComponent::followTarget()
{
    if (target != nullptr && isVisible())
        setTopLeftPosition (target->getScreenX() + 5, target->getScreenY() + target->getHeight() - 8);
}

// The size stays that of the last show, so in a plain TipComponent a longer text ends in an
// ellipsis.
void TipComponent::setText (const juce::String& newText)
{
    text = newText;
    repaint();
}

void TipComponent::timerCallback()
{
    stopTimer();
    setVisible (false);
}

// The body starts at y arrowHeight and the arrow's point touches y 0. With arrowX 10 and
// arrowWidth 8 the point is at x 14.
static juce::Path bubble (float width, float height, float arrowX, float arrowWidth, float arrowHeight)
{
    juce::Path path;
    path.startNewSubPath (0.0f, arrowHeight);
    path.lineTo (arrowX, arrowHeight);
    path.lineTo (arrowX + arrowWidth / 2.0f, 0.0f);
    path.lineTo (arrowX + arrowWidth, arrowHeight);
    path.lineTo (width, arrowHeight);
    path.lineTo (width, height);
    path.lineTo (0.0f, height);
    path.closeSubPath();
    return path;
}

void TipComponent::resized()
{
    const auto width = (float) getWidth();
    outline = bubble (width, (float) getHeight(), 10.0f, juce::jmin (8.0f, width * 2.0f / 3.0f), 6.0f);
}

// Leaves the text colour set on g, and the plain text drawn after it relies on that.
void TipComponent::paintBubble (juce::Graphics& g, juce::Colour line) const
{
    g.setColour (findColour (colours::tip));
    g.fillPath (outline);
    g.setColour (line);
    g.strokePath (outline, juce::PathStrokeType (1.0f));
    g.setColour (findColour (colours::tipText));
}

void TipComponent::paint (juce::Graphics& g)
{
    paintBubble (g,
                 findColour (findColour (colours::tip) == juce::Colours::white ? colours::tipOutline : colours::tip));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (text, getLocalBounds().withTrimmedTop (6).withTrimmedLeft (8), juce::Justification::centredLeft, true);
}

//==============================================================================
TipComponentEx::TipComponentEx (const juce::String& t)
    : TipComponent (t), font (makeYaHeiFont (18.0f))
{
    fitToText();
}

// Wrapped text 60 high at wrapWidth 300 gives 328 by 96: 14 of margin on each side and 8 for the
// arrow. Without a wrapWidth lines break at maxWidth and the bubble shrinks to the glyphs.
void TipComponentEx::fitToText()
{
    if (wrapWidth > 0)
        return setSize (wrapWidth + 2 * margin, wrappedTextHeight (text, font, wrapWidth) + 2 * margin + (int) arrowPos.y);

    juce::GlyphArrangement glyphs;
    glyphs.addJustifiedText (font, text, 0.0f, font.getHeight() / 2.0f, (float) maxWidth,
                             juce::Justification::centredLeft);
    const auto box = glyphs.getBoundingBox (0, -1, true).getSmallestIntegerContainer().expanded (margin);
    setSize (box.getWidth(), box.getHeight() + (int) arrowPos.y);
}

// Expects the target to be set and the size to be final. A bubble 200 wide for a target at x 500
// starts at 485 and would end at 685; if the parent ends at 600, it goes to 500 + 13 - 185 = 328
// and the arrow to 172. In both cases the arrow's left foot stands at the target's left edge.
juce::Point<int> TipComponentEx::placeBelow (bool allowOverflow)
{
    static constexpr int lead = 15;                                 // the bubble starts this far left of its target
    const auto on = target->getScreenBounds();
    const auto* parent = target->getParentComponent();
    auto x = on.getX() - lead;
    arrowPos.x = (float) lead;
    if (parent != nullptr && parent->getScreenBounds().getRight() < x + getWidth() && ! allowOverflow)
    {
        x = on.getX() + arrowWidth - (getWidth() - lead);
        arrowPos.x = (float) (getWidth() - lead - arrowWidth);
    }
    return { x, on.getBottom() };
}

void TipComponentEx::showBelow (juce::Component* newTarget, const juce::String& newText, bool allowOverflow)
{
    if (! accept (newTarget, newText))
        return;
    fitToText();
    setTopLeftPosition (placeBelow (allowOverflow));
    // The arrow may have moved while the size is unchanged, and then setSize() has not called
    // this.
    resized();
    appear (true);
}

void TipComponentEx::resized()
{
    const auto width = (float) getWidth();
    outline = bubble (width, (float) getHeight(), arrowPos.x, juce::jmin ((float) arrowWidth, width * 2.0f / 3.0f),
                      arrowPos.y);
}

void TipComponentEx::paint (juce::Graphics& g)
{
    paintBubble (g, findColour (colours::tipOutline));
    const auto area = getLocalBounds().withTrimmedTop ((int) arrowPos.y).reduced (margin, 0);
    g.setFont (font);
    // Rich text replaces the plain one here, but accept() and fitToText() still go by the plain
    // text.
    if (attributedText.getText().isNotEmpty())
        attributedText.draw (g, area.toFloat());
    else if (wrapWidth > 0)
        drawWrappedText (g, text, font, findColour (colours::tipText), area.reduced (0, margin), juce::Justification::topLeft);
    else
        g.drawFittedText (text, area, juce::Justification::centredLeft, maxWidth);
}

//==============================================================================
juce::AttributedString TipComponentExx::getLines (int lineWidth) const
{
    // A copy, as the stored text must not gain the breaks. showTip() measures the same lines that
    // paint() draws, so both break alike.
    auto lines = attributedText;
    if (lines.getText().isEmpty())
        lines.append (text, font, findColour (colours::tipText));
    lines = sys::gui::wrapChinese (lines, (float) lineWidth);
    lines.setJustification (juce::Justification::centredLeft);
    return lines;
}

void TipComponentExx::showTip (juce::Component* newTarget, const juce::String& newText, Placement wanted, int width,
                               int height, int milliseconds)
{
    if (! accept (newTarget, newText))
        return;
    placement = wanted;
    const int beside = placement == belowLeft ? arrowWidth : 0, arrow = placement == below || placement == above ? arrowWidth : 0;
    if (width <= 0)
        width = juce::jlimit (200, maxWidth, textWidth (font, text) + 2 * textMargin);
    if (height <= 0)
    {
        juce::TextLayout layout;
        layout.createLayout (getLines (width - 2 * textMargin), (float) (width - 2 * textMargin));
        height = juce::jmax (60, juce::roundToInt (std::ceil (layout.getHeight())) + 2 * textMargin + arrow);
    }
    setSize (width + beside, height);
    setTopLeftPosition (placement == belowLeft ? placeBelow (false)
                                               : findPlace (target->getScreenBounds(), sys::gui::displayArea (target), { getWidth(), getHeight() }, placement));
    // findPlace() has settled the side by now, so the outline is made again with the arrow where
    // it belongs.
    resized();
    appear (true);
    // Without a limit the timer of an earlier show has to stop, or it would hide this bubble.
    if (milliseconds > 0)
        startTimer (milliseconds);
    else
        stopTimer();
}

// On a screen ending at 1080, a target from 980 to 1000 leaves no room below for a bubble 100
// high, which would need 1105, so belowOrAbove becomes above and y is 980 - 100 - 5 = 875. The
// outer jmax wins, so a bubble larger than the screen keeps its left and top edges in view.
juce::Point<int> TipComponentExx::findPlace (juce::Rectangle<int> on, juce::Rectangle<int> screen, juce::Point<int> size, Placement& placement)
{
    static constexpr int gap = 5, edge = 10;
    if (placement == belowOrAbove)
        placement = screen.getBottom() >= on.getBottom() + size.y + gap ? below : above;
    const int x = on.getCentreX() - size.x / 2, y = placement == above ? on.getY() - size.y - gap : on.getBottom() + gap;
    return { juce::jmax (screen.getX() + edge, juce::jmin (x, screen.getRight() - size.x - edge)),
             juce::jmax (screen.getY() + edge, juce::jmin (y, screen.getBottom() - size.y - edge)) };
}

void TipComponentExx::resized()
{
    if (placement != below && placement != above)
        return TipComponentEx::resized();
    const auto width = (float) getWidth(), height = (float) getHeight(), arrow = (float) arrowWidth;
    outline = bubble (width, height, (width - arrow) / 2.0f, arrow, arrow);
    // Turns the arrow to the bottom edge, towards the target.
    if (placement == above)
        outline.applyTransform (juce::AffineTransform::verticalFlip (height));
}

void TipComponentExx::paint (juce::Graphics& g)
{
    paintBubble (g, findColour (colours::tipOutline));
    auto area = getLocalBounds();
    // Cuts off the arrow's strip; at the left, for belowLeft, it is the arrowWidth that showTip()
    // added to the width.
    placement == below ? area.removeFromTop (arrowWidth) : placement == above ? area.removeFromBottom (arrowWidth) : area.removeFromLeft (arrowWidth);
    area.reduce (textMargin, textMargin);
    getLines (area.getWidth()).draw (g, area.toFloat());
}
