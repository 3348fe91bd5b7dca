#pragma once

// The login window: a picture at the left, the form at the right. Modal for those who wait for the result, else its owner
// hears how it ended and lets it go. Message thread.

#include <memory>

#include "frame/PageServices.h"
#include "pages/login/BaseToLogin.h"
#include "pages/login/LoginRightComponent.h"
#include "widgets/dialogs/CQNCommonDialog.h"

// What fills the window. Its own sign-in is the visitor's.
class loginComponent : public juce::Component,
                       public BaseToLogin
{
public:
    loginComponent (const juce::String& source, bool visitorShown);

    std::function<void (bool ok)> onFinished;
    std::function<void()> onClose;

    void focusFirstField()                                  { right.focusFirstField(); }
    void resized() override;
    void paintOverChildren (juce::Graphics&) override;

private:
    void onLoginDone (bool ok) override;
    void showReason (const juce::String& reason) override   { right.showReason (reason); }

    LoginLeftComponent left;
    LoginRightComponent right;
};

class CLoginWindow final : public CQNCommonDialog
{
public:
    CLoginWindow (std::unique_ptr<loginComponent>, bool visitorShown);

    void focusGained (FocusChangeType) override;

    const std::unique_ptr<loginComponent> content;
};

int runLoginWindowModal (const juce::String& source, bool visitorShown);            // 1: signed in, as a visitor too
std::shared_ptr<juce::Component> showLoginWindow (const juce::String& source, LoginWindowEvents);
