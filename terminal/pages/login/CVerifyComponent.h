#pragma once

// A form for the account service: phone number, the code that it sends there, a password. Its host sends the requests,
// the form reads the answers. It brings its own title and window buttons. Message thread.

#include <functional>

#include "data/account/CHttpInterface.h"
#include "widgets/buttons/CHvButtonVariants.h"
#include "widgets/inputs/CCustomTextEditor.h"
#include "widgets/inputs/MarkedField.h"
#include "widgets/looks/LoginLooks.h"

struct VerifyForm
{
    juce::String phone;
    std::string password;
};

class CVerifyComponent : public juce::Component,
                         public CHttpInterface::Listener,
                         private juce::Timer
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual bool submitVerification (CHttpInterface&, const VerifyForm&, const std::string& code) = 0;   // false: not sent
        virtual void requestSmsCode (const juce::String& phone) = 0;
        virtual void verificationSucceeded() = 0;
        virtual void verificationCancelled() = 0;                       // closed, in a window that is not modal
    };

    CVerifyComponent (const juce::String& title, const juce::String& confirmText, bool modal);
    ~CVerifyComponent() override;

    void setListener (Listener* newListener)    { listener = newListener; }
    void setSendCodeEnabled (bool);

    void onReply (int kind, bool ok, const std::string& text) override; // also of the host's own client

    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::white); }
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;

private:
    struct Field                                                        // with its complaint over the right end
    {
        Marked<CCustomTextEditor> editor;
        juce::Label error;
    };

    void addField (Field&, const juce::String& prompt, int longest, const juce::String& allowed);
    void addButtons();
    static void complain (Field&, const juce::String& error);           // empty: nothing is wrong
    bool checkPhone();
    bool checkCode();
    std::string phoneText() const               { return phone.editor.getText().toStdString(); }

    void phoneChanged();
    void sendCode();
    void confirm();
    void close();
    void togglePassword();
    void startCountdown();
    void timerCallback() override;
    void onRequestFailed (const juce::String& message);
    void onRequestSucceeded();

    Listener* listener = nullptr;
    CHttpInterface client;
    PasswordLookAndFeel editorLook;                                     // outlives the fields
    juce::ImageComponent logo;
    juce::ImageButton minimiseButton, closeButton, eyeButton;
    juce::Label title;
    Field phone, code, password;
    CHvButton sendCodeButton;
    GradientHvButton confirmButton;
    std::vector<juce::Image> eyes;                                      // password hidden, password shown

    bool canSendCode = false, idle = true;
    int countdown;
    juce::String codePhone;                                             // where the last code went
    const bool modal;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CVerifyComponent)
};
