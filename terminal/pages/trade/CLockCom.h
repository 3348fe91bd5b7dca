#pragma once

// Stands in place of everything else in the trading terminal until the trade password is typed again. Owned by the
// terminal, whose functions may release it. Message thread.

#include "pages/trade/FormField.h"
#include "pages/trade/TradeStyle.h"
#include "widgets/inputs/UserInputFilter.h"
#include "widgets/looks/LoginLooks.h"

class CLockCom : public TypedForm,
                 private juce::KeyListener
{
public:
    CLockCom();
    ~CLockCom() override;

    std::function<juce::String()> accountTextProvider;
    std::function<void()> onUnlock, onCancel;

    void checkPassword();
    void takeFocus()                                            { sys::gui::moveKeysTo (password); }
    juce::TextEditor& getField()                                { return password; }

    void paint (juce::Graphics&) override;
    void resized() override;
    using juce::Component::keyPressed;

private:
    bool keyPressed (const juce::KeyPress&, juce::Component*) override;

    juce::Label label;
    CPasswordLookAndFeel passwordLook;
    UserInputFilter filter;
    MarkedField password;
    juce::ImageButton keypadButton;
    CHvButton okButton { juce::String (L"确定") }, cancelButton { juce::String (L"取消") };
};
