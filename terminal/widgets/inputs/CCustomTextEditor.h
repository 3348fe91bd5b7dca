#pragma once

// The text field of most dialogs: a menu without undo and redo. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class CCustomTextEditor : public juce::TextEditor
{
public:
    CCustomTextEditor() = default;

    void setPopupMenuShown (bool should)                        { setPopupMenuEnabled (should); }
    void addPopupMenuItems (juce::PopupMenu&, const juce::MouseEvent*) override;

private:
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CCustomTextEditor)
};

// Offers every key to its owner before the field acts on it: for lists of candidates below the field.
class CSearchEditor : public CCustomTextEditor
{
public:
    struct CListener
    {
        virtual ~CListener() = default;
        virtual void searchFocusLost() {}
        virtual bool searchKeyPressed (const juce::KeyPress&)   { return false; }       // whether it was used
    };

    void setListener (CListener* newListener)                   { listener = newListener; }

    bool keyPressed (const juce::KeyPress&) override;
    void focusLost (FocusChangeType) override;

private:
    CListener* listener = nullptr;
};
