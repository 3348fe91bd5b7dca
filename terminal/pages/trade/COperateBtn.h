#pragma once

// One entry of the terminal's menu. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class COperateBtn : public juce::Button
{
public:
    explicit COperateBtn (const juce::String& name) : juce::Button (name)  { setClickingTogglesState (true); }
    void paintButton (juce::Graphics&, bool over, bool down) override;
};
