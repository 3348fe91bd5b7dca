/*
 * Wraps a juce::Label that fills the component except for 8 pixels on the left; its text changes
 * without notifying listeners, and paint fills the ground behind it.
 */
#pragma once

// One-line caption with its own background, above or below a list.

#include <juce_gui_basics/juce_gui_basics.h>

namespace ns_common_component {

class CTextLabel final : public juce::Component
{
public:
    explicit CTextLabel (const juce::String& text);

    void setText (const juce::String& text)      { label.setText (text, juce::dontSendNotification); }
    juce::String getText() const                 { return label.getText(); }

    void paint (juce::Graphics&) override;
    void resized() override                      { label.setBounds (getLocalBounds().withTrimmedLeft (8)); }
    void lookAndFeelChanged() override;

private:
    juce::Label label;
};

}
