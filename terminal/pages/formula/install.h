#pragma once

// What the formula editor and manager add to the program. main.cpp calls it before the first window.

void installFormulaPages();
