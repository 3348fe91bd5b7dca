#pragma once

// What the K-line chart adds to the program. main.cpp calls it before the first window.

void installKChart();
