#pragma once

// The part of the builder in which stocks are chosen: what can be asked for, what has been, and the stocks that meet it.
// Message thread.

#include "pages/builder/catalogue/ConditionComView.h"
#include "pages/builder/chosen/FilterSelectView.h"
#include "pages/builder/chosen/XG_ResultListComponent.h"

class FilterConComponent final : public juce::Component
{
public:
    explicit FilterConComponent (CreateStrategyData&);

    void resized() override;
    void paint (juce::Graphics&) override;

private:
    ConditionComView catalogue;
    FilterSelectView selection;
    XG_ResultListComponent results;
};
