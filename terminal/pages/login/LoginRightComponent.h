#pragma once

// The form of the login window. Message thread.

#include <functional>

#include "frame/TypedForm.h"
#include "pages/login/AccountComponent.h"
#include "pages/login/LoginWidgets.h"
#include "widgets/buttons/CToggleButton.h"

class LoginRightComponent : public TypedForm
{
public:
    LoginRightComponent();
    ~LoginRightComponent() override;

    std::function<void()> onVisitorChosen, onClose;
    std::function<void (bool ok)> onLoginDone;

    void setVisitorButtonShown (bool asked);
    void onLoginClicked();
    void setIdle (bool);
    void focusFirstField()                          { account.focusFirstField(); }
    void showReason (const juce::String&);          // of a refusal; stays until the next try

    juce::Component* fieldAfter (juce::Component&) override     { return &account.getPassword(); }
    void resized() override;

private:
    void rememberClicked();

    juce::ImageButton minimiseButton, closeButton, settingsButton;
    juce::Label title, reason;
    AccountComponent account;
    SafeTypeComponent codeRow;
    std::shared_ptr<CToggleButton> rememberButton;
    CHvButton loginButton;
    LoginingTipComponent loginingTip;
    VisitorComponent visitorButton;
    bool busy = false;
};
