#pragma once

// What a strategy holds, what it has closed, and every trade of it, in one table with three tabs. The page owns the data. Message
// thread.

#include <memory>

#include "data/strategy/XGStrategyDetailData.h"
#include "quotelist/StockPoolComponent.h"
#include "widgets/dates/CDoubleDateBar.h"

struct XgStrategyRecord;

class SelectedTextZoomOutTab final : public CTabBarComponent
{
public:
    using CTabBarComponent::CTabBarComponent;
    void resized() override;
};

class XGPositionList final : public juce::Component,
                             private TabBarListener
{
public:
    explicit XGPositionList (XGStrategyDetailData&);
    ~XGPositionList() override;

    void setStrategy (const XgStrategyRecord&);                 // asks for the list of the tab

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    void configureForTab();
    void createRangeBar();
    void requestData();
    void showRows();
    void updateRange();
    void fillCell (int row, const juce::String& key, quote_data::stUserDefineItem&) const;
    bool colourClosed (int row, juce::Colour&) const;

    XGStrategyDetailData& data;
    SelectedTextZoomOutTab tabs { this };
    std::unique_ptr<CDoubleDateBar> rangeBar;                   // of the lists that reach back
    struct Days { juce::String first, last; };
    Days asked;                                                 // an empty one: no end
    Days shown;                                                 // on the bar: those that there is something of
    std::unique_ptr<StockPoolComponent> table;
};
