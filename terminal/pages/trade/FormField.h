#pragma once

// What the forms of the trading terminal have in common. Message thread.

#include "frame/TypedForm.h"
#include "sys/gui/HeldKeys.h"
#include "widgets/inputs/MarkedField.h"

// A field that Return leads on from, as Tab does. The framework tells of Return only later, when the user may have gone on to the
// next field or the button.
struct FormField : MarkedField
{
    std::function<void()> onEntered;

    bool keyPressed (const juce::KeyPress& key) override
    {
        const bool isReturn = key == juce::KeyPress::returnKey;
        if (! isReturn && key != juce::KeyPress::escapeKey) return MarkedField::keyPressed (key);
        selectAll();                                            // Escape, pressed once more than a dialog needed: the page stays
        if (isReturn) onEntered();
        return true;
    }
};

// What is typed now takes the place of what stands there. A dialog that has just gone would give the keys to whoever had them.
inline void mend (juce::TextEditor& field)
{
    if (! field.isShowing()) return;
    sys::gui::moveKeysTo (field);
    field.selectAll();
}
