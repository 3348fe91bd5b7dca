#pragma once

// What the service knows when it starts for the first time, and what its documents look like ever after.

#include "mdlink/services/Documents.h"

namespace mdlink::services {

json firstUsers ();
json firstData (const std::string& userId, std::int64_t now);

const json& usersPattern ();                        // for `fits`
const json& userPattern ();

}
