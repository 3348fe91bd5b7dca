#pragma once

// What a key makes of the text in a search box. The boxes take their keys from the whole window, so they edit by
// themselves: the framework's editor accepts characters only while it has the focus.

#include <optional>

#include <juce_gui_basics/juce_gui_basics.h>

struct TypedText
{
    juce::String text;
    int caret = 0;
};

juce::juce_wchar typedCharacter (const juce::KeyPress&);                                    // 0: the key types nothing
std::optional<TypedText> textAfterKey (const juce::TextEditor&, const juce::KeyPress&);     // none: the key edits nothing
bool belongsToEditor (const juce::KeyPress&);                                               // selects, is a command, or moves
