#pragma once

// What the trading pages add to the program. main.cpp calls it before the first window.

void installTradePages();
