#pragma once

// The line above a minute chart: stock, what the chart shows, and the values of the price pane. Its button opens and closes the
// part of the page beside the chart. Owned by the chart; message thread.

#include "pages/minute/LegendItem.h"

class M_Title_Legend final : public juce::Component
{
public:
    M_Title_Legend();

    std::function<void()> onToggle;

    void setName (const juce::String& text)                      { name = text; repaint(); }
    void setPhase (bool auction);
    void setItems (LegendItems);
    const LegendItems& getItems() const                          { return items; }
    void setToggleVisible (bool should)                          { toggle.setVisible (should); }
    void setSideOpen (bool should)                               { sideOpen = should; lookAndFeelChanged(); }

    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override;

private:
    juce::String name, phase;
    LegendItems items;
    juce::ImageButton toggle;
    bool sideOpen = true;
};
