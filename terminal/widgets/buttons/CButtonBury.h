#pragma once

// Reports the clicks of the buttons that it listens to as usage events. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class CButtonBury : public juce::Button::Listener
{
public:
    CButtonBury() = default;                                    // reports nothing
    CButtonBury (const juce::String& event, const juce::StringArray& path) : eventName (event), entrance (path) {}

    void buttonClicked (juce::Button*) override;

protected:
    juce::String eventName;
    juce::StringArray entrance;                                 // where in the program, from the outside in
};

// A text button that reports its own clicks when it has an event.
class CBuryTextButton : public juce::TextButton,
                        public CButtonBury
{
public:
    explicit CBuryTextButton (const juce::String& text) : TextButton (text) {}
    CBuryTextButton (const juce::String& text, const juce::String& event, const juce::StringArray& path = {});
};
