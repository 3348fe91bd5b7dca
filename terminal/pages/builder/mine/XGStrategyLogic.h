#pragma once

// A card with what the strategy consists of. Message thread.

#include "pages/builder/mine/StrategyLogicComponent.h"

struct XgStrategyRecord;

class XGStrategyLogic final : public BaseComponent
{
public:
    XGStrategyLogic();

    void setStrategy (const XgStrategyRecord&);
    void paint (juce::Graphics&) override                       {}
    void resized() override;

private:
    juce::Label titleLabel;
    StrategyLogicComponent panel;
};
