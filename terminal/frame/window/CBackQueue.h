#pragma once

// The pages the user came through, each with what it was opened with. Owned by the main content; message thread.

#include <deque>

#include "frame/page/PageParams.h"

struct BackQueueEntry
{
    PageParams params;
    juce::String page;                      // "mystock.json"
};

class CBackQueue final
{
public:
    void push (const juce::String& page, const PageParams&);    // now shown. The same page again: with other content
    BackQueueEntry goBack();                                    // an empty page: there is nothing to go back to
    BackQueueEntry current() const;                             // before the first page: the first page's own
    void setCurrentCode (const juce::String& code);

private:
    BackQueueEntry currentEntry;
    std::deque<BackQueueEntry> history;                         // oldest first
};
