#pragma once

// "自定义板块设置": all groups of the user on the left, the stocks of one of them on the right. Every change holds at once.

#include "pages/mystock/LeftBlockSetComponent.h"
#include "pages/mystock/RightstockSetComponent.h"

class CustomizeBlockComponent final : public juce::Component
{
public:
    CustomizeBlockComponent();

    void startNewGroup()                         { left.startNewGroup(); }
    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    LeftBlockSetComponent left;                  // hears of changes first: it tells the other half what to show
    RightstockSetComponent right;
};

void showCustomizeBlockDialog (bool startNewGroup);
