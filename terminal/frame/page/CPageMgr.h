#pragma once

// The pages opened so far, one entry for each page file, with what a later visit needs. Made at the first call, deleted by
// the main content; message thread.

#include <vector>

#include <juce_graphics/juce_graphics.h>

#include "frame/page/PageParams.h"
#include "settings/SingleInstance.h"

struct OpenPageInfo
{
    PageParams params;                      // its `extend` is the state that the page was left in
    juce::String fileName, title;
    int kind = 0;                           // 0 ordinary, 1 and 2 the two web pages, 3 the stock detail page
    juce::Image icon;
    int browserId = 0;                      // the web view that the page was shown in
};

class CPageMgr final : public SingleInstance<CPageMgr>
{
public:
    static int getPageKind (const juce::String& fileName);
    static bool isStockDetailPage (const juce::String& fileName)    { return getPageKind (fileName) == 3; }
    static bool isHomePage (const juce::String& fileName)           { return fileName == "home.json"; }
    static juce::String getPageTitle (const juce::String& page);    // with or without ".json"; unknown: empty

    bool hasPage (const juce::String& fileName) const;
    OpenPageInfo getPage (const juce::String& fileName) const;      // one never opened gives a fresh entry
    bool openPage (const juce::String& fileName, const PageParams&, int browserId = 0, const juce::Image& icon = {});
    void setStockDetailCode (const juce::String& fileName, const juce::String& code);
    void savePageState (const juce::String& fileName, const juce::var& state);
    bool hasUnsavedWork (const juce::String& fileName) const;       // as it was left

    const std::vector<OpenPageInfo>& getPages() const               { return pages; }

private:
    friend class SingleInstance<CPageMgr>;
    CPageMgr();
    OpenPageInfo* find (const juce::String& fileName);

    std::vector<OpenPageInfo> pages;        // in the order of their first opening
};
