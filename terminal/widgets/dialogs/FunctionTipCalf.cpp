/*
 * Paints a guide picture, a panel of text rows and a black label over each control explained,
 * joined to the panel by lines. The owner fills the title and the items; paint() works out the
 * whole layout from them each time and calls drawLabel() after each row. A mouse press or the
 * first timer tick only hides the component, so it can be shown again.
 */
#include "widgets/dialogs/FunctionTipCalf.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

BaseTipComponent::BaseTipComponent()
{
    // With true, presses on nested children arrive here too and also close the guide.
    addMouseListener (this, true);
}

BaseTipComponent::~BaseTipComponent()
{
    removeMouseListener (this);
}

void BaseTipComponent::mouseDown (const juce::MouseEvent&)
{
    setVisible (false);
}

void BaseTipComponent::timerCallback()
{
    // Stopped at the first tick, so that a guide shown again later is not hidden by a timer still
    // running.
    stopTimer();
    setVisible (false);
}

FunctionTipCalf::FunctionTipCalf()
{
    std::vector<juce::Image> images;
    if (CImageMgr::getInstance()->getImages (pictures::guide, images))
        image = images.front();
    setSize (800, 500);
}

void FunctionTipCalf::paint (juce::Graphics& g)
{
    // Without the picture nothing is drawn, neither panel nor labels.
    if (! image.isValid())
        return;
    if (findColour (colours::panel).getPerceivedBrightness() > 0.5f)
        g.fillAll (juce::Colour (0x99000000));              // white lines need something dark below them
    const auto font = makeYaHeiFont (24.0f);
    // The title takes a row of its own. At a font height of 24, a title and three items give 4 *
    // 42 = 168 pixels.
    const int rows = int (items.size()) + (title.isEmpty() ? 0 : 1);
    const int panelHeight = rows * int (font.getHeight() + 18.0f);
    int longest = title.length();
    for (const auto& item : items)
        longest = juce::jmax (longest, item.text.length());

    const int x = (getWidth() - image.getWidth()) / 2, y = (getHeight() - image.getHeight() - panelHeight) / 2;
    g.drawImageAt (image, x, y);
    // The longest text is found by its count of characters and measured as if each were full
    // width. The extra 40 are the 20 that reduced() takes off at either side below.
    const juce::Rectangle<int> panel (x + 23, y + 85, textWidth (font, juce::String (L"一")) * longest + 40, panelHeight);
    g.setColour (juce::Colours::white);
    g.fillRoundedRectangle (panel.toFloat(), 15.0f);

    const juce::Colour textColour (0xff333333);
    auto area = panel.reduced (20, 10);
    // At least 1, as an empty guide has no rows to divide by.
    const int rowHeight = area.getHeight() / juce::jmax (1, rows);
    const auto writeRow = [&] (const juce::String& text)
    {
        g.setColour (textColour);
        g.setFont (font);
        g.drawText (text, area.removeFromTop (rowHeight), juce::Justification::centred, true);
    };
    if (title.isNotEmpty())
        writeRow (title);
    for (const auto& item : items)
    {
        if (items.size() > 1)
        {
            g.setColour (juce::Colour (0x66999999));
            g.drawHorizontalLine (area.getY(), float (area.getX()), float (area.getRight()));
        }
        writeRow (item.text);
        drawLabel (g, item, panel);
    }
}

void FunctionTipCalf::drawLabel (juce::Graphics& g, const Item& item, juce::Rectangle<int> panel)
{
    // Controls are kept in screen coordinates; the guide paints in its own. A narrow box keeps its
    // left edge and widens to 160.
    auto box = getLocalArea (nullptr, item.control);
    if (box.getWidth() <= 159)
        box = box.withWidth (160).expanded (0, 5);
    g.setColour (juce::Colours::black);
    g.fillRect (box);
    g.setColour (juce::Colours::white);
    // Uses the font that writeRow() has just set, so the row must be drawn first.
    g.drawText (item.text, box, juce::Justification::centredTop, true);

    const int cy = box.getCentreY(), cx = panel.getCentreX() + 25;
    const bool boxIsLeft = box.getRight() < cx;
    const auto across = [&] (int from, int to) { g.drawHorizontalLine (cy, float (juce::jmin (from, to)), float (juce::jmax (from, to))); };
    if (cy >= panel.getY() && cy <= panel.getBottom())
    {
        across (box.getRight(), panel.getX());
    }
    else
    {
        // A box above or below the panel gets a line with a corner: level as far as cx, then
        // upright to the nearer edge of the panel.
        across (boxIsLeft ? box.getRight() : box.getX(), cx);
        if (cy < panel.getY())
            g.drawVerticalLine (cx, float (cy), float (panel.getY()));
        else
            g.drawVerticalLine (cx, float (panel.getBottom()), float (cy));
    }
    if (boxIsLeft)
        g.fillEllipse (float (box.getRight()), float (cy - 4), 8.0f, 8.0f);
    else if (cx < box.getX())
        g.fillEllipse (float (box.getX()), float (cy - 4), 8.0f, 8.0f);
}
