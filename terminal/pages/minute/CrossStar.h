#pragma once

// The two lines of the cross-hair over all panes. Owned by the chart; message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class CrossStar final : public juce::Component
{
public:
    CrossStar();
    void setPosition (juce::Point<int>);                         // in this component
    juce::Point<int> getPoint() const                            { return position; }

    void paint (juce::Graphics&) override;

private:
    void repaintLines();

    juce::Point<int> position;
};
