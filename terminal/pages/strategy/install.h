#pragma once

// What the strategy pages add to the program. main.cpp calls it before the first window.

void installStrategyPages();
