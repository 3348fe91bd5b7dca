#pragma once

// Tests of what lives on the message thread: the test itself is that thread.

#include <functional>

namespace test {

bool waitFor (const std::function<bool()>& condition, int limit = 5000);   // runs the message loop; false: it never came true
void runLoop (int milliseconds);

}
