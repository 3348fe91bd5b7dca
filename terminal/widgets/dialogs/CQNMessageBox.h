#pragma once

// A short question or notice: text on white, "确 定" and "取 消". Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/buttons/CHvButton.h"

class CQNMessageBox : public juce::Component,
                      public juce::Button::Listener
{
public:
    enum Flags { ok = 1, cancel = 2 };

    CQNMessageBox (const juce::String& text, int flags);

    void paint (juce::Graphics&) override;
    void resized() override;
    void buttonClicked (juce::Button*) override;

protected:
    CHvButton okButton { juce::String (L"确 定") }, cancelButton { juce::String (L"取 消") };
    juce::String text;
    const int flags;
};

// 1: "确 定", 2: "取 消", 0: closed. Waits for the answer; whoever asked may be gone by then.
int showMessageBox (const juce::String& title, const juce::String& text, int flags = CQNMessageBox::ok, int width = 300);
