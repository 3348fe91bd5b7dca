#include "data/account/UserInfo.h"

#include "sys/Clock.h"

void UserInfo::setUnreadCounts (int notices, int messages)
{
    unreadNotices = notices;
    unreadMessages = messages;
    hasUnread = notices > 0 || messages > 0;
}

void UserInfo::stampExitTime()
{
    last_exit_time = juce::Time (sys::now() * 1000).formatted ("%Y-%m-%d %H:%M:%S").toStdString();
}
