#pragma once

// A keyboard for passwords, typed with the mouse: digits and letters stand in another order each time. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class SoftKeyComponent : public juce::Component
{
public:
    enum eKeyType { closeKey, clearKey, backspaceKey };

    SoftKeyComponent();
    ~SoftKeyComponent() override                { if (const auto tell = onClosed) tell(); }

    std::function<void (eKeyType)> onFunctionKey;
    std::function<void (const juce::String&)> onKeyText;
    std::function<void (const juce::KeyPress&)> onLastKey;  // Return, or Tab, which leads on
    std::function<void()> onClosed;

    bool keyPressed (const juce::KeyPress&) override;       // of the real keyboard: the same text
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    using Keys = std::vector<std::unique_ptr<juce::TextButton>>;

    void addKeys (Keys&, const std::vector<juce::String>& texts);
    void onKeyClicked (const juce::String& text);

    Keys digitKeys, letterKeys, symbolKeys, functionKeys;
};

// Beside a password field, for the time that the user needs it. Types as the other keyboard does: over what is selected.
void openKeypad (juce::TextEditor& password);
