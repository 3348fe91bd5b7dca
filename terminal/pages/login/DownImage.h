#pragma once

// Fetches a picture of the service, such as a user's portrait.

#include <functional>
#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

class DownImage
{
public:
    using Done = std::function<void (const juce::Image&)>;      // on the message thread; an invalid picture: neither JPEG nor PNG

    DownImage (std::weak_ptr<void> imageOwner, const juce::String& imageAddress, Done callback)
        : owner (std::move (imageOwner)), address (imageAddress), done (std::move (callback)) {}

    bool run() const;                   // waits up to 8 seconds: not on the message thread. False: no picture, or nobody waits for it

private:
    const std::weak_ptr<void> owner;
    const juce::String address;
    const Done done;
};
