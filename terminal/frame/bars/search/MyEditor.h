#pragma once

// The box in front of a search popup. Every key comes here, from the box itself or from the window around it, and goes on
// to the listener together with the text. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class MyEditor : public juce::TextEditor, private juce::TextEditor::Listener
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual bool keyTyped (const juce::KeyPress&, const juce::String& text) = 0;
        virtual void emptyBoxClicked() {}
        virtual void popupPlacementNeeded() {}
    };

    explicit MyEditor (bool keepFocus);
    ~MyEditor() override;

    void setPopup (juce::Component* window)             { popup = window; }
    void setListener (MyEditor::Listener* owner)        { listener = owner; }

    bool grabFocusOnKey = true;                         // other boxes give it back to this one when they lose the focus
    bool clearOnFocusLoss = true;
    bool opensOnFocus = true;                           // with a text in it
    int iconKind = 0;                                   // 0 grey, 1 white, 2 large
    bool iconOnRight = true;
    int topIndent = 4;                                  // of the text, with the icon on the left

    void mouseUp (const juce::MouseEvent&) override;
    void lookAndFeelChanged() override;
    bool keyPressed (const juce::KeyPress&) override;
    bool keyStateChanged (bool isDown) override;
    void focusGained (FocusChangeType) override;
    void focusLost (FocusChangeType) override;
    void resized() override;

private:
    void textEditorTextChanged (juce::TextEditor&) override;
    void placeFocus();

    juce::Component::SafePointer<juce::Component> popup;
    MyEditor::Listener* listener = nullptr;
    juce::ImageComponent icon;
    bool focused = false;
    const bool keepFocus;
};

// The status bar's box, while there is one.
extern MyEditor* sharedSearchBox;
