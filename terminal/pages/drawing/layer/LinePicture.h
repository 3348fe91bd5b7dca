#pragma once

// What was painted of the lines that rest, for as long as they do. Most of a chart has no lines: only the pixels that have
// one are kept in mind and shown again.

#include <functional>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class LinePicture
{
public:
    void clear()                                                { state = changed; }
    void paint (juce::Graphics&, juce::Rectangle<int> bounds, const std::function<void (juce::Graphics&)>& paintLines);

private:
    void make (juce::Rectangle<int> bounds, const std::function<void (juce::Graphics&)>& paintLines);

    struct Run { int x, y, length; };                           // pixels side by side

    enum { changed, paintedOnce, kept } state = changed;        // what changes with every frame is not worth keeping
    juce::Image picture;
    std::vector<Run> runs;
};
