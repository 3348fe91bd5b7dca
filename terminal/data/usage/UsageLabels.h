#pragma once

// The service's number for each page and list that it counts.

#include <string>

// "00000" where it knows none.
std::string usageCodeOf (const std::string& label);
