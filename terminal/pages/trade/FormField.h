#pragma once

// A field that Return leads on from, as Tab does. The framework tells of Return only later, when the user may have gone on to the
// next field or the button. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

struct FormField : juce::TextEditor
{
    std::function<void()> onEntered;

    bool keyPressed (const juce::KeyPress& key) override
    {
        if (key != juce::KeyPress::returnKey) return juce::TextEditor::keyPressed (key);
        onEntered();
        return true;
    }
};
