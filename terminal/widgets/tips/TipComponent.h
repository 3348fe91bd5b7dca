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
    void setWrapWidth (int width)                                   { wrapWidth = width; }      // lines end here, also between Chinese characters

    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    void fitToText();
    juce::Point<int> placeBelow (bool allowOverflow);               // moves the arrow where the bubble must go left

    juce::Font font;
    int maxWidth = 800, wrapWidth = 0;
    int margin = 14;
    juce::Point<float> arrowPos { 15.0f, 8.0f };                    // left foot, height
    int arrowWidth = 13;
    juce::AttributedString attributedText;
};

// Several lines beside a target, as wide as asked for or as the text needs, always on the screen.
class TipComponentExx : public TipComponentEx
{
public:
    enum Placement { belowLeft, below, above, belowOrAbove };       // all but the first centred on the target

    using TipComponentEx::TipComponentEx;

    // Up to 0: the width of the text, the height that it needs, no time limit.
    void showTip (juce::Component* target, const juce::String& text, Placement, int width, int height, int milliseconds);

    // Where a centred bubble goes; the side that it takes in the end is stored in `placement`.
    static juce::Point<int> findPlace (juce::Rectangle<int> target, juce::Rectangle<int> screen, juce::Point<int> size, Placement& placement);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::AttributedString getLines (int lineWidth) const;

    static constexpr int textMargin = 15;
    Placement placement = belowLeft;
};
