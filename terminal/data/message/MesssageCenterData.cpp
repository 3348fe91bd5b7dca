/*
 * Loads the user's notices, filters them by what he wants to receive, and clears them on request.
 * Each load takes a new number from lastRequest, and an answer is used only if its number is still
 * the latest. Clearing raises the number as well.
 */
#include "data/message/MesssageCenterData.h"

#include <map>

#include "data/account/UserRequest.h"
#include "data/message/MessageOptions.h"
#include "mdlink/messages.h"

static const std::map<juce::String, juce::String> kindNames { { "1", L"合规风控" }, { MessageKinds::fill, L"成交消息" }, { MessageKinds::changeReport, L"变更报告" } };

void MesssageCenterData::requestNotices (const juce::String& kind, const juce::String& keyword)
{
    // Called through a copy, so the function stays alive even if it replaces the member while
    // running. `notices` still holds the old list here.
    if (const auto tell = onNoticesChanged)
        tell();
    askForUser (alive, [&] (const std::string& id, const std::string& name, const std::string& token, const mdlink::ServiceCallback& answer)
    {
        zp_xxzx::requestXxzxData (id, name, token, kind.toStdString(), keyword.toStdString(), answer);
    },
    [this, request = ++lastRequest] (const juce::var& reply, mdlink::getter_indicator indicator)
    {
        // If a second request goes out before the first is answered, the first comes back with 1
        // against 2 and is dropped.
        if (request != lastRequest)
            return;
        parseNotices (reply);
        if (const auto tell = onNoticesChanged)
            tell();
        if (const auto tell = onRequestFailed; tell && (indicator == mdlink::indicatorFailed || ! reply.isObject()))
            tell();
    });
}

void MesssageCenterData::parseNotices (const juce::var& reply)
{
    // Emptied before the reply is looked at, so a failed request leaves no old notices behind.
    notices.clear();
    const auto* list = reply["data"].getArray();
    if (list == nullptr)
        return;
    for (const auto& one : *list)
    {
        const auto kind = one["kind"].toString();
        const auto name = kindNames.find (kind);
        // A kind without a known name is shown by its identifier.
        if (isMessageReceived (kind))
            notices.push_back ({ kind, one["noticeTime"].toString(), name == kindNames.end() ? kind : name->second, one["content"].toString() });
    }
}

void MesssageCenterData::clearNotices()
{
    askForUser (alive, zp_xxzx::clearData, [this] (const juce::var& reply, mdlink::getter_indicator indicator)
    {
        // A reply that lacks "success" counts as agreement, unless the transfer itself failed.
        const bool isRefused = indicator == mdlink::indicatorFailed || (reply.hasProperty ("success") && ! bool (reply["success"]));
        if (isRefused)
        {
            if (const auto tell = onClearRefused)
                tell (reply["msg"].toString());
            return;
        }
        ++lastRequest;                                          // a list that was asked for before holds what has gone
        notices.clear();
        if (const auto tell = onCleared)
            tell();
    });
}
