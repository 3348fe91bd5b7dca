#include "frame/bars/search/MyEditor.h"

#include "frame/TypedForm.h"
#include "frame/bars/search/TypedText.h"
#include "widgets/looks/CLookAndFeelMgr.h"

using juce::KeyPress;

MyEditor* sharedSearchBox = nullptr;

MyEditor::MyEditor (bool keep) : keepFocus (keep)
{
    icon.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (icon);
    addListener (this);
    setPopupMenuEnabled (false);
    setWantsKeyboardFocus (true);
    setSize (200, 200);
    lookAndFeelChanged();
}

MyEditor::~MyEditor()
{
    removeListener (this);

    if (sharedSearchBox == this)
        sharedSearchBox = nullptr;
}

void MyEditor::lookAndFeelChanged()
{
    juce::TextEditor::lookAndFeelChanged();
    static const char* const files[] = { "keyspirit_search.png", "keyspirit_search_white.png", "search.png" };
    const juce::File folder (CLookAndFeelMgr::getInstance()->getCurrentImageFolder());
    icon.setImage (juce::ImageCache::getFromFile (folder.getChildFile (files[juce::jlimit (0, 2, iconKind)])));
}

void MyEditor::mouseUp (const juce::MouseEvent& event)
{
    juce::TextEditor::mouseUp (event);

    if (! isEmpty())
        return;

    if (popup != nullptr)
        popup->setVisible (true);

    if (listener != nullptr)
        listener->emptyBoxClicked();
}

bool MyEditor::keyPressed (const KeyPress& key)
{
    if (this == sharedSearchBox && typeIntoForm (key))          // the keys rest here, or come back here, though the terminal has locked
        return true;

    if (belongsToEditor (key))
        return juce::TextEditor::keyPressed (key);

    if (key.getKeyCode() < 1)
        return false;

    if (grabFocusOnKey && isShowing())
        grabKeyboardFocus();

    auto text = getText();
    const auto typed = textAfterKey (*this, key);

    if (typed)
    {
        text = typed->text;
        // Without the framework's notice: it comes late, when the box may be empty again or the user on another row.
        setText (text, false);
        setCaretPosition (typed->caret);
    }
    else if (key.isKeyCode (KeyPress::returnKey) || key.isKeyCode (KeyPress::escapeKey))
        clear();

    // A chosen page may close this box with its window.
    juce::Component::SafePointer<MyEditor> self (this);
    const bool used = listener != nullptr && listener->keyTyped (key, text);

    if (self != nullptr)
        placeFocus();

    // What it has typed goes no further: the window around it would bring the key here again.
    return used || typed.has_value();
}

// The button that closes a dialog looks at the keys itself: Escape is meant for the popup.
bool MyEditor::keyStateChanged (bool isDown)
{
    return (popup != nullptr && popup->isVisible()) || juce::TextEditor::keyStateChanged (isDown);
}

// An empty box gives the keys back to the page.
void MyEditor::placeFocus()
{
    auto* parent = getParentComponent();
    auto* grandparent = parent != nullptr ? parent->getParentComponent() : nullptr;

    if (isEmpty() && ! keepFocus && popup != nullptr && ! popup->isShowing() && grandparent != nullptr && grandparent->isShowing())
        grandparent->grabKeyboardFocus();
    else if (isShowing())
        grabKeyboardFocus();
}

void MyEditor::focusGained (FocusChangeType cause)
{
    focused = true;

    if (opensOnFocus && popup != nullptr && ! isEmpty())
        popup->setVisible (true);

    juce::TextEditor::focusGained (cause);
}

void MyEditor::focusLost (FocusChangeType cause)
{
    focused = false;

    if (popup != nullptr && ! popup->getScreenBounds().contains (juce::Desktop::getMousePosition()))
    {
        if (clearOnFocusLoss)
            clear();

        popup->setVisible (false);
    }

    repaint();
    juce::TextEditor::focusLost (cause);
}

// Pasted text, and what an input method writes.
void MyEditor::textEditorTextChanged (juce::TextEditor&)
{
    const auto text = getText().removeCharacters ("'");

    if (focused && text.isNotEmpty() && listener != nullptr)
    {
        const auto last = text.getLastCharacter();
        listener->keyTyped (KeyPress (int (last), {}, last), text);
    }
}

void MyEditor::resized()
{
    auto area = getLocalBounds();

    if (iconOnRight)
    {
        const auto margin = iconKind == 1 ? 7 : 6;
        area = area.withLeft (area.getWidth() - margin - 15).withRight (getWidth() - margin).reduced (0, iconKind == 1 ? 6 : 3);
    }
    else
    {
        area = area.withLeft (7).withRight (15).reduced (0, 3);
        setIndents (37, topIndent);
    }

    icon.setBounds (area);
    juce::TextEditor::resized();
}
