#pragma once

// Account and password at the broker, with the accounts that this computer remembers. Message thread.

#include "pages/login/BaseToLogin.h"
#include "widgets/inputs/MarkedField.h"
#include "widgets/inputs/UserInputFilter.h"
#include "widgets/looks/LoginLooks.h"
#include "widgets/tips/TipComponent.h"

class AccountComponent : public BaseToLogin,
                         public juce::Component,
                         private juce::ComboBox::Listener,
                         private juce::KeyListener
{
public:
    AccountComponent();
    ~AccountComponent() override;

    std::function<void (bool enabled)> inputsEnabledCallback;
    std::function<void (bool ok)> loginDoneCallback;
    std::function<void (bool remember)> rememberChangedCallback;
    std::function<void()> resetCallback;
    std::function<void (const juce::String&)> reasonCallback;       // of a refusal

    // A sign-in, in this order. The checks tell the user what is missing.
    void setRememberAccount (bool remember)         { rememberAccount = remember; }
    bool checkAccount();
    bool checkPassword();
    void startLogin();

    juce::String getAccountText() const             { return accountBox.getText(); }
    void refillAccounts();
    void focusAccount()                             { accountBox.showEditor(); }
    void focusFirstField();                         // what the user types first: with his account remembered, the password
    juce::TextEditor& getPassword()                 { return password; }

    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void focusOfChildComponentChanged (FocusChangeType) override    { accountBox.repaint(); }     // its frame shows the focus

private:
    void onLoginFailed() override;
    void resetInputs() override;
    void showReason (const juce::String&) override;
    void onLoginDone (bool ok) override;
    void comboBoxChanged (juce::ComboBox*) override;
    bool keyPressed (const juce::KeyPress&, juce::Component*) override;
    using Component::keyPressed;

    // Return after a typed account leads on, as Tab does: the list would cover the password and take what is typed for it.
    struct AccountBox final : juce::ComboBox
    {
        bool keyPressed (const juce::KeyPress&) override;
    };

    void showPassword();
    void focusPassword();
    void setInputsEnabled (bool);

    LoginLookAndFeel accountLook;
    PasswordLookAndFeel passwordLook;
    UserInputFilter filter;
    juce::Label accountLabel, passwordLabel;
    AccountBox accountBox;
    MarkedField password;
    juce::ImageButton keypadButton;
    TipComponent tip { {} };
    juce::String shownAccount;                      // whose password was filled in last
    bool rememberAccount = false, warned = false;
    int forgottenCallback = -1;
};
