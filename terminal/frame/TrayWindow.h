#pragma once

// The tray's side of an icon, as the X server knows it.

bool isInTray (unsigned long window);                   // a tray has taken the window in and shows it
