#pragma once

// Asks for the name of a combination, which has no punctuation and at most nine characters. The dialog around it stays open
// until its owner ends it. Message thread.

#include <functional>

#include "widgets/buttons/CHvButton.h"

class CNewKFormulaSave : public juce::Component
{
public:
    CNewKFormulaSave (const juce::String& prompt, const juce::String& text);

    std::function<void (const juce::String& text)> onSave;
    void showError (const juce::String&);

    struct CInputFilter : juce::TextEditor::InputFilter
    {
        juce::String filterNewText (juce::TextEditor&, const juce::String& newInput) override;
    };

    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    juce::Label prompt, error;
    juce::TextEditor editor;
    CHvButton saveButton { juce::String (L"保存") }, cancelButton { juce::String (L"取消") };
};
