#pragma once

// An account's user, signed in without a question to the service.

#include "data/account/CUserMgr.h"

namespace test {

inline void signIn (const std::string& id = "10001", const juce::String& name = "80010001")
{
    UserInfo user;
    user.name = name;
    user.id = id;
    user.loginType = CUserMgr::accountUser;
    CUserMgr::getInstance()->setCurrentUser (user);
}

}
