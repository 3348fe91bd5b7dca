#pragma once

// The row of buttons that move, remove or clear what is selected above it. Message thread.

#include "widgets/buttons/CHvButton.h"

enum eOptType { toTop, groupUp, groupDown, toBottom, stockForward, stockBackward, removeOne, removeAll };

class OptBtnComponent final : public juce::Component
{
public:
    using Items = std::vector<std::pair<juce::String, eOptType>>;

    explicit OptBtnComponent (Items);

    std::function<void (eOptType)> onPress;
    void setEnabled (std::initializer_list<eOptType>, bool);
    void setAllEnabled (bool);
    bool isEnabled (eOptType) const;
    void resized() override;

private:
    using juce::Component::setEnabled, juce::Component::isEnabled;

    const Items items;
    juce::OwnedArray<CHvButton> buttons;
};
