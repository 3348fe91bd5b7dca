#pragma once

// The dialog "账号注册": the form, the licence that its user agrees to, and a way to the login window. Message thread.

#include "pages/login/CVerifyComponent.h"

class CRegister : public juce::Component,
                  private CVerifyComponent::Listener,
                  private CHttpInterface::Listener
{
public:
    explicit CRegister (bool modal);

    enum Result { closed = 0, toLogin = 2 };
    std::function<void()> onClosed;                             // in a window that is not modal

    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    bool submitVerification (CHttpInterface&, const VerifyForm&, const std::string& code) override;
    void requestSmsCode (const juce::String& phone) override;
    void verificationSucceeded() override;
    void verificationCancelled() override                       { if (const auto tell = onClosed) tell(); }
    void onReply (int kind, bool ok, const std::string& text) override  { form.onReply (kind, ok, text); }
    void goToLogin();

    CHttpInterface client;                                      // for codes; the form's own sends the registration
    CVerifyComponent form;
    juce::Label licenceLabel;
    juce::HyperlinkButton licenceLink, loginLink;
    const bool modal;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CRegister)
};

int showRegisterDialog (bool fromLogin);                        // else the login window follows when its user asks for it
