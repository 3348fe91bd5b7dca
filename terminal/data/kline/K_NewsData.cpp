/*
 * Holds the news of one stock, grouped by day, and replaces it as a whole with each answer.
 * request and clear set the code that take compares with an answer's own, so the code must change
 * before anything else happens.
 */
#include "data/kline/K_NewsData.h"

#include "data/Answer.h"

static const char* const articles = "10/xw/";

void K_NewsData::request (const juce::String& newCode)
{
    const auto wanted = newCode.toStdString();
    if (wanted.empty() || (wanted == code && ! days.empty()))
        return;
    if (wanted != code)
        clear();
    code = wanted;
    refresh();
}

void K_NewsData::refresh()
{
    if (code.empty())
        return;
    v1::QNdata_getNews (code, [this, owner = std::weak_ptr<void> (token)] (const std::string& of, const v1::NewsAnswer& answer)
    {
        callOwner (owner, [this, of, answer] { take (of, answer); });
    });
}

void K_NewsData::clear()
{
    // Forgotten first, so that an answer still on its way no longer matches.
    code.clear();
    if (days.empty())
        return;
    days.clear();
    if (changed)
        changed();
}

// An answer may be late: the chart shows another stock by then. A failure has no days.
void K_NewsData::take (const std::string& of, const v1::NewsAnswer& answer)
{
    if (of != code || answer.empty())
        return;
    days.clear();
    for (const auto& [milliseconds, items] : answer)
    {
        // Keys come in milliseconds and bars count seconds; keys within one second share an entry.
        auto& day = days[std::int64_t (milliseconds / 1000)];
        // Whatever lacks the article path in its link counts as an announcement.
        for (const auto& [title, url] : items)
            day.push_back ({ juce::String::fromUTF8 (title.c_str()), juce::String::fromUTF8 (url.c_str()), url.find (articles) == std::string::npos });
    }
    if (changed)
        changed();
}
