#pragma once

// Stands in place of everything else in the trading terminal until the trade password is typed again. Owned by the
// terminal, whose functions may release it. Message thread.

#include "pages/trade/TradeStyle.h"
#include "widgets/inputs/UserInputFilter.h"
#include "widgets/looks/LoginLooks.h"

class CLockCom : public juce::Component,
                 private juce::KeyListener
{
public:
    CLockCom();
    ~CLockCom() override;

    std::function<juce::String()> accountTextProvider;
    std::function<void()> onUnlock, onCancel;

    void checkPassword();
    void takeFocus();
    void cameIntoSight()                                        { if (isAwaited) takeFocus(); }     // locked while it was not
    bool awaitsText() const                                     { return isInSight() && ! isLeft; }     // wherever it is typed
    bool typeBeside (const juce::KeyPress&);                    // goes into the field, if it is awaited

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;          // anywhere in the program
    using juce::Component::keyPressed;

private:
    bool isInSight() const                                      { return isShowing() && ! getLocalBounds().isEmpty(); }     // the page may give it no room
    bool keyPressed (const juce::KeyPress&, juce::Component*) override;

    juce::Label label;
    CPasswordLookAndFeel passwordLook;
    UserInputFilter filter;
    juce::TextEditor password;
    juce::ImageButton keypadButton;
    bool isAwaited = false;
    bool isLeft = false;                                        // the user has gone on to the rest of the page
    CHvButton okButton { juce::String (L"确定") }, cancelButton { juce::String (L"取消") };
};
