#pragma once

// Texts of one font, for the thousands of cells of a table: the framework paints each letter once, from then on it is copied.
// Message thread.

#include <unordered_map>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class KeptLetters
{
public:
    // Kept for good, these hold no font: the framework takes its own back at the end.
    explicit KeptLetters (juce::Font (*maker)()) : makeFont (maker) {}

    void draw (juce::Graphics&, const juce::String& text, juce::Rectangle<int> area, int justification);

private:
    static constexpr int steps = 8;                             // places of a letter within a pixel

    struct Letter
    {
        juce::Rectangle<int> ink;                               // seen from where it stands
        std::vector<juce::uint8> added, covered;                // to each colour of each pixel, and how much of it
    };

    const Letter& find (const juce::PositionedGlyph&, int step, juce::Colour);

    juce::Font (*const makeFont)();
    juce::GlyphArrangement line;                                // a new one takes 8 KB
    std::unordered_map<juce::uint64, Letter> letters;
};
