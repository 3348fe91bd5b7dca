#pragma once

// Start and end of the layer, its configuration and the market clock of the service.

#include <cstdint>
#include <string>
#include <tuple>

#include "mdlink/types.h"

void mdl_init (const std::string& channelId, const std::string& reserved);  // channel id may be empty; reserved: ""
void mdl_fini ();                                                            // also without mdl_init, also twice
void ClearGrpc ();                                                           // the computer sleeps: drop connections

namespace mdlink {
// {host or address, port, unused text}; a missing entry gives {"", 0, ""}
std::tuple<std::string, int, std::string> readCfg (const std::string& section, const std::string& key);
void QNdata_getTime (const ServiceCallback&);      // answer: seconds since 1970 as decimal text
}
