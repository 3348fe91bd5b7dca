#pragma once

// How fast a site answers: a coloured dot, the milliseconds, and on hover the site's address. Message thread.

#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

class SiteStatusTooltipEx;

class DelayTimeComponent final : public juce::Component
{
public:
    explicit DelayTimeComponent (const juce::String& latency = {});         // empty, "-1" or "0": not measured
    ~DelayTimeComponent() override;

    void setInfo (const juce::String& address, const juce::String& latency);

    enum Level { fast, middling, slow, unmeasured };
    static Level levelOf (const juce::String& latency);
    static juce::Colour levelColour (Level);

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;

private:
    juce::String text() const;

    juce::String latency, address;
    std::unique_ptr<SiteStatusTooltipEx> tip;
};
