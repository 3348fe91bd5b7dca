/*
 * Talks to the risk control service about rules, the upload of a report, the download address and
 * the report's status. Each call goes out through askForUser, and its reply passes checkSuccess,
 * which reports a failure through onError before the caller's own function gets its turn.
 */
#include "data/message/RiskControlData.h"

#include "data/account/UserRequest.h"
#include "mdlink/messages.h"
#include "sys/Log.h"

bool RiskControlData::checkSuccess (const juce::var& reply)
{
    // An empty reply converts to false, so it is reported as a failure with an empty message.
    if (bool (reply["success"]))
        return true;
    sys::logError ("respose data");
    if (const auto tell = onError)
        tell (false, reply["msg"].toString());
    return false;
}

void RiskControlData::queryRiskRule()
{
    askForUser (alive, hgfk::queryRiskRule, [this] (const juce::var& reply, auto)
    {
        parseRiskRules (reply);
        if (const auto tell = onRulesChanged)
            tell();
    });
}

void RiskControlData::parseRiskRules (const juce::var& reply)
{
    // Emptied first, so after a failed query no old rules remain when onRulesChanged comes.
    ruleGroups.clear();
    if (! checkSuccess (reply) || ! reply["data"].isArray())
        return;
    for (const auto& group : *reply["data"].getArray())
    {
        const auto* rules = group["riskRuleList"].getArray();
        if (rules == nullptr)
            return;
        ruleGroups.push_back ({ group["ruleName"].toString(), {} });
        for (const auto& rule : *rules)
            ruleGroups.back().rules.push_back ({ rule["exchName"].toString(), rule["ruleDesc"].toString() });
    }
}

void RiskControlData::uploadFileReport (const juce::String& path, std::function<void (bool)> done)
{
    if (path.isEmpty())
        return;
    askForUser (alive, [&] (const std::string& id, const std::string& name, const std::string& token, const mdlink::ServiceCallback& answer)
    {
        hgfk::uploadFileReport ({ "file", path.toStdString() }, { { "userId", id } }, name, token, answer);
    },
    [this, done] (const juce::var& reply, mdlink::getter_indicator indicator)
    {
        // A finished transfer may come without any text; a refusal is one whatever it comes with.
        const bool isRefused = reply.hasProperty ("success") && ! bool (reply["success"]);
        const bool accepted = indicator == mdlink::indicatorDone && ! isRefused;
        // A failed transfer is reported with an empty reply, as its own might lack a refusal and
        // pass the check. A refusal keeps its message.
        if (! accepted)
            checkSuccess (isRefused ? reply : juce::var());
        done (accepted);
    });
}

void RiskControlData::getDownloadAddress (std::function<void (const juce::String&)> take)
{
    askForUser (alive, hgfk::getDownloadAddress, [this, take] (const juce::var& reply, auto)
    {
        // On failure `take` is not called; only onError tells of it.
        if (checkSuccess (reply))
            take (reply["data"].toString());
    });
}

void RiskControlData::getUploadReportStatus (std::function<void (std::optional<bool>)> take)
{
    askForUser (alive, hgfk::getUploadReportStatus, [this, take] (const juce::var& reply, auto)
    {
        // `take` is called either way: no value means the status is unknown, which differs from a
        // false given by the service.
        take (checkSuccess (reply) ? std::optional (bool (reply["data"])) : std::nullopt);
    });
}
