#pragma once

// The client's processes: waited for, ended, started again. All of them lie in the program folder. Blocks its thread.

#include <map>

#include "UpgradeParams.h"
#include "sys/Processes.h"

using Clients = std::map<std::string, std::vector<sys::Process>>;       // by name

Clients findClients (const UpgradeParams&);                 // those that run now
bool waitForClients (const Clients&);                       // false: some still run after 15 seconds
bool killClients (const Clients&);                          // those that do not end by themselves
bool openClient (const UpgradeParams&);
