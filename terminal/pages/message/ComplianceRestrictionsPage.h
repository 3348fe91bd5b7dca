#pragma once

// The page "合规限制": the rules that hold for the user, in groups, one below the other. Message thread.

#include <memory>

#include "data/message/RiskControlData.h"
#include "frame/page/BaseScrollPage.h"
#include "widgets/dialogs/emptyData_Component.h"

class ComplianceRestrictionsRowComponent : public juce::Component
{
public:
    explicit ComplianceRestrictionsRowComponent (const RiskRuleGroup&);

    int getTotalHeight() const                  { return totalHeight; }
    void paint (juce::Graphics&) override;

private:
    const RiskRuleGroup group;
    std::vector<int> heights;                   // of the rules' texts
    int totalHeight;
};

class ComplianceRestrictionsComponent : public BaseComponent
{
public:
    ComplianceRestrictionsComponent (const juce::String& name, const juce::String& second, PageState = {});

    int layoutForWidth (int width) override;
    void paint (juce::Graphics&) override;

private:
    void rebuildRows (const std::vector<RiskRuleGroup>&);

    RiskControlData data;
    std::vector<std::unique_ptr<ComplianceRestrictionsRowComponent>> rows;
    Network_Error failure;                      // an empty page would say that nothing is restricted
};

class ComplianceRestrictionsPage : public juce::Component
{
public:
    ComplianceRestrictionsPage();

    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::white); }
    void resized() override                     { page.setBounds (getLocalBounds().reduced (10, 20)); }

private:
    BaseScrollPage<ComplianceRestrictionsComponent> page { {}, {} };
};
