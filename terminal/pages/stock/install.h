#pragma once

// What the page of one stock adds to the program. main.cpp calls it before the first window.

void installStockPage();
