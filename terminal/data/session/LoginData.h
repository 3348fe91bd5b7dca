#pragma once

// Signs a user in, over the broker or the account service, or as a visitor, and tells its one listener how it ended. Nobody
// is signed in before everything has been accepted; an answer for an owner that has gone signs nobody in. Message thread.

#include <functional>
#include <memory>
#include <string>

#include <juce_events/juce_events.h>

#include "data/account/CHttpInterface.h"
#include "data/account/UserInfo.h"

class LoginData final : private CHttpInterface::Listener, private juce::Timer
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void resetInput() {}
        virtual void loginFinished (bool ok, const std::string& message) = 0;       // message: for the user, empty on success
        virtual void marketConnectionChanged (bool connected) { (void) connected; }
    };

    LoginData();
    ~LoginData() override;

    void setListener (Listener* newListener)            { listener = newListener; }

    void startVisitorLogin();
    void loginTradeAccount (const UserInfo*, bool notifyListener);      // name and password at the broker, then the service
    void login (int kind, const UserInfo&);             // at the account service, by one of the kinds of AccountRequest
    void refreshToken (std::function<void()> done = {});    // of the user who is signed in; done: he has a new one

    // The listener hears also when the broker ends the session of the user who is signed in. For one LoginData of the program.
    void followSession();

    void setLongestWait (int milliseconds)              { longestWait = milliseconds; }     // for the services

    UserInfo* getPendingUser()                          { return &pending; }
    void setPendingUser (const UserInfo& user)          { pending = user; }

    // The answer of the service after the broker's. False: refused, with its own words in `message`.
    static bool parseCreditLogin (const std::string& reply, UserInfo&, juce::String& message);

private:
    void onReply (int kind, bool ok, const std::string& text) override;
    void timerCallback() override;
    void makeClient();

    void creditLogin();
    void creditRefused (const std::string& message);
    void becomeVisitor();
    void connectMarketData();
    void leaveBroker();
    void finish (bool ok, const std::string& message);

    UserInfo pending;
    Listener* listener = nullptr;
    std::unique_ptr<CHttpInterface> client;
    int longestWait = 20000;
    int unreadableReplies = 0;
    int attempt = 0;                                    // a newer one makes the answers of the older ones worthless
    bool tellsListener = true;                          // of the broker's road
    bool brokerOpen = false;                            // the broker has accepted, the service has not answered yet
    int sessionEnd = -1;                                // what hears of it
    std::shared_ptr<void> alive = std::make_shared<int>();

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (LoginData)
};

std::shared_ptr<LoginData> makeLoginData();
