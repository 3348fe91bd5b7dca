#pragma once

// Shows call-outs and remembers the last one, so that a page can close it. Message thread.

#include "settings/SingleInstance.h"
#include "widgets/dialogs/CFixDockCallOutBox.h"

class CallOutHelper final : public SingleInstance<CallOutHelper>, private juce::DeletedAtShutdown
{
public:
    // Takes the content over. Target in screen coordinates; where there is no room below, the box opens above.
    void show (juce::Component* content, juce::Rectangle<int> target, int dock = CFixDockCallOutBox::belowLeft);
    void dismiss();

private:
    juce::Component::SafePointer<CFixDockCallOutBox> currentBox;
};
