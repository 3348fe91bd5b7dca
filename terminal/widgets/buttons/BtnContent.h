#pragma once

// The strip under a chart from which the user picks indicators, with a button "自定义" at its end where there is something
// to customise. Owned by the chart; message thread.

#include <functional>
#include <memory>

#include "widgets/buttons/SubHvButton.h"
#include "widgets/buttons/subTabBarComponent.h"

class BtnContent : public juce::Component, private TabBarListener
{
public:
    struct listener
    {
        virtual ~listener() = default;
        virtual void buttonClicked (const juce::String& name) = 0;     // of the formula; select() then shows what is on
    };

    BtnContent();

    void setListener (listener* l)                              { owner = l; }
    void setButtons (std::vector<TabItem> entries, bool custom);
    void select (const juce::StringArray& names)                { tabBar.select (names); }
    int getBarHeight() const                                    { return tabBar.getTabHeight(); }

    std::function<void()> onCustom;
    bool paintBackground = false;                               // a line between the strip and what is below

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void tabChanged (CTabBarComponent*, const juce::String& id, int, const juce::String&) override;

    listener* owner = nullptr;
    subTabBarComponent tabBar { this };
    std::unique_ptr<SubHvButton> customButton;
};
