#pragma once

// The stocks that meet a strategy's conditions on a day that the user chooses. Message thread.

#include <memory>

#include "pages/builder/mine/TablelistInfoHeader.h"
#include "quotelist/StockPoolComponent.h"

class CreateStrategyData;
struct XgStrategyRecord;

class XGResultList : public juce::Component
{
public:
    XGResultList();
    ~XGResultList() override;

    void setStrategy (const XgStrategyRecord&);                 // shows those of the latest trading day

    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    void requestResult (const juce::String& conditions, juce::int64 date);
    void showResults();

    const std::shared_ptr<CreateStrategyData> holder;
    juce::Label titleLabel;
    TablelistInfoHeader header;
    StockPoolComponent table;

private:
    juce::String conditions;
};
