#pragma once

// Who is signed in, which users this computer remembers ("set.xml"), and what the services say about the user.
// Message thread.

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include <juce_events/juce_events.h>

#include "data/CallbackList.h"
#include "data/account/UserInfo.h"
#include "mdlink/types.h"
#include "settings/SingleInstance.h"

struct UserTag { int type = 0; std::string value, typeName, valueName; };
struct TradeAccount { std::string account, name, brokerName, token; bool main = false; };

class CUserMgr final : public SingleInstance<CUserMgr>, public juce::MessageListener
{
public:
    enum LoginType { nobody = 0, accountUser = 1, visitor = 3 };
    enum eMonitorEventType { userChanged = 1, stateChanged = 4 };
    using MonitorFunction = std::function<void (const eMonitorEventType&, const juce::String&, const juce::String&)>;

    // Answers of the account services on their way to whoever keeps them.
    struct stCommandMessage : juce::Message
    {
        stCommandMessage (int commandCode, int commandValue, std::string commandText)
            : code (commandCode), value (commandValue), text (std::move (commandText)) {}
        const int code, value;
        const std::string text;
    };

    // The user now
    UserInfo* getCurrentUser();                         // null before the first sign-in
    void setCurrentUser (const UserInfo&);              // signs him in: tells the monitors when user or level changed
    int getLoginType() const                            { return loginType; }
    bool isVisitor() const                              { return loginType == visitor; }
    bool isAccountUser() const                          { return loginType != visitor; }
    int getUserLevel();
    std::string getUserId();
    std::string getToken();
    juce::String getUserName();
    void setToken (const std::string&);                 // an empty one changes nothing

    // This computer
    const std::string& getDeviceId() const              { return deviceId; }
    std::string getMacAddress() const;

    // Remembered users, the last one signed in first
    void addSavedUser (const UserInfo&, bool toFront);
    UserInfo* findSavedUser (const std::string& name);
    UserInfo* getSavedUser (unsigned index);
    UserInfo* getFirstSavedUser()                       { return getSavedUser (0); }
    int savedUserCount() const                          { return int (savedUsers.size()); }
    void removeSavedUser (const juce::String& name);
    std::string getLastExitTime (const std::string& name);
    int getLastLoginType() const                        { return lastLoginType; }     // of the last sign-in that was no visitor's
    void forgetPasswords();                             // the user has gone, or his terminal is locked: nobody else may use them
    CallbackList<> onPasswordsForgotten;

    void setLoginPending (bool pending)                 { loginPending = pending; }   // saving then leaves the exit time alone
    void saveCurrentUser();
    void saveUsers();
    void loadUsers();

    // Notices
    int addMonitor (MonitorFunction function)           { return monitors.add (std::move (function)); }
    void removeMonitor (int id)                         { monitors.remove (id); }
    void notifyMonitors (eMonitorEventType, const juce::String& first, const juce::String& second);

    // What the services say about the user. Every half hour or so some of it is asked anew: `count` is the caller's counter.
    void refreshUserData (int count);
    void requestTagWithUser();
    void requestRefineTag();
    void requestTradeAccount();
    const std::vector<TradeAccount>& getTradeAccounts() const   { return tradeAccounts; }
    const std::vector<UserTag>& getUserTags() const             { return userTags; }
    void setWxPicAddress (const std::string& address)           { wxPicAddress = address; }
    const std::string& getWxPicAddress() const                  { return wxPicAddress; }

    void handleMessage (const juce::Message&) override;

private:
    friend class SingleInstance<CUserMgr>;
    CUserMgr();
    ~CUserMgr() override;

    // For a request about the user who is signed in now; the answer is dropped when it is somebody else's turn by then.
    mdlink::ServiceCallback answerTo (std::function<void (const juce::var&)>);
    bool isServedUser();

    CallbackList<const eMonitorEventType&, const juce::String&, const juce::String&> monitors { 1 };
    std::list<UserInfo> savedUsers;
    bool mayWriteUsers = false;                         // their file could be read
    UserInfo accountRecord, visitorRecord;              // kept apart from the list: a remembered user may be removed
    int loginType = nobody, lastLoginType = nobody;
    bool loginPending = false;
    const std::string deviceId;
    std::string wxPicAddress;

    int userState = 0, refreshJitter = 0;
    int liveState = 0, stockSelectionState = 0;
    std::vector<UserTag> userTags;
    std::vector<TradeAccount> tradeAccounts;

    std::shared_ptr<void> alive = std::make_shared<int>();

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CUserMgr)
};
