#pragma once

// A text that is edited in its place. Who has looked at another program goes on there: the framework would end it, and take the keys back
// from that program for the dialog around it. Message thread.

#include "sys/gui/HeldKeys.h"

struct EditedLabel : juce::Label
{
    void textEditorFocusLost (juce::TextEditor& editor) override    { if (sys::gui::hasProgramKeys()) Label::textEditorFocusLost (editor); }
};
