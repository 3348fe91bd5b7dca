#pragma once

// What pages put on the desktop's clipboards. Only while they have the keys: the engine hands over each selection, also one that a
// script makes, and would replace what the user has marked elsewhere.

#include <functional>
#include <string>

bool hasKeys();                                                 // one of this program's windows, or it gets them in a moment
void expectKeys (bool);                                         // after a click, until they come: the terminal gives them when it has time

// Hands over what a page has copied, if anything: it would go with this program.
void takeCopiedText (std::function<void (const std::string&)>);
