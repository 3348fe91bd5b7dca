#pragma once

// Windows that nobody asked for: they wait until no question is open, nobody stands in a field, and no key has come for five seconds.
// So none hides another, nor what is being typed. Dropped when its owner has gone. Message thread.

#include <chrono>
#include <functional>
#include <memory>

void whenUndisturbed (std::weak_ptr<void> owner, std::function<void()> show, std::chrono::seconds withoutKeys = std::chrono::seconds (5));
