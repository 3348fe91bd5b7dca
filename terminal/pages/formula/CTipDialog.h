#pragma once

// Results and short questions of the formula windows: an icon with a headline, a line below, one or two buttons.
// Message thread.

#include "pages/formula/CFormulaDrawButton.h"

class CTipDialog final : public juce::Component
{
public:
    enum Kind { success, failure, question };

    CTipDialog (int kind, const juce::String& headline, const juce::String& detail, bool highlight = false,
                const juce::String& highlighted = {}, const juce::String& tail = {});

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    const int kind;
    const juce::Image icon;
    const juce::String headline, detail, highlighted, tail;
    CFormulaDrawButton yes, no { L"否", CFormulaDrawButton::otherButton };
};

// Waits; 1 for "确 定" or "是", -1 for "否", 0 when it was closed.
int showTipDialog (const juce::String& title, int kind, const juce::String& headline, const juce::String& detail,
                   bool highlight = false, const juce::String& highlighted = {}, const juce::String& tail = {});
