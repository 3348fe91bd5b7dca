#pragma once

// Shows call-outs and remembers the last one, so that a page can close it. Message thread.

#include "widgets/dialogs/CFixDockCallOutBox.h"

class CallOutHelper : private juce::DeletedAtShutdown
{
public:
    ~CallOutHelper() override                   { clearSingletonInstance(); }

    // Takes the content over. Target in screen coordinates; where there is no room below, the box opens above.
    void show (juce::Component* content, juce::Rectangle<int> target, int dock = CFixDockCallOutBox::belowLeft);
    void dismiss();

    JUCE_DECLARE_SINGLETON (CallOutHelper, false)

private:
    juce::Component::SafePointer<CFixDockCallOutBox> currentBox;
};
