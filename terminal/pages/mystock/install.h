#pragma once

// What the pages of the user's own stocks add to the program. main.cpp calls it before the first window.

void installMyStocks();
