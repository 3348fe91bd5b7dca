#pragma once

// Usage events on their way to a counting service. Nothing is sent anywhere until a receiver is set. Message thread.

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace sys::analytics {

using Properties = std::vector<std::pair<std::string, std::variant<std::string, std::int64_t>>>;   // order kept
using Sink = std::function<void (const std::string& event, const Properties&)>;

void setUp (Sink);
void track (const std::string& event, const Properties& = {});
void identify (const std::string& deviceId);        // anonymous id
void signUp (const std::string& userId);            // "$SignUp"; the id becomes the login id

}
