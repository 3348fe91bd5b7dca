#pragma once

// The page around a back-test: a new one for every stock it is told of. Owned by its layout node; message thread.

#include "frame/page/BaseComponent.h"

// The view of one back-test.
struct BacktestView : juce::Component
{
    std::function<void (juce::int64)> onValue;
    std::function<void()> onSizeChanged;
    virtual int layoutHeight (int width) = 0;                       // what it needs at that width
};

class CStrategyBacktestBase final : public BaseComponent
{
public:
    using ViewMaker = std::function<std::unique_ptr<BacktestView> (const juce::String& code, const juce::String& sourceLinkage)>;

    CStrategyBacktestBase (const juce::String& name, const juce::String& second, ViewMaker);
    ~CStrategyBacktestBase() override;

    std::function<void (juce::int64)> onValue;

    void handleMessage (const juce::Message&) override;
    void resized() override;

private:
    ViewMaker makeView;
    juce::Viewport viewport;
    std::unique_ptr<BacktestView> backtest;
};
