#pragma once

// A catalogue to choose from, under its title: conditions, figures to rank by, or signals to sell. Message thread.

#include "pages/builder/catalogue/ConditionComponent.h"

class ConditionComView final : public juce::Component
{
public:
    explicit ConditionComView (CreateStrategyData&);

    void setKind (int);                                         // a ConditionComponent::Kind
    ConditionComponent& getConditionComponent()                 { return list; }

    void resized() override;
    void paint (juce::Graphics&) override;

private:
    juce::Label title;
    ConditionComponent list;
    juce::Viewport viewport;                                    // after what it shows
};
