#pragma once

// A page with the whole report of a saved strategy's back-test: opened with the report's id in place of a stock. Message thread.

#include <memory>

#include "frame/page/BaseComponent.h"

class CStrategyBacktest;

class CStrategyBacktestBase final : public BaseComponent
{
public:
    CStrategyBacktestBase (const juce::String& componentName, const juce::String& secondName, PageState callback = {});
    ~CStrategyBacktestBase() override;

    void handleMessage (const juce::Message&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::Viewport viewport;
    std::unique_ptr<CStrategyBacktest> report;
};
