#pragma once

// A panel whose buttons and fields are used by keys, too: Tab leads through them and stays in the panel, Space presses a button, and a
// frame shows where the keys are. Message thread.

#include "frame/page/BaseComponent.h"

class FormPage : public BaseComponent, private juce::FocusChangeListener
{
public:
    FormPage (const juce::String& componentName, const juce::String& secondName, PageState = {});
    ~FormPage() override;

    void mouseDown (const juce::MouseEvent&) override;          // anywhere in the panel
    bool keyPressed (const juce::KeyPress&) override;
    void paintOverChildren (juce::Graphics&) override;

private:
    void globalFocusChanged (juce::Component*) override;

    bool showsFocus = false;
};
