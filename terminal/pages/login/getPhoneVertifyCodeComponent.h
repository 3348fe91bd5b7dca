#pragma once

// Four digits shown as a picture and typed again beside it, so that no script signs in without a person. Message thread.

#include "widgets/inputs/MarkedField.h"

class getPhoneVertifyCodeComponent : public juce::Component,
                                     private juce::TextEditor::Listener
{
public:
    getPhoneVertifyCodeComponent();

    void generateCode (int digits);
    const juce::String& getCode() const     { return code; }
    bool isMatching() const                 { return code.isNotEmpty() && input.getText() == code; }
    void focusInput()                       { input.grabKeyboardFocus(); }

    void mouseDown (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void textEditorReturnKeyPressed (juce::TextEditor&) override;
    juce::Image renderCodeImage() const;

    MarkedField input;
    juce::ImageComponent picture;
    juce::String code;
};
