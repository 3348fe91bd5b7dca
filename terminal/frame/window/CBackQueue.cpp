#include "frame/window/CBackQueue.h"

#include "frame/page/CPageMgr.h"

static constexpr size_t longestHistory = 20;

void CBackQueue::push (const juce::String& page, const PageParams& params)
{
    if (page.isEmpty())
        return;

    if (currentEntry.page.isNotEmpty() && currentEntry.page != page)
    {
        if (history.size() >= longestHistory)
            history.pop_front();

        // The page was left a moment ago: its state is that of the open-page list by now.
        currentEntry.params.extend = CPageMgr::getInstance()->getPage (currentEntry.page).params.extend;
        history.push_back (currentEntry);
    }

    currentEntry.page = page;
    currentEntry.params.code = params.code;
    currentEntry.params.sourceLinkage = params.sourceLinkage;
    currentEntry.params.typeLinkage = params.typeLinkage;
    currentEntry.params.stockList = params.stockList;
}

BackQueueEntry CBackQueue::goBack()
{
    while (! history.empty() && history.back().page == currentEntry.page)
        history.pop_back();

    if (history.empty())
    {
        currentEntry.page.clear();
        currentEntry.params.code.clear();
        currentEntry.params.sourceLinkage.clear();
        currentEntry.params.typeLinkage = 0;
        currentEntry.params.stockList.clear();
    }
    else
    {
        currentEntry = std::move (history.back());
        history.pop_back();
    }

    return currentEntry;
}

BackQueueEntry CBackQueue::current() const
{
    if (currentEntry.page.isNotEmpty())
        return currentEntry;

    BackQueueEntry first;
    first.page = "mystock.json";
    return first;
}

void CBackQueue::setCurrentCode (const juce::String& code)
{
    if (currentEntry.page.isNotEmpty())
        currentEntry.params.code = code;
}
