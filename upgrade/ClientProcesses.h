#pragma once

// The client's processes: waited for, ended, started again. All of them lie in the program folder. Blocks its thread.

#include "UpgradeParams.h"

bool waitForClients (const UpgradeParams&);                 // false: some still run after 15 seconds
bool killClients (const UpgradeParams&);                    // those that do not end by themselves
bool isClientRunning (const UpgradeParams&);              // the program that the user sees, not its helpers
bool openClient (const UpgradeParams&);
