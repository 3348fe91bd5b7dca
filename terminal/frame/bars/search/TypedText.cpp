/*
 * Works out the text and caret that a key would produce, without changing the editor.
 * belongsToEditor is asked first, since textAfterKey does not look at modifiers itself.
 */
#include "frame/bars/search/TypedText.h"

using juce::KeyPress;

juce::juce_wchar typedCharacter (const KeyPress& key)
{
    // Space (32), control characters and delete (127) do not count as typed, so a space leaves the
    // text as it is.
    if (const auto character = key.getTextCharacter(); character > 32 && character != 127)
        return character;

    const auto code = key.getKeyCode();

    if (code > 32 && code < 127)
        return juce::juce_wchar (code);

    if (code >= KeyPress::numberPad0 && code <= KeyPress::numberPad9)
        return juce::juce_wchar ('0' + code - KeyPress::numberPad0);

    return 0;
}

bool belongsToEditor (const KeyPress& key)
{
    const auto modifiers = key.getModifiers();
    // Shift+A types a letter and stays with the box; Shift+Home types nothing and so goes to the
    // editor, which extends the selection.
    return (modifiers.isShiftDown() && typedCharacter (key) == 0) || modifiers.isCtrlDown() || modifiers.isAltDown()
        || key.isKeyCode (KeyPress::leftKey) || key.isKeyCode (KeyPress::rightKey);
}

std::optional<TypedText> textAfterKey (const juce::TextEditor& editor, const KeyPress& key)
{
    const auto text = editor.getText();
    auto range = editor.getHighlightedRegion();
    const auto caret = editor.getCaretPosition();
    const bool backspace = key.isKeyCode (KeyPress::backspaceKey), remove = key.isKeyCode (KeyPress::deleteKey);

    if (backspace || remove)
    {
        if (text.isEmpty())
            return {};

        // Backspace with the caret at 3 removes range 2 to 3. At 0 the range is empty: the text
        // stays, but the key still counts as an edit.
        if (range.isEmpty())
            range = backspace ? juce::Range<int> (juce::jmax (0, caret - 1), caret) : juce::Range<int> (caret, caret + 1);

        return TypedText { text.replaceSection (range.getStart(), range.getLength(), {}), range.getStart() };
    }

    const auto character = typedCharacter (key);

    if (character == 0)
        return {};

    // Typing x into "ab" with the caret at 1 gives "axb" and caret 2; with both letters selected
    // it gives "x" and caret 1.
    if (range.isEmpty())
        range = { caret, caret };

    return TypedText { text.replaceSection (range.getStart(), range.getLength(), juce::String::charToString (character)),
                       range.getStart() + 1 };
}
