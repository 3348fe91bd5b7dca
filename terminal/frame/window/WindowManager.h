#pragma once

// Our windows as the X server and its window manager know them.

bool isInTray (unsigned long window);                   // a tray has taken the window in and shows it

// The framework only gives a maximised window its size. Without a frame it then passes for a film over the whole screen,
// and the manager puts notices, always-on-top windows and its own bars behind it.
void startMaximised (unsigned long window);              // before it is shown
void tellMaximised (unsigned long window, bool isMaximised);
