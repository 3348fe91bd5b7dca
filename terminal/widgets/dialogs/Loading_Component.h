#pragma once

// A turning picture while a panel waits for its data; it may give up after a time. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class Loading_Component : public juce::Component,
                          private juce::Timer
{
public:
    explicit Loading_Component (int colourStyle = 0, int timeout = 0);      // 0 white, 1 black text; no time: never gives up

    void startLoading (int delay = 0);                                      // milliseconds in which the data may still come
    void stopLoading();
    void paint (juce::Graphics&) override;

    std::function<void()> onTimeout;                                        // a tip, unless the panel shows more

    int layout = 1;                                                         // 16: the text below the picture
    juce::String text { L"努力加载中..." };

private:
    void timerCallback() override;

    juce::Image spinner;
    float angle = 0.0f;                                                     // in half turns
    const int colourStyle, timeout;
    int elapsed = 0;
};
