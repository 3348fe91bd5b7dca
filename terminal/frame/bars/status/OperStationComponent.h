#pragma once

// The site in use; a click opens the choice of sites. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class OperStationComponent final : public juce::Component
{
public:
    OperStationComponent (bool quoteSite, const juce::String& name);

    void setSiteName (const juce::String&);

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    const bool isQuoteSite;
    juce::String siteName;
};

// "自动优选", shown while the program chooses the site by itself.
class AutoSelectComponent final : public juce::Component
{
public:
    AutoSelectComponent();
    void paint (juce::Graphics&) override;
};
