#pragma once

// The small label that rides on an axis and says what is under the mouse. Owned by its axis; message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/looks/Fonts.h"

class CVernier : public juce::Component
{
public:
    explicit CVernier (bool vertical);                          // rides along a value axis

    void setText (const juce::String&);
    const juce::String& getText() const                         { return text; }
    int textWidth() const                                       { return ::textWidth (font, text) + 2; }
    int textHeight() const                                      { return int (font.getHeight()) + 4; }
    void moveTo (juce::Point<int>);                             // in the axis

    void paint (juce::Graphics&) override;

private:
    juce::String text { "---" };
    const juce::Font font { makeYaHeiFont (14.0f) };
    const bool vertical;
};
