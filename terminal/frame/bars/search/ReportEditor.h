#pragma once

// A search field with a button: Return or a click on it asks the listener to search. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class ReportEditor : public juce::TextEditor, private juce::TextEditor::Listener, private juce::Button::Listener
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual bool searchRequested (const juce::String& text) = 0;
        virtual void textEdited() {}
    };

    explicit ReportEditor (bool inMessageCenter = false);
    ~ReportEditor() override;

    void setListener (ReportEditor::Listener* owner)    { listener = owner; }
    bool grabFocusOnKey = true;

    bool keyPressed (const juce::KeyPress&) override;
    void focusGained (FocusChangeType) override;
    void focusLost (FocusChangeType) override;
    void resized() override;

private:
    void textEditorTextChanged (juce::TextEditor&) override;
    void buttonClicked (juce::Button*) override;

    ReportEditor::Listener* listener = nullptr;
    juce::ImageButton searchButton;
    bool focused = false;
};
