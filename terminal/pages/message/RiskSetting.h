#pragma once

// The dialog "合规风控": the user's report, and the rules that hold for him. Message thread.

#include <memory>

#include "frame/bars/sidebar/SidebarComponent.h"

class RiskSetting : public juce::Component
{
public:
    RiskSetting();

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    bool onSideBarSelected (const juce::String& id);

    CSideBarComponentHorizontal sideBar { {}, {} };
    std::unique_ptr<juce::Component> page;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RiskSetting)
};

int showRiskSettingDialog();
