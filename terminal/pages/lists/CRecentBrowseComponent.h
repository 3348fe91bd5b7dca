#pragma once

// The stocks that the user looked at in the last five days, a tab for each day. It may stay open over midnight.

#include "quotelist/CQuotationViewWithResult.h"

class CRecentBrowseComponent final : public CQuotationViewWithResult, private juce::Timer
{
public:
    CRecentBrowseComponent (const juce::String& componentName, const juce::String& secondName,
                            const juce::String& hostName, PageState callback = {});
    ~CRecentBrowseComponent() override;

    void setPageProperties (const juce::var&) override;
    void refreshData() override                  { refresh (true); }
    void openStock (const juce::String& code) override;
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    void resized() override;

protected:
    void tableSelectionChanged (int row, CTableView*) override;

private:
    void makeTabs();
    void timerCallback() override;
    void showDay (int weekday);
    void askToClear();

    const juce::String hostName;
    juce::ImageButton clearButton;
    int storeListener = 0, shownDay = 0;
};
