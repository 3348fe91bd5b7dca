#pragma once

// Page "ReportList": a whole market, board or sector, with tabs to choose another.

#include "quotelist/CQuotationViewBase.h"

class StockListComponent : public CQuotationViewBase
{
public:
    using CQuotationViewBase::CQuotationViewBase;

    void setPageProperties (const juce::var&) override;
    void handleMessage (const juce::Message&) override;
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;

private:
    void showIndexBlock (const juce::String& code);
    void showBlockChooser (int tab, int sectorType);
    void onBlockPicked (int tab, const juce::String& name, const juce::String& code);

    int shownTab = -1;                           // whose stocks the list shows
};
