#pragma once

// The minutes of a past day in a small window above the others. Owned by the chart on which the day was chosen; message thread.

#include <functional>
#include <memory>

#include "frame/page/BaseComponent.h"

class CQNCommonDialog;

class MinuteDlgManager : private juce::KeyListener
{
public:
    MinuteDlgManager();
    ~MinuteDlgManager() override;

    std::function<bool (const juce::KeyPress&)> onArrow;        // Left or Right in the window: the chart goes to another day

    void setCode (const juce::String&);                         // closes the window: it showed another stock
    void show (std::int64_t time);                              // of a bar; an open window changes its day
    bool isShowing() const                                      { return dialog != nullptr; }

private:
    struct FenShi;

    bool keyPressed (const juce::KeyPress&, juce::Component*) override;
    void post (std::int64_t time);
    void close();

    juce::String code;
    std::unique_ptr<FenShi> content;
    std::unique_ptr<CQNCommonDialog> dialog;
};
