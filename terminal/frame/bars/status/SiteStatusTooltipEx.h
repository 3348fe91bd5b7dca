#pragma once

// The bubble above the latency of a site: its address and how fast it answers. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class SiteStatusTooltipEx final : public juce::Component
{
public:
    SiteStatusTooltipEx (const juce::String& address, const juce::String& latency);

    void showAbove (juce::Component& target);
    void paint (juce::Graphics&) override;

private:
    const juce::String address, latency;
};
