#pragma once

// What drawing on charts adds to the program. main.cpp calls it before the first window.

void installDrawing();
