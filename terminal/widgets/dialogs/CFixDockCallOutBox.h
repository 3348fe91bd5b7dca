#pragma once

// A bubble around one component, docked at a fixed side of its target. Modal; a click outside, Escape or another program
// in front end it, and then it is deleted with its content. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class CFixDockCallOutBox : public juce::Component,
                           private juce::Timer
{
public:
    // Where the box stands, and to which end of the target it is aligned.
    enum Dock { rightTop, rightBottom, leftTop, leftBottom, belowLeft, belowRight, aboveLeft, aboveRight };

    // Takes the content over. Target: in the parent's coordinates, or the screen's without a parent.
    static CFixDockCallOutBox* launchAsynchronously (juce::Component* content, juce::Rectangle<int> target, int dock, juce::Colour fill,
                                                     juce::Colour outline, juce::Component* parent = nullptr, float arrowSize = 0.0f);

    CFixDockCallOutBox (juce::Component& content, juce::Rectangle<int> target, int dock, juce::Colour fill,
                        juce::Colour outline, juce::Component* parent, float arrowSize);

    void setBubbleShape (float gap, float cornerSize, juce::Point<float> tipOffset);
    void dismiss();                                             // later, from the message loop

    virtual void updatePosition (juce::Rectangle<int> target, juce::Rectangle<int> available);
    virtual void drawBackground (juce::Graphics&, const juce::Path&, juce::Image& cachedShadow);
    int getBorderSize() const                                   { return juce::jmax (0, int (arrowSize)); }

    void paint (juce::Graphics&) override;
    void resized() override;
    void moved() override;
    void childBoundsChanged (juce::Component*) override;
    bool hitTest (int x, int y) override;
    void inputAttemptWhenModal() override;
    bool keyPressed (const juce::KeyPress&) override;
    void handleCommandMessage (int) override;

private:
    void timerCallback() override;
    void refreshPath();

    juce::Component& content;
    juce::Path outline;
    juce::Point<float> targetPoint, tipOffset;
    juce::Rectangle<int> availableArea, targetArea;
    juce::Image shadow;
    const float arrowSize;
    float cornerSize = 9.0f, gap = 5.0f;
    const int dock;
    const juce::Colour fillColour, outlineColour;
    juce::Time created;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CFixDockCallOutBox)
};
