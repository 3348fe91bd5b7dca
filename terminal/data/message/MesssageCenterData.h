#pragma once

// The user's notices, as the message center shows them. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include <juce_core/juce_core.h>

struct MessageNotice { juce::String kind, noticeTime, kindName, content; };

class MesssageCenterData
{
public:
    std::function<void()> onNoticesChanged, onCleared;
    std::function<void()> onRequestFailed;                      // after onNoticesChanged: that there are none says nothing then
    std::function<void (const juce::String& message)> onClearRefused;
    std::vector<MessageNotice> notices;                         // newest first

    void requestNotices (const juce::String& kind, const juce::String& keyword);      // "": all kinds. Tells once at once, too
    void clearNotices();                                        // for good

private:
    void parseNotices (const juce::var& reply);

    int lastRequest = 0;                                        // an answer to an earlier one is worth nothing
    std::shared_ptr<void> alive = std::make_shared<char>();
};
