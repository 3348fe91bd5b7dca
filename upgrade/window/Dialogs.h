#pragma once

// The upgrade program's few windows: a dialog around a content, and what it says at the end. Message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

class CQNCommonDialog : public juce::DocumentWindow
{
public:
    CQNCommonDialog (const juce::String& title, juce::Component& content, int buttons, int width, int height);

    int runModal (bool takesKeys = true);                   // 0: closed
    std::function<void()> onHide;                           // a dialog that is not modal has hidden itself

    void visibilityChanged() override                       {}      // else it would take the keys
    void closeButtonPressed() override;
    bool keyPressed (const juce::KeyPress&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;

    static juce::String sharedTitle;                        // of every dialog that follows

private:
    juce::ComponentDragger dragger;
    bool modal = false, drags = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CQNCommonDialog)
};

class CHvButton final : public juce::TextButton
{
public:
    CHvButton (const juce::String& text, juce::Colour fill, float corner, float fontSize);
    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    const juce::Colour fill;
    const float corner, fontSize;
};

// A text and one button; 1 when the user clicked it.
class CTipComponent : public juce::Component
{
public:
    CTipComponent (const juce::String& text, const juce::String& button);
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    const juce::String text;
    CHvButton button;
};

struct CTipSuccessComponent final : CTipComponent
{
    CTipSuccessComponent();
};

// Picture and text; only the title bar ends it.
class MsgComponent final : public juce::Component
{
public:
    explicit MsgComponent (const juce::String& text);
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    const juce::Image icon;
    juce::Label label;
};

void showSuccessDialog();
void showFailureDialog (const juce::String& text);
bool askToEndClient();
