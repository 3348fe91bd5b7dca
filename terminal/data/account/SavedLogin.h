#pragma once

// The last answers of the account service, for each user: "UserCustom/login.data", readable by this user's program only.

#include <string>

#include "data/account/UserInfo.h"

std::string savedLoginPath();
bool readLoginData (std::string& json);                 // {name: {"psw", "token_time", "data"}}; false: nothing readable there
void saveLoginData (const UserInfo&, const std::string& reply);     // the password only if the user wants it remembered
