#pragma once

// An account as text, to be kept between runs.

#include <optional>
#include <string>

#include "mdlink/broker/Account.h"

namespace mdlink::services::broker {

std::string writeAccount (const Account&);
std::optional<Account> readAccount (const std::string& json);       // none: damaged

}
