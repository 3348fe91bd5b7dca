#pragma once

// Base of what signs a user in: it owns the sign-in and hears how it ended.

#include <memory>

#include "data/session/LoginData.h"

class BaseToLogin : public LoginData::Listener
{
public:
    BaseToLogin() : loginData (makeLoginData())     { loginData->setListener (this); }
    ~BaseToLogin() override                         { loginData->setListener (nullptr); }

    void loginFinished (bool ok, const std::string& message) override;

protected:
    virtual void onLoginFailed()        {}
    virtual void resetInputs()          {}
    virtual void showReason (const juce::String&);                      // why it was refused
    virtual void onLoginDone (bool ok)  { juce::ignoreUnused (ok); }    // last of all: whoever is told may delete this object

    const std::shared_ptr<LoginData> loginData;
};
