#pragma once

// What the message pages add to the program. main.cpp calls it before the first window.

void installMessagePages();
