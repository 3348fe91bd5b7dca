#pragma once

// What back-tests add to the program. main.cpp calls it before the first window.

void installBacktests();
