#pragma once

// Windows that nobody asked for wait for their moment, so that none hides another, nor what is being typed. Dropped when their owner
// has gone. Message thread.

#include <chrono>
#include <functional>
#include <memory>

// What the user must know: he is in the program, no question is open, and keys and mouse have rested for five seconds.
void whenUserPauses (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds pause = std::chrono::seconds (5));

// News and offers: nor are the keys in a field, a form or a web page, which may take hours.
void whenUndisturbed (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds pause = std::chrono::seconds (5));
