#pragma once

// The stocks that the user looked at in the last five days, a tab for each day.

#include "quotelist/CQuotationViewBase.h"

class CRecentBrowseComponent final : public CQuotationViewBase
{
public:
    CRecentBrowseComponent (const juce::String& componentName, const juce::String& secondName,
                            const juce::String& hostName);
    ~CRecentBrowseComponent() override;

    void refreshData() override                  { refresh (true); }
    void openStock (const juce::String& code) override;
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    void resized() override;

protected:
    void tableVisibleRowsChanged (CTableView*, int first, int end) override   { applyVisibleRange (first, end); }
    void tableSortOrderChanged (CTableView*, int columnId, bool descending) override;
    void tableSelectionChanged (int row, CTableView*) override;

private:
    void showDay (int weekday);
    void askToClear();

    const juce::String hostName;
    juce::ImageButton clearButton;
    int storeListener = 0, shownDay = 0;
};
