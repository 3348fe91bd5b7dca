#pragma once

// The tray's side of an icon, as the X server knows it.

bool isInTray (unsigned long window);                   // a tray has taken the window in
void askForTraySize (unsigned long window, int size);   // some trays give it a width of one pixel until it says its size
