#pragma once

// Small parts of the login window. Message thread.

#include <functional>

#include "pages/login/getPhoneVertifyCodeComponent.h"
#include "widgets/buttons/CHvButton.h"

// Picture and version at the left.
class LoginLeftComponent : public juce::Component
{
public:
    LoginLeftComponent();
    void resized() override;

private:
    juce::ImageComponent picture;
    juce::Label version;
};

// "验证码" and its input.
class SafeTypeComponent : public juce::Component
{
public:
    SafeTypeComponent();

    bool isCodeValid() const        { return codeInput.isMatching(); }
    void focusCodeInput()           { codeInput.focusInput(); }
    getPhoneVertifyCodeComponent& getCodeInput()    { return codeInput; }

    void resized() override;

private:
    juce::Label label;
    getPhoneVertifyCodeComponent codeInput;
};

// Stands in place of the button while a sign-in is under way: "登录中", with dots that come and go.
class LoginingTipComponent : public juce::Component,
                             private juce::Timer
{
public:
    explicit LoginingTipComponent (const juce::String& text);

    void show (bool visible);
    void paint (juce::Graphics&) override;

    juce::Colour background, textColour { juce::Colours::white };
    juce::Font font;

private:
    void timerCallback() override;

    const juce::String baseText;
    juce::String shownText;
};

// Goes on without an account.
class VisitorComponent : public CHvButton
{
public:
    explicit VisitorComponent (const juce::String& text);

    int getIdealWidth() override;
    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    juce::Image normal, hover;
};
