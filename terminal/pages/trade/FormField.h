#pragma once

// What the forms of the trading terminal have in common. Message thread.

#include "frame/TypedForm.h"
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
