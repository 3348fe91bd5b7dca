#pragma once

// The groups whose tabs have no room, two to a line, in a call-out beside the tabs. Message thread.

#include "frame/page/BaseComponent.h"
#include "widgets/buttons/CHvButton.h"

class MyStockGroupMenuComponent final : public BaseComponent
{
public:
    using BaseComponent::BaseComponent;

    std::function<void (const juce::String& group)> onPick;
    void setGroups (const juce::StringArray& names, const juce::String& current);

    int layoutForWidth (int width) override;
    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    juce::OwnedArray<CHvButton> buttons;
};
