/*
 * Opens a call-out box on the desktop at the wanted side, or above the target when the room below
 * runs out, and keeps a pointer that turns null when the box is deleted.
 */
#include "widgets/dialogs/CallOutHelper.h"

void CallOutHelper::show (juce::Component* content, juce::Rectangle<int> target, int dock)
{
    constexpr int roomBelow = 358;
    if (content == nullptr)
        return;
    const auto* screen = juce::Desktop::getInstance().getDisplays().getDisplayForRect (target);
    // A target ending at 700 needs room down to 1058; on a screen that ends at 1040 the box goes
    // above.
    const bool above = screen != nullptr && target.getBottom() + roomBelow > screen->userArea.getBottom();
    currentBox = CFixDockCallOutBox::launchAsynchronously (content, target.translated (0, above ? -2 : 2),
                                                           above ? CFixDockCallOutBox::aboveLeft : dock,
                                                           juce::Colour (0xffadd8e6), juce::Colours::white);
}

void CallOutHelper::dismiss()
{
    if (currentBox != nullptr)
        currentBox->dismiss();
    currentBox = nullptr;
}
