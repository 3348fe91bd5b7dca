#pragma once

// The program's one passing notice: a line of text above everything that hides itself. Message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

#include "settings/SingleInstance.h"

class QNBubble : public SingleInstance<QNBubble>,
                 public juce::Component,
                 private juce::Timer,
                 private juce::DeletedAtShutdown
{
public:
    enum Type { good, bad, plain };             // with or without an icon

    QNBubble();

    static void showTip (const juce::String& text, int type = plain, int milliseconds = 2000);     // centred on the screen
    static void showTipOver (juce::Component* parent, const juce::String& text, int type = plain, int milliseconds = 2000,
                             std::function<void()> onHidden = {});                      // centred over the parent

    // In its place before it shows: a window that changes its size while it opens is drawn cut off.
    void showMessage (const juce::String& text, int type, int milliseconds, std::function<void()> onHidden,
                      const juce::Component* over = nullptr);
    int getPreferredWidth() const               { return getTextWidth (text); }
    int getTextWidth (const juce::String&) const;
    const juce::String& getText() const         { return text; }

    void paint (juce::Graphics&) override;

private:
    void timerCallback() override;

    juce::String text;
    int type = plain;
    juce::Image icons[2];
    juce::Font font;
    std::function<void()> onHidden;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (QNBubble)
};
