/*
 * Splits incoming keys between the framework's editor and this field's own editing. Keys that
 * belongsToEditor claims go to the base class, Return goes to the listener, and the rest are
 * applied through textAfterKey. That text is set without a notice, so keyPressed calls
 * textEditorTextChanged itself, which reports only while the field has the focus.
 */
#include "frame/bars/search/ReportEditor.h"

#include "frame/bars/search/TypedText.h"
#include "widgets/looks/CImageMgr.h"

static constexpr int longestText = 99;

ReportEditor::ReportEditor (bool)
{
    ImageSetMgr::setButtonImages (&searchButton, pictures::searchButton);
    searchButton.addListener (this);
    searchButton.setWantsKeyboardFocus (false);  // Return in the field does the same
    addAndMakeVisible (searchButton);
    addListener (this);
    setPopupMenuEnabled (false);
    setWantsKeyboardFocus (true);
    setSize (200, 200);
}

ReportEditor::~ReportEditor()
{
    removeListener (this);
}

bool ReportEditor::keyPressed (const juce::KeyPress& key)
{
    if (belongsToEditor (key))
        return juce::TextEditor::keyPressed (key);

    // A key without a code is swallowed here: it neither edits nor moves on to the parent.
    if (key.getKeyCode() < 1)
        return true;

    if (grabFocusOnKey && isShowing())
        grabKeyboardFocus();

    if (key.isKeyCode (juce::KeyPress::returnKey))
        return listener != nullptr && listener->searchRequested (getText());

    const auto typed = textAfterKey (*this, key);

    // With the caret at 99 another character would put it at 100 and is dropped, yet the key still
    // counts as used.
    if (typed && typed->caret <= longestText)
    {
        setText (typed->text, false);            // the framework's notice could bring back an older text
        setCaretPosition (typed->caret);
        textEditorTextChanged (*this);
    }

    return typed.has_value();                    // Tab leads on
}

void ReportEditor::focusGained (FocusChangeType cause)
{
    focused = true;
    juce::TextEditor::focusGained (cause);
}

void ReportEditor::focusLost (FocusChangeType cause)
{
    focused = false;
    repaint();
    juce::TextEditor::focusLost (cause);
}

void ReportEditor::textEditorTextChanged (juce::TextEditor&)
{
    // Text that is empty or holds nothing but apostrophes is not reported.
    if (focused && listener != nullptr && getText().removeCharacters ("'").isNotEmpty())
        listener->textEdited();
}

void ReportEditor::buttonClicked (juce::Button*)
{
    if (listener != nullptr)
        listener->searchRequested (getText());
}

void ReportEditor::resized()
{
    searchButton.setBounds (getWidth() - 22, 3, 12, juce::jmax (0, getHeight() - 6));
    juce::TextEditor::resized();
}
