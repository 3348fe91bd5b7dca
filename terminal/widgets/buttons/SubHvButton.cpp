/*
 * Paints the button in two steps: background and outline for the style fixed at construction, then
 * the content in the text colour. The first step either leaves the background to the look and feel
 * or collects a path to fill and stroke. For the content a valid picture goes before an arrow, and
 * an arrow before plain centred text. The setters store what the next paint reads.
 */
#include "widgets/buttons/SubHvButton.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

SubHvButton::SubHvButton (const juce::String& text, int shape) : CHvButton (text), style (shape) {}

void SubHvButton::setImages (const juce::Image& normal, const juce::Image& hover, int where)
{
    normalImage = normal;
    hoverImage = hover;
    placement = where;
    repaint();
}

int SubHvButton::getIdealWidth()
{
    // The 15 is what drawWithImage takes around a picture on the left: 6 at each end and 3 before
    // the text. A text of 40 with a picture of 16 gives 71.
    return textWidth (font, getButtonText()) + normalImage.getWidth() + 15;
}

void SubHvButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    const auto r = getLocalBounds().toFloat();
    const bool on = getToggleState();
    const auto background = backgroundColour (over);

    juce::Path shape;
    bool filled = true;
    // An open line has no area to fill, so the background is drawn here and the path is only
    // stroked.
    const auto line = [&] (float y, float inset)
    {
        getLookAndFeel().drawButtonBackground (g, *this, background, over, down);
        shape.startNewSubPath (r.getX() + inset, y);
        shape.lineTo (r.getRight() - inset, y);
        filled = false;
    };
    // The order matters: a cornerSize other than 0 wins over every style but plain. Where a branch
    // adds nothing to the path, the fill and the stroke below draw nothing.
    if (style == plain)
        getLookAndFeel().drawButtonBackground (g, *this, background, over, down);
    else if (cornerSize != 0.0f)
        shape.addRoundedRectangle (r, cornerSize);
    else if (style == pill)
        shape.addRoundedRectangle (r, r.getHeight() / 2.0f);
    else if (style == roundBelow)
        shape.addRoundedRectangle (r.getX(), r.getY(), r.getWidth(), r.getHeight(), 10.0f, 10.0f, false, false, true, true);
    else if (style == separator)
        line (r.getBottom() - 1.0f, 6.0f);
    else if (style == underline && on)
        line (r.getBottom(), 0.0f);
    else if (style == underline)
        getLookAndFeel().drawButtonBackground (g, *this, background, over, down);
    else if (style == rectangle)
        shape.addRectangle (r);

    if (filled)
    {
        g.setColour (background);
        g.fillPath (shape);
    }
    g.setColour (findColour (on || over ? colours::buttonOutlineOver : colours::buttonOutline));
    g.strokePath (shape, juce::PathStrokeType (1.0f));

    g.setColour (textColour (over));
    g.setFont (font);
    if (hasImage())
        drawWithImage (g, r, over || down);
    else if (arrowShown)
        drawWithArrow (g, r);
    else
        g.drawText (getButtonText(), r, juce::Justification::centred, true);
}

void SubHvButton::drawWithImage (juce::Graphics& g, juce::Rectangle<float> r, bool lit) const
{
    // With another placement neither the picture nor the text is drawn.
    if (placement != imageLeft && placement != imageRight)
        return;
    const bool left = placement == imageLeft;
    r.reduce (6.0f, 0.0f);
    auto cell = left ? r.removeFromLeft (float (normalImage.getWidth())) : r.removeFromRight (float (normalImage.getWidth()));
    // Centres the picture, but one pixel lower: a height of 30 less a picture of 16 leaves 14, so
    // it starts at 8.
    cell.removeFromTop ((cell.getHeight() - float (normalImage.getHeight())) / 2.0f + 1.0f);
    // Without a valid hover picture the normal one stays under the mouse.
    g.drawImageAt (lit && hoverImage.isValid() ? hoverImage : normalImage, juce::roundToInt (cell.getX()), juce::roundToInt (cell.getY()));
    if (left)
        r.removeFromLeft (3.0f);
    else
        r.removeFromRight (2.0f);
    g.drawText (getButtonText(), r, left ? juce::Justification::centredLeft : juce::Justification::centredRight, true);
}

void SubHvButton::drawWithArrow (juce::Graphics& g, juce::Rectangle<float> r) const
{
    // Taken before r is narrowed for the text. At 100 by 20 the triangle spans x 87 to 97, with
    // its tip at y 13.
    const float w = r.getWidth(), h = r.getHeight();
    if (arrowKind == triangle)
    {
        juce::Path path;
        path.addTriangle (w - 13.0f, 7.0f, w - 3.0f, 7.0f, w - 8.0f, h - 7.0f);
        g.fillPath (path);
        r.removeFromRight (3.0f + 13.0f + 3.0f);
    }
    else
    {
        std::vector<juce::Image> images;
        // JUCE draws images with the opacity of the current colour, so this makes the arrow of a
        // disabled button faint.
        g.setColour (juce::Colours::black.withAlpha (isEnabled() ? 1.0f : 0.3f));
        if (CImageMgr::getInstance()->getImages (getToggleState() ? pictures::comboxUp : pictures::comboboxDown, images))
            g.drawImageAt (images[0], int (w) - 17, (getHeight() - images[0].getHeight()) / 2);
        r.removeFromRight (20.0f);
    }
    g.drawText (getButtonText(), r, juce::Justification::centredRight, true);
}
