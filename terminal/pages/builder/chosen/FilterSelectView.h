#pragma once

// The conditions chosen so far, the latest first, and the button that shows which stocks meet them. Message thread.

#include "pages/builder/chosen/SignalSelectItem.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/dialogs/emptyData_Component.h"

class FilterSelectArea final : public juce::Component           // scrolled
{
public:
    void refresh (CreateStrategyData&);
    int layoutForWidth (int);

private:
    std::vector<std::unique_ptr<SignalSelectItem>> items;
};

class FilterSelectView final : public juce::Component
{
public:
    explicit FilterSelectView (CreateStrategyData&);

    void refresh();                                             // when the choice has changed

    void resized() override;
    void paint (juce::Graphics&) override;

private:
    CreateStrategyData& data;
    juce::Label title;
    FilterSelectArea area;
    juce::Viewport viewport;
    emptyData_Component emptyState;
    CHvButton clearButton { L"清空", 0 }, resultButton { L"查看结果", 0 };
};
