#pragma once

// How the user wants to hear of each kind of message. Whether he receives it is kept by the message service, whether it
// comes up and for how long among his own settings. Message thread.

#include <functional>
#include <vector>

#include <juce_core/juce_core.h>

struct MessageOption
{
    juce::String id;                            // as the kind of a message
    bool receive = true, popup = true;
    juce::String stayTime { "5" };              // seconds
    juce::String typeName;
};

namespace MessageKinds { inline const juce::String fill { "2" }, changeReport { "3" }; }

std::vector<MessageOption> getMessageOptions();

// `refused` comes when the service does not take them: the earlier ones hold again.
void setMessageOptions (const std::vector<MessageOption>&, std::function<void()> refused);

bool isMessageReceived (const juce::String& kind);
int getPopupSeconds (const juce::String& kind);  // 0: it must not come up
inline bool mayComeUp (const juce::String& kind)        { return kind == MessageKinds::changeReport; }       // unasked: the others wait to be read
