/*
 * Joins a toggle state to pictures and a callback. The toggle value drives the callback through
 * valueChanged, while a mere press or hover just renews the pictures. The component with a text
 * wraps such a switch and reads the state from it, so there is no second copy to keep in step.
 */
#pragma once

// Switches drawn as pictures, alone or beside a text. Message thread.

#include <functional>
#include <memory>

#include "widgets/buttons/Ticked.h"

class COnOffBtn : public Ticked<juce::ImageButton>,
                  public juce::Value::Listener
{
public:
    // The other set of pictures is for white pages.
    COnOffBtn (std::function<void (bool)> onToggle, bool initiallyOn, bool alternativeImages);

    void valueChanged (juce::Value&) override;

protected:
    // Runs when the button goes down or up as well, which is what brings up the pressed picture
    // and takes it away.
    void buttonStateChanged() override                          { updateImages(); }

private:
    void updateImages();

    const std::function<void (bool)> onToggle;
    std::vector<juce::Image> images;                            // on, off, pressed
};

class COnOffTextBtn : public juce::Component
{
public:
    COnOffTextBtn (const juce::String& text, bool initiallyOn, bool labelFirst, int gap, bool alternativeImages);

    // May be empty, and may be replaced at any time: it is looked up at each change.
    std::function<void (bool)> onToggle;
    bool isOn() const                                           { return switchButton->getToggleState(); }
    void setFont (const juce::Font& font)                       { label->setFont (font); }
    void setTextColour (juce::Colour c)                         { label->setColour (juce::Label::textColourId, c); }
    juce::String getText() const                                { return label->getText(); }
    void resized() override;

private:
    const std::shared_ptr<juce::Label> label;
    const std::shared_ptr<COnOffBtn> switchButton;
    const int gap;
    const bool labelFirst;
};
