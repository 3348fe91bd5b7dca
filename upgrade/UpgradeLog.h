#pragma once

#include <string>

// One line into today's file in "logs" of the program folder. Any thread.
void writeLog (const std::string& text);
