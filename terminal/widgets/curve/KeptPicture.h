#pragma once

// Keeps what a component with its children has painted, so that something moving over it costs next to nothing, and a change
// paints only its own part. For opaque components: `component.setCachedComponentImage (new KeptPicture (component))`.

#include <juce_gui_basics/juce_gui_basics.h>

class KeptPicture final : public juce::CachedComponentImage
{
public:
    explicit KeptPicture (juce::Component& c) : owner (c)       {}

    void paint (juce::Graphics&) override;
    bool invalidateAll() override;
    bool invalidate (const juce::Rectangle<int>& area) override;
    void releaseResources() override                            { image = {}; }

private:
    juce::Component& owner;
    juce::Image image;
    juce::RectangleList<int> stale;
};
