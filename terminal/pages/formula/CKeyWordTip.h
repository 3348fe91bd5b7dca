#pragma once

// What a keyword under the mouse means: its name, caption and usage. A child of the editor's window; owned by the code
// editor. Message thread.

#include "pages/formula/FormulaKeywords.h"

#include <juce_gui_basics/juce_gui_basics.h>

class CKeyWordTip final : public juce::Component
{
public:
    explicit CKeyWordTip (const KeywordInfo&);

    // Below the line of code, or above it where the line lies in the lower half of the editor.
    void layoutAt (int x, juce::Rectangle<int> line, int parentWidth, int middleY);
    void paint (juce::Graphics&) override;

private:
    const juce::String title;
    juce::AttributedString help;
    juce::TextLayout body;
};
