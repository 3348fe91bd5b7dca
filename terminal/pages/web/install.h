#pragma once

// What web pages add to the program. main.cpp calls it before the first window.

void installWebPages();
