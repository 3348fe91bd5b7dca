#pragma once

// A window that can open without taking the keys from the one in use. Message thread.

#include "sys/gui/WindowOrder.h"

class QuietWindow : public juce::DocumentWindow
{
public:
    using juce::DocumentWindow::DocumentWindow;

    void open (bool takesKeys)
    {
        const juce::ScopedValueSetter<bool> opening (isQuiet, ! takesKeys);
        if (isQuiet)
            sys::gui::leaveKeysAlone (*this);
        setVisible (true);
    }

    void visibilityChanged() override
    {
        if (! isQuiet)
            juce::DocumentWindow::visibilityChanged();          // comes to the front, with the keys
    }

private:
    bool isQuiet = false;
};
