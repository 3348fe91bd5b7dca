#pragma once

// One user, as the program knows him: signed in now, or remembered on this computer.

#include <string>

#include <juce_core/juce_core.h>

struct UserInfo
{
    juce::String name;                  // broker account or phone number; empty for a visitor
    std::string password;               // in memory only
    std::string id, token, s_token;     // the service's; s_token renews the token
    int loginType = 0;                  // 1 account, 3 visitor
    int level = 1;                      // 1 visitor, 2 account

    juce::String phone;
    std::string nickname, avatar;
    std::string login_time, last_exit_time;
    bool firstLogin = false;            // never seen on this computer before
    juce::String appsso;                // the service's single sign-on object, as JSON
    std::string loginReply;             // the whole answer of the account service; empty after a broker's sign-in
    bool compatZxg = false;

    juce::String wx_unionid;
    std::string wx_avatar, wx_nickname, wx_sex, wx_address;
    bool is_wx_friend = false;
    std::string code;                   // text message code of a sign-in

    std::string message_service;
    int unreadMessages = 0, unreadNotices = 0;
    bool hasUnread = false;

    bool remember_psw = false, auto_login = false;

    void setUnreadCounts (int notices, int messages);
    void stampExitTime();
};
