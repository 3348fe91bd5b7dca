#pragma once

// Short texts in a bubble of their own window beside another component. The owner keeps one and shows it again for each
// text; a null target or an empty text shows nothing. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

// One line under a field or under a window, for a while.
class TipComponent : public juce::Component,
                     public juce::Timer
{
public:
    explicit TipComponent (const juce::String& text);

    void showBelowWindow (juce::Component* target, const juce::String& text, int milliseconds, int xOffset);
    void followWindow();                                            // after the window has moved
    void showUnder (juce::Component* target, const juce::String& text, int milliseconds);
    void followTarget();
    void setText (const juce::String&);

    void paint (juce::Graphics&) override;
    void resized() override;
    void timerCallback() override;

protected:
    bool accept (juce::Component* target, const juce::String& text);
    void appear (bool onTop);
    void paintBubble (juce::Graphics&, juce::Colour line) const;

    juce::Path outline;
    juce::String text;
    juce::Component::SafePointer<juce::Component> target;
    int xOffset = 0;
};

// Several lines under an icon, as large as the text. The owner hides it.
class TipComponentEx : public TipComponent
{
public:
    explicit TipComponentEx (const juce::String& text);

    void showBelow (juce::Component* target, const juce::String& text, bool allowOverflow);
    void setAttributedText (const juce::AttributedString& rich)     { attributedText = rich; }

    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    void fitToText();

    juce::Font font;
    int maxWidth = 800;
    int margin = 14;
    juce::Point<float> arrowPos { 15.0f, 8.0f };                    // left foot, height
    int arrowWidth = 13;
    juce::AttributedString attributedText;
};
