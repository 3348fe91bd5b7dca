#pragma once

// The frameless window of the message center, at the bottom right of the screen. It may close by itself; a click keeps it
// open. Its upper left corner makes it larger. Message thread.

#include "widgets/dialogs/CQNCommonDialog.h"

class MessageCenterWindow : public CQNCommonDialog,
                            private juce::Timer
{
public:
    MessageCenterWindow (const juce::String& title, juce::Component* content);

    void startAutoClose (int milliseconds)                      { startTimer (milliseconds); }
    static bool isInCorner (juce::Point<int> p)                 { return p.x < cornerSize && p.y < cornerSize; }

    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent& event) override       { resizing = false; CQNCommonDialog::mouseUp (event); }
    void closeButtonPressed() override;

private:
    void positionAtBottomRight();
    void timerCallback() override                               { closeButtonPressed(); }

    static constexpr int cornerSize = 20, smallestWidth = 780, smallestHeight = 270;
    bool resizing = false;
    juce::Point<int> pressPosition;
    juce::Rectangle<int> pressBounds;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (MessageCenterWindow)
};
