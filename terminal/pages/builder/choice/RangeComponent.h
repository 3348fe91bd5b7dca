#pragma once

// Two numbers with a "~" between them, corrected while they are typed. Message thread.

#include <functional>

#include "widgets/inputs/MarkedField.h"

class RangeComponent final : public juce::Component,
                             private juce::TextEditor::Listener
{
public:
    RangeComponent();

    std::function<void (bool isValid)> onValidityChanged;       // after every edit; valid: both are above zero

    void setDecimalPlaces (int places)                          { decimals = places; }      // 0: whole numbers only
    void setPlaceholders (const juce::String& minimum, const juce::String& maximum);

    using Values = std::pair<juce::String, juce::String>;
    void setRange (const Values&);                              // shown empty unless both are above zero; tells nobody
    Values getRange() const                                     { return { minimum, maximum }; }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    bool isValid() const;
    void textEditorTextChanged (juce::TextEditor&) override;

    MarkedField minimumBox, maximumBox;
    juce::Label separator;
    juce::String minimum, maximum;                              // as corrected
    int decimals = 0;
};
