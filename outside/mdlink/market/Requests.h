#pragma once

// How an operation with a text as its answer goes through the queue.

#include <functional>
#include <string>
#include <utility>

#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/types.h"

namespace mdlink::market {

void answerText (const char* operation, const std::string& code, const ServiceCallback&,
                 std::function<std::pair<std::string, getter_indicator>()> make);      // made on the queue's thread

}
