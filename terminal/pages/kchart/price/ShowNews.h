#pragma once

// Marker of a day with news. Under the mouse it opens their list, which closes once the mouse has left both. Owned by the strip of
// markers; message thread.

#include <memory>

#include "pages/kchart/price/HintInfo.h"

class ShowNews : public juce::Component,
                 private juce::Timer
{
public:
    explicit ShowNews (std::vector<K_NewsItem>);
    ~ShowNews() override;

    bool isAbout (const std::vector<K_NewsItem>& others) const;
    HintInfo* getList() const                                   { return list.get(); }
    void close();

    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override           { startTimer (200); }
    void lookAndFeelChanged() override;
    void paint (juce::Graphics&) override;

private:
    void timerCallback() override;

    static ShowNews* opened;                                    // the one whose list is shown
    const std::vector<K_NewsItem> items;
    juce::Image normal, over;
    std::unique_ptr<HintInfo> list;
};
