/*
 * One latency text decides everything drawn here: levelOf() sorts it into a level, and the level
 * picks the colour of the dot, whether "--" replaces the number, and whether hovering opens a
 * bubble. The component sets its own width from the caption, so setInfo() also has the parent lay
 * out its children again.
 */
#include "frame/bars/status/DelayTimeComponent.h"

#include "frame/bars/status/SiteStatusTooltipEx.h"
#include "widgets/looks/Fonts.h"

DelayTimeComponent::DelayTimeComponent (const juce::String& latencyText) : latency (latencyText)
{
    setWantsKeyboardFocus (false);
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
    resized();
}

DelayTimeComponent::~DelayTimeComponent() = default;

// Only digits and points count as a measurement, so "-1" fails on its sign and "0" on its value.
// Both limits belong to the middle level: "29.9" is fast, "30" and "60" are middling, "60.5" is
// slow.
DelayTimeComponent::Level DelayTimeComponent::levelOf (const juce::String& latency)
{
    const auto milliseconds = latency.getDoubleValue();

    if (latency.isEmpty() || ! latency.containsOnly ("0123456789.") || milliseconds <= 0)
        return unmeasured;

    return milliseconds < 30 ? fast : milliseconds > 60 ? slow : middling;
}

juce::Colour DelayTimeComponent::levelColour (Level level)
{
    // In the order of Level, which is the index.
    static const juce::Colour shades[] = { juce::Colour (0xff22a875), juce::Colour (0xffff7700), juce::Colour (0xffd33232), juce::Colour (0xffcccccc) };
    return shades[level];
}

juce::String DelayTimeComponent::text() const
{
    return levelOf (latency) == unmeasured ? juce::String ("--") : latency + "ms";
}

void DelayTimeComponent::setInfo (const juce::String& newAddress, const juce::String& newLatency)
{
    if (newAddress == address && newLatency == latency)
        return;

    address = newAddress;
    latency = newLatency;
    resized();
    repaint();

    if (auto* parent = getParentComponent())
        parent->resized();
}

void DelayTimeComponent::resized()
{
    // The text starts at 14 and has 5 pixels to spare. setSize() calls back here only if the size
    // changes, and the second pass finds the same width, so it ends.
    setSize (textWidth (makeYaHeiFont (14), text()) + 19, getHeight() > 0 ? getHeight() : 16);
}

void DelayTimeComponent::paint (juce::Graphics& g)
{
    g.setColour (levelColour (levelOf (latency)));
    g.fillRoundedRectangle (0, float (getHeight() - 8) / 2, 8, 8, 4);
    g.setColour (findColour (int (0xa1010401)));
    g.setFont (makeYaHeiFont (14));
    g.drawText (text(), 14, 0, getWidth() - 14, getHeight(), juce::Justification::centredLeft, true);
}

void DelayTimeComponent::mouseEnter (const juce::MouseEvent&)
{
    if (levelOf (latency) == unmeasured)
        return;

    // Built anew on each entry with copies of both texts; a later setInfo() does not reach an open
    // bubble.
    tip = std::make_unique<SiteStatusTooltipEx> (address, text());
    tip->showAbove (*this);
}

void DelayTimeComponent::mouseExit (const juce::MouseEvent&)
{
    tip.reset();
}
