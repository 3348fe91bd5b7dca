#pragma once

// Who gets the text that no field takes: the form that was typed in last, in whatever window it stands, until the user turns to the
// page; then the search. Nobody should read a password or an amount there. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

struct TypedForm : juce::Component
{
    TypedForm();

    virtual bool awaitsText() const                             { return true; }    // also while the keys are elsewhere
    virtual juce::Component* fieldAfter (juce::Component& list) { return juce::KeyboardFocusTraverser().getNextComponent (&list); }
};

bool isFormAwaited();
bool typeIntoForm (const juce::KeyPress&);                      // false: it is for the search
void awaitText (juce::Component& field);                        // of a form that came by itself: the keys stay where they are
void leaveForms();                                              // the user has turned to another page, or closed the form
