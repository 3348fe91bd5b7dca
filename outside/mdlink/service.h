#pragma once

// Short names for the arguments of the service calls.

#include <functional>
#include <string>

#include "mdlink/types.h"

namespace mdlink {
using In    = const std::string&;
using Reply = ServiceCallback;                // (answer, second text: always empty, status)
using Event = std::function<void (const std::string& text)>;
}
