#pragma once

// An account as two texts, to be kept between runs: as it is today, and its orders and matches of earlier days.

#include <string>

#include "mdlink/broker/Account.h"

namespace mdlink::services::broker {

std::string writeAccount (const Account&);
std::string writePast (const Account&);

// False: damaged, or another account's, and nothing has changed. The past comes second.
bool readAccount (const std::string& json, Account&);
bool readPast (const std::string& json, Account&);

}
