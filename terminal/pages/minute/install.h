#pragma once

// What the minute chart adds to the program. main.cpp calls it before the first window.

void installMinuteChart();
