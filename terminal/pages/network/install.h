#pragma once

// What network diagnosis and updates add to the program. main.cpp calls it before the first window.

void installNetworkPages();
