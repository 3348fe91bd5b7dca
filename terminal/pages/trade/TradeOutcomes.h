#pragma once

// What became of orders, cancels and transfers, also when the user has gone on to another page. It stands in the lower right corner
// of the main window, where it takes no keys; while the terminal is locked it is out of sight. A warning stays until it was read, a
// success until the next one, at most for ten seconds in sight. Message thread.

#include <juce_core/juce_core.h>

void tellOutcome (const juce::String& text, bool warning = false);

// Before the next order or transfer: the agreements that are not signed yet, then what went wrong. False: the user goes back to the form.
bool readWhatIsOpen (bool awaitsOrder);

void showOutcomes();                                            // or hides them: the lock has come or gone
void keepOutcomesFor (const juce::String& account, bool isHidden = false);      // it has signed in; none: they wait for the last one
void forgetOutcomes();
