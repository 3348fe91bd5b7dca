#pragma once

// Waits for the report of a back-test that the service has accepted: for its notice, then, when none comes, by asking a few times.
// Message thread.

#include <functional>
#include <memory>

#include <juce_events/juce_events.h>

class BacktestWait final : private juce::Timer
{
public:
    BacktestWait();
    ~BacktestWait() override;

    std::function<void (const juce::String& reportId)> onReady;
    std::function<void (const juce::String& text)> onFailed;    // a report that still comes after that is ready all the same

    void start (const juce::String& reportId);                  // instead of the one before
    void stop();                                                // nobody wants the report any more

    static inline int noticeTime = 6000, pollPause = 3000;      // milliseconds
    static constexpr int maxPolls = 3;

private:
    void timerCallback() override;
    void askForReport();
    void takeNotice (const std::string&);
    void finish (bool ready);

    juce::String reportId;                                      // empty: nothing is waited for
    int polls = 0, listenerId;

    std::shared_ptr<void> alive = std::make_shared<int>();      // for answers on their way

    JUCE_DECLARE_NON_COPYABLE (BacktestWait)
};
