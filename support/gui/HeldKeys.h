#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// Before a dialog opens that takes the keys: notes, and tells, who has them or was about to get them back.
juce::Component* lendKeys();

// After a dialog has gone: as soon as the desktop gives the keys back to that component's window. When it does so at once, the
// framework misses it, and nothing in the window would get a key; or it gives them to whoever had them before the last one. The
// latest call holds. Message thread.
void returnKeys (juce::Component* owner);
void moveKeysTo (juce::Component&);                             // now, whoever would get them back

bool hasProgramKeys();                                          // one of its windows; false: another program, or nobody

// Notes from now on, to the framework's end, who has the keys in each window, and keeps the framework from taking them back. Once.
void watchOwners();
juce::Component* lastOwner (const juce::Component& window);     // also while another window has them; none: nobody has had them there
void giveKeysTo (juce::Component& window);                      // to the front; whoever had them there last gets them
void raiseWithDialogs (juce::Component& window);                // the same, but a dialog that had them last keeps them

}
