#pragma once

// The search popup of the trade input and that of the stock picker.

#include "frame/bars/search/keyboardspirit.h"

class HistoryKeyboardspirit final : public keyboardspirit
{
public:
    HistoryKeyboardspirit (int kind, bool categoryColumn, int searchMask, juce::Colour, juce::Colour,
                           bool clickableHistory, int maxRows);

    bool handleEditorKey (const juce::KeyPress&, juce::String textOfTheBox) override;
    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseUp (const juce::MouseEvent&) override;            // one click takes a row
};

class multistockkeyboardspirit final : public keyboardspirit
{
public:
    multistockkeyboardspirit (int kind, bool categoryColumn, int searchMask, juce::Colour, juce::Colour,
                              bool clickableHistory);

private:
    bool selectsFirstRow() const override        { return ! historyLabel.isVisible(); }
};
