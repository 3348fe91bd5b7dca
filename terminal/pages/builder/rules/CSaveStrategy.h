#pragma once

// Asks for the name that a strategy is to be saved under. The content of a dialog; message thread.

#include <functional>

#include "widgets/buttons/CHvButton.h"

class CSaveStrategy final : public juce::Component
{
public:
    CSaveStrategy();

    std::function<void (const juce::String& name)> onNameConfirmed;         // before the dialog closes

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void confirm();

    juce::Label nameLabel, hintLabel;
    juce::TextEditor nameEditor;
    CHvButton okButton { juce::String (L"确定") }, cancelButton { juce::String (L"取消") };
};

// Letters of Chinese and English, digits and "_", at most 20. A text that is pasted is judged by its first one; whoever saves the
// strategy looks at the name again.
struct CSaveStrategyInputFilter final : juce::TextEditor::InputFilter
{
    juce::String filterNewText (juce::TextEditor&, const juce::String& input) override;
};

void showSaveStrategyDialog (std::function<void (const juce::String& name)> confirmed);
