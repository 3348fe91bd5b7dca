#pragma once

// "名称修改": another name for a trade. Message thread.

#include <functional>

#include "widgets/buttons/CHvButton.h"

// Only Chinese characters, ASCII letters and digits; the apostrophe too, which input methods put in while they compose.
class CRenameStrategyInputFilter final : public juce::TextEditor::InputFilter
{
public:
    juce::String filterNewText (juce::TextEditor&, const juce::String&) override;      // all of it, or nothing
};

class CRenameStrategy final : public juce::Component
{
public:
    explicit CRenameStrategy (const juce::String& currentName);

    std::function<void (const juce::String&)> onRenamed;

    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    void confirm();
    void showError (const wchar_t*);            // none: hides it

    juce::Label currentCaption, newCaption, currentLabel, errorLabel;
    juce::TextEditor nameEditor;
    CHvButton okButton { L"确定" }, cancelButton { L"取消" };
};

// Waits for the answer; the callback gets the new name while the dialog is still open.
void openRenameDialog (const juce::String& currentName, std::function<void (const juce::String&)>);
