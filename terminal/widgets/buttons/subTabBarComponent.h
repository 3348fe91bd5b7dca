#pragma once

// Buttons of indicators side by side, of which any number is on: whoever owns them says which. Message thread.

#include "widgets/buttons/CTabBarComponent.h"

class subTabBarComponent : public CTabBarComponent
{
public:
    explicit subTabBarComponent (TabBarListener* l) : CTabBarComponent (l)   { filler.setVisible (false); }     // like its buttons: nothing over the chart

    void setButtons (std::vector<TabItem> entries);             // id: name of the formula
    void select (const juce::StringArray& names);               // these are on, all others off

    void paint (juce::Graphics&) override;
    void buttonClicked (juce::Button*) override;

protected:
    CHvButton* createTabButton (const juce::String& text) override;
    void colourTab (CHvButton&) const override;
};
