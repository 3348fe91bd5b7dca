/*
 * A bubble in a desktop window of its own, so that it can reach beyond the window of the component
 * it explains. The owner creates it with finished texts, calls showAbove() once and deletes it to
 * close it. Its size is fixed, and paint() works downwards, each row cutting its strip from the
 * remaining area.
 */
#include "frame/bars/status/SiteStatusTooltipEx.h"

#include "sys/gui/Display.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour tipBackground (0xff191919);

SiteStatusTooltipEx::SiteStatusTooltipEx (const juce::String& siteAddress, const juce::String& siteLatency)
    : address (siteAddress), latency (siteLatency)
{
    setSize (220, 160);
    setOpaque (false);
    setInterceptsMouseClicks (false, false);
}

void SiteStatusTooltipEx::showAbove (juce::Component& target)
{
    const auto at = target.getScreenBounds();
    // Centred on the target: one at x 100 and 40 wide has its middle at 120, so the bubble starts
    // at 10. constrainedWithin() then moves it back into the display if it sticks out.
    const auto place = juce::Rectangle<int> (at.getCentreX() - getWidth() / 2, at.getY() - getHeight(), getWidth(), getHeight());
    setBounds (place.constrainedWithin (sys::gui::displayArea (&target)));
    addToDesktop (juce::ComponentPeer::windowIsTemporary | juce::ComponentPeer::windowIgnoresKeyPresses);
    setVisible (true);
}

void SiteStatusTooltipEx::paint (juce::Graphics& g)
{
    const auto body = getLocalBounds().withTrimmedBottom (10);
    g.setColour (tipBackground);
    g.fillRoundedRectangle (body.toFloat(), 6);

    juce::Path point;
    const auto left = float (getWidth() - 24) / 2, bottom = float (body.getBottom());
    // The body ends at 150 of 160. The triangle begins 2 pixels inside it, so no seam shows, and
    // its tip reaches the lower edge.
    point.addTriangle (left, bottom - 2, left + 24, bottom - 2, left + 12, bottom + 10);
    g.fillPath (point);

    auto area = body.reduced (12);
    auto write = [&] (const juce::String& text) { g.drawText (text, area.removeFromTop (28), juce::Justification::centredLeft, true); };

    g.setColour (juce::Colours::white);
    g.setFont (makeYaHeiFont (18, juce::Font::bold));
    write (L"站点状态");
    g.setColour (juce::Colour (0xff3a3a3a));
    g.fillRect (0, area.getY() + 4, getWidth(), 1);
    area.removeFromTop (8);

    const auto font = makeYaHeiFont (16);
    g.setColour (juce::Colour (0xffcccccc));
    g.setFont (font);
    write (L"交易服务器: ");

    if (const auto width = textWidth (font, address); width > area.getWidth())
    {
        // Rows are rounded up: a text 400 wide in an area of 196 gets 3 rows, 66 pixels.
        // drawMultiLineText() wants the baseline of the first row, hence the ascent.
        const auto rows = area.removeFromTop (22 * ((width + area.getWidth() - 1) / area.getWidth()));
        g.drawMultiLineText (address, rows.getX(), rows.getY() + int (font.getAscent()), rows.getWidth());
    }
    else
        write (address);

    write (L"网络延迟: " + latency);
}
