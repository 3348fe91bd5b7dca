#pragma once

// "system/mdlink.ini": addresses of the service, and what a test asks of a program that it starts.

#include <string>

#include "mdlink/market/Deliveries.h"

namespace mdlink::market {

std::string configured (const std::string& section, const std::string& key);      // "" = not there
void setConfiguredFaults (Deliveries&);

}
