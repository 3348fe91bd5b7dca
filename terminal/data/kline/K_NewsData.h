#pragma once

// News and announcements of the stock that a chart shows, by day. Owned by the strip that marks them; message thread.

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include <juce_core/juce_core.h>

#include "mdlink/instruments.h"

struct K_NewsItem
{
    juce::String title, url;
    bool isAnnouncement = false;                                // else an article
};

class K_NewsData
{
public:
    std::function<void()> changed;                              // days have come, or gone with their stock

    void request (const juce::String& code);                    // asks again as long as there is nothing
    void refresh();                                             // what came since; the days stay until the answer is here
    void clear();

    using Days = std::map<std::int64_t, std::vector<K_NewsItem>>;       // by the time of the day's bar
    const Days& getDays() const                                 { return days; }

private:
    void take (const std::string& of, const v1::NewsAnswer&);

    std::string code;
    Days days;
    std::shared_ptr<int> token = std::make_shared<int>();
};
