#pragma once

// Contents of the larger message boxes, with picture and heading, and the functions that run them. Each function waits
// and returns 1 for the first button, 2 for the second, 0 when the box was closed. Message thread.

#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/buttons/CHvButton.h"

class CBaseMessageComponent : public juce::Component,
                              public juce::Button::Listener
{
public:
    enum ButtonMode { okOnly, okAndCancel };

    CBaseMessageComponent (int buttonMode, bool centreLoneButton);

    void paint (juce::Graphics&) override;
    void resized() override;
    void buttonClicked (juce::Button*) override;

protected:
    CHvButton okButton { juce::String (L"确 定") }, cancelButton { juce::String (L"取 消") };
    const bool centreLoneButton;
};

class CMessageComponent : public CBaseMessageComponent
{
public:
    enum IconType { noIcon, success, failure, warning, done };

    CMessageComponent (const juce::String& heading, const juce::String& text, int iconType, int buttonMode,
                       bool centreLoneButton, float headingFontSize);

    float getHeadingFontSize() const            { return headingFontSize; }
    int missingHeight() const;                                  // by which the text is longer than the place for it

    void paint (juce::Graphics&) override;

private:
    int textTop() const;

    const juce::String heading, text;
    juce::Image icon;
    juce::Colour headingColour { 0xff333333 };
    const float headingFontSize;
};

class MsgComponent : public juce::Component,
                     public juce::Button::Listener
{
public:
    enum Type { good, seriousWarning, warning };

    MsgComponent (int type, const juce::String& text, const juce::String& okText, const juce::String& cancelText = {});

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;
    void buttonClicked (juce::Button*) override;

    const juce::String& getText() const         { return text; }        // as shown, with its line break
    juce::Label textLabel;

protected:
    const std::shared_ptr<CHvButton> okButton = makeHvButton(), cancelButton = makeHvButton();
    const juce::Image icon;
    juce::String text;
};

// The same for any size of box.
class CResizableMsgComponent : public MsgComponent
{
public:
    using MsgComponent::MsgComponent;
    void paint (juce::Graphics&) override;
    void resized() override;
};

// A warning that pages embed: picture and text, no buttons.
class PromptComp : public juce::Component
{
public:
    explicit PromptComp (const juce::String& text);
    void paint (juce::Graphics&) override;

private:
    const juce::String text;
    const juce::Image icon;
};

int showMessageComponentDialog (const juce::String& title, const juce::String& heading, const juce::String& text,
                                int iconType = CMessageComponent::noIcon, int buttonMode = CBaseMessageComponent::okOnly,
                                int titleBarButtons = juce::DocumentWindow::closeButton, bool centreLoneButton = false,
                                float headingFontSize = 24.0f);
int showMsgComponentDialog (int type, const juce::String& title, const juce::String& text, const juce::String& okText, const juce::String& cancelText = {});
int showSizedMessageDialog (const juce::String& text, int type, const juce::String& okText, int width, int height);
int showResizableMessageDialog (const juce::String& text, int type, const juce::String& okText, const juce::String& cancelText,
                                int width, int height, float fontSize, juce::Colour textColour);
void showSuccessMessage (const juce::String& text);
void showErrorMessage (const juce::String& text);
void showWarningMessage (const juce::String& text);
