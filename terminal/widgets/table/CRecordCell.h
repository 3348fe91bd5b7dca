#pragma once

// A table cell that shows a text and tells its table what the mouse does over it. Message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

class CRecordCell final : public juce::Component
{
public:
    enum EMouseEvent { pressed, doubleClicked, entered, left };

    CRecordCell();

    std::function<void (const juce::MouseEvent&, EMouseEvent)> onMouse;
    juce::Colour textColour { 0xff555555 };

    void setFont (const juce::Font&);
    void setText (juce::Justification, int leftIndent, const juce::String&, int rightIndent);
    const juce::String& getText() const                             { return text; }

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent& e) override             { tell (e, pressed); }
    void mouseDoubleClick (const juce::MouseEvent& e) override      { tell (e, doubleClicked); }
    void mouseEnter (const juce::MouseEvent& e) override            { tell (e, entered); }
    void mouseExit (const juce::MouseEvent& e) override             { tell (e, left); }

private:
    void tell (const juce::MouseEvent&, EMouseEvent);

    juce::Justification justification = juce::Justification::centred;
    int leftIndent = 0, rightIndent = 0;
    juce::String text;
    juce::Font font;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CRecordCell)
};
