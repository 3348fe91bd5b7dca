#include "widgets/dialogs/CallOutHelper.h"

JUCE_IMPLEMENT_SINGLETON (CallOutHelper)

void CallOutHelper::show (juce::Component* content, juce::Rectangle<int> target, int dock)
{
    constexpr int roomBelow = 358;
    if (content == nullptr)
        return;
    const auto& displays = juce::Desktop::getInstance().getDisplays().displays;
    const bool above = ! displays.isEmpty() && target.getBottom() + roomBelow > displays.getReference (0).totalArea.getHeight();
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
