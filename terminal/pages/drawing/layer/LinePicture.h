#pragma once

// What was painted of the lines that rest, for as long as they do. Only the parts with something in them are kept in mind
// and drawn again: most of a chart has no lines.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

class LinePicture
{
public:
    void clear()                                                { isReady = false; }
    void paint (juce::Graphics&, juce::Rectangle<int> bounds, const std::function<void (juce::Graphics&)>& paintLines);

private:
    void findUsed();

    juce::Image picture;
    std::vector<juce::Rectangle<int>> used;
    bool isReady = false;
};
