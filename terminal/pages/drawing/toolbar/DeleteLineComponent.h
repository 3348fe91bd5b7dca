#pragma once

#include "widgets/buttons/CHvButton.h"

// Asks before all lines are deleted. Ends its dialog with 1, or 2 for no.
class DeleteLineComponent final : public juce::Component
{
public:
    DeleteLineComponent();
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    CHvButton ok { juce::String (L"确 定") }, cancel { juce::String (L"取 消") };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (DeleteLineComponent)
};

void styleDialogButton (CHvButton&, bool isCancel);             // as the dialogs for drawn lines have them
