#pragma once

// What the compliance service says to the user: rules, and the report that he files. A page has one of its own; message thread.

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include <juce_core/juce_core.h>

struct RiskRule      { juce::String exchName, ruleDesc; };
struct RiskRuleGroup { juce::String ruleName; std::vector<RiskRule> rules; };

class RiskControlData
{
public:
    std::function<void()> onRulesChanged;                               // after every answer about rules
    std::function<void (bool ok, const juce::String& message)> onError; // refused, or no answer that can be read
    std::vector<RiskRuleGroup> ruleGroups;

    void queryRiskRule();
    void uploadFileReport (const juce::String& path, std::function<void (bool accepted)>);
    void getDownloadAddress (std::function<void (const juce::String&)>);
    void getUploadReportStatus (std::function<void (std::optional<bool> canBeRead)>);  // false: under review; none: the service has failed

private:
    bool checkSuccess (const juce::var& reply);
    void parseRiskRules (const juce::var& reply);

    std::shared_ptr<void> alive = std::make_shared<char>();
};
