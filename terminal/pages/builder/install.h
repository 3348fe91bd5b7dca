#pragma once

// What the strategy builder adds to the program. main.cpp calls it before the first window.

void installStrategyBuilder();
