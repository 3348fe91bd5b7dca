/*
 * Logs out at the broker, saves the current user, logs an account user out at the service, and
 * only then asks the application to quit.
 */
#include "data/session/QuitApplication.h"

#include "data/account/CHttpInterface.h"
#include "data/account/CUserMgr.h"
#include "data/trade/CTradeData.h"

void quitApplication (bool clearAutoLogin)
{
    if (auto* trade = CTradeData::getInstance())
        trade->logout ({});
    auto* users = CUserMgr::getInstance();
    if (auto* user = users->getCurrentUser())
    {
        // Set before saveCurrentUser, so that the saved record carries it.
        if (clearAutoLogin)
            user->auto_login = false;
        users->saveCurrentUser();
        if (users->isAccountUser() && ! user->loginReply.empty())
            CHttpInterface().logout (*user);            // nobody waits for the answer
    }
    if (auto* application = juce::JUCEApplicationBase::getInstance())
        application->systemRequestedQuit();
}
